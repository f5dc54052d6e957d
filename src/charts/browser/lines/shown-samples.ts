import { COLUMN_FIELDS } from '../../common/samples/sample-columns.ts';
import type { ColumnRange, SampleSource } from '../../common/samples/sample-source.ts';

/** What is to be drawn: so many pixels from this sample on, which needn't be a whole one. */
export interface ShownRange {
    from: number;
    samplesPerPixel: number;
    pixels: number;
}

/** Columns of samples that are here. Those of one sample have just this one field. */
export interface SamplesAtHand extends ColumnRange {
    numbers: Float64Array;
    fields: number;
}

/** How much more than what is shown is asked for at each side, and how much of that must be left for not asking again. */
const MARGIN = 0.5;
const SPARE = 0.2;

/** So much, in pixels, may a column be beside its place. */
const MAX_DRIFT = 0.1;

/**
 * What a line has here of its samples. A source that takes its time is asked for one range after the other; until an
 * answer comes, what is here has to do.
 */
export class ShownSamples {
    private atHand: SamplesAtHand | undefined;
    /** All of the line. */
    private overview: SamplesAtHand | undefined;
    private isAsking = false;

    constructor(
        readonly source: SampleSource,
        readonly length: number,
        /** Others are here now. */
        private readonly onChange: () => void
    ) {
        if (source.overview) this.overview = { ...source.overview, fields: COLUMN_FIELDS };
    }

    /** Just what is needed for each pixel or, until that has come, what there is: the better first. */
    get(range: ShownRange): { exact: SamplesAtHand } | { others: SamplesAtHand[] } {
        if (!this.isAsking && !this.covers(range, SPARE)) this.ask(range);
        const { atHand, overview } = this;
        if (atHand && this.covers(range, 0)) return { exact: atHand };
        return { others: [atHand, overview].filter(each => each !== undefined) };
    }

    private covers({ from, samplesPerPixel, pixels }: ShownRange, spare: number): boolean {
        if (!this.atHand) return false;
        const { first, width, count } = this.atHand;
        const isEachSample = samplesPerPixel < 1;
        if (isEachSample !== (this.atHand.fields === 1)) return false;
        if (!isEachSample && Math.abs(samplesPerPixel / width - 1) * (Math.abs(first) + count) > MAX_DRIFT) return false;
        const margin = spare * pixels * samplesPerPixel;
        const start = Math.max(from - margin, 0);
        const end = Math.min(from + pixels * samplesPerPixel + margin, this.length);
        // Pixels are rounded to columns, and a line goes on to the next sample.
        const reach = isEachSample ? 0 : width;
        return (first * width - reach <= start || first <= 0) && ((first + count) * width + reach >= end || (first + count) * width >= this.length);
    }

    private ask(range: ShownRange): void {
        const answer = range.samplesPerPixel < 1 ? this.askForSamples(range) : this.askForColumns(range);
        if (!(answer instanceof Promise)) return this.keep(answer);
        this.isAsking = true;
        answer
            .then(
                came => this.keep(came),
                error => console.error('Samples of a chart could not be read:', error)
            )
            .finally(() => {
                this.isAsking = false;
                this.onChange();
            });
    }

    private keep(came: SamplesAtHand): void {
        this.atHand = came;
        if (came.first <= 0 && (came.first + came.count) * came.width >= this.length) this.overview = came;
    }

    private askForSamples({ from, samplesPerPixel, pixels }: ShownRange): SamplesAtHand | Promise<SamplesAtHand> {
        const shown = pixels * samplesPerPixel;
        const first = Math.min(Math.max(Math.floor(from - MARGIN * shown) - 1, 0), this.length);
        const end = Math.min(Math.max(Math.ceil(from + shown + MARGIN * shown) + 1, first), this.length);
        return whenThere(this.source.samples(first, end), numbers => ({ first, width: 1, count: numbers.length, numbers, fields: 1 }));
    }

    private askForColumns({ from, samplesPerPixel: width, pixels }: ShownRange): SamplesAtHand | Promise<SamplesAtHand> {
        const start = Math.round(from / width);
        const margin = Math.ceil(pixels * MARGIN);
        const last = Math.ceil(this.length / width);
        const first = Math.min(Math.max(start - margin, 0), last);
        const count = Math.max(Math.min(start + pixels + margin, last) - first, 0);
        const range = { first, width, count };
        return whenThere(this.source.columns(range), numbers => ({ ...range, numbers, fields: COLUMN_FIELDS }));
    }
}

const whenThere = <Value, Result>(value: Value | Promise<Value>, use: (value: Value) => Result): Result | Promise<Result> =>
    value instanceof Promise ? value.then(use) : use(value);
