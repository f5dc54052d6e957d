import { existsSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { LVGL_VERSIONS } from '../../project/common/project/settings/lvgl-version.ts';
import { constantsOf } from '../common/constants/enumerations.ts';
import { eventsByVersion, LV_EVENT_CHECKED, LV_EVENT_UNCHECKED } from '../common/constants/events.ts';
import { earlierFunctionNames, hasFunction } from '../common/constants/function-names.ts';
import { earlierStyleNames, getStyleCode, styleCodes, type StyleName } from '../common/constants/style-properties.ts';
import { allCalls } from '../common/module/calls.ts';
import '../common/module/functions/index.ts';
import { Theme } from '../common/theme/theme.ts';
import { readBuiltInFonts } from './testing/fonts.ts';
import { readLvglHeader } from './testing/lvgl-header.ts';

type Codes = { [name: string]: number };
const names8 = new Map(Object.entries(earlierStyleNames).map(([earlier, name]) => [name, earlier]));

test.each(LVGL_VERSIONS)('numbers and functions are those that LVGL %s has itself', version => {
    const { numbers, functions, text } = readLvglHeader(version);
    const own = (codes: Codes) => Object.fromEntries(Object.keys(codes).flatMap(name => (numbers[name] === undefined ? [] : [[name, numbers[name]]])));

    const styles = Object.fromEntries((Object.keys(styleCodes) as StyleName[]).map(name => {
        const constant = `LV_STYLE_${(version === '8.4.0' && names8.get(name)) || name}`.toUpperCase();
        return [constant, getStyleCode(name, version)];
    }));
    // Version 8 gives some their numbers only when it starts.
    const isVariable = (name: string) => text.includes(` ${name};`);
    expect(styles).toEqual(Object.fromEntries(Object.entries(styles).map(([name, code]) => [name, numbers[name] ?? (isVariable(name) ? code : 0)])));

    const { CHECKED, UNCHECKED, ...events } = eventsByVersion[version];
    expect([CHECKED!.code, UNCHECKED!.code]).toEqual([LV_EVENT_CHECKED, LV_EVENT_UNCHECKED]);
    expect(Object.entries(events).map(([name, { code }]) => [name, code])).toEqual(Object.keys(events).map(name => [name, numbers[`LV_EVENT_${name}`]]));

    const constants = constantsOf(version);
    expect(constants).toMatchObject(own(constants));

    const known = [...allCalls.keys(), ...Object.keys(earlierFunctionNames)].filter(name => name.startsWith('lv_') && !/_style_/.test(name));
    const wrong = known.filter(name => hasFunction(version, name) !== functions.has(name));
    expect(wrong).toEqual([]);
});

const file = join(process.cwd(), '../shared/data/lvgl.json');
const facts = existsSync(file) ? JSON.parse(readFileSync(file, 'utf8')) : undefined;
if (!facts) console.warn('Left out: ../shared/data/lvgl.json is not there to compare with.');

/** Names of the facts for what the theme has under the present name. */
const names: { [name: string]: string } = { ...earlierStyleNames, color_filter_dsc: 'recolor', color_filter_opa: 'recolor_opa' };
const sizes = [
    ['smallChanges', 320, 240],
    ['', 480, 320],
    ['largeChanges', 800, 480]
] as const;

test.skipIf(!facts).each(LVGL_VERSIONS.filter(version => !facts || facts[version]))('the theme of LVGL %s gives the colours and distances that it gives itself', version => {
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
