/*
 * Builds small pages of widgets, lets the LVGL engine lay them out and draw them, and compares
 * rectangles, pixel colours and the engine's answers with expected values. A test makes widgets
 * with `widget`, which starts from the palette's defaults, and hands them to `show`, which draws
 * at once, in version 9.2.2 unless told otherwise. Tests with pictures go through `showPicture`,
 * as a bitmap is read later than the first drawing. `getPixels` copies the picture when it is
 * called, so a change made afterwards needs a new call.
 */
import { PNG } from 'pngjs';
import { expect, test, vi } from 'vitest';
import { LVGL_VERSIONS } from '../../project/common/project/settings/lvgl-version.ts';
import { LVGLButtonWidget } from '../common/widgets/containers.ts';
import { show, widget } from './testing/show-page.ts';

/* What LVGL draws of widgets as the editor makes them: the order of the calls and what widgets leave out matter as well. */

const RED = '#ff0000';
/**
 * The four bytes of the fill are one opaque red pixel (RGBA), which `Buffer.alloc` repeats over
 * the whole buffer, so its size has to be width * height * 4.
 */
const redPicture = (width: number, height: number) =>
    `data:image/png;base64,${PNG.sync.write(Object.assign(new PNG({ width, height }), { data: Buffer.alloc(width * height * 4, Buffer.from('ff0000ff', 'hex')) })).toString('base64')}`;
/**
 * Both are 20 wide and differ in height alone, so that the height of a widget tells which of the
 * two it took its size from.
 */
const bitmaps = [{ name: 'red', image: redPicture(20, 10), bpp: 32 }, { name: 'high', image: redPicture(20, 40), bpp: 32 }];

/** Waits until the bitmap is read. */
async function showPicture(...[components, more]: Parameters<typeof show>) {
    // `more` comes last so that a test can replace the bitmaps with its own, as the one for arcs
    // does.
    const shown = show(components, { bitmaps, ...more });
    // Only the first bitmap is waited for, so the picture that a test looks at belongs at the
    // start of the list.
    await vi.waitFor(() => expect((shown.project.bitmaps![0] as { imagePixels?: object }).imagePixels).toBeDefined());
    // `show` has already drawn once, perhaps before the pixels were there; building again brings
    // the picture in.
    shown.draw();
    return shown;
}

const pixels = { widthUnit: 'px', heightUnit: 'px' };

test.each(LVGL_VERSIONS)('LVGL %s: a text area is as high as it shall be', lvglVersion => {
    const { widgets } = show([30, 90].map(height => widget('Textarea', { height })), { lvglVersion });
    expect(widgets.map(({ rect }) => rect.height)).toEqual([30, 90]);
});

test.each(LVGL_VERSIONS)('LVGL %s: an image button is as large as the picture that it shows', async lvglVersion => {
    // The pressed picture is 40 high and the released one 10, so a height of 10 shows that the
    // released one counts.
    const { widgets, getPixels } = await showPicture([widget('Imgbutton', { left: 50, top: 20, imageReleased: 'red', imagePressed: 'high' })], { lvglVersion });
    expect(widgets[0]!.rect).toEqual({ left: 50, top: 20, width: 20, height: 10 });
    // With left 50 and width 20 the picture fills the columns 50 to 69; 49 and 70 are the first
    // ones outside. Row 25 is within its rows 20 to 29.
    expect([49, 50, 69, 70].map(x => getPixels()(x, 25) === RED)).toEqual([false, true, true, false]);
});

test('from version 9 on, an image stands in the middle of a larger widget', async () => {
    const { getPixels } = await showPicture([widget('Image', { ...pixels, width: 100, height: 50, image: 'red' })]);
    const at = getPixels();
    // Centred, the picture of 20 x 10 begins at (100 - 20) / 2 = 40 and (50 - 10) / 2 = 20, and
    // ends at column 59 and row 29. Row 19 is just above it, and (5, 5) would be red if the
    // picture were repeated or stretched.
    expect([at(39, 25), at(40, 25), at(59, 29), at(50, 19), at(5, 5)].map(color => color === RED)).toEqual([false, true, true, false, false]);
});

test.each(LVGL_VERSIONS)('LVGL %s: the picture of an arc stands in its middle, where a small one does not reach the ring', async lvglVersion => {
    // Without padding the ring touches the edge of the widget, so at the top it takes up the rows
    // 0 to 9 and the pixel (50, 5) is inside it.
    const look = { arc_img_src: 'picture', arc_width: 10, pad_left: 0, pad_top: 0, pad_right: 0, pad_bottom: 0 };
    // Indicator and knob are made invisible, as they could otherwise lie over the pixel that is
    // looked at.
    const localStyles = { definition: { MAIN: { DEFAULT: look }, INDICATOR: { DEFAULT: { arc_opa: 0 } }, KNOB: { DEFAULT: { bg_opa: 0 } } } };
    const isRingRed = async (size: number) => {
        const pictures = [{ name: 'picture', image: redPicture(size, size), bpp: 32 }];
        const { getPixels } = await showPicture([widget('Arc', { left: 0, top: 0, width: 100, height: 100, localStyles })], { lvglVersion, bitmaps: pictures });
        return getPixels()(50, 5) === RED;
    };
    // In a widget of 100 a picture of 100 covers the rows 0 to 99 and so fills the ring, while one
    // of 40 covers only 30 to 69 and ends before it.
    expect([await isRingRed(100), await isRingRed(40)]).toEqual([true, false]);
});

test('in version 8 an image can be as large as its enlarged picture', async () => {
    // LVGL counts zoom in 256ths, so 512 doubles the picture from 20 x 10 to 40 x 20.
    const image = widget('Image', { left: 50, top: 20, image: 'red', zoom: 512, sizeMode: 'REAL' });
    const { widgets, getPixels } = await showPicture([image], { lvglVersion: '8.4.0' });
    expect(widgets[0]!.rect).toEqual({ left: 50, top: 20, width: 40, height: 20 });
    // The enlarged picture fills the columns 50 to 89. The samples keep about two pixels away from
    // both edges, so that blending from the scaling cannot decide the result.
    expect([48, 52, 87, 91].map(x => getPixels()(x, 30) === RED)).toEqual([false, true, true, false]);
});

test.each(LVGL_VERSIONS)('LVGL %s: a span group of a fixed width wraps its text', lvglVersion => {
    const spans = [{ text: 'Some words that need more than one line', textType: 'literal' }];
    const sized = widget('Span', { spans, width: 80, widthUnit: 'px' });
    const { widgets } = show([{ ...sized, mode: 'BREAK' }, sized, { ...sized, height: 30, heightUnit: 'px' }, widget('Span', { spans })], { lvglVersion });
    // The group without a width stays on one line, so its height serves as the measure of a line:
    // the narrow one has to be at least four times as high.
    const [narrow, same, low, wide] = widgets.map(({ rect }) => rect);
    expect([narrow!.width, narrow!.height / wide!.height >= 4, wide!.width > 200]).toEqual([80, true, true]);
    // Whole rectangles are compared for `same`, which works because all groups stand at the same
    // default place.
    expect([same, low!.width, low!.height]).toEqual([narrow, 80, 30]);
});

test.each(['8.4.0', '9.2.2'] as const)('LVGL %s: a span group that wraps without a width has one all the same', lvglVersion => {
    const spans = [{ text: 'Some words that need more than one line', textType: 'literal' }];
    const [group, line] = show([widget('Span', { spans, mode: 'BREAK' }), widget('Span', { spans })], { lvglVersion }).widgets.map(({ rect }) => rect);
    // `line` does not wrap, so dividing by its height counts the lines: the text takes four at a
    // width of 100.
    expect([group!.width, group!.height / line!.height]).toEqual([100, 4]);
});

test('the greatest number of lines decides how high a span group is; one with a height shows what fits', () => {
    const spans = [{ text: 'Some words that need more than one line', textType: 'literal', textColor: RED }];
    const sized = widget('Span', { spans, maxLines: 1, width: 80, widthUnit: 'px' });
    // Gives the height that LVGL laid out and the last row with a red pixel. The two differ when
    // more text is drawn than one line, or less than the space allows.
    const rows = (group: object) => {
        const { getPixels, widgets } = show([group], { lvglVersion: '9.5.0' });
        const at = getPixels();
        return { height: widgets[0]!.rect.height, shown: Array.from({ length: 100 }, (_, y) => y).findLast(y => Array.from({ length: 80 }, (_, x) => x).some(x => at(x, y) === RED))! };
    };
    const { height } = rows(sized);
    const { shown } = rows({ ...sized, height: 60, heightUnit: 'px' });
    // Under 25 pixels there is room for one line only. Red below twice that height means that a
    // third line was drawn although `maxLines` is 1: with lines of 17 pixels, for example, below
    // row 34.
    expect([height < 25, shown > height * 2]).toEqual([true, true]);
});

test.each([['8.4.0', true], ['9.2.2', true], ['9.3.0', false]] as const)('LVGL %s: the last line of a span group goes on to the edge: %s', (lvglVersion, expected) => {
    const spans = [{ text: 'Some unbelievable words', textType: 'literal', textColor: RED }];
    const { getPixels } = show([widget('Span', { left: 0, top: 0, spans, mode: 'BREAK', maxLines: 1, width: 80, widthUnit: 'px' })], { lvglVersion });
    const at = getPixels();
    // Looks through the last 20 columns of the group, 60 to 79, in the rows 0 to 19; index 25 is
    // the pixel (65, 1). Red there means that the line is filled with part of the long word
    // instead of ending before it.
    expect(Array.from({ length: 20 * 20 }, (_, index) => at(60 + (index % 20), Math.floor(index / 20))).includes(RED)).toBe(expected);
});

test.each([['8.4.0', 40], ['9.2.2', 0]] as const)('LVGL %s: a single row with space between rows begins at %i', (lvglVersion, top) => {
    // With neither padding nor border the row has the full 100 pixels to be placed in, so a child
    // of 20 in the middle begins at (100 - 20) / 2 = 40.
    const look = { pad_top: 0, pad_bottom: 0, border_width: 0, layout: 'FLEX', flex_track_place: 'SPACE_BETWEEN' };
    const panel = widget('Panel', { width: 100, height: 100, localStyles: { definition: { MAIN: { DEFAULT: look } } }, children: [widget('Panel', { width: 20, height: 20 })] });
    expect(show([panel], { lvglVersion }).widgets[0]!.children[0]!.rect.top).toBe(top);
});

test.each(LVGL_VERSIONS)('LVGL %s: of a span group at least one line is shown', lvglVersion => {
    const spans = [{ text: 'Some words', textType: 'literal' }];
    const heights = show([0, 1].map(maxLines => widget('Span', { spans, maxLines })), { lvglVersion }).widgets.map(({ rect }) => rect.height);
    // Says that 0 lines give the same height as 1. The next check is needed too, as two heights of
    // 0 would also be equal.
    expect(heights).toEqual([heights[1], heights[1]]);
    expect(heights[0]).toBeGreaterThan(10);
});

test.each(LVGL_VERSIONS)('LVGL %s: a button that is checked at the start stays so, also where only one can be', lvglVersion => {
    const buttons = ['a', 'b', 'c'].map(text => ({ text, width: 1, ctrlCheckable: true, ctrlChecked: text === 'b' }));
    const { ask } = show([widget('ButtonMatrix', { buttons, oneCheck: true })], { lvglVersion });
    const CHECKED = 256;
    // The first number after the function is the widget's place on the screen, the second the
    // button within the matrix.
    expect([0, 1, 2].map(index => ask('lv_buttonmatrix_has_button_ctrl', 0, index, CHECKED))).toEqual([0, 1, 0]);
});

test.each(LVGL_VERSIONS)('LVGL %s: a slider has two knobs', lvglVersion => {
    const { ask } = show([widget('Slider', { mode: 'RANGE', valueLeft: 20, value: 60 })], { lvglVersion });
    expect([ask('lv_slider_get_left_value'), ask('lv_slider_get_value')]).toEqual([20, 60]);
});

test('what moves to its value on a device stands there in the editor, whatever else is on the page', () => {
    // A value of 50 fills the columns 0 to 49 of the bar, so column 25 is red and 75 is not. A bar
    // still on its way from 0 could fail at 25.
    const bar = widget('Bar', { width: 100, height: 20, value: 50, enableAnimation: true, localStyles: { definition: { INDICATOR: { DEFAULT: { bg_color: RED } } } } });
    const at = show([bar, widget('Spinner', { left: 110 })]).getPixels();
    expect([at(25, 10) === RED, at(75, 10) === RED]).toEqual([true, false]);
});

test.each(LVGL_VERSIONS)('LVGL %s: what is as wide as its text or a part of its parent changes its width from there', lvglVersion => {
    const timeline = [{ start: 0, end: 1, width: { enabled: true, value: 100, easingFunction: 'linear' } }];
    const { module, ask } = show([widget('Label', { text: 'Hi', timeline }), widget('Panel', { width: 10, widthUnit: '%', timeline })], { lvglVersion });
    // The layout has to be brought up to date first, since LVGL answers with the width from its
    // last layout.
    const measure = () => [0, 1].map(index => (ask('lv_obj_update_layout', index), ask('lv_obj_get_width', index)));
    const before = measure();
    module._lvglSetTimelinePosition!(0.5);
    // Halfway along a linear keyframe the width is the mean of its own start and 100: a panel of
    // 10 % of 200 goes from 20 to 60.
    expect(measure()).toEqual(before.map(width => Math.round((width + 100) / 2)));
});

test('a needle is as long as it shall be, or as much shorter than the scale', () => {
    const tipOf = (needleLength: number, scale = {}) => {
        const line = widget('Line', { needleLength, localStyles: { definition: { MAIN: { DEFAULT: { line_color: RED, line_width: 2 } } } } });
        const at = show([widget('Scale', { width: 100, height: 100, rotation: 0, totalTickCount: 0, children: [line], ...scale })]).getPixels();
        // The needle lies in row 50 and points to the right, so the last red column is its tip; 0
        // stands for no needle found.
        return Array.from({ length: 100 }, (_, x) => x).findLast(x => at(x, 50) === RED) ?? 0;
    };
    // The centre is at 50 and the radius is 50. A length of 30 ends at 80, and -10 means 50 - 10 =
    // 40 and ends at 90. Rounding to tens leaves room for the thickness of the line.
    expect([30, -10, 0].map(length => Math.round(tipOf(length) / 10) * 10)).toEqual([80, 90, 0]);
    // LVGL turns needles only in a square.
    expect(tipOf(30, { width: 90 })).toBe(0);
});

test('a spin box shows as many digits as it has', () => {
    const { module, ask } = show([widget('Spinbox', { digitCount: 3, value: 12345 })]);
    const text = ask('lv_textarea_get_text');
    // LVGL returns an address in the engine's memory, where the text ends at the first zero byte.
    expect(new TextDecoder().decode(module.HEAPU8.slice(text, module.HEAPU8.indexOf(0, text)))).toBe('+123');
});

test.each(['9.2.2', '9.5.0'] as const)('LVGL %s: a section colours its part of a scale', lvglVersion => {
    const section = { minValue: 50, minValueType: 'literal', maxValue: 100, maxValueType: 'literal', mainColor: RED };
    const place = { left: 50, top: 0, width: 100, height: 100, localStyles: { definition: { MAIN: { DEFAULT: { pad_top: 0, pad_left: 0, border_width: 0 } } } } };
    const { getPixels } = show([widget('Scale', { ...place, mainArcWidth: 4, sections: [section] })], { lvglVersion });
    const at = getPixels();
    // The scale goes from the lower left over the top to the lower right.
    expect([at(51, 50) === RED, at(147, 50) === RED]).toEqual([false, true]);
});

test.each(['9.2.2', '9.5.0'] as const)('LVGL %s: the numbers in a section have its font', lvglVersion => {
    const section = { minValue: 50, minValueType: 'literal', maxValue: 100, maxValueType: 'literal', labelsTextColor: RED };
    const heightOf = (more: object) => {
        const at = show([widget('Scale', { width: 150, height: 60, scaleMode: 'HORIZONTAL_BOTTOM', sections: [{ ...section, ...more }] })], { lvglVersion }).getPixels();
        // Counts the rows that hold any red. Only the section's numbers are red, so this grows
        // with the size of their font.
        return Array.from({ length: 100 }, (_, y) => y).filter(y => Array.from({ length: 200 }, (_, x) => x).some(x => at(x, y) === RED)).length;
    };
    expect(heightOf({ labelsTextFont: 'MONTSERRAT_28' })).toBeGreaterThan(heightOf({}) * 1.5);
});

test('a widget that fails says so in its place, and the others are shown', () => {
    const errors = vi.spyOn(console, 'error').mockImplementation(() => {});
    // Taken before the spy replaces the method; calling it through the prototype later would lead
    // back into the mock.
    const { toLVGLCode } = LVGLButtonWidget.prototype;
    const spy = vi.spyOn(LVGLButtonWidget.prototype, 'toLVGLCode').mockImplementation(function (this: LVGLButtonWidget, code) {
        toLVGLCode.call(this, code);
        // Thrown after the widget's code has been written, and only for the button at the default
        // place, so the one at 110 has to come through unharmed.
        if (this.left === 0) throw new Error('No');
    });
    const { widgets, ask } = show([widget('Button'), widget('Button', { left: 110 })]);
    expect([errors.mock.calls.length, widgets.map(({ rect }) => rect.left), ask('lv_obj_get_child_count', 0)]).toEqual([1, [0, 110], 1]);
    spy.mockRestore();
});

test.each(LVGL_VERSIONS)('LVGL %s: what stands in stretched tracks of a grid is seen in version 8 alone', lvglVersion => {
    const red = { localStyles: { definition: { MAIN: { DEFAULT: { bg_color: RED, radius: 0, border_width: 0 } } } } };
    const isSeen = (grid_column_align: string) => {
        const grid = { layout: 'GRID', grid_column_dsc_array: '60', grid_row_dsc_array: '60', grid_column_align, pad_left: 0, pad_top: 0, border_width: 0 };
        const panel = widget('Panel', { ...pixels, left: 0, top: 0, width: 100, height: 100, localStyles: { definition: { MAIN: { DEFAULT: grid } } }, children: [widget('Panel', { ...pixels, width: 40, height: 40, ...red })] });
        const at = show([panel], { lvglVersion }).getPixels();
        // The whole width is searched, so it does not matter where the alignment puts the child;
        // row 20 is within its height of 40.
        return Array.from({ length: 200 }, (_, x) => x).some(x => at(x, 20) === RED);
    };
    expect(['START', 'STRETCH'].map(isSeen)).toEqual([true, lvglVersion === '8.4.0']);
});

test('a scale that is drawn later covers what is inside it', () => {
    const inside = widget('Panel', { ...pixels, left: 0, top: 0, width: 100, height: 100 });
    const count = (postDraw: boolean) => {
        const { getPixels } = show([widget('Scale', { width: 100, height: 100, postDraw, mainArcWidth: 4, mainArcColor: RED, children: [inside] })]);
        const at = getPixels();
        // The panel is as large as the scale and hides it when drawn after it. Drawn last, the
        // ring crosses row 50 with a width of 4, hence more than 3.
        return Array.from({ length: 100 }, (_, x) => x).filter(x => at(x, 50) === RED).length;
    };
    expect([count(false), count(true) > 3]).toEqual([0, true]);
});

test('the colours of a wheel begin at the bottom and go on to the right', () => {
    const { getPixels } = show([widget('Colorwheel', { left: 0, top: 0, width: 100, height: 100 })], { lvglVersion: '8.4.0' });
    const at = getPixels();
    const toHue = (color: string) => {
        const [r, g, b] = [1, 3, 5].map(from => parseInt(color.slice(from, from + 2), 16)) as [number, number, number];
        // Turns red, green and blue into an angle on the colour circle, rounded to tens: #80ff00
        // gives atan2(441.7, 1), so 90. Angles run from -180 to 180, which makes the left side -90
        // and not 270.
        return Math.round((Math.atan2(Math.sqrt(3) * (g - b), 2 * r - g - b) * 180) / Math.PI / 10) * 10;
    };
    expect([toHue(at(97, 50)), toHue(at(2, 50))]).toEqual([90, -90]);
});

test('what else stands in the bar of a tab view is no tab', async () => {
    const tabs = ['A', 'B'].map(tabName => widget('Tab', { tabName }));
    const bar = widget('Container', { children: [widget('Image', { image: 'red' })] });
    const { module, ask } = await showPicture([widget('Tabview', { children: [bar, widget('Container', { children: tabs })] })]);
    // `ask` starts from the widgets on the screen, so it can fetch the bar, but the bar's own
    // children have to be asked for through the module.
    const inBar = [0, 1, 2].map(index => module._lv_obj_get_child!(ask('lv_obj_get_child', 0, 0), index));
    const CHECKED = 1;
    // The image comes first in the bar and must not be checked; the first tab button is second and
    // is the active one.
    expect(inBar.map(object => module._lv_obj_has_state!(object, CHECKED))).toEqual([0, 1, 0]);
});

test('a user widget adds nothing to what stands on its page', () => {
    const red = { localStyles: { definition: { MAIN: { DEFAULT: { bg_color: RED, radius: 0, border_width: 0 } } } } };
    const gauge = { name: 'Gauge', width: 80, height: 40, isUsedAsUserWidget: true, components: [widget('Panel', { ...pixels, left: 10, top: 10, width: 70, height: 20, ...red })] };
    const { getPixels } = show([widget('UserWidget', { left: 50, top: 20, width: 80, height: 40, userWidgetPageName: 'Gauge' })], { userWidgets: [gauge] });
    const at = getPixels();
    // The inner panel begins at 50 + 10 = 60 and 20 + 10 = 30 and ends at column 129 and row 49.
    // Padding or a border of the user widget would move these corners, and a background would
    // change (55, 25).
    expect([at(55, 25) === at(5, 5), at(59, 30) === RED, at(60, 30) === RED, at(129, 49) === RED]).toEqual([true, false, true, true]);
});
