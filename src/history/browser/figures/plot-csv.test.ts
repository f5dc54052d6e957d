/*
 * Checks the CSV text of a plot: titles with units, shared or separate places, and quoting.
 */
import { expect, test } from 'vitest';
import { formatPlotCsv } from './plot-csv.ts';

/**
 * The second trace has the same places, so it adds no column for them. Its null and its missing
 * third value both become empty cells.
 */
const data = [{ name: 'U', x: [0, 0.5, 1], y: [1, 2e-9, 3] }, { name: 'I', x: [0, 0.5, 1], y: [4, null] }];

test.each([
    [{ xaxis: { ticksuffix: 's' }, yaxis: { ticksuffix: 'V' } }, 's;U[V];I[V]'],
    [{}, 'x;U;I']
])('with the layout %o a plot becomes the table "%s"', (layout, title) => {
    expect(formatPlotCsv({ data, layout })).toBe(`${title}\n0;1;4\n0.5;2e-9;\n1;3;`);
});

test('a trace that stands at other places keeps them', () => {
    // The second trace is longer, so the first one's columns end in empty cells.
    const own = [{ name: 'U', x: [0, 1], y: [1, 2] }, { name: 'I', x: [5, 6, 7], y: [3, 4, 5] }];
    expect(formatPlotCsv({ data: own, layout: {} })).toBe('x;U;x;I\n0;1;5;3\n1;2;6;4\n;;7;5');
});

test('a name or a text with a semicolon stays in its column', () => {
    // Quotes inside a text are doubled.
    const texts = [{ name: 'I;x', x: ['a;b', 'say "c"'], y: [1, 2] }];
    expect(formatPlotCsv({ data: texts, layout: {} })).toBe('x;"I;x"\n"a;b";1\n"say ""c""";2');
});
