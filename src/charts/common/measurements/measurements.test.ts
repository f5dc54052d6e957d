/*
 * Runs the built-in functions by id on generated signals and checks their results, then sends
 * results through packing and back. Most signals are sines with a whole number of periods, so the
 * expected bin, frequency and strength can be worked out by hand.
 */
import { describe, expect, test } from 'vitest';
import { BUILT_IN_FUNCTIONS } from './measurement-functions.ts';
import type { ChartResult, MeasurementTask } from './measurement-task.ts';
import { packResult, unpackResult } from './packed-result.ts';

interface Options {
    samplingRate?: number;
    parameters?: Record<string, unknown>;
    second?: ArrayLike<number>;
    secondRate?: number;
}

/**
 * Returns the very task that the function wrote to, so tests can read both `result` and
 * `resultUnit`.
 */
function measure(id: string, samples: ArrayLike<number>, { samplingRate = 1000, parameters = {}, second, secondRate = samplingRate }: Options = {}): MeasurementTask {
    const input = (values: ArrayLike<number>, rate: number) => ({ values, samplingRate: rate, valueUnit: 'voltage', getSampleValueAtIndex: (i: number) => values[i]! });
    // As in a real task, the first input stands both in the list and in the task itself; functions
    // of one line get an empty list.
    const inputs = second ? [input(samples, samplingRate), input(second, secondRate)] : [];
    const task: MeasurementTask = { ...input(samples, samplingRate), xStartValue: 0, xStartIndex: 0, xNumSamples: samples.length, inputs, parameters };
    BUILT_IN_FUNCTIONS.find(each => each.id === id)!.measure(task);
    return task;
}

/**
 * With whole periods the end joins the beginning, so all power falls into the bin whose number is
 * `periods`.
 */
const sine = (length: number, periods: number) => Float64Array.from({ length }, (_, i) => Math.sin((2 * Math.PI * periods * i) / length));

describe('measurements', () => {
    // Negative samples would expose a maximum that starts at 0. The average is 6 / 3, as NaN isn't
    // counted either.
    test.each([
        ['min', [-3, -1, -2], -3],
        ['max', [-3, NaN, -2], -2],
        ['peak-to-peak', [-3, -1, -2], 2],
        ['average', [1, 2, NaN, 3], 2],
        ['min', [NaN], null]
    ])('%s of %j', (id, samples, expected) => {
        expect(measure(id, samples).result).toBe(expected);
    });

    test('frequency and period, also when the number of samples is no power of two', () => {
        expect(measure('frequency', sine(1000, 50))).toMatchObject({ result: 50, resultUnit: 'frequency' });
        // 1000 samples round down to 512 points, which give only 256 bins. Bin 450 is found
        // because the points are doubled.
        expect(measure('frequency', sine(1000, 450)).result).toBe(450);
        expect(measure('period', sine(1000, 50))).toMatchObject({ result: 0.02, resultUnit: 'time' });
        expect(measure('frequency', [NaN, ...sine(1000, 50)]).result).toMatch('invalid');
        expect(measure('frequency', new Float64Array(1000).fill(0.1)).result).toMatch('steady');
    });

    test.each([
        ['a slow signal', 30],
        ['one whose period is longer than any look into it', 3],
        ['a fast one, which would look slow if samples were left out', 1_100_000]
    ])('the frequency of three million samples of %s', (_, periods) => {
        // More than 2 ** 20 samples, so the slow signals are read about every 2.86 samples and the
        // fast one from its first part only. That part has bins 2.86 apart, hence the wide
        // tolerance.
        const length = 3_000_000;
        // The offset is far stronger than the wave and must not be taken for it.
        const samples = sine(length, periods).map(value => value + 20);
        expect(measure('frequency', samples, { samplingRate: length }).result).toBeCloseTo(periods, periods > 1000 ? -1 : 6);
    });

    test('a spectrum has its peak at the frequency of the signal', () => {
        const { data, samplingRate, xAxes, yAxes } = measure('fft', sine(1500, 30)).result as ChartResult;
        const peak = Array.from(data).indexOf(yAxes.maxValue!);
        expect([data.length, data[0], peak / samplingRate]).toEqual([512, NaN, 20]);
        expect(xAxes).toEqual({ unit: 'frequency', logarithmic: true });
        expect(yAxes.maxValue).toBeCloseTo(10 * Math.log10(0.25), 1);
    });

    test.each([1024, 1500, 2047])('a spectrum of %i samples shows no lines that are not in the signal', length => {
        // The second wave is 1000 times weaker, which is 60 decibels: -6.02 becomes -66.02.
        const strong = sine(length, 100).map((value, index) => 10_000_000 + value + 0.001 * Math.sin((2 * Math.PI * 211 * index) / length));
        const data = Array.from((measure('fft', strong).result as ChartResult).data);
        expect(data[100]).toBeCloseTo(-6.02, 2);
        expect(data[211]).toBeCloseTo(-66.02, 2);
        // All other bins rest at the lower limit of -110, and the NaN of bin 0 fails the
        // comparison.
        expect(data.filter(value => value > -110)).toHaveLength(2);
    });

    test('harmonics stand at multiples of the strongest frequency, as far as the spectrum goes', () => {
        // 64 samples have 32 bins, so of the many harmonics asked for only 7, 14, 21 and 28
        // remain, after entry 0.
        const { data, samplingRate, xAxes } = measure('fft', sine(64, 7), { parameters: { xAxis: 'harmonics', yAxis: 'linear', numHarmonics: 1e9 } }).result as ChartResult;
        expect([data.length, Math.round(data[1]! * 100), xAxes.logarithmic]).toEqual([5, 50, false]);
        expect(1 / samplingRate).toBeCloseTo((7 * 1000) / 64);
    });

    test('sum and difference need the same sampling rate', () => {
        const difference = measure('sub', [5, 6], { second: [1, 8], secondRate: 1000.0000000000001 }).result as ChartResult;
        expect([[...(difference.data as Float64Array)], difference.yAxes]).toEqual([[4, -2], { unit: 'voltage' }]);
        expect(measure('add', [5], { second: [1], secondRate: 7 }).result).toBe('Different sampling rate!');
    });
});

test('results keep every number on their way between processes', () => {
    const chart = { data: new Float64Array([0.1, NaN, -1e300]), samplingRate: 3, xAxes: { unit: 'time' }, yAxes: { unit: 'ohm' } };
    // 0 must not be lost as falsy, the sign takes two bytes but one character, and NaN can't be
    // written in JSON.
    for (const result of [0, 'Ω', null, chart]) {
        const packed = packResult({ result, resultUnit: 'time' });
        expect(unpackResult(packed.buffer as ArrayBuffer)).toEqual({ result, resultUnit: 'time' });
    }
});
