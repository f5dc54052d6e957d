/*
 * Exercises measuring with functions that extensions bring, once by calling runMeasurement
 * directly and once through registry, model and controller together. Both tests measure synthetic
 * waveforms held in LocalSamples, and the main process is replaced by an empty object, so a
 * measurement that tried to fetch from there would fail. The second test registers functions in
 * state that outlives it and takes them out again at its end.
 */
import { expect, test, vi } from 'vitest';
import type { MeasurementFunctionScript } from '../../common/measurements/measurement-task.ts';
import { WaveformFormat } from '../../common/samples/waveform-formats.ts';
import { LocalSamples } from '../lines/local-samples.ts';
import { readFunctions } from './extension-functions.ts';
import { measurementFunctions, registerMeasurementFunctions } from './measurement-registry.ts';
import { MeasurementsController } from './measurements-controller.ts';
import { MeasurementsModel } from './measurements-model.ts';
import { runMeasurement } from './run-measurement.ts';

vi.mock('../../../platform/browser/messages/main-process.ts', () => ({ mainProcess: {} }));
vi.mock('../../../platform/browser/extensions/extensions.ts', () => ({ extensions: new Map() }));

/**
 * More than two pieces of 100,000 samples, so the copy made for a script has to be put together
 * from three reads.
 */
const LENGTH = 250_000;

const waveform = (valueAt: (index: number) => number) => {
    const values = Float64Array.from({ length: LENGTH }, (_, index) => valueAt(index));
    return { source: new LocalSamples({ format: WaveformFormat.NUMBER_ARRAY, values, offset: 0, scale: 1 }), length: LENGTH, samplingRate: 1000, valueUnit: 'voltage' };
};

test("an extension's function reads the measured samples of every input", async () => {
    const script: MeasurementFunctionScript = task => {
        const { xStartIndex, xNumSamples, inputs, parameters } = task;
        let sum = 0;
        // Indexes count from the start of the waveform, not of the measured range, so the loop
        // runs from 10 to 249,999.
        for (let i = xStartIndex; i < xStartIndex + xNumSamples; i++) sum += inputs[0]!.getSampleValueAtIndex(i) - inputs[1]!.getSampleValueAtIndex(i);
        task.result = sum * parameters['factor'];
        task.resultUnit = 'power';
    };
    const range = { xStartValue: 0.01, xStartIndex: 10, xNumSamples: LENGTH - 10 };
    const result = await runMeasurement({ id: 'difference', name: 'Difference', arity: 2, script }, range, [waveform(index => index), waveform(index => index - 2)], { factor: 0.5 });
    // The inputs differ by 2 at each index: 249,990 samples sum to 499,980, and the factor 0.5
    // makes 249,990 of that.
    expect(result).toEqual({ result: LENGTH - 10, resultUnit: 'power' });
});

test('a function of an extension takes the place of no built-in one, and when it fails the others measure all the same', async () => {
    vi.spyOn(console, 'error').mockReturnValue();
    const fail = () => {
        throw new Error('boom');
    };
    const remove = registerMeasurementFunctions(readFunctions('stranger', [{ id: 'min', name: 'Not the minimum', script: fail }, { id: 'broken', name: 'Broken', script: fail }]));
    // Without a script, min is still the built-in function; the extension's would carry fail.
    expect([measurementFunctions.get('min')!.script, measurementFunctions.has('broken')]).toEqual([undefined, true]);
    const line = { getWaveformModel: () => waveform(index => index + 7), label: 'U' };
    const charts = { lineControllers: [line], chartControllers: [{}], xAxisController: { from: 0, to: 1 } };
    // With broken in front, a refresh that stopped at the first failure would leave min without a
    // result.
    const model = new MeasurementsModel({ measurements: ['broken', 'min'].map(id => ({ measurementId: id, measurementFunctionId: id })) });
    const controller = new MeasurementsController(charts as never, model);
    await expect(controller.refreshResults()).rejects.toThrow('Broken: boom');
    // index + 7 is smallest at index 0, hence 7.
    expect(controller.measurements.map(({ result }) => result?.result)).toEqual([undefined, 7]);
    controller.destroy();
    remove();
});
