/*
 * Computes one measurement over an interval of one or more waveforms and decides where that
 * happens. A function with a script runs in this page on copied samples; a built-in one goes to
 * the main process if all its sources have a place there, and otherwise works on the page's own
 * samples. Both ways within the page end in carryOut, which hands the function a task and reads
 * the result from it. Failures reject the promise, while too many samples or an incomplete chart
 * come back as a text in place of the result.
 */
import { mainProcess } from '../../../platform/browser/messages/main-process.ts';
import { MEASURE, type MeasurementRequest } from '../../common/measurements/measurement-request.ts';
import { BUILT_IN_FUNCTIONS, type MeasurementFunctionDescriptor } from '../../common/measurements/measurement-functions.ts';
import type { MeasurementFunctionScript, MeasurementInput, MeasurementResult, MeasurementTask } from '../../common/measurements/measurement-task.ts';
import { type MeasuredResult, unpackResult } from '../../common/measurements/packed-result.ts';
import { withoutLogarithm } from '../../common/samples/samples-service.ts';
import { LocalSamples } from '../lines/local-samples.ts';
import type { ChartWaveform } from '../stack/line-controller.ts';

/** Samples that a page takes for the code of extensions, and how many at a time. */
const MOST_SAMPLES = 10_000_000;
const PIECE = 100_000;

/** The samples that all inputs have in an interval. */
export interface MeasuredRange {
    xStartValue: number;
    /**
     * Counted from the start of the waveform. At 1000 samples per second, index 10 belongs to the
     * start value 0.01.
     */
    xStartIndex: number;
    xNumSamples: number;
}

/** Measures where the samples are: long ones in a thread of the main process, those of this page here. */
export async function runMeasurement({ id: functionId, script }: MeasurementFunctionDescriptor, range: MeasuredRange, waveforms: readonly ChartWaveform[], parameters: Record<string, unknown>): Promise<MeasuredResult> {
    if (script) return runScript(script, range, waveforms, parameters);
    const remote = waveforms.flatMap(({ source, samplingRate, valueUnit }) => (source.place ? [{ place: withoutLogarithm(source.place), samplingRate, valueUnit }] : []));
    // One source without a place is enough to keep the whole measurement here, because a request
    // names all its inputs by place.
    if (remote.length < waveforms.length) return measureHere(functionId, range, waveforms, parameters);
    const request: MeasurementRequest = { functionId, ...range, parameters, inputs: remote };
    const response = await mainProcess.fetch(MEASURE, { method: 'POST', headers: { 'content-type': 'application/json' }, body: JSON.stringify(request) });
    // An error status doesn't make fetch reject, so the body's text is turned into the error here.
    if (!response.ok) throw new Error(await response.text());
    return unpackResult(await response.arrayBuffer());
}

function measureHere(functionId: string, range: MeasuredRange, waveforms: readonly ChartWaveform[], parameters: Record<string, unknown>): MeasuredResult {
    const inputs = waveforms.map(({ source, samplingRate, valueUnit }): MeasurementInput => {
        // The built-in functions run synchronously on values in memory, so a source that has to be
        // read first can't join in.
        if (!(source instanceof LocalSamples)) throw new Error('These samples cannot be measured together');
        const { values, value } = source.waveform;
        return { values, samplingRate, valueUnit, getSampleValueAtIndex: value };
    });
    const { measure } = BUILT_IN_FUNCTIONS.find(({ id }) => id === functionId)!;
    return carryOut(measure, range, inputs, parameters);
}

function carryOut(measure: MeasurementFunctionScript, range: MeasuredRange, inputs: MeasurementInput[], parameters: Record<string, unknown>): MeasuredResult {
    // Functions of one input find its samples on the task itself and an empty inputs list; with
    // several, the first is on the task as well as in the list.
    const task: MeasurementTask = { ...range, parameters, ...inputs[0]!, inputs: inputs.length > 1 ? inputs : [] };
    measure(task);
    return { result: task.result, resultUnit: task.resultUnit };
}

/** Runs the code of an extension, for which the samples come into this page. */
async function runScript(script: MeasurementFunctionScript, range: MeasuredRange, waveforms: readonly ChartWaveform[], parameters: Record<string, unknown>): Promise<MeasuredResult> {
    const { xStartIndex, xNumSamples } = range;
    // All inputs count together: two of 5,000,000 samples still pass, one sample more in each
    // doesn't. The check comes before anything is read.
    if (xNumSamples * waveforms.length > MOST_SAMPLES) return { result: 'Too many samples. Use the X-axis ruler to reduce input samples.' };
    const inputs = await Promise.all(
        waveforms.map(async ({ source, samplingRate, valueUnit }): Promise<MeasurementInput> => {
            const read = (start: number, end: number) => source.values?.(start, end) ?? source.samples(start, end);
            const values = new Float64Array(xNumSamples);
            // Pieces of one input are read one after the other. For 249,990 samples from index 10
            // they are 10 to 100,010, 100,010 to 200,010 and 200,010 to 250,000, ends excluded,
            // stored at 0, 100,000 and 200,000.
            for (let from = 0; from < xNumSamples; from += PIECE)
                values.set(await read(xStartIndex + from, xStartIndex + Math.min(from + PIECE, xNumSamples)), from);
            // The copy begins at xStartIndex, but scripts pass indexes of the whole waveform. With
            // a start of 10, index 10 reads values[0], and index 9 gives NaN.
            return { values, samplingRate, valueUnit, getSampleValueAtIndex: index => values[index - xStartIndex] ?? NaN };
        })
    );
    const { result, resultUnit } = carryOut(script, range, inputs, parameters);
    return { result: describeLack(result) ?? result, resultUnit };
}

const CHART_FIELDS = ['data', 'samplingRate', 'xAxes', 'yAxes'] as const;

/** Who writes such a function reads in place of the chart what it needs. */
function describeLack(result: MeasurementResult): string | undefined {
    // Numbers and texts pass unchecked; an object is taken for a chart.
    if (typeof result !== 'object' || result === null) return undefined;
    const missing = CHART_FIELDS.filter(name => result[name] === undefined);
    return missing.length > 0 ? `The measurement gave a chart without ${missing.map(name => `"${name}"`).join(' and ')}.` : undefined;
}
