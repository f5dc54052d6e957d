import type { DotArea } from './sample-dots.ts';
import type { WaveformPlace } from './samples-service.ts';

/** Columns of `width` samples each; the first begins at sample `first * width`. */
export interface ColumnRange {
    first: number;
    width: number;
    count: number;
}

/**
 * Where a chart gets the samples of a line. Long ones stay in the main process, which answers what is to be drawn; short
 * ones are in the page and answered at once.
 */
export interface SampleSource {
    /** Where the main process has them. */
    readonly place?: WaveformPlace;
    /** Columns of all samples that are here already. */
    readonly overview?: ColumnRange & { numbers: Float64Array };
    /** Smallest, largest and average sample of each column, one after the other (`COLUMN_FIELDS`). */
    columns(range: ColumnRange): Float64Array | Promise<Float64Array>;
    /** The samples from the first to before the last, as far as there are any. */
    samples(from: number, to: number): Float64Array | Promise<Float64Array>;
    /** The values themselves, where the samples may be their logarithms. */
    values?(from: number, to: number): Promise<Float64Array>;
    /** How many samples lie on each pixel (`countDots`). */
    dots(area: DotArea): Uint8Array | Promise<Uint8Array>;
}
