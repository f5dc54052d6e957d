/*
 * Computes signals, builds stacks of charts from them and registers these with the gallery as
 * named states. `createCharts` takes the samples of each signal from `record`, derives the range
 * of the Y axis from them, and joins axes, lines, rulers and measurements in one controller, which
 * `Stack` makes once and keeps. The two calculated results skip that path and go straight to
 * `GenericChart`. States share samples through `recorded`, but each stack has its own controllers,
 * options and models.
 */
import { useState } from 'react';
import { CELSIUS_UNIT, CURRENT_UNIT, FREQUENCY_UNIT, TIME_UNIT, VOLTAGE_UNIT } from '../../base/common/units.ts';
import type { Unit } from '../../base/common/unit.ts';
import { addToGallery } from '../../ui/browser/gallery/gallery.ts';
import { WaveformFormat } from '../common/samples/waveform-formats.ts';
import { type IAxisModel, newDynamicZoom, newFixedZoom } from './axes/axis-model.ts';
import { GenericChart } from './generic-chart.tsx';
import { LocalSamples } from './lines/local-samples.ts';
import { WaveformLineController } from './lines/waveform-line-controller.tsx';
import { MeasurementsModel } from './measurements/measurements-model.ts';
import { ViewOptions } from './options/view-options.ts';
import { RulersModel } from './rulers/rulers-model.ts';
import { ChartController } from './stack/chart-controller.ts';
import type { ChartBookmark, ChartMode } from './stack/chart-mode.ts';
import { ChartsController } from './stack/charts-controller.ts';
import { ChartsView } from './views/charts-view.tsx';

const LENGTH = 1_000_000;
/**
 * In seconds. With a million samples this makes a rate of 10 MHz, or 0.1 µs from one sample to the
 * next.
 */
const DURATION = 0.1;

interface Signal {
    label: string;
    unit: Unit;
    /**
     * Distances of the fixed lines on the Y axis. An empty list also keeps `record` from adding
     * noise, which would hide a movement as small as that of `STEADY`.
     */
    steps: number[];
    color: string;
    colorInverse: string;
    /** Milliseconds to a value. */
    valueAt(time: number): number;
    /** A single sample that stands out. */
    glitch?: { time: number; value: number };
}

const PULSES = [12, 32, 52, 72, 92];
/**
 * Each pulse is 2.5 ms longer than the one before: the first lasts 5 ms, the second ends at 39.5
 * ms, and the fifth would last until 107 ms, past the end of the recording. At 45.8 ms the signal
 * is therefore off, which leaves the glitch of the gate standing alone.
 */
const isOn = (time: number) => PULSES.some((start, index) => time >= start && time < start + 5 + index * 2.5);

const SIGNALS: Signal[] = [
    { label: 'Gate', unit: VOLTAGE_UNIT, steps: [0.1, 1], color: '#dd9f22', colorInverse: '#c28400', valueAt: time => (isOn(time) ? 3.3 : 0.06), glitch: { time: 45.8, value: 2.4 } },
    { label: 'Motor current', unit: CURRENT_UNIT, steps: [0.1, 0.5], color: '#ec6d9f', colorInverse: '#cc3b76', valueAt: time => 0.7 + 0.6 * Math.sin(time / 8) },
    { label: 'Supply', unit: VOLTAGE_UNIT, steps: [0.5, 2], color: '#38bcd5', colorInverse: '#1a9fb8', valueAt: time => 12 * (1 - Math.exp(-time / 4)) }
];

/** What instruments mostly record: a large value that hardly moves. */
const STEADY: Signal[] = [
    { label: 'Reference', unit: VOLTAGE_UNIT, steps: [], color: '#dd9f22', colorInverse: '#c28400', valueAt: time => 10.00025 + 0.00015 * Math.sin(time / 15) },
    { label: 'Room', unit: CELSIUS_UNIT, steps: [], color: '#ec6d9f', colorInverse: '#cc3b76', valueAt: time => 20.25 + 0.15 * Math.sin(time / 25) },
    { label: 'Clock', unit: FREQUENCY_UNIT, steps: [], color: '#38bcd5', colorInverse: '#1a9fb8', valueAt: time => 1e7 + 0.4 * Math.sin(time / 10) }
];

/**
 * Keyed by the signal object itself, so states that show the same signal share one array of 8 MB.
 * Entries stay as long as the module does.
 */
const recorded = new Map<Signal, LocalSamples>();

function record(signal: Signal): LocalSamples {
    const known = recorded.get(signal);
    if (known) return known;
    const values = new Float64Array(LENGTH);
    for (let i = 0; i < LENGTH; i++) {
        // `valueAt` takes milliseconds while `DURATION` is in seconds: sample 500,000 is asked for
        // at 50 ms.
        const value = signal.valueAt((i / LENGTH) * DURATION * 1000);
        // What is off has no noise: its line lies on the lower edge of the plot.
        values[i] = value + (value > 0.1 && signal.steps.length > 0 ? 0.02 * Math.sin(i * 12.9898) : 0);
    }
    // Comes after the loop, which would overwrite it. 45.8 ms gives index 458,000; the rounding
    // matters because a typed array ignores a write at an index that isn't whole.
    if (signal.glitch) values[Math.round((signal.glitch.time / 1000 / DURATION) * LENGTH)] = signal.glitch.value;
    const samples = new LocalSamples({ format: WaveformFormat.NUMBER_ARRAY, values, offset: 0, scale: 1 });
    recorded.set(signal, samples);
    return samples;
}

/**
 * `given` is spread last, so whatever it has replaces the defaults. The zooms are made on each
 * call, so that no two axes share their state.
 */
const axis = (given: Partial<IAxisModel> & Pick<IAxisModel, 'unit' | 'minValue' | 'maxValue'>): IAxisModel => ({
    label: '',
    color: '#eee',
    colorInverse: '#333',
    defaultFrom: given.minValue,
    defaultTo: given.maxValue,
    dynamic: newDynamicZoom(),
    fixed: newFixedZoom(),
    ...given
});

class GalleryCharts extends ChartsController {
    override get supportRulers() {
        return true;
    }
    override get bookmarks(): ChartBookmark[] {
        // In seconds, as the time axis is: the 45.8 ms at which the gate has its glitch.
        return [{ value: 0.0458, text: 'The glitch' }];
    }
    override get chartViewOptionsProps() {
        return { showRenderAlgorithm: true };
    }
}

function createCharts(mode: ChartMode, signals: Signal[], { rulers = {}, measurements = [] as string[], type = 'dynamic' as 'dynamic' | 'fixed' } = {}): ChartsController {
    const options = new ViewOptions();
    options.setAxesLinesType(type);
    options.setAxesLinesStepsX([0.001, 0.01]);
    // The index ties the steps to a chart, so it has to follow the same order as
    // `chartControllers` below.
    signals.forEach(({ steps }, index) => options.setAxesLinesStepsY(index, steps));
    // The axis ends at the last sample, not one step after it: 0.0999999 s instead of 0.1 s.
    const charts = new GalleryCharts(mode, axis({ unit: TIME_UNIT, minValue: 0, maxValue: ((LENGTH - 1) / LENGTH) * DURATION }), options);
    charts.chartControllers = signals.map(signal => {
        const { label, unit, color, colorInverse } = signal;
        const samples = record(signal);
        const { min, max } = samples.pyramid.summarize(0, LENGTH);
        // Added above only, so that the lowest value stays on the lower edge. The gate reaches
        // from 0.06 V to 3.32 V with its noise, which gives a margin of 0.163 V.
        const margin = 0.05 * (max - min);
        const chart = new ChartController(charts, label);
        chart.createYAxisController(axis({ unit, minValue: min, maxValue: max + margin, label, color, colorInverse }));
        const waveform = { source: samples, length: LENGTH, samplingRate: LENGTH / DURATION, valueUnit: unit.name };
        chart.lineControllers = [new WaveformLineController(chart, label, () => waveform)];
        return chart;
    });
    charts.createRulersController(new RulersModel(rulers));
    // The position serves as id, so a function listed twice still gives two distinct measurements.
    charts.createMeasurementsController(new MeasurementsModel({ measurements: measurements.map((measurementFunctionId, index) => ({ measurementId: String(index), measurementFunctionId })) }));
    return charts;
}

const Stack = ({ make, height = 640, ...view }: { make: () => ChartsController; height?: number; tabIndex?: number; sideDockAvailable?: boolean }) => {
    // `make` is a new function on each render of a state, but `useState` keeps the first result,
    // and with it what the user has zoomed or moved.
    const [charts] = useState(make);
    return (
        <div style={{ display: 'flex', height, border: '1px solid var(--border)' }}>
            <ChartsView chartsController={charts} {...view} />
        </div>
    );
};

/**
 * Values are 50 Hz apart, so 41 of them reach 2000 Hz. Every eighth drops to -80 dB, while the
 * others fall slowly, from -10.5 dB at the first to -29.5 dB at the 39th.
 */
const HARMONICS = { data: Float64Array.from({ length: 41 }, (_, h) => (h === 0 ? NaN : -10 - (h % 8 === 0 ? 70 : h / 2))), samplingRate: 1 / 50, xAxes: { unit: 'frequency' }, yAxes: { unit: 'decibel' } };
/**
 * The first value is NaN because the logarithm of 0 is infinite. The rest fall by 20 dB a decade,
 * less a repeatable 0 to 12 dB that roughens the line: bin 10 has -20 - 7 = -27 dB.
 */
const SPECTRUM = { data: Float64Array.from({ length: 50_000 }, (_, bin) => (bin === 0 ? NaN : -20 * Math.log10(bin) - (bin * 7919) % 13)), samplingRate: 1, xAxes: { unit: 'frequency', logarithmic: true }, yAxes: { unit: 'decibel' } };

// The browser tests look some of these states up by their titles, so a changed title has to be
// changed there as well.
addToGallery({
    title: 'Charts',
    states: {
        'Three signals of a million samples, with rulers and measurements': () => (
            <Stack make={() => createCharts('interactive', SIGNALS, { rulers: { xAxisRulersEnabled: true, x1: 0.03, x2: 0.07 }, measurements: ['frequency', 'max', 'peak-to-peak'] })} tabIndex={0} />
        ),
        'Signals that hardly move': () => (
            <Stack make={() => createCharts('interactive', STEADY, { rulers: { yAxisRulersEnabled: [true], y1: [10.0002], y2: [10.0003] }, measurements: ['min', 'max', 'average'] })} tabIndex={1} />
        ),
        'A preview': () => (
            <div style={{ width: 480 }}>
                <Stack make={() => createCharts('preview', SIGNALS.slice(0, 1))} height={186} />
            </div>
        ),
        'Fixed lines': () => <Stack make={() => createCharts('interactive', SIGNALS.slice(1, 2), { type: 'fixed' })} height={320} sideDockAvailable={false} />,
        'A calculated line': () => (
            <div style={{ display: 'flex', height: 240 }}>
                <GenericChart chart={HARMONICS} />
            </div>
        ),
        'A logarithmic axis': () => (
            <div style={{ display: 'flex', height: 240 }}>
                <GenericChart chart={SPECTRUM} />
            </div>
        )
    }
});
