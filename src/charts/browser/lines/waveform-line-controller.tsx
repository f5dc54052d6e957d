/*
 * Ties a waveform, read through a callback, to the drawing of its line and to the search for the
 * value nearest to a point. From the waveform it derives a ShownSamples and a DotsPicture, which
 * MobX keeps while they are observed and makes anew when what the callback observes changes. Both
 * announce new data through onChange, which raises revision, and whoever has read it through
 * readShown or dotsPicture runs again.
 */
import { computed, makeObservable, observable, runInAction } from 'mobx';
import type { ReactNode } from 'react';
import type { Point } from '../../../base/common/geometry.ts';
import type { SampleSource } from '../../common/samples/sample-source.ts';
import type { ChartController } from '../stack/chart-controller.ts';
import { type ChartWaveform, LineController } from '../stack/line-controller.ts';
import { DotsPicture } from './dots-picture.ts';
import { LocalSamples } from './local-samples.ts';
import { toPixelColumns } from './pixel-columns.ts';
import { type ShownRange, ShownSamples } from './shown-samples.ts';
import { WaveformLineView } from './waveform-line-view.tsx';

/** How a line differs from its y axis. */
export interface LineLook {
    label?: string | undefined;
    /** For a dark ground, and for a light one. */
    color?: string | undefined;
    colorInverse?: string | undefined;
}

/** The line of a waveform with any number of samples. */
export class WaveformLineController extends LineController {
    /** Counts up when better samples have come. */
    private revision = 0;

    constructor(
        chartController: ChartController,
        id: string,
        /** Read again at every change of what it observes; nothing until the samples are known. */
        private readonly readWaveform: () => ChartWaveform | undefined,
        private readonly look: LineLook = {}
    ) {
        super(chartController, id);
        // The private names must be listed in the type argument, as makeObservable otherwise
        // accepts public ones only.
        makeObservable<this, 'revision' | 'shownSamples' | 'dots'>(this, { revision: observable, shownSamples: computed, dots: computed });
    }

    override getWaveformModel(): ChartWaveform | undefined {
        return this.readWaveform();
    }

    override get label(): string {
        // Only a missing label falls back to the inherited one; an empty one stands.
        return this.look.label ?? super.label;
    }

    override get yMin(): number {
        return this.yAxisController.axisModel.minValue;
    }

    override get yMax(): number {
        return this.yAxisController.axisModel.maxValue;
    }

    override render(): ReactNode {
        return <WaveformLineView waveformLineController={this} {...this.look} />;
    }

    /** What there is of the range. Whoever observes it is told when better has come. */
    readShown(range: ShownRange): ReturnType<ShownSamples['get']> {
        // New samples change the inside of the same ShownSamples, which MobX doesn't notice.
        // Reading the counter makes the observer depend on them.
        void this.revision;
        return this.shownSamples?.get(range) ?? { others: [] };
    }

    /** The samples that the plot shows. */
    get shownRange(): ShownRange {
        const { from, scale, distancePx } = this.xAxisController;
        const samplingRate = this.readWaveform()?.samplingRate ?? 1;
        // The axis counts in its own unit, the range in samples: with 1000 samples per unit and 50
        // pixels per unit, a pixel holds 20 samples, and an axis from 2 starts at sample 2000.
        return { from: from * samplingRate, samplesPerPixel: samplingRate / scale, pixels: Math.floor(distancePx) };
    }

    /** Of many samples in one column, the smallest or the largest. */
    override getNearestValuePoint(point: Point): Point | undefined {
        const waveform = this.readWaveform();
        if (!waveform) return undefined;
        const { xAxisController, yAxisController } = this;
        const { samplingRate, length, source } = waveform;
        const time = xAxisController.pxToValue(point.x);
        // The column reaches half a pixel to each side of the point. Rounding outwards takes in
        // samples at its edges.
        const first = Math.floor(xAxisController.pxToValue(point.x - 0.5) * samplingRate);
        const last = Math.ceil(xAxisController.pxToValue(point.x + 0.5) * samplingRate);
        if (last - first > 1) {
            const { min, max } = source instanceof LocalSamples ? source.pyramid.summarize(Math.max(first, 0), Math.min(last + 1, length)) : this.columnAt(point.x);
            // Also false for NaN, so a column without samples gives no point.
            if (!(min <= max)) return undefined;
            const pointed = yAxisController.pxToValue(point.y);
            // Pointing at 3 between 0 and 10 gives 0, as 3 is less than 7; the middle goes to the
            // largest. The time stays that of the point.
            return { x: time, y: pointed - min < max - pointed ? min : max };
        }
        // Here samples are so far apart that the nearest one is taken, and the result has the
        // sample's own time.
        const index = Math.round(time * samplingRate);
        const value = index >= 0 && index < length ? this.sampleAt(source, index) : NaN;
        return Number.isNaN(value) ? undefined : { x: index / samplingRate, y: value };
    }

    private columnAt(x: number): { min: number; max: number } {
        const { min, max } = toPixelColumns(this.readShown(this.shownRange), this.shownRange);
        // At the right edge of 200 pixels, x can be 200, but the last column is 199.
        const column = Math.min(Math.round(x), min.length - 1);
        return { min: min[column]!, max: max[column]! };
    }

    private sampleAt(source: SampleSource, index: number): number {
        if (source instanceof LocalSamples) return source.waveform.value(index);
        const shown = this.readShown(this.shownRange);
        // Only columns with one field hold single samples; a summary of several can't tell the
        // value at an index. Until single samples have come, or outside of them, the result is
        // NaN.
        const samples = 'exact' in shown ? shown.exact : shown.others.find(({ fields }) => fields === 1);
        return samples?.fields === 1 ? (samples.numbers[index - samples.first] ?? NaN) : NaN;
    }

    /**
     * Called once an answer has come, outside of any action, so the change of the observable gets
     * its own.
     */
    private readonly onChange = (): void => runInAction(() => void this.revision++);

    private get shownSamples(): ShownSamples | undefined {
        const waveform = this.readWaveform();
        // A new object starts without earlier answers, so it must last from one drawing to the
        // next; as a computed value it does so while observed. An empty waveform gets none, and
        // readShown then gives an empty list.
        return waveform?.length ? new ShownSamples(waveform.source, waveform.length, this.onChange) : undefined;
    }

    /** For those who want to see every sample. */
    get dotsPicture(): DotsPicture | undefined {
        void this.revision;
        return this.dots;
    }

    /**
     * Kept apart from dotsPicture, so that a new revision leads to another painting but not to
     * another DotsPicture, which would lose its picture.
     */
    private get dots(): DotsPicture | undefined {
        const waveform = this.readWaveform();
        return waveform && new DotsPicture(waveform.source, this.onChange);
    }
}
