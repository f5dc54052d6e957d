/*
 * Checks colours from their text through the models to the bits of a device. Expected values are
 * exact where channels are rounded to whole numbers, and approximate only for hues.
 */
import { expect, test } from 'vitest';
import { hslToRgb, hsvToRgb, rgbToHsl, rgbToHsv } from './color-models.ts';
import { HTML_COLOR_NAMES } from './color-names.ts';
import { addAlphaToColor, lighten, parseColorString } from './colors.ts';
import { strToColor16, strToColor32, to16bitsColor } from './device-colors.ts';
import { isDark, isLight, mostReadable } from './readable-colors.ts';

test.each([
    ['#ABC', 170, 187, 204, 1],
    ['abc', 170, 187, 204, 1],
    ['#aabbcc', 170, 187, 204, 1],
    ['0xAABBCC', 170, 187, 204, 1],
    ['#AABBCC80', 170, 187, 204, 128 / 255],
    ['0XAABBCC80', 170, 187, 204, 128 / 255],
    ['abc8', 170, 187, 204, 136 / 255],
    ['rgb(300, 0, 0)', 255, 0, 0, 1],
    ['rgba(10, 20, 30, 1.5)', 10, 20, 30, 1],
    ['RGB( 1 , 2 , 3 )', 1, 2, 3, 1],
    ['rgb (1,2,3,.25)', 1, 2, 3, 0.25],
    ['hsl(120, 100%, 50%)', 0, 255, 0, 1],
    ['hsla(300, 50%, 25.5%, 0.5)', 98, 33, 98, 0.5],
    ['hsl(0, 200%, 50%)', 255, 0, 0, 1],
    ['Transparent', 0, 0, 0, 0],
    [' red ', 255, 0, 0, 1],
    ['RebeccaPurple', 102, 51, 153, 1]
])('%s is a colour', (text, r, g, b, a) => {
    expect(parseColorString(text)).toEqual({ r, g, b, a });
});

// Every plain object inherits "constructor", so a bare lookup among the colour names would find
// something there.
test.each(['', '#12345', '#1234567', '0xabc', 'rgba(300, -1, 0)', 'rgb(10%, 0, 0)', 'hsl(120, 100, 50)', 'hsl(., 9%, 9%)', 'reddish', 'constructor', undefined, 255])(
    '%s is none',
    text => expect(parseColorString(text)).toBeNull()
);

test('the colour models lead back to the same colour', () => {
    for (const [r, g, b] of [...Object.values(HTML_COLOR_NAMES), [1, 2, 3], [254, 255, 253]] as [number, number, number][]) {
        const hsl = rgbToHsl(r, g, b);
        const hsv = rgbToHsv(r, g, b);
        expect(hslToRgb(hsl.h, hsl.s, hsl.l)).toEqual({ r, g, b });
        expect(hsvToRgb(hsv.h, hsv.s, hsv.v)).toEqual({ r, g, b });
    }
    expect(rgbToHsv(0, 128, 255)).toEqual({ h: expect.closeTo(209.88, 2), s: 1, v: 1 });
    // Red is the largest channel, so the hue starts as -128 / 255 * 60 = -30.12 and is brought
    // into the circle by adding 360.
    expect(rgbToHsl(255, 0, 128)).toEqual({ h: expect.closeTo(329.88, 2), s: 1, l: 0.5 });
    expect(hsvToRgb(360, 1, 1)).toEqual({ r: 255, g: 0, b: 0 });
});

test('colours are changed', () => {
    expect(addAlphaToColor('#ff8000', 0.5)).toBe('rgba(255, 128, 0, 0.5)');
    // JavaScript writes so small a number as "1e-7"; the resulting text must still parse.
    expect(parseColorString(addAlphaToColor('red', 1e-7))).toEqual({ r: 255, g: 0, b: 0, a: 0 });
    // Lightness rises from about 0.25 to 0.55, while hue and saturation stay.
    expect(lighten('#800000')).toBe('#ff1a1a');
});

test('text stays readable', () => {
    expect(['#ffffff', '#ffff00', '#00ff00', '#808080'].every(isLight)).toBe(true);
    expect(['#000000', '#0000ff', '#8b0000', '#606060'].every(isDark)).toBe(true);
    expect(mostReadable('#fff5c2', ['#fff', '#333'])).toBe('#333');
    expect(mostReadable('#004CA3', ['#fff', '#333'])).toBe('#fff');
});

test('devices get the bits that they show', () => {
    // Red and blue keep their upper five bits, green its upper six. In #080408 one lowest bit of
    // each is left: 0x0800 + 0x0020 + 0x0001.
    expect(['#ff0000', '#00ff00', '#0000ff', 'white', '#080408'].map(strToColor16)).toEqual([0xf800, 0x07e0, 0x001f, 0xffff, 0x0821]);
    expect([strToColor32('#123456'), strToColor32('transparent')]).toEqual([0xff123456, 0]);
    expect([strToColor16('none'), strToColor32(undefined)]).toEqual([NaN, NaN]);
    // The kept bits are spread over 0 to 255 again: 0x56 keeps 10 of 31, which becomes 82, or
    // 0x52.
    expect(['white', '#123456', 'transparent', 'none'].map(to16bitsColor)).toEqual(['#ffffff', '#103452', 'rgba(0, 0, 0, 0)', 'none']);
});
