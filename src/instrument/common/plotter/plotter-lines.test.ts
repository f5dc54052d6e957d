/*
 * Tests how plotter text becomes named values, how pieces of text become recordings, and which
 * points stay once a recording is full.
 */
import { expect, test } from 'vitest';
import { PlotterInput, plotterParseLine, type PlotterRecording } from './plotter-lines.ts';

// A field without a number is left out but still counts: after "abc", "4V" is Value 4. "a:b:c" has
// too many colons for a name, and "a" is no number.
test.each([
    ['temp:21.5,hum: 40', { temp: 21.5, hum: 40 }],
    ['1\t-2e3\tabc\t4V', { 'Value 1': 1, 'Value 2': -2000, 'Value 4': 4 }],
    ['a:b:c,7', { 'Value 2': 7 }],
    ['ready', {}]
])('"%s" has the values %o', (line, values) => expect(Object.fromEntries(plotterParseLine(line).map(({ name, value }) => [name, value]))).toEqual(values));

const rowsOf = (recording: PlotterRecording | undefined) => recording && [...new Float64Array(recording.data.buffer)];

// The line "5" is dropped as a possible remainder. "3" waits for ",4", so that point gets time
// 200; "x:2" still waits for its line end.
test('lines come in pieces, and others begin another recording', () => {
    const ended: PlotterRecording[] = [];
    const input = new PlotterInput(recording => ended.push(recording));
    expect(input.receive('5\n1,2\r\n3', 100)).toBe(true);
    expect(input.receive(',4\nnothing\n\n', 200)).toBe(true);
    expect(input.receive('x:1\rx:2', 300)).toBe(true);
    expect(ended.map(rowsOf)).toEqual([[100, 1, 2, 200, 3, 4]]);
    expect(input.recording!.variableNames).toEqual(['x']);
    expect(rowsOf(input.recording)).toEqual([300, 1]);
});

test('the newest points are kept', () => {
    const input = new PlotterInput(() => {});
    for (let start = 0; start < 35_000; start += 500) input.receive(Array.from({ length: 500 }, (_, index) => `${start + index}\n`).join(''), start);
    const { recording } = input;
    // One of 35,000 lines is dropped as the first; 10,000 points of two 8-byte numbers make
    // 160,000 bytes.
    expect([recording!.numPoints, recording!.totalNumPoints, recording!.dataLength]).toEqual([10_000, 34_999, 160_000]);
    const values = rowsOf(recording)!.filter((_, index) => index % 2 === 1);
    expect([values[0], values.at(-1)]).toEqual([25_000, 34_999]);
});
