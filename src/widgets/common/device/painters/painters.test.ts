/*
 * Checks the painters on small surfaces by reading back pixels, and the layout helpers by the
 * numbers they return. Colours are chosen so that each area shows up as a run in a described row
 * or column, written as colour×count, with the colour left out where nothing was painted. Fonts
 * are made of solid blocks with known widths, so every expected position can be worked out by
 * hand. Most tests are tables, where each row gives a case, its input and the expected outcome.
 */
import { expect, test } from 'vitest';
import { setProject } from '../../../../pages/common/device-drawing/qel-gui-draw.ts';
import { Surface } from '../../../../pages/common/device-drawing/surface.ts';
import { blockFont, describeColumn, describeRow, drawnStyle } from '../../../../pages/common/testing/drawing.ts';
import { paintBarGraph } from './bar-graph.ts';
import { paintBitmap } from './bitmap.ts';
import { getButtonPlaces } from './button-group.ts';
import { DisplayOption, selectPart } from './display-data.ts';
import { paintLineChart } from './line-chart.ts';
import { paintMultilineText } from './multiline-text.ts';
import { getThumb } from './scroll-bar.ts';
import { getRoundTicks, getStep, getTicks } from './ticks.ts';

// Runs once, before any test, because the drawing module holds the project between calls; the
// painters here work from ready-made styles and need none.
setProject(undefined);

test.each([
    ['12.345 V', ['12.345 V', '12', '.345 V', '.345', 'V', '12.345']],
    ['-5 mA', ['-5 mA', '-5', 'mA', '.00', 'mA', '-5']],
    ['{voltage}', ['{voltage}', '', '{voltage}', '.00', '{voltage}', '']]
])('the parts of %j', (text, parts) => {
    // The order here is that of the expected lists above. A text without a fraction gives .00 as
    // its fraction, and one without a number, like {voltage}, counts wholly as unit. Trimming
    // leaves the spaces around a part out of the comparison.
    const { All, Integer, FractionAndUnit, Fraction, Unit, IntegerAndFraction } = DisplayOption;
    expect([All, Integer, FractionAndUnit, Fraction, Unit, IntegerAndFraction].map(option => selectPart(text, option).trim())).toEqual(parts);
});

/** The first column of each line that has something in it, and where the line ends. Letters are 4 pixels wide, spaces 2. */
function breakText(text: string, width: number, height = 100, style = {}, indents = { firstLineIndent: 0, hangingIndent: 0 }): string[] {
    // Paints the text, then scans the surface from the top. Each row of pixels is reduced to its
    // first and last black column, and a row is recorded only when that differs from the last one
    // recorded. So a text line appears once, with its topmost row after the @, but two successive
    // lines of equal extent would appear as one.
    const surface = new Surface(width, height);
    const font = { ...blockFont({ a: 4, b: 4, c: 4, ' ': 2 }, 5), height: 10 };
    paintMultilineText(surface, { text, style: drawnStyle({ font, alignHorizontal: 'left', alignVertical: 'top', ...style }), ...indents });
    const lines: string[] = [];
    for (let y = 0; y < height; y++) {
        const black = Array.from({ length: width }, (_, x) => x).filter(x => surface.getPixel(x, y) === 0xff000000);
        const line = black.length ? `${black[0]}-${black.at(-1)}` : '';
        if (line && line !== lines.at(-1)?.split('@')[0]) lines.push(`${line}@${y}`);
    }
    return lines;
}

// The widths add up from the font: aa bb takes 4+4+2+4+4 = 18 pixels, so it fits in 18 and breaks
// in 17, where the second line starts at the hanging indent of 3. The \\n is a backslash and a
// letter n in the text, not a newline character. The word of nine letters needs 36 pixels, more
// than the 20 there are, and ends the output.
test.each([
    ['words that just fit', 'aa bb', 18, {}, {}, ['0-17@0']],
    ['one pixel less', 'aa bb', 17, {}, { hangingIndent: 3 }, ['0-7@0', '3-10@9']],
    ['many spaces count as one', '  aa   bb  ', 40, {}, {}, ['0-17@0']],
    ['the first line has its own indent', 'a\\nbb', 40, {}, { firstLineIndent: 10 }, ['10-13@0', '0-7@10']],
    ['an empty line', 'a\\n\\nbb', 40, {}, {}, ['0-3@0', '0-7@20']],
    ['to the right edge', 'a', 40, { alignHorizontal: 'right' }, {}, ['36-39@0']],
    ['at the bottom', 'a', 40, { alignVertical: 'bottom' }, {}, ['0-3@90']],
    ['nothing follows a word that is too wide', 'a bbbbbbbbb c', 20, {}, {}, ['0-3@0']]
])('a text in lines: %s', (_, text, width, style, indents, expected) => {
    expect(breakText(text, width, 100, style, { firstLineIndent: 0, hangingIndent: 0, ...indents })).toEqual(expected);
});

// Expected runs add up to the surface of 64 × 32. At the right, 53 + 10 + 1 leaves one free column
// behind the picture, and at the bottom 21 + 10 + 1 leaves one free row. The picture of 100 × 50
// exceeds the surface and covers all of it.
test.each([
    ['right', 'bottom', 10, 10, '×53 ff0000×10 ×1', '×21 ff0000×10 ×1'],
    ['center', 'center', 10, 10, '×27 ff0000×10 ×27', '×11 ff0000×10 ×11'],
    ['center', 'center', 100, 50, 'ff0000×64', 'ff0000×32']
])('a picture to the %s and %s of %i × %i', (alignHorizontal, alignVertical, width, height, row, column) => {
    const surface = new Surface(64, 32);
    // Four bytes make a pixel; the first and the last are 255, which gives opaque red.
    const data = Uint8Array.from({ length: width * height * 4 }, (_, at) => (at % 4 === 0 || at % 4 === 3 ? 255 : 0));
    paintBitmap(surface, { style: drawnStyle({ alignHorizontal, alignVertical }), bitmap: { width, height, data } });
    // Row 25 misses the small centred picture, which lies in rows 11 to 20, and column 30 misses
    // the right one, in columns 53 to 62. Those cases expect an empty line instead of the value in
    // the table.
    expect([describeRow(surface, 25), describeColumn(surface, 30)]).toEqual([alignVertical === 'center' && height === 10 ? '×64' : row, alignHorizontal === 'right' ? '×32' : column]);
});

// In a row the last button takes the pixel that 100 / 3 leaves over, so no gap remains at the end.
// In a column the buttons stay square, 30 × 30, and stand 33 pixels apart.
test('buttons fill a row, or stand in a column', () => {
    const describe = (width: number, height: number) => getButtonPlaces(width, height, 3).map(({ x, y, width, height }) => `${x},${y} ${width}×${height}`);
    expect(describe(100, 30)).toEqual(['0,0 33×30', '33,0 33×30', '66,0 34×30']);
    expect(describe(30, 100)).toEqual(['0,1 30×30', '0,34 30×30', '0,67 30×30']);
});

// A third of 90 pixels gives a bar of 30. Seen from the left or top, the line falls on the first
// pixel after the bar; from the right or bottom it covers the bar's outermost pixel, which leaves
// 29. Without an orientation the bar rises from the bottom.
test.each([
    ['left-right', 90, 30, '0000ff×30 ff0000×1 ffffff×59'],
    ['right-left', 90, 30, 'ffffff×60 ff0000×1 0000ff×29'],
    ['top-bottom', 30, 90, '0000ff×30 ff0000×1 ffffff×59'],
    ['bottom-top', 30, 90, 'ffffff×60 ff0000×1 0000ff×29'],
    [undefined, 30, 90, 'ffffff×60 ff0000×1 0000ff×29']
])('a bar %s', (orientation, width, height, expected) => {
    const surface = new Surface(width, height);
    const [style, line] = [drawnStyle({ color: '#0000ff' }), drawnStyle({ color: '#ff0000' })];
    const part = 1 / 3;
    paintBarGraph(surface, { orientation, value: part, line1: part, line2: part, style, textStyle: style, line1Style: line, line2Style: line });
    expect(width > height ? describeRow(surface, 5) : describeColumn(surface, 5)).toBe(expected);
});

// The bar takes 30 of 90 pixels. The 20 pixels of a fit in the 60 behind it; the 70 of b don't, so
// that text goes inside the bar and is cut off at its end.
test.each([
    ['behind the bar', 'a', '0000ff×30 000000×20 ffffff×40'],
    ['in the bar', 'b', '000000×30 ffffff×60']
])('the value of a bar is written %s', (_, text, expected) => {
    const surface = new Surface(90, 10);
    const style = drawnStyle({ color: '#0000ff' });
    const textStyle = drawnStyle({ font: blockFont({ a: 20, b: 70 }, 10) });
    const lines = { line1: 0, line2: 0, line1Style: textStyle, line2Style: textStyle };
    paintBarGraph(surface, { orientation: 'left-right', value: 1 / 3, text, style, textStyle, ...lines });
    // Both lines stand at 0 and are black, so they cover the first pixel of the bar; the
    // replacement takes that pixel out of the comparison.
    expect(describeRow(surface, 5).replace('000000×1 0000ff×29', '0000ff×30')).toBe(expected);
});

// In the second case one item of 1000 would get 0.2 pixels of the track, so the button's 24 is
// used instead.
test.each([
    ['a part of the track', { numItems: 100, position: 25, itemsPerPage: 20 }, { start: 50, length: 40 }],
    ['never shorter than a button', { numItems: 1000, position: 250, itemsPerPage: 1 }, { start: 50, length: 24 }]
])('the thumb of a scroll bar is %s', (_, state, expected) => {
    expect(getThumb(state, 200, 24)).toEqual(expected);
});

// Ticks count from the minimum and needn't be multiples of the step: from 3 in steps of 2 they end
// at 9, since 11 is past the maximum.
test.each([
    [0, 100, '0 20 40 60 80 100'],
    [0, 1, '0 0.2 0.4 0.6 0.8 1'],
    [3, 10, '3 5 7 9']
])('a gauge from %i to %i has its ticks at %s', (min, max, expected) => {
    expect(getTicks(min, max, getStep(max - min, 6)).join(' ')).toBe(expected);
});

// Here the ticks are multiples of the step. A range of 8.17 in 4 parts gives about 2.04, which is
// rounded up to 5, and 5 is the only multiple between 1.03 and 9.2.
test('an axis is marked at round values', () => {
    expect(getRoundTicks({ from: 1.03, to: 9.2 }, 4).join(' ')).toBe('5');
    expect(getRoundTicks({ from: -0.03, to: 0.05 }, 6).join(' ')).toBe('-0.02 0 0.02 0.04');
});

test.each([
    ['a few seconds', 1100, 4900, [1100, 4900]],
    ['a minute', 0, 60_000, [0, 50_000]]
])('below a line chart stand the times of %s, each of them whole', (_, from, to, expected) => {
    const surface = new Surface(100, 40);
    const style = drawnStyle({ font: blockFont({ a: 4 }, 5), color: '#000000' });
    const written: number[] = [];
    paintLineChart(surface, {
        ...{ showLegend: false, showXAxis: true, showYAxis: false, showGrid: false, places: [from, to], lines: [], margin: { left: 0, right: 0, top: 0, bottom: 20 } },
        ...{ style, titleStyle: style, legendStyle: style, xAxisStyle: style, yAxisStyle: style, markerStyle: style },
        formatPlace: place => {
            written.push(place);
            return 'aaaaa';
        }
    });
    // The first call of the formatter is left out; the calls after it are for the times that get
    // written.
    expect(written.slice(1)).toEqual(expected);
    const ink = Array.from({ length: 100 }, (_, x) => x).filter(x => [24, 25, 26, 27].some(y => surface.getPixel(x, y) === 0xff000000));
    // Each label has five letters of 4 pixels. Two labels give 40 inked columns only if neither is
    // cut off at an edge and they don't overlap.
    expect(ink).toHaveLength(2 * 5 * 4);
});
