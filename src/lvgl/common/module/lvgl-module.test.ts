import { readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { startFreeType } from '../../../assets/common/fonts/extraction/freetype.ts';
import { eventsByVersion } from '../constants/events.ts';
import type { LvglVersion } from '../../../project/common/project/settings/lvgl-version.ts';
import { BuiltInFonts } from '../text/built-in-fonts.ts';
import { openTypefaceFont } from '../text/typeface-font.ts';
import { createModule, type LvglModule } from './lvgl-module.ts';

/** How often LVGL looks at the finger. */
const READ = 30;
const fonts = new BuiltInFonts(readFileSync('out/pages/lvgl-fonts.bin'));

/** A display of 200 x 100 with an empty white screen. */
function open(version: LvglVersion = '9.5.0', settings: Partial<Parameters<typeof createModule>[1]> = {}) {
    let time = 0;
    const lvgl = createModule(version, { fonts, now: () => time, ...settings });
    lvgl._init!(0, 0, 0, 0, 200, 100, 0, 0, 0);
    const screen = lvgl._lvglCreateScreen!(0, 0, 0, 0, 200, 100);
    lvgl._lv_obj_set_style_bg_color!(screen, color(lvgl, 0xffffff), 0);
    lvgl._lvglScreenLoad!(-1, screen);
    const wait = (milliseconds: number) => {
        time += milliseconds;
        lvgl._mainLoop!();
    };
    return { lvgl, screen, wait };
}

function color(lvgl: LvglModule, value: number): number {
    const cell = lvgl._malloc!(4);
    lvgl.HEAPU32[cell >> 2] = (0xff000000 | value) >>> 0;
    return cell;
}

/** A rectangle without the theme's looks. */
function box(lvgl: LvglModule, parent: number, x: number, y: number, width: number, height: number, fill = 0xff0000): number {
    const created = lvgl._lv_obj_create!(parent);
    lvgl._lv_obj_remove_style_all!(created);
    lvgl._lv_obj_set_pos!(created, x, y);
    lvgl._lv_obj_set_size!(created, width, height);
    lvgl._lv_obj_set_style_bg_opa!(created, 255, 0);
    lvgl._lv_obj_set_style_bg_color!(created, color(lvgl, fill), 0);
    return created;
}

function draw(lvgl: LvglModule) {
    const frame = lvgl._getSyncedBuffer!();
    const at = (x: number, y: number) => frame + (y * 200 + x) * 4;
    return (x: number, y: number) => (lvgl.HEAPU8[at(x, y)]! << 16) | (lvgl.HEAPU8[at(x, y) + 1]! << 8) | lvgl.HEAPU8[at(x, y) + 2]!;
}

const places = (lvgl: LvglModule, objects: number[]) => {
    lvgl._lv_obj_update_layout!(objects[0]!);
    return objects.map(object => [lvgl._lvglGetObjRelX!(object), lvgl._lvglGetObjRelY!(object), lvgl._lv_obj_get_width!(object), lvgl._lv_obj_get_height!(object)]);
};

test('a half transparent box over white, with a border on one side', () => {
    const { lvgl, screen } = open();
    const red = box(lvgl, screen, 10, 10, 20, 20);
    lvgl._lv_obj_set_style_bg_opa!(red, 51, 0);
    lvgl._lv_obj_set_style_border_width!(red, 2, 0);
    lvgl._lv_obj_set_style_border_side!(red, 4, 0);
    const pixel = draw(lvgl);
    // Black at the left, then a fifth of red, then the screen.
    expect([pixel(9, 15), pixel(10, 15), pixel(11, 15), pixel(12, 15), pixel(29, 29), pixel(30, 29)]).toEqual([0xffffff, 0, 0, 0xffcccc, 0xffcccc, 0xffffff]);
    expect(lvgl._getSyncedBuffer!()).toBe(0);
});

test('a row shares out what its fixed children leave, with gaps between them', () => {
    const { lvgl, screen } = open();
    const row = box(lvgl, screen, 0, 0, 110, 30);
    lvgl._lv_obj_set_flex_flow!(row, 0);
    lvgl._lv_obj_set_style_pad_column!(row, 5, 0);
    const children = [box(lvgl, row, 0, 0, 20, 10), box(lvgl, row, 0, 0, 0, 20), box(lvgl, row, 0, 0, 0, 30)];
    lvgl._lv_obj_set_flex_grow!(children[1]!, 1);
    lvgl._lv_obj_set_flex_grow!(children[2]!, 3);
    lvgl._lv_obj_set_flex_align!(row, 0, 2, 0);
    // 110 - 20 - 2 gaps = 80 for four parts; all stand on the middle line.
    expect(places(lvgl, children)).toEqual([
        [0, 10, 20, 10],
        [25, 5, 20, 20],
        [50, 0, 60, 30]
    ]);
});

test('a box as large as its content, in which a child takes half of another box', () => {
    const { lvgl, screen } = open('8.4.0');
    const CONTENT = 10193;
    const HALF = 8192 + 50;
    const outer = box(lvgl, screen, 10, 10, CONTENT, CONTENT);
    lvgl._lv_obj_set_style_pad_all!(outer, 4, 0);
    const middle = box(lvgl, outer, 6, 0, 60, 20);
    const inner = box(lvgl, middle, 0, 0, HALF, HALF);
    expect(places(lvgl, [outer, middle, inner])).toEqual([
        [10, 10, 74, 28],
        [10, 4, 60, 20],
        [0, 0, 30, 10]
    ]);
});

test('functions of another version fail with their names', () => {
    const { lvgl, screen } = open('8.4.0');
    expect(() => lvgl._lv_button_create!(screen)).toThrow('LVGL 8.4.0 has no function lv_button_create.');
    expect(() => open('9.2.2').lvgl._lv_label_set_recolor!(0, 0)).toThrow('LVGL 9.2.2 has no function lv_label_set_recolor.');
    expect(() => lvgl._lv_label_set_text!(screen, 0)).toThrow('lv_label_set_text was called for an object of another type.');
});

test('a finger presses, drags and lets go, and those who asked hear of it', () => {
    const heard: string[] = [];
    const names = new Map(Object.entries(eventsByVersion['9.5.0']).map(([name, { code }]) => [code, name]));
    const { lvgl, screen, wait } = open('9.5.0', { onEvent: (_object, code) => heard.push(names.get(code)!) });
    const slider = lvgl._lv_slider_create!(screen);
    lvgl._lv_obj_set_pos!(slider, 50, 40);
    lvgl._lv_obj_set_size!(slider, 101, 10);
    lvgl._lvglAddEventHandler!(slider);
    lvgl._onPointerEvent!(75, 45, 1);
    wait(READ);
    expect([lvgl._lv_slider_get_value!(slider), lvgl._lv_obj_has_state!(slider, 128)]).toEqual([0, 1]);
    lvgl._onPointerEvent!(130, 45, 1);
    wait(READ);
    lvgl._onPointerEvent!(130, 45, 0);
    wait(READ);
    expect([lvgl._lv_slider_get_value!(slider), lvgl._lv_obj_has_state!(slider, 128)]).toEqual([79, 0]);
    expect(heard.filter(name => name !== 'SIZE_CHANGED')).toEqual(
        ['HOVER_OVER', 'PRESSED', 'FOCUSED', 'PRESSING', 'VALUE_CHANGED', 'PRESSING', 'RELEASED', 'SHORT_CLICKED', 'SINGLE_CLICKED', 'CLICKED']
    );
});

test('a content that is pulled scrolls as far as it goes', () => {
    const { lvgl, screen, wait } = open();
    const view = box(lvgl, screen, 0, 0, 100, 50);
    const content = box(lvgl, view, 0, 0, 100, 120);
    for (const y of [40, 25, 10, -60]) {
        lvgl._onPointerEvent!(50, y, 1);
        wait(READ);
    }
    lvgl._onPointerEvent!(50, -60, 0);
    wait(1000);
    expect([lvgl._lvglGetScrollY!(view), lvgl._lvglGetObjRelY!(content)]).toEqual([70, -70]);
});

test('keyframes move an object along a curve and fade it', () => {
    const { lvgl, screen } = open();
    const ball = box(lvgl, screen, 0, 0, 10, 10);
    const [X, Y, OPACITY, ONE_BEND] = [1, 2, 16, 128];
    const none = [0, 0];
    // From 0, 0 over the bend at 100, 0 to 100, 80 within two seconds; the opacity goes to a half.
    lvgl._lvglAddTimelineKeyframe!(ball, 0, 0, 2, X + Y + OPACITY + ONE_BEND, 100, 0, 80, 0, ...none, ...none, 0.5, 0, ...none, ...none, 100, 0, 0, 0);
    lvgl._lvglSetTimelinePosition!(1);
    expect(places(lvgl, [ball])).toEqual([[75, 20, 10, 10]]);
    expect(draw(lvgl)(80, 25)).toBe(0xff4040);
    lvgl._lvglSetTimelinePosition!(5);
    expect(places(lvgl, [ball])).toEqual([[100, 80, 10, 10]]);
});

test('freed memory is used again, and texts survive that it grows', () => {
    const { lvgl } = open();
    const text = lvgl.stringToNewUTF8('Grüße');
    const block = lvgl._malloc!(100);
    lvgl._free!(block);
    expect(lvgl._malloc!(100)).toBe(block);
    expect(lvgl._malloc!(2 ** 21)).toBeGreaterThan(0);
    expect([lvgl._strcmp!(text, lvgl.stringToNewUTF8('Grüße')), Math.sign(lvgl._strcmp!(text, lvgl.stringToNewUTF8('Grüsse')))]).toEqual([0, 1]);
    expect(lvgl._malloc!(2 ** 31)).toBe(0);
});

test('memory that held a style and was freed begins with an empty one', () => {
    const { lvgl, screen } = open();
    const RADIUS = 120;
    const style = lvgl._malloc!(64);
    lvgl._lvglSetStylePropNum!(style, RADIUS, 7);
    lvgl._free!(style);
    const next = lvgl._malloc!(64);
    lvgl._lvglObjAddStyle!(screen, next, 0);
    expect([next, lvgl._lvglObjGetStylePropNum!(screen, 0, 0, RADIUS)]).toEqual([style, 0]);
});

test('what callers learned of an object is gone with it', () => {
    const { lvgl, screen } = open();
    const texts = ['A span', 'A label'].map(text => lvgl.stringToNewUTF8(text));
    const makeAndDelete = () => {
        const [group, label] = [lvgl._lv_spangroup_create!(screen), lvgl._lv_label_create!(screen)];
        const span = lvgl._lv_spangroup_add_span!(group);
        lvgl._lv_span_set_text!(span, texts[0]!);
        lvgl._lv_style_set_text_letter_space!(lvgl._lv_span_get_style!(span), 1);
        lvgl._lv_label_set_text!(label, texts[1]!);
        lvgl._lv_label_get_text!(label);
        for (const object of [group, label]) lvgl._lvglDeleteObject!(object);
    };
    makeAndDelete();
    // Blocks of sizes that nothing else has come from the end of what is used.
    const before = lvgl._malloc!(8192);
    for (let i = 0; i < 10; i++) makeAndDelete();
    expect(lvgl._malloc!(16_384) - before).toBe(8192);
});

test('a label in a typeface file, upright and slanted, and a box for a character that its font lacks', () => {
    const freeType = startFreeType(readFileSync('out/pages/freetype.wasm'));
    const { lvgl, screen } = open('9.5.0', { openTypeface: (file, size, style) => openTypefaceFont(freeType, file, size, style) });
    lvgl.FS.writeFile('/font.ttf', readFileSync('node_modules/dejavu-fonts-ttf/ttf/DejaVuSans.ttf'));
    const write = (text: string, x: number, font?: number) => {
        const label = lvgl._lv_label_create!(screen);
        lvgl._lv_obj_set_pos!(label, x, 0);
        if (font) lvgl._lv_obj_set_style_text_font!(label, font, 0);
        lvgl._lv_obj_set_style_text_color!(label, color(lvgl, 0), 0);
        lvgl._lv_label_set_text!(label, lvgl.stringToNewUTF8(text));
        return label;
    };
    const openFont = (style: number) => lvgl._lvglCreateFreeTypeFont!(lvgl.stringToNewUTF8('/font.ttf'), 40, 0, style);
    const upright = write('|', 10, openFont(0));
    write('|', 60, openFont(1));
    const unknown = write('\u6f22', 110);
    const pixel = draw(lvgl);
    const firstDark = (from: number, y: number) => Array.from({ length: 40 }, (_, x) => from + x).find(x => pixel(x, y) < 0x808080)! - from;
    expect(lvgl._lv_obj_get_height!(upright)).toBe(47);
    expect([firstDark(10, 12), firstDark(10, 42)]).toEqual([5, 5]);
    expect(firstDark(60, 12) - firstDark(60, 42)).toBe(6);
    // A frame of one pixel, half as wide as its line is high.
    const [width, height] = [lvgl._lv_obj_get_width!(unknown), lvgl._lv_obj_get_height!(unknown)];
    expect([width, pixel(110, 0), pixel(111, 1), pixel(110 + width - 3, height - 1)]).toEqual([(height >> 1) + 2, 0, 0xffffff, 0]);
});

test('what no device could draw does not stop the rest', () => {
    const { lvgl, screen } = open();
    const huge = box(lvgl, screen, 50, 0, 100_000, 100_000);
    lvgl._lv_obj_set_style_transform_rotation!(huge, 900, 0);
    const emptyImage = lvgl._malloc!(20);
    lvgl.HEAPU32.set([0x1019, 0, 0, 0, emptyImage + 20], emptyImage >> 2);
    const tiled = box(lvgl, screen, 60, 0, 20, 20, 0x0000ff);
    lvgl._lv_obj_set_style_bg_image_src!(tiled, emptyImage, 0);
    lvgl._lv_obj_set_style_bg_image_tiled!(tiled, 1, 0);
    const code = lvgl._lv_qrcode_create!(screen);
    lvgl._lv_qrcode_set_size!(code, 10);
    lvgl._lv_qrcode_update!(code, lvgl.stringToNewUTF8('x'.repeat(5000)), 5000);
    const pixel = draw(lvgl);
    // The huge box has turned to the left of its corner.
    expect([pixel(40, 50), pixel(55, 50), pixel(70, 10)]).toEqual([0xff0000, 0xffffff, 0x0000ff]);
});

test('a long text waits before it runs round when its style says so', () => {
    const { lvgl, screen, wait } = open();
    const [ANIM, RUNS_ROUND] = [116, 3];
    const label = lvgl._lv_label_create!(screen);
    lvgl._lv_label_set_text!(label, lvgl.stringToNewUTF8('A text that is much longer than its label'));
    lvgl._lv_obj_set_width!(label, 80);
    lvgl._lv_label_set_long_mode!(label, RUNS_ROUND);
    lvgl._lvglObjSetLocalStylePropPtr!(label, ANIM, lvgl._lvglCreateAnim!(1, 1000, 0, 0, 0, 0), 0);
    lvgl._getSyncedBuffer!();
    wait(900);
    expect(lvgl._getSyncedBuffer!()).toBe(0);
    wait(500);
    expect(lvgl._getSyncedBuffer!()).not.toBe(0);
});

test('what is drawn in parts looks as if it was drawn at once', () => {
    const { lvgl, screen } = open();
    const view = box(lvgl, screen, 5, 5, 100, 80, 0xeeeeee);
    lvgl._lv_obj_set_style_transform_rotation!(view, 100, 0);
    const child = box(lvgl, view, 10, 10, 30, 20);
    lvgl._lv_obj_set_style_shadow_width!(child, 12, 0);
    lvgl._getSyncedBuffer!();
    const wide = box(lvgl, screen, 0, 90, 40, 5);
    const changes: [object: number, name: string, value: number][] = [
        [child, 'shadow_width', 0],
        [child, 'translate_x', 25],
        [child, 'outline_width', 6],
        [child, 'outline_width', 0],
        [wide, 'width', 400], // brings a scrollbar
        [wide, 'width', 1],
        [screen, 'opa_layered', 100]
    ];
    for (const [object, name, value] of changes) {
        lvgl[`_lv_obj_set_style_${name}`]!(object, value, 0);
        const copy = () => {
            const frame = lvgl._getSyncedBuffer!();
            return Buffer.from(lvgl.HEAPU8.slice(frame, frame + 200 * 100 * 4));
        };
        const inParts = copy();
        lvgl._lv_obj_invalidate!(screen);
        expect(inParts.equals(copy()), `${name}: ${value}`).toBe(true);
    }
});

test('a scale with a billion ticks, each of which covers it, is drawn in a moment', () => {
    const { lvgl, screen, wait } = open();
    const scale = lvgl._lv_scale_create!(screen);
    lvgl._lv_scale_set_mode!(scale, 8);
    lvgl._lv_scale_set_total_tick_count!(scale, 999_999_999);
    lvgl._lv_obj_set_style_line_width!(scale, 100_000, 0x050000);
    lvgl._lv_obj_set_style_length!(scale, 100_000, 0x050000);
    wait(40);
    draw(lvgl);
});
