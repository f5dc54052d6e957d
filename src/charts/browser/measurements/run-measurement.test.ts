import { expect, test, vi } from 'vitest';
import type { MeasurementFunctionScript } from '../../common/measurements/measurement-task.ts';
import { WaveformFormat } from '../../common/samples/waveform-formats.ts';
import { LocalSamples } from '../lines/local-samples.ts';
import { runMeasurement } from './run-measurement.ts';

vi.mock('../../../platform/browser/messages/main-process.ts', () => ({ mainProcess: {} }));

const LENGTH = 250_000;

const waveform = (valueAt: (index: number) => number) => {
    const values = Float64Array.from({ length: LENGTH }, (_, index) => valueAt(index));
    return { source: new LocalSamples({ format: WaveformFormat.NUMBER_ARRAY, values, offset: 0, scale: 1 }), length: LENGTH, samplingRate: 1000, valueUnit: 'voltage' };
};

test("an extension's function reads the measured samples of every input", async () => {
    const script: MeasurementFunctionScript = task => {
        const { xStartIndex, xNumSamples, inputs, parameters } = task;
        let sum = 0;
        for (let i = xStartIndex; i < xStartIndex + xNumSamples; i++) sum += inputs[0]!.getSampleValueAtIndex(i) - inputs[1]!.getSampleValueAtIndex(i);
        task.result = sum * parameters['factor'];
        task.resultUnit = 'power';
    };
    const range = { xStartValue: 0.01, xStartIndex: 10, xNumSamples: LENGTH - 10 };
    const result = await runMeasurement({ id: 'difference', name: 'Difference', arity: 2, script }, range, [waveform(index => index), waveform(index => index - 2)], { factor: 0.5 });
    expect(result).toEqual({ result: LENGTH - 10, resultUnit: 'power' });
});
