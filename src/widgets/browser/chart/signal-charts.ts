/*
 * Keeps the charts of a widget alive while its samples change. SignalCharts.show hands each new
 * signal to the ShownSignal at the same index, and axes and lines read from that object, so they
 * follow without being rebuilt. The time axis reads its length and rate from SignalCharts itself,
 * which takes both from the signal that lasts longest. A change in the number of signals builds
 * the charts anew.
 */
import { makeObservable, observableRef, runInAction } from 'mobx';
import { objectEqual } from '../../../base/common/objects.ts';
import { TIME_UNIT } from '../../../base/common/units.ts';
import { LocalSamples } from '../../../charts/browser/lines/local-samples.ts';
import { WaveformLineController } from '../../../charts/browser/lines/waveform-line-controller.tsx';
import { ViewOptions } from '../../../charts/browser/options/view-options.ts';
import { ChartController } from '../../../charts/browser/stack/chart-controller.ts';
import { ChartsController } from '../../../charts/browser/stack/charts-controller.ts';
import type { ChartWaveform } from '../../../charts/browser/stack/line-controller.ts';
import { WaveformAxisModel, WaveformTimeAxisModel } from '../../../history/browser/charts/waveform-axes.ts';
import type { WaveformDefinition } from '../../../history/common/waveform-definition.ts';
import type { Signal } from './chart-signals.ts';

/** One line. Its samples may be replaced while it is shown: the zoom stays. */
class ShownSignal {
    readonly yDivision = undefined;
    private signal: Signal;
    private samples: LocalSamples;

    constructor(signal: Signal) {
        this.signal = signal;
        this.samples = readSamples(signal);
        makeObservable<this, 'signal' | 'samples'>(this, { signal: observableRef, samples: observableRef });
    }

    /**
     * Samples are compared by identity: an array that was changed in place counts as the same,
     * while an equal copy is read again. The caller wraps this in an action, so observers see
     * signal and samples change together.
     */
    show(signal: Signal): void {
        const { values, definition } = this.signal;
        if (values === signal.values && objectEqual(definition, signal.definition)) return;
        this.signal = signal;
        this.samples = readSamples(signal);
    }

    get waveformDefinition(): WaveformDefinition {
        return this.signal.definition;
    }

    get range(): { min: number; max: number } {
        const { min, max } = this.samples.pyramid.summarize(0, this.length);
        // The comparison is also false for NaN, so a range without usable limits becomes 0 to 0.
        return min <= max ? { min, max } : { min: 0, max: 0 };
    }

    get length(): number {
        return this.samples.waveform.length;
    }

    get waveform(): ChartWaveform {
        const { samplingRate, unitName } = this.signal.definition;
        return { source: this.samples, length: this.length, samplingRate, valueUnit: unitName };
    }
}

const readSamples = ({ values, definition: { format, offset, scale } }: Signal) => new LocalSamples({ format, offset, scale, values });

/** The charts of a widget, one for each signal, over one time axis. */
export class SignalCharts {
    readonly controller: ChartsController;
    private shown: ShownSignal[] = [];

    constructor(isInteractive: boolean) {
        makeObservable<this, 'shown'>(this, { shown: observableRef });
        // The fields, xAxisUnit below included, are set before this body runs, so the axis finds a
        // length of 0 and a rate of 1.
        const time = new WaveformTimeAxisModel(this);
        this.controller = new ChartsController(isInteractive ? 'interactive' : 'preview', time, new ViewOptions());
        time.chartsController = this.controller;
    }

    readonly xAxisUnit = TIME_UNIT;

    private get longest(): ShownSignal | undefined {
        // Compares durations, not counts: 500 samples at 100 per second last 5 s and win over 1000
        // at 1000 per second, which last 1 s. Of equals the first stays.
        const duration = ({ length, waveformDefinition }: ShownSignal) => length / waveformDefinition.samplingRate;
        return this.shown.reduce<ShownSignal | undefined>((longest, each) => (longest && duration(longest) >= duration(each) ? longest : each), undefined);
    }

    get length(): number {
        return this.longest?.length ?? 0;
    }

    get samplingRate(): number {
        return this.longest?.waveformDefinition.samplingRate ?? 1;
    }

    show(signals: readonly Signal[]): void {
        runInAction(() => {
            // The same count keeps the controllers, and the zoom with them; signals are matched by
            // index alone.
            if (signals.length === this.shown.length) return this.shown.forEach((shown, index) => shown.show(signals[index]!));
            this.shown = signals.map(signal => new ShownSignal(signal));
            this.controller.chartControllers = this.shown.map((signal, index) => {
                const chart = new ChartController(this.controller, String(index));
                chart.createYAxisController(new WaveformAxisModel(signal));
                // A function, so that the line reads the present waveform after show has replaced
                // the samples.
                chart.lineControllers = [new WaveformLineController(chart, 'line', () => signal.waveform)];
                return chart;
            });
        });
    }
}
