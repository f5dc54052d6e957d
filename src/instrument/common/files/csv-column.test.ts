/*
 * Pins how `extractCsvSamples` turns the text of a CSV file into samples, a unit, a label and a
 * sampling rate, and which texts it turns down by returning undefined.
 */
import { expect, test } from 'vitest';
import { extractCsvSamples } from './csv-column.ts';

test('an exported waveform comes back with its unit and its sampling rate', () => {
    const samples = extractCsvSamples('Time, Ripple\n(ms),(mV)\n\n0,100\n0.002,-250.5\n0.004,?')!;
    // The bytes hold 64-bit floats in the base unit: 100 mV becomes 0.1. A value that can't be
    // read keeps its place as NaN.
    expect([...new Float64Array(samples.data.buffer)]).toEqual([0.1, -0.2505, NaN]);
    expect(samples).toMatchObject({ unitName: 'volt', label: 'Ripple' });
    expect(samples.samplingRate).toBeCloseTo(0.5);
});

test('so does one that was written with decimal commas', () => {
    // With decimal commas the columns are parted by semicolons, though the two header lines keep
    // their commas.
    const samples = extractCsvSamples('Time,Gain\n(ms),(DB)\n\n0;1,5\n0,000003;2,5\n')!;
    expect([[...new Float64Array(samples.data.buffer)], samples.unitName]).toEqual([[1.5, 2.5], 'decibel']);
    expect(samples.samplingRate).toBeCloseTo(1000 / 3);
});

test.each([
    ['seconds', 'Time,U\n(s),(V)\n\n0,1\n0.0000226757369614512,2'],
    ['the thousandths of an older file', 'Time,U\n(ms),(V)\n\n0,1\n0.0000000226757369614512,2']
])('its sampling rate comes from %s, without digits that come from calculating', (_times, text) => {
    // Exact on purpose: dividing 1 by the written step leaves stray digits, which `toBeCloseTo`
    // would let pass.
    expect(extractCsvSamples(text)!.samplingRate).toBe(44_100);
});

// In turn: a single row, which gives no step; a first column that isn't the time; a time that
// can't be read; two equal times, a step of zero.
test.each(['Time,U\n(s),(V)\n\n0,1', 'U,Time\n(s),(V)\n\n0,1\n1,2', 'Time,U\n(s),(V)\n\n0,1\n?,2', 'Time,U\n(s),(V)\n\n0,1\n0,2'])('%j is none', text => {
    expect(extractCsvSamples(text)).toBeUndefined();
});
