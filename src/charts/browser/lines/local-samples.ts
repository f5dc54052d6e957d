/*
 * Answers requests for samples directly from values in memory, without a promise. The constructor
 * makes a model of the values and a pyramid of that model; the methods read from these.
 */
import type { ColumnRange, SampleSource } from '../../common/samples/sample-source.ts';
import { readColumns, readSamples } from '../../common/samples/sample-columns.ts';
import { countDots, type DotArea } from '../../common/samples/sample-dots.ts';
import { SamplePyramid } from '../../common/samples/sample-pyramid.ts';
import { initValuesAccesor, type WaveformModel, type WaveformValues } from '../../common/samples/waveform-model.ts';

/** Samples that this page has. */
export class LocalSamples implements SampleSource {
    readonly waveform: WaveformModel;
    readonly pyramid: SamplePyramid;

    constructor(values: WaveformValues) {
        this.waveform = initValuesAccesor(values);
        // Needs the model from the step before.
        this.pyramid = SamplePyramid.build(this.waveform);
    }

    /**
     * As this is no promise, ShownSamples keeps the answer within the same call of get.
     */
    columns(range: ColumnRange): Float64Array {
        return readColumns(this.waveform, this.pyramid, range);
    }

    samples(from: number, to: number): Float64Array {
        return readSamples(this.waveform, from, to);
    }

    dots(area: DotArea): Uint8Array {
        return countDots(this.waveform, area);
    }
}
