import { ENTRY, FIELDS, summarizeBytes } from './summarize-bytes.ts';
import type { SampleAccess } from './waveform-model.ts';

/** Samples of one entry at the lowest level, and entries of one entry at each level above. */
const BASE = ENTRY;
const FACTOR = 16;
/** Samples that are read at once while a pyramid is made: a whole number of entries. */
const PIECE = BASE * 1024;

/** What stands in a range of samples. Samples that are no numbers count for the sum alone, which they spoil. */
export interface RangeSummary {
    /** Infinity when there is no number. */
    min: number;
    max: number;
    sum: number;
}

interface Level {
    /** Samples of one entry. */
    width: number;
    /** The first field of the first entry. */
    start: number;
    entries: number;
}

/**
 * Smallest, largest and sum of ever longer pieces of the samples: what stands in any range is found from a few hundred
 * numbers, however many samples there are. The numbers lie in one buffer, which threads can share.
 */
export class SamplePyramid {
    private readonly levels: Level[];

    constructor(
        private readonly samples: SampleAccess,
        readonly fields: Float64Array
    ) {
        this.levels = levelsOf(samples.length);
    }

    /** Reads every sample once. */
    static build(samples: SampleAccess, buffer: ArrayBufferLike = new ArrayBuffer(pyramidSize(samples.length))): SamplePyramid {
        const fields = new Float64Array(buffer);
        const levels = levelsOf(samples.length);
        const piece = new Float64Array(PIECE);
        for (let from = samples.stored ? summarizeBytes(samples.stored, fields) : 0; from < samples.length; from += PIECE) {
            const numbers = piece.subarray(0, Math.min(PIECE, samples.length - from));
            samples.read(numbers, from);
            summarizeSamples(numbers, fields, (from / BASE) * FIELDS);
        }
        levels.slice(1).forEach((level, below) => summarizeEntries(fields, levels[below]!, level));
        return new SamplePyramid(samples, fields);
    }

    /** Whole samples from the first to before the last, both within what there is. */
    summarize(from: number, to: number): RangeSummary {
        const summary = { min: Infinity, max: -Infinity, sum: 0 };
        this.collect(summary, from, to, 0);
        return summary;
    }

    /** What doesn't fill entries of this level comes from below, the rest from above. */
    private collect(summary: RangeSummary, from: number, to: number, index: number): void {
        const level = this.levels[index];
        const first = level ? Math.ceil(from / level.width) : 0;
        const last = level ? Math.floor(to / level.width) : 0;
        if (!level || last <= first) return this.take(summary, from, to, index - 1);
        this.take(summary, from, first * level.width, index - 1);
        this.collect(summary, first * level.width, last * level.width, index + 1);
        this.take(summary, last * level.width, to, index - 1);
    }

    /** Takes in all entries of a level; -1 stands for the samples themselves. The range begins and ends with entries. */
    private take(summary: RangeSummary, from: number, to: number, index: number): void {
        if (index < 0) {
            for (let i = from; i < to; i++) {
                const value = this.samples.value(i);
                if (value < summary.min) summary.min = value;
                if (value > summary.max) summary.max = value;
                summary.sum += value;
            }
            return;
        }
        const { width, start } = this.levels[index]!;
        for (let field = start + (from / width) * FIELDS, end = start + (to / width) * FIELDS; field < end; field += FIELDS) this.add(summary, field);
    }

    private add(summary: RangeSummary, field: number): void {
        const { fields } = this;
        if (fields[field]! < summary.min) summary.min = fields[field]!;
        if (fields[field + 1]! > summary.max) summary.max = fields[field + 1]!;
        summary.sum += fields[field + 2]!;
    }
}

/** In bytes, for so many samples. */
export const pyramidSize = (length: number): number => levelsOf(length).reduce((sum, { entries }) => sum + entries, 0) * FIELDS * 8;

function levelsOf(length: number): Level[] {
    const levels: Level[] = [];
    let start = 0;
    for (let width = BASE; levels.length === 0 || length > width / FACTOR; width *= FACTOR) {
        const entries = Math.ceil(length / width);
        levels.push({ width, start, entries });
        start += entries * FIELDS;
    }
    return levels;
}

/** Two samples at a time: the processor then waits less for each comparison. */
function summarizeSamples(samples: Float64Array, fields: Float64Array, field: number): void {
    for (let from = 0; from < samples.length; from += BASE, field += FIELDS) {
        const end = Math.min(from + BASE, samples.length);
        const isOdd = (end - from) % 2 === 1;
        const first = samples[from]!;
        let min = isOdd && first < Infinity ? first : Infinity;
        let max = isOdd && first > -Infinity ? first : -Infinity;
        let sum = isOdd ? first : 0;
        let otherMin = Infinity;
        let otherMax = -Infinity;
        let otherSum = 0;
        for (let i = isOdd ? from + 1 : from; i < end; i += 2) {
            const value = samples[i]!;
            const other = samples[i + 1]!;
            min = value < min ? value : min;
            max = value > max ? value : max;
            sum += value;
            otherMin = other < otherMin ? other : otherMin;
            otherMax = other > otherMax ? other : otherMax;
            otherSum += other;
        }
        fields[field] = Math.min(min, otherMin);
        fields[field + 1] = Math.max(max, otherMax);
        fields[field + 2] = sum + otherSum;
    }
}

function summarizeEntries(fields: Float64Array, below: Level, level: Level): void {
    const end = below.start + below.entries * FIELDS;
    for (let entry = 0; entry < level.entries; entry++) {
        const field = level.start + entry * FIELDS;
        const from = below.start + entry * FACTOR * FIELDS;
        let min = Infinity;
        let max = -Infinity;
        let sum = 0;
        for (let i = from; i < Math.min(from + FACTOR * FIELDS, end); i += FIELDS) {
            if (fields[i]! < min) min = fields[i]!;
            if (fields[i + 1]! > max) max = fields[i + 1]!;
            sum += fields[i + 2]!;
        }
        fields[field] = min;
        fields[field + 1] = max;
        fields[field + 2] = sum;
    }
}
