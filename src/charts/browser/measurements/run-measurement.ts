import { MEASURE, type MeasurementRequest } from '../../common/measurements/measurement-request.ts';
import { BUILT_IN_FUNCTIONS } from '../../common/measurements/measurement-functions.ts';
import type { MeasurementInput, MeasurementTask } from '../../common/measurements/measurement-task.ts';
import { type MeasuredResult, unpackResult } from '../../common/measurements/packed-result.ts';
import { LocalSamples } from '../lines/local-samples.ts';
import type { ChartWaveform } from '../stack/line-controller.ts';

/** The samples that all inputs have in an interval. */
export interface MeasuredRange {
    xStartValue: number;
    xStartIndex: number;
    xNumSamples: number;
}

/** Measures where the samples are: long ones in a thread of the main process, those of this page here. */
export async function runMeasurement(functionId: string, range: MeasuredRange, waveforms: readonly ChartWaveform[], parameters: Record<string, unknown>): Promise<MeasuredResult> {
    const remote = waveforms.flatMap(({ source, samplingRate, valueUnit }) => (source.place ? [{ place: source.place, samplingRate, valueUnit }] : []));
    if (remote.length < waveforms.length) return measureHere(functionId, range, waveforms, parameters);
    const request: MeasurementRequest = { functionId, ...range, parameters, inputs: remote };
    const response = await fetch(MEASURE, { method: 'POST', headers: { 'content-type': 'application/json' }, body: JSON.stringify(request) });
    if (!response.ok) throw new Error(await response.text());
    return unpackResult(await response.arrayBuffer());
}

function measureHere(functionId: string, range: MeasuredRange, waveforms: readonly ChartWaveform[], parameters: Record<string, unknown>): MeasuredResult {
    const inputs = waveforms.map(({ source, samplingRate, valueUnit }): MeasurementInput => {
        if (!(source instanceof LocalSamples)) throw new Error('These samples cannot be measured together');
        const { values, value } = source.waveform;
        return { values, samplingRate, valueUnit, getSampleValueAtIndex: value };
    });
    const task: MeasurementTask = { ...range, parameters, ...inputs[0]!, inputs: inputs.length > 1 ? inputs : [] };
    BUILT_IN_FUNCTIONS.find(({ id }) => id === functionId)?.measure(task);
    return { result: task.result, resultUnit: task.resultUnit };
}
