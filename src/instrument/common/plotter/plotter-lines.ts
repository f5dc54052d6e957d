/** Points that are kept. */
const MAX_POINTS = 10_000;

/** Fewer points are kept of lines with so many values that they would fill the memory. */
const MAX_BYTES = 16 << 20;

/** A line that is longer is given up. */
const MAX_LINE_LENGTH = 100_000;

const VALUE_SIZE = Float64Array.BYTES_PER_ELEMENT;

export interface NamedValue {
    name: string;
    value: number;
}

/** The numbers of a line such as "temp:21.5,hum:40" or "1.5\t2". Those without a name are numbered. */
export function plotterParseLine(line: string): NamedValue[] {
    const fields = line.includes(',') ? line.split(',') : line.split('\t');
    return fields.flatMap((field, index) => {
        const parts = field.split(':');
        const [name, text] = parts.length === 2 ? (parts as [string, string]) : [`Value ${index + 1}`, parts[0]!];
        const value = parseFloat(text);
        return Number.isNaN(value) ? [] : [{ name, value }];
    });
}

/** The newest points of lines with the same names, each with its time. */
export class PlotterRecording {
    /** Including those that weren't kept. */
    totalNumPoints = 0;
    numPoints = 0;
    readonly #maxPoints: number;
    readonly #rowLength: number;
    /** Has room for twice as many points, so that the newest needn't be moved each time. */
    #values: Float64Array;
    #end = 0;

    constructor(readonly variableNames: readonly string[]) {
        this.#rowLength = 1 + variableNames.length;
        this.#maxPoints = Math.max(1, Math.min(MAX_POINTS, Math.floor(MAX_BYTES / VALUE_SIZE / this.#rowLength)));
        this.#values = new Float64Array(64 * this.#rowLength);
    }

    /** Milliseconds since 1970, and a value for each name. */
    add(time: number, values: readonly number[]): void {
        if (this.#end + this.#rowLength > this.#values.length) this.#makeRoom();
        this.#values.set([time, ...values], this.#end);
        this.#end += this.#rowLength;
        this.totalNumPoints++;
        this.numPoints = Math.min(this.numPoints + 1, this.#maxPoints);
    }

    /** The points as they are stored, the oldest first. */
    get data(): Uint8Array {
        return new Uint8Array(this.#kept.slice().buffer);
    }

    get dataLength(): number {
        return this.#kept.byteLength;
    }

    get #kept(): Float64Array {
        return this.#values.subarray(this.#end - this.numPoints * this.#rowLength, this.#end);
    }

    #makeRoom(): void {
        const kept = this.#kept;
        const length = Math.min(2 * this.#values.length, 2 * this.#maxPoints * this.#rowLength);
        const values = length > this.#values.length ? new Float64Array(length) : this.#values;
        values.set(kept);
        this.#end = kept.length;
        this.#values = values;
    }
}

/** Reads points from text as it comes. Lines with other names begin another recording. */
export class PlotterInput {
    recording: PlotterRecording | undefined;
    #onEnd: (recording: PlotterRecording) => void;
    #text = '';
    /** The first line may be the end of one that began before. */
    #isFirst = true;

    constructor(onEnd: (recording: PlotterRecording) => void) {
        this.#onEnd = onEnd;
    }

    /** All points get this time. Answers whether there were any. */
    receive(text: string, time: number): boolean {
        // An empty line more, where both characters end one, says nothing.
        const lines = (this.#text + text).split(/[\r\n]/);
        const rest = lines.pop()!;
        this.#text = rest.length > MAX_LINE_LENGTH ? '' : rest;
        let hasPoints = false;
        for (const line of lines) {
            const values = plotterParseLine(line.trim());
            if (values.length === 0) continue;
            if (this.#isFirst) this.#isFirst = false;
            else {
                this.#add(time, values);
                hasPoints = true;
            }
        }
        return hasPoints;
    }

    #add(time: number, values: NamedValue[]): void {
        const isSame = this.recording?.variableNames.length === values.length && values.every(({ name }, index) => name === this.recording!.variableNames[index]);
        if (!isSame) {
            if (this.recording) this.#onEnd(this.recording);
            this.recording = new PlotterRecording(values.map(({ name }) => name));
        }
        this.recording!.add(time, values.map(({ value }) => value));
    }
}

/** What a row of the history tells of a recording. */
export function describeRecording(recording: PlotterRecording, state: 'live' | 'success', rate: number) {
    const { variableNames, numPoints, totalNumPoints, dataLength } = recording;
    return { state, fileType: { ext: 'dlog', mime: 'application/qel-dlog' }, dataLength, variableNames, numPoints, totalNumPoints, rate };
}
