/*
 * Draws glyphs, texts, borders, rectangles and pictures on small surfaces and compares rows of
 * pixels, written as runs: a colour with its count, or a bare count where nothing was drawn. The
 * drawing calls take colours and project from settings made beforehand, so these are put back
 * before each test.
 */
import { beforeEach, expect, test } from 'vitest';
import { blockFont, describeColumn, describeRow, drawnStyle } from '../testing/drawing.ts';
import type { DrawnFont } from './drawn.ts';
import { drawBackground, drawBitmap, drawGlyph, drawText, fillRect, fillRoundedRect, measureStr, setBackColor, setColor, setProject } from './qel-gui-draw.ts';
import { Surface } from './surface.ts';

beforeEach(() => {
    setProject(undefined);
    setColor('#ffffff');
    setBackColor('#000000');
});

const fontOf = (bpp: number, width: number, pixels: number[], height = 1): DrawnFont => ({
    ascent: height,
    height,
    bpp,
    // The same glyph for any encoding. Its pen step of 7 differs from the widths in use, so a test
    // can tell the two apart.
    getGlyph: () => ({ x: 0, y: 0, width, height, dx: 7, pixels })
});

// Values are scaled to the full range: 5 of 15 and 1 of 3 both give 0x55. The last two pixels lie
// outside of the glyph and stay empty, even on a black ground.
test.each([
    ['4 bits', 4, [0xf0, 0x50], '#000000', 'ffffff×1 000000×1 555555×1 ×2'],
    ['2 bits', 2, [0b01110000], '#000000', '555555×1 ffffff×1 000000×1 ×2'],
    ['1 bit', 1, [0b10100000], '#000000', 'ffffff×1 000000×1 ffffff×1 ×2'],
    ['8 bits, which let the ground through', 8, [255, 0, 255], '#000000', 'ffffff×1 ×1 ffffff×1 ×2'],
    ['1 bit on a transparent ground', 1, [0b10100000], 'transparent', 'ffffff×1 ×1 ffffff×1 ×2']
])('a glyph with %s a pixel', (_, bpp, pixels, ground, expected) => {
    const surface = new Surface(5, 1);
    setBackColor(ground);
    expect(drawGlyph(surface, 0, 0, 65, fontOf(bpp, 3, pixels))).toBe(7);
    expect(describeRow(surface, 0)).toBe(expected);
});

test('each row of a glyph begins with a byte of its own', () => {
    const surface = new Surface(9, 2);
    // Nine pixels of one bit need two bytes a row. The lit bit is in the second byte for row 0 and
    // in the first for row 1.
    drawGlyph(surface, 0, 0, 65, fontOf(1, 9, [0, 0x80, 0x80, 0], 2));
    expect([describeRow(surface, 0), describeRow(surface, 1)]).toEqual(['000000×8 ffffff×1', 'ffffff×1 000000×8']);
});

// The "?" adds nothing, so the width is 5 + 6 = 11. A limit of 0 means none, and a limit of 8 is
// itself the answer, though it falls within the second glyph.
test.each([
    [0, 11],
    [8, 8],
    [11, 11]
])('a text of 11 pixels with the limit %i has %i', (limit, width) => {
    expect(measureStr('ab?', blockFont({ a: 5, b: 6 }), limit)).toBe(width);
});

// Widths go top, right, bottom, left, and the answer names the last pixels inside: x2 = 20 - 2 - 1
// = 17. With round corners the widest side, 4, counts for all: x2 = 20 - 4 - 1 = 15.
test.each([
    ['of each side', '0', { x1: 4, y1: 1, x2: 17, y2: 6 }, /^0000ff×4 ffffff×14 0000ff×2$/],
    ['with round corners, as wide everywhere', '2', { x1: 4, y1: 4, x2: 15, y2: 5 }, /^0000ff×4 ffffff×12 0000ff×4$/]
])('borders %s', (_, radius, inner, row) => {
    const surface = new Surface(20, 10);
    expect(drawBackground(surface, 0, 0, 20, 10, drawnStyle({ border: '1 2 3 4', radius }), true)).toEqual(inner);
    expect(describeRow(surface, 4)).toMatch(row);
});

// The text is 4 + 2 = 6 pixels wide. To the right, one pixel stays free: 20 - 1 - 6 = 13. In 5
// pixels that start becomes -2, so 4 pixels remain in sight, while a centred text starts at 0.
test.each([
    ['left', '4', 20, '×4 000000×6 ×10'],
    ['right', '0', 20, '×13 000000×6 ×1'],
    ['center', '4', 20, '×7 000000×6 ×7'],
    // The next ones are wider than their place.
    ['center', '0', 5, '000000×6 ×14'],
    ['right', '0', 5, '000000×4 ×16']
])('a text to the %s with a padding of %s in %i pixels', (alignHorizontal, padding, width, expected) => {
    const surface = new Surface(20, 4);
    const style = drawnStyle({ alignHorizontal, padding, font: blockFont({ A: 4, '°': 2 }) });
    // The doubled backslash hands over the escape as plain characters, which drawing has to turn
    // into the degree sign.
    drawText(surface, 'A\\u00B0', 0, 0, width, 4, style, false, undefined, true);
    expect(describeRow(surface, 2)).toBe(expected);
});

test('the opacity of a style is that of its ground, not of its text', () => {
    const surface = new Surface(6, 4);
    drawText(surface, 'A', 0, 0, 6, 4, drawnStyle({ opacity: 128, font: blockFont({ A: 2 }) }), false);
    expect([0, 2].map(x => surface.getPixel(x, 0) >>> 24)).toEqual([128, 255]);
});

test('colours are those that the display can show', () => {
    const surface = new Surface(1, 1);
    setProject({ toColorBpp: () => '#080808' });
    setColor('#0a0b0c');
    // Both corners belong to the rectangle, so equal ones paint a single pixel.
    fillRect(surface, 0, 0, 0, 0);
    expect(describeRow(surface, 0)).toBe('080808×1');
});

test('a border stays inside its corners, and its round edges are smooth', () => {
    const surface = new Surface(16, 16);
    fillRoundedRect(surface, 1, 1, 14, 14, 2, 4);
    expect(describeRow(surface, 7)).toBe('×1 ffffff×2 000000×10 ffffff×2 ×1');
    expect(describeColumn(surface, 7)).toBe('×1 ffffff×2 000000×10 ffffff×2 ×1');
    // Along the top row the corner of radius 4 goes from empty to more and more covered.
    const opacities = [1, 2, 3].map(x => surface.getPixel(x, 1) >>> 24);
    expect(opacities[0]).toBe(0);
    expect(opacities[2]).toBeGreaterThan(opacities[1]!);
    expect(opacities[1]).toBeGreaterThan(0);
});

test('a part of a surface has its own corner, and nothing is drawn outside of it', () => {
    const surface = new Surface(8, 3);
    // The inner part starts at 2 + 1 = 3 and asks for 9 pixels, but ends with the outer one at 2 +
    // 4 = 6.
    const inner = surface.part(2, 1, 4, 1).part(1, 0, 9, 9);
    fillRect(inner, -5, -5, 20, 20);
    expect([0, 1, 2].map(y => describeRow(surface, y))).toEqual(['×8', '×3 ffffff×3 ×2', '×8']);
});

test('a picture in another size is mixed from its pixels', () => {
    const surface = new Surface(6, 2);
    const data = Uint8Array.from([255, 0, 0, 255, 0, 0, 0, 0]);
    drawBitmap(surface, { width: 2, height: 1, data }, 0, 0, 4, 2);
    // What is transparent has no colour to mix.
    expect(describeRow(surface, 1)).toBe('ff0000×3 ×3');
    // Pixels 1 and 2 lie between the two sources and take 3/4 and 1/4 of the opacity. The red
    // stays full, since colours are weighted by opacity.
    expect([0, 1, 2].map(x => surface.getPixel(x, 1) >>> 24)).toEqual([255, 191, 64]);
});
