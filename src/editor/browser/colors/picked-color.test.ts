/*
 * Checks how a picked colour is written back, and how an adjustment is taken from a colour,
 * applied and converted. The cases share one project, whose single theme defines one named colour,
 * so that text can be parsed as a theme name too.
 */
import { expect, test } from 'vitest';
import { openPage } from '../../../pages/common/testing/open-page.ts';
import { ColorFormat } from '../../../assets/common/colors/color-format.ts';
import { adjust, adjustmentOf, baseOf, switchFormat, withHsv } from './picked-color.ts';

const { project } = openPage(
    {},
    { colors: [{ objID: 'c', name: 'accent' }], themes: [{ name: 'Light', colors: ['#102030'] }], projectType: 'firmware', general: { projectVersion: 'v3' } }
);
const parse = (text: string) => ColorFormat.parse(text, project);

// The HSV values are those of pure red. The 0x notation is kept, while both kinds of names turn
// into a number with a hash.
test.each([
    ['0xff8000', '0xff0000'],
    ['#FF8000', '#FF0000'],
    ['accent', '#FF0000'],
    ['red', '#FF0000']
])('%s becomes %s', (text, expected) => expect(withHsv(parse(text), { h: 0, s: 1, v: 1 }).toString()).toBe(expected));

test('an opacity does not darken the colour with which the picker starts', () => expect(parse('rgba(255, 0, 0, 0.5)').getHsv()).toEqual({ h: 0, s: 1, v: 1 }));

test('a colour is made lighter or darker, in either form of the level, and back', () => {
    const color = parse('darken(accent, 20%)');
    expect(adjustmentOf(color)).toEqual({ mode: 'darken', level: 20, format: 'percent' });
    expect(adjust(baseOf(color), { mode: 'none', level: 20, format: 'percent' }, project).toString()).toBe('accent');
    const lighter = { mode: 'lighten', level: 25, format: 'percent' } as const;
    expect(adjust(parse('#FF0000'), lighter, project).toString()).toBe('lighten(#FF0000, 25%)');
    expect(adjust(parse('#FF0000'), switchFormat(lighter), project).toString()).toBe('lighten(#FF0000, 64)');
    // 25% of 255 is 63.75, rounded to 64; back again, 64 / 255 is about 25.1%, rounded to 25.
    expect(switchFormat(switchFormat(lighter))).toEqual(lighter);
});
