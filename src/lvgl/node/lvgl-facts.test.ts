import { existsSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { eventsByVersion, LV_EVENT_CHECKED, LV_EVENT_UNCHECKED } from '../common/constants/events.ts';
import { earlierStyleNames } from '../common/constants/style-properties.ts';
import { LVGL_STYLE_PROP_CODES } from '../common/constants/style-property-codes.ts';
import { LVGL_CONSTANTS_ALL, LVGL_CONSTANTS_ALL_95 } from '../common/constants/enumerations.ts';
import { LVGL_FLAG_CODES, LVGL_FLAG_CODES_90, LVGL_PARTS_8, LVGL_PARTS_9, lvglStates, lvglStates_V9_5_0 } from '../common/constants/object-codes.ts';
import { LVGL_VERSIONS } from '../common/constants/versions.ts';
import { Theme } from '../common/theme/theme.ts';
import { readBuiltInFonts } from './testing/fonts.ts';

const file = join(process.cwd(), '../shared/data/lvgl.json');
const facts = existsSync(file) ? JSON.parse(readFileSync(file, 'utf8')) : undefined;
if (!facts) console.warn('Left out: ../shared/data/lvgl.json is not there to compare with.');

type Codes = { [name: string]: number };
const withPrefix = (prefix: string, codes: Codes) => Object.fromEntries(Object.entries(codes).map(([name, code]) => [prefix + name, code]));

test.skipIf(!facts).each(LVGL_VERSIONS)('the numbers of LVGL %s are those that it has itself', version => {
    const { objectFlags, stateCodes, partCodes, eventCodes, styleProperties, styleCatalog } = facts[version];
    expect(objectFlags).toMatchObject(withPrefix('LV_OBJ_FLAG_', version === '8.4.0' ? LVGL_FLAG_CODES : LVGL_FLAG_CODES_90));
    expect(stateCodes).toMatchObject(withPrefix('LV_STATE_', version === '9.5.0' ? lvglStates_V9_5_0 : lvglStates));
    const { CUSTOM1, ...parts } = version === '8.4.0' ? LVGL_PARTS_8 : LVGL_PARTS_9;
    expect(partCodes).toMatchObject(withPrefix('LV_PART_', parts));
    expect(partCodes.LV_PART_CUSTOM_FIRST).toBe(CUSTOM1);
    const { CHECKED, UNCHECKED, ...events } = eventsByVersion[version];
    expect([CHECKED!.code, UNCHECKED!.code]).toEqual([LV_EVENT_CHECKED, LV_EVENT_UNCHECKED]);
    expect(eventCodes).toMatchObject(withPrefix('LV_EVENT_', Object.fromEntries(Object.entries(events).map(([name, { code }]) => [name, code]))));

    const expected: Codes = {};
    const actual: Codes = {};
    for (const constant of Object.values<string>(styleCatalog)) {
        const earlier = Object.entries(earlierStyleNames)
            .find(([, name]) => `LV_STYLE_${name.toUpperCase()}` === constant)?.[0]
            .toUpperCase();
        expected[constant] = styleProperties[constant].code;
        actual[constant] = (LVGL_STYLE_PROP_CODES[constant] ?? LVGL_STYLE_PROP_CODES[`LV_STYLE_${earlier}`])?.[version] ?? 0;
    }
    expect(actual).toEqual(expected);
});

test('the preview knows 104 constants, of which 9.5.0 changes the states', () => {
    expect(Object.keys(LVGL_CONSTANTS_ALL)).toHaveLength(104);
    const changed = Object.keys(LVGL_CONSTANTS_ALL).filter(name => LVGL_CONSTANTS_ALL[name] !== LVGL_CONSTANTS_ALL_95[name]);
    expect(changed).toEqual(['LV_STATE_CHECKED', 'LV_STATE_DISABLED', 'LV_STATE_FOCUSED', 'LV_STATE_FOCUS_KEY', 'LV_STATE_PRESSED']);
});

/** Names of the facts for what the theme has under the present name. */
const names: { [name: string]: string } = { ...earlierStyleNames, color_filter_dsc: 'recolor', color_filter_opa: 'recolor_opa' };
const sizes = [
    ['smallChanges', 320, 240],
    ['', 480, 320],
    ['largeChanges', 800, 480]
] as const;

test.skipIf(!facts).each(LVGL_VERSIONS)('the theme of LVGL %s gives the colours and distances that it gives itself', version => {
    const { medium, ...changes } = facts[version].theme;
    const fonts = readBuiltInFonts();
    for (const [change, width, height] of sizes) {
        for (const isDark of change ? [false] : [false, true]) {
            const theme = new Theme(version, isDark, fonts.default, { width, height });
            for (const widget of Object.keys(medium)) {
                const expected: { [selector: string]: number } = {};
                const actual: { [selector: string]: number } = {};
                const changed = changes[isDark ? 'darkChanges' : change]?.[widget] ?? {};
                for (const selector of new Set([...Object.keys(medium[widget]), ...Object.keys(changed)])) {
                    for (const [name, value] of Object.entries({ ...medium[widget][selector], ...changed[selector] })) {
                        const plain = typeof value === 'string' && value.startsWith('#') ? parseInt(value.slice(1), 16) : value;
                        if (typeof plain === 'number') expected[`${selector} ${names[name] ?? name}`] = plain;
                    }
                }
                for (const { selector, values } of theme.describe(widget)) {
                    for (const [name, value] of Object.entries(values)) if (`${selector} ${name}` in expected) actual[`${selector} ${name}`] = value as number;
                }
                expect(actual, `${widget} ${width} ${isDark}`).toEqual(expected);
            }
        }
    }
});
