/*
 * Puts functions on the global object that time our own chart and uPlot in the same place.
 * `showOwn` and `showOther` replace what the page shows and keep the chart in a variable, which
 * the functions for panning and the cursor then use, so one of them has to run before. The clock
 * stops when pixels can be read or an element is there, not when a call returns. All of them
 * answer milliseconds.
 */
import { observable, runInAction } from 'mobx';
import { createRoot } from 'react-dom/client';
import uPlot from 'uplot';
import { TIME_UNIT, VOLTAGE_UNIT } from '../../src/base/common/units.ts';
import { type IAxisModel, newDynamicZoom, newFixedZoom } from '../../src/charts/browser/axes/axis-model.ts';
import { RemoteSamples } from '../../src/charts/browser/lines/remote-samples.ts';
import { WaveformLineController } from '../../src/charts/browser/lines/waveform-line-controller.tsx';
import { setGlobalViewOption } from '../../src/charts/browser/options/global-view-options.ts';
import { ViewOptions } from '../../src/charts/browser/options/view-options.ts';
import { ChartController } from '../../src/charts/browser/stack/chart-controller.ts';
import type { ChartWaveform } from '../../src/charts/browser/stack/line-controller.ts';
import { ChartsController } from '../../src/charts/browser/stack/charts-controller.ts';
import { ChartsView } from '../../src/charts/browser/views/charts-view.tsx';
import { WaveformFormat } from '../../src/charts/common/samples/waveform-formats.ts';
import '../../src/ui/browser/theme/base.css';

const WIDTH = 1200;
const HEIGHT = 500;
const SAMPLING_RATE = 1_000_000;

// Set before any chart is made, so that a zoom does not run on as an animation into the measured
// steps.
setGlobalViewOption('enableZoomAnimations', false);

const frame = () => new Promise(requestAnimationFrame);

/** Lets the page do what waits, without the pause that timers make. */
const turn = () =>
    new Promise(done => {
        const { port1, port2 } = new MessageChannel();
        port1.onmessage = done;
        port2.postMessage(null);
    });

/** Commands of a canvas are carried out when its pixels are asked for. */
const finish = (canvas: HTMLCanvasElement) => canvas.getContext('2d')!.getImageData(0, 0, 1, 1);

/**
 * A canvas that nobody has sized is 300 pixels wide, so a wider one was set up by the chart. Then
 * one column in the middle is read over the full height: any byte other than 0 means that
 * something was drawn there.
 */
const isDrawn = (canvas: HTMLCanvasElement | null): canvas is HTMLCanvasElement =>
    canvas !== null && canvas.width > 300 && canvas.getContext('2d')!.getImageData(canvas.width >> 1, 0, 1, canvas.height).data.some(value => value !== 0);

/**
 * Replaces all that the body holds, so the chart shown before is gone from the page and both kinds
 * get the same size.
 */
function place(): HTMLElement {
    const element = document.createElement('div');
    Object.assign(element.style, { display: 'flex', width: `${WIDTH}px`, height: `${HEIGHT}px` });
    document.body.replaceChildren(element);
    return element;
}

const axis = (given: Pick<IAxisModel, 'unit' | 'maxValue'>): IAxisModel => ({
    ...given,
    minValue: 0,
    defaultFrom: 0,
    defaultTo: given.maxValue,
    label: '',
    color: '#dd9f22',
    colorInverse: '#c28400',
    dynamic: newDynamicZoom(),
    fixed: newFixedZoom()
});

let charts: ChartsController;
/**
 * Asked for anew each time, because React puts the canvas there some time after `render`.
 */
const lineCanvas = () => document.querySelector<HTMLCanvasElement>('.chart-line');

/** Asks for the samples and shows them, as the history does: the chart is made while they come. Answers how long it took until they were seen. */
async function showOwn(address: string): Promise<number> {
    const root = createRoot(place());
    const start = performance.now();
    // The address begins with the number of samples: `1000000/…` gives 1,000,000.
    const length = Number(address.split('/')[0]);
    // With `deep: false` MobX keeps the waveform as it is instead of making its contents
    // observable.
    const waveform = observable.box<ChartWaveform | undefined>(undefined, { deep: false });
    const opening = RemoteSamples.open({ kind: 'bench', address, description: { format: WaveformFormat.RIGOL_BYTE, offset: 0, scale: 1 } });
    // The last sample stands at `length - 1`: a million samples at this rate end at 0.999999 s.
    charts = new ChartsController('interactive', axis({ unit: TIME_UNIT, maxValue: (length - 1) / SAMPLING_RATE }), new ViewOptions());
    const chart = new ChartController(charts, 'bench');
    chart.createYAxisController(axis({ unit: VOLTAGE_UNIT, maxValue: 255 }));
    chart.lineControllers = [new WaveformLineController(chart, 'line', () => waveform.get())];
    charts.chartControllers = [chart];
    root.render(<ChartsView chartsController={charts} sideDockAvailable={false} />);
    // The request has been under way since before the chart was built, so only what is left of it
    // is waited for here.
    const { source } = await opening;
    // The line controller reads the box through its function, so setting it is what brings the
    // samples into the chart that is already there.
    runInAction(() => waveform.set({ source, length, samplingRate: SAMPLING_RATE, valueUnit: 'voltage' }));
    while (!isDrawn(lineCanvas())) await turn();
    return performance.now() - start;
}

let plot: uPlot;
let data: [Float64Array, Float64Array] | undefined;

/** The same samples, which are here already. */
async function showOther(length: number): Promise<number> {
    // Made before the clock starts and kept for later calls, so the length of the first call holds
    // for this page. Sample 16,384 is 12 + 1 = 13: a quick pattern below 97 on a level that
    // changes every 16,384 samples.
    data ??= [Float64Array.from({ length }, (_, i) => i / SAMPLING_RATE), Float64Array.from({ length }, (_, i) => (i * 31) % 97 + ((i >> 14) % 100))];
    const target = place();
    const start = performance.now();
    plot = new uPlot({ width: WIDTH, height: HEIGHT, scales: { x: { time: false } }, legend: { show: false }, series: [{}, { stroke: '#c28400' }] }, data as never, target);
    // uPlot draws in a microtask, which has to run before the pixels are asked for.
    await Promise.resolve();
    finish(plot.ctx.canvas);
    return performance.now() - start;
}

/**
 * Sorts a copy. Of an even number it takes the upper of the two in the middle: of 40 values the
 * 21st.
 */
const median = (values: number[]) => values.toSorted((a, b) => a - b)[values.length >> 1]!;

/** Moves what is shown by a few pixels, again and again. Answers the median of one step, with this part in view. */
async function panOwn(part: number): Promise<number> {
    const { maxValue, distancePx } = charts.xAxisController;
    // Begins at a fifth of the whole: a part of 0.1 shows 20 % to 30 %. The frames after it let
    // this zoom finish outside the clock.
    charts.xAxisController.zoom(maxValue * 0.2, maxValue * (0.2 + part));
    for (let wait = 0; wait < 5; wait++) await frame();
    const times: number[] = [];
    for (let step = 0; step < 40; step++) {
        const start = performance.now();
        // A step is 1/400 of the width, about 3 pixels of 1,200.
        charts.xAxisController.panByDistanceInPx(distancePx / 400);
        // The labels are drawn a moment later.
        for (let tick = 0; tick < 5; tick++) await Promise.resolve();
        finish(lineCanvas()!);
        times.push(performance.now() - start);
        // Gives the browser a frame between the steps, outside the measured time.
        await frame();
    }
    return median(times);
}

async function panOther(part: number): Promise<number> {
    const end = data![0].at(-1)!;
    const times: number[] = [];
    for (let step = 0; step < 10; step++) {
        // Moves by 1/400 of the visible part, as `panOwn` does. Step 0 also changes the zoom, but
        // one value of ten hardly touches the median.
        const min = end * (0.2 + (part * step) / 400);
        const start = performance.now();
        plot.setScale('x', { min, max: min + end * part });
        await Promise.resolve();
        finish(plot.ctx.canvas);
        times.push(performance.now() - start);
        await frame();
    }
    return median(times);
}

/** The pointer comes over a chart that shows single samples at one of its ends. Answers how long it took until the cursor stood there. */
async function moveCursor(atEnd: boolean): Promise<number> {
    const axis = charts.xAxisController;
    // A hundred samples, or 0.0001 s, at the very start or the very end of the axis.
    const shown = 100 / SAMPLING_RATE;
    axis.zoom(atEnd ? axis.maxValue - shown : 0, atEnd ? axis.maxValue : shown);
    for (let wait = 0; wait < 5; wait++) await frame();
    const box = document.querySelector('.chart-plot')!.getBoundingClientRect();
    const times: number[] = [];
    for (let move = 0; move < 40; move++) {
        // Takes the pointer away first. A popover left from the move before would end the wait
        // below at once.
        document.querySelector('.chart')!.dispatchEvent(new PointerEvent('pointerleave'));
        await frame();
        const start = performance.now();
        // Goes 20 pixels further each time, from 100 to 880 beside the left edge. It bubbles, so
        // that listeners further up in the document get it too.
        const place = { clientX: box.left + 100 + 20 * move, clientY: box.top + 100, bubbles: true };
        document.querySelector('.chart')!.dispatchEvent(new PointerEvent('pointermove', place));
        while (!document.querySelector('.chart-popover')) await turn();
        times.push(performance.now() - start);
    }
    return median(times);
}

// What a module declares is not visible outside, so the functions are made global to be called by
// name.
Object.assign(globalThis, { showOwn, showOther, panOwn, panOther, moveCursor });
