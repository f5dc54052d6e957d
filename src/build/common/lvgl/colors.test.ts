/*
 * Checks how colour texts become C expressions, covering plain hex, theme colours and nested
 * `darken` and `lighten` calls.
 */
import { expect, test } from 'vitest';
import '../../../pages/common/register-pages.ts';
import '../../../lvgl-widgets/common/register-lvgl-widgets.ts';
import { openProject } from '../../../flow/common/testing/open-project.ts';
import { toColorExpression } from './colors.ts';

const colors = [{ name: 'ink' }, { name: 'ground' }];
const project = openProject({ projectType: 'lvgl', general: { lvglVersion: '9.2.2' }, themesVersion: 1, colors, themes: [{ name: 'Light', colors: ['#102030', '#ffffff'] }] });

// Theme colours are indexed by their place in `colors`, so `ground` is 1. Amounts end up in 0 to
// 255: 50% is 127.5, rounded to 128, `0x80` is 128, and 300 is cut to 255.
test.each([
    ['#0f0', 'lv_color_hex(0x00ff00)'],
    ['ground', 'lv_color_hex(theme_colors[theme][1])'],
    ['darken(#808080, 50%)', 'lv_color_darken(lv_color_hex(0x808080), 128)'],
    ['lighten(ink, 0x80)', 'lv_color_lighten(lv_color_hex(theme_colors[theme][0]), 128)'],
    ['darken(lighten(ground, 10), 300)', 'lv_color_darken(lv_color_lighten(lv_color_hex(theme_colors[theme][1]), 10), 255)']
])('%s in C', (color, text) => {
    expect(toColorExpression(project, color, 'theme')).toEqual({ text, isFromTheme: text.includes('[theme]') });
});
