/*
 * Tests the LVGL widgets through whole projects: most cases open a small one from JSON, change it
 * through its store or run the checks, and compare the result. The two imports without names run
 * for their effect, registering the page and widget classes that opening a project looks up by
 * name. The helper open gives each test a project of its own, so no test sees the changes of
 * another. Several cases count undo steps, which fixes how changes must be grouped, and some run
 * against LVGL 8 as well as 9.
 */
import { expect, test } from 'vitest';
import '../../../pages/common/register-pages.ts';
import '../register-lvgl-widgets.ts';
import { checkProject, openProject } from '../../../flow/common/testing/open-project.ts';
import type { Page } from '../../../pages/common/pages/page.ts';
import type { Message } from '../../../project/common/model/message.ts';
import { CF_L8 } from '../../../lvgl/common/constants/enumerations.ts';
import { Bitmap } from '../../../assets/common/bitmaps/bitmap.ts';
import { provideProjectDialogs } from '../../../project/common/dialogs/project-dialogs.ts';
import { createObject } from '../../../project/common/file/create-object.ts';
import { getAllComponentClasses, getComponentVisualData, getGroups } from '../../../pages/common/palette/component-palette.ts';
import { getClassInfo } from '../../../project/common/model/object-tree.ts';
import { findClass } from '../../../project/common/model/class-registry.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { getCode } from './flags.ts';
import { LVGLWidget, type Unit } from './lvgl-widget.ts';

/**
 * Round numbers make percentages easy to follow: 1% is 2 pixels across and 1 pixel down.
 */
const SCREEN = { width: 200, height: 100 };

/**
 * Puts the widgets on the screen of the single page. "more" is spread last, so a key in it
 * replaces the whole default of that name. The returned widgets are the screen's own list, which
 * therefore shows later additions and undone steps.
 */
function open(widgets: object[], more: object = {}, lvglVersion = '9.2.2') {
    const components = [{ type: 'LVGLScreenWidget', ...SCREEN, children: widgets }];
    const project = openProject({ projectType: 'lvgl', flowSupport: true, general: { lvglVersion }, userPages: [{ name: 'Main', ...SCREEN, components }], ...more });
    const page = project.userPages[0] as Page;
    const screen = page.lvglScreenWidget as LVGLWidget;
    return { project, store: getProjectStore(project), page, screen, widgets: screen.children };
}

/**
 * Keys in json win over the usual place and size, and can even change the type.
 */
const button = (json: object = {}) => ({ type: 'LVGLButtonWidget', left: 10, top: 10, width: 50, height: 20, ...json });

// Flattens the groups of the palette into one list. "Slider" proves that the list isn't empty, as
// an empty one would pass the second expectation by itself.
test('every widget that is offered has a name', () => {
    const { store } = open([]);
    const offered = [...getGroups(getAllComponentClasses(store, findClass('Widget')!), store).values()].flat();
    const labels = offered.map(entry => getComponentVisualData(entry, store).label);
    expect(labels).toContain('Slider');
    expect(labels).not.toContain('');
});

// The third argument is the text searched for. The action's class name doesn't contain "screen",
// so it has to be found by something else.
test('whoever looks for another screen finds the action that opens one', () => {
    const { store } = open([]);
    const found = [...getGroups(getAllComponentClasses(store, findClass('ActionComponent')!), store, 'screen').values()].flat();
    expect(found.map(({ name }) => name)).toContain('LVGLActionComponent');
});

// The codes are bits that are joined: 8 and 128 give 136. SCROLL_CHAIN is missing from the empty
// table and leaves 0.
test('flags are numbers of LVGL; names that it doesn\'t have add nothing', () => {
    expect(getCode(['CHECKABLE', 'SCROLL_ONE'], { CHECKABLE: 8, SCROLL_ONE: 128 })).toBe(136);
    expect([getCode([], {}), getCode(['SCROLL_CHAIN'], {})]).toEqual([0, 0]);
});

// CLICKABLE and CHECKED have properties of their own and leave the lists, while PRESS_LOCK and
// FOCUSED remain. The two SCROLL flags at the end aren't in the JSON: updateFlags adds them as
// defaults that the older list didn't know.
test('flags and states of older files become those of today', () => {
    const { widgets } = open([button({ flags: 'CLICKABLE|PRESS_LOCK', states: 'CHECKED|FOCUSED' }), button()]);
    const [old, plain] = widgets as [LVGLWidget, LVGLWidget];
    expect(old).toMatchObject({ clickableFlag: true, clickableFlagType: 'literal', widgetFlags: 'PRESS_LOCK|SCROLL_ON_FOCUS|SCROLL_WITH_ARROW' });
    expect(old).toMatchObject({ checkedState: true, checkedStateType: 'literal', states: 'FOCUSED', leftUnit: 'px' });
    // A widget without states gets an empty text, not undefined.
    expect(plain.states).toBe('');
});

// The stored opacity 51 is a part of 255, so the animation begins at 0.2. The second button stands
// at 10% of a screen 200 wide, which is 20 pixels, and has the resting scale 256.
test('the animation of an object begins with what LVGL gives it, in its numbers', () => {
    const { widgets } = open([button({ localStyles: { definition: { MAIN: { DEFAULT: { transform_scale_x: 128, opa: 51 } } } } }), button({ leftUnit: '%' })]);
    const begin = (widget: LVGLWidget) => (['left', 'scale', 'rotate', 'opacity'] as const).map(name => widget.getRestingValue(name));
    expect(widgets.map(begin)).toEqual([[10, 128, 0, 0.2], [20, 256, 0, 1]]);
});

// The first button takes the way through the old "flags" key, the second has only widgetFlags.
// Both reach the last step of convertFlagsAndStates, which replaces the one name by two.
test('a flag that stood for scrolling in both directions becomes two', () => {
    const { widgets } = open([button({ flags: 'HIDDEN|SCROLL_CHAIN|PRESS_LOCK' }), button({ widgetFlags: 'SCROLL_CHAIN|SNAPPABLE' })]);
    expect(widgets.map(({ widgetFlags }) => widgetFlags.split('|').filter(name => name.startsWith('SCROLL_CHAIN')))).toEqual([
        ['SCROLL_CHAIN_HOR', 'SCROLL_CHAIN_VER'],
        ['SCROLL_CHAIN_HOR', 'SCROLL_CHAIN_VER']
    ]);
});

// margin_top goes from both states, and PRESSED, left with nothing, disappears as a whole. The
// bitmap isn't changed but gets a message, as version 8.4.0 doesn't support its format.
test('another version of LVGL takes away what it lacks, in one step to undo', () => {
    const definition = { MAIN: { DEFAULT: { bg_color: '#102030', margin_top: 4 }, PRESSED: { margin_top: 2 } } };
    const { project, store, widgets } = open([button({ localStyles: { definition } })], { bitmaps: [{ name: 'gray', image: 'data:image/png;base64,', bpp: CF_L8 }] });
    // A function, so that each call reads the project as it is at that moment.
    const stateOf = () => [project.settings.general.lvglVersion, widgets[0]!.localStyles.definition];
    store.updateObject(project.settings.general, { lvglVersion: '8.4.0' });
    expect(stateOf()).toEqual(['8.4.0', { MAIN: { DEFAULT: { bg_color: '#102030' } } }]);
    const messages: Message[] = [];
    Bitmap.classInfo.check!(project.bitmaps![0]!, messages);
    expect(messages.map(({ text }) => text)).toContain('This color format is not supported in LVGL 8.4.0');
    // A single undo must bring back the version and the styles together.
    store.undoManager.undo();
    expect(stateOf()).toEqual(['9.2.2', definition]);
});

// Changing a unit converts the number, so that the widget looks the same on the screen of 200 by
// 100.
test('a widget stays where it is when its place and size are given in other units', () => {
    const { store, widgets } = open([button()]);
    const [widget] = widgets as [LVGLWidget];
    const rectAfter = (units: { [name in 'leftUnit' | 'widthUnit' | 'heightUnit']?: Unit } & { width?: number }) => {
        store.updateObject(widget, units);
        return [widget.left, widget.top, widget.width, widget.height];
    };
    // 10 of 200 pixels are 5%. The height keeps its number, as 20 of 100 pixels are 20%.
    expect(rectAfter({ leftUnit: '%', heightUnit: '%' })).toEqual([5, 10, 50, 20]);
    // A width that comes along with the new unit is taken as it is. Converted from 50 pixels it
    // would have been 25.
    expect(rectAfter({ widthUnit: '%', width: 30 })).toEqual([5, 10, 30, 20]);
    expect(rectAfter({ leftUnit: 'px' })).toEqual([10, 10, 30, 20]);
    // Three updates, three steps; afterwards the numbers are back together with their units.
    for (let i = 0; i < 3; i++) store.undoManager.undo();
    expect([widget.left, widget.leftUnit, widget.width, widget.height]).toEqual([10, 'px', 50, 20]);
});

// The value of the expression isn't known yet, so the default of the widget's type decides: a
// button is clickable, a label isn't.
test('until an expression is known, a flag is as LVGL gives it', () => {
    const flags = { widgetFlags: 'PRESS_LOCK', clickableFlag: 'true', clickableFlagType: 'expression' };
    const { widgets } = open([button(flags), { ...button(flags), type: 'LVGLLabelWidget' }]);
    expect(widgets.map(({ allFlags }) => allFlags)).toEqual(['PRESS_LOCK|CLICKABLE', 'PRESS_LOCK']);
});

// left is in percent and the width follows the content, so both keep their numbers. top and height
// are in pixels and take the new ones.
test('dragging changes only what is given in pixels', () => {
    const { widgets } = open([button({ leftUnit: '%', widthUnit: 'content' })]);
    const [widget] = widgets as [LVGLWidget];
    widget.setRect({ left: 30, top: 40, width: 80, height: 70 });
    expect([widget.left, widget.top, widget.width, widget.height]).toEqual([10, 40, 50, 70]);
});

// The button is added to the page's components but ends up among the children of the screen. The
// page keeps its single component, and one undo takes the button away again.
test('a widget that comes to a page stands on its screen', () => {
    const { store, page, screen } = open([]);
    store.addObject(page.components, createObject(store, button(), LVGLWidget));
    expect([page.components.length, screen.children.length]).toEqual([1, 1]);
    store.undoManager.undo();
    expect(screen.children).toEqual([]);
});

// The copy holds the same two identifiers as the widget that is there already. Both get "_1", the
// inner one too, and addObject returns the object with its new names.
test('copies get names of their own, also those inside', () => {
    const { store, screen } = open([button({ identifier: 'start', children: [{ type: 'LVGLLabelWidget', identifier: 'title' }] })]);
    const copy = button({ identifier: 'start', children: [{ type: 'LVGLLabelWidget', identifier: 'title' }] });
    const added = store.addObject(screen.children, createObject(store, copy, LVGLWidget));
    expect([added.identifier, added.children[0]!.identifier]).toEqual(['start_1', 'title_1']);
});

// bg_color exists in both versions and stays. The second button loses its only value, and its
// parts and states go with it, down to an empty definition.
test('another version takes the style values that it lacks, in the same step', () => {
    const definition = { MAIN: { DEFAULT: { bg_color: '#123456', transform_scale_x: 300 } } };
    const { project, store, widgets } = open([button({ localStyles: { definition } }), button({ localStyles: { definition: { MAIN: { DEFAULT: { transform_scale_x: 1 } } } } })]);
    const values = () => widgets.map(({ localStyles }) => localStyles.definition);
    const before = values();
    store.updateObject(project.settings.general, { lvglVersion: '8.4.0' });
    expect(values()).toEqual([{ MAIN: { DEFAULT: { bg_color: '#123456' } } }, {}]);
    store.undoManager.undo();
    expect([project.settings.general.lvglVersion, values()]).toEqual(['9.2.2', before]);
});

// The text splits into five pieces. "-1.5" and "2e1" count as numbers; hexadecimal, Infinity and a
// number without a digit before its point don't. Five is odd, so the message about the even number
// follows.
test('the points of a line are decimal numbers', () => {
    const { widgets } = open([{ type: 'LVGLLineWidget', points: '-1.5,2e1 0x10,Infinity .5' }]);
    const messages: Message[] = [];
    getClassInfo(widgets[0]!).check!(widgets[0]!, messages);
    const wrong = ['"0x10" at position 3', '"Infinity" at position 4', '".5" at position 5'];
    expect(messages.map(({ text }) => text)).toEqual([...wrong.map(text => `Invalid point value ${text}`), 'The number of values \u200b\u200bmust be even']);
});

// The first label uses the default font, which lacks "ü" and "ß". Inside the panel the labels
// inherit "Small": it has "ü" as a symbol, takes "°" from its fallback font and lacks "ß" and "ě".
// The expression isn't constant, so its "ß" isn't told of.
test('checks tell which characters of a fixed text its font lacks, wherever the font is named', async () => {
    const label = (text: string, textType = 'literal') => ({ type: 'LVGLLabelWidget', text, textType });
    const font = { localStyles: { definition: { MAIN: { DEFAULT: { text_font: 'Small' } } } } };
    const fonts = [{ name: 'Small', lvglRanges: '32-127', lvglSymbols: 'ü', lvglFallbackFont: 'lv_font_montserrat_14', embeddedFontFile: 'file' }];
    const { project } = open([label('Grüß 5 °C'), label('name + "ß"', 'expression'), { type: 'LVGLPanelWidget', ...font, children: [label('Grüß 5 °C'), label('Běh', 'translated-literal')] }], { fonts });
    const messages = await checkProject(project);
    expect(messages.filter(text => text.startsWith('The font'))).toEqual(['The font "MONTSERRAT_14" has no "ü", "ß"', 'The font "Small" has no "ß"', 'The font "Small" has no "ě"']);
});

// Each widget hides one question of which text is drawn, and by which font. The expected messages
// come in the order of the widgets.
test('so they do for choices, tabs, buttons, spans and constant expressions, each with the font that draws it', async () => {
    const fontOf = (part: string) => ({ localStyles: { definition: { [part]: { DEFAULT: { text_font: 'Wide' } } } } });
    // The first container is the bar, which draws the tab names. Its font "Wide" has "ä" but not
    // "ß", though the tab itself stands in the other container.
    const tabs = [{ type: 'LVGLContainerWidget', ...fontOf('MAIN') }, { type: 'LVGLContainerWidget', children: [{ type: 'LVGLTabWidget', tabName: 'äß' }] }];
    // The "ß" belongs to an entry that starts a new line and is never drawn, so no message names
    // it. "ö" is missing only where the matrix keeps the default font.
    const buttons = [{ text: 'ö' }, { newLine: true, text: 'ß' }];
    const widgets = [
        { type: 'LVGLDropdownWidget', options: 'A\\nü' },
        { type: 'LVGLTabviewWidget', children: tabs },
        { type: 'LVGLButtonMatrixWidget', buttons },
        { type: 'LVGLButtonMatrixWidget', buttons, ...fontOf('ITEMS') },
        { type: 'LVGLSpanWidget', spans: [{ text: 'ä', textFont: 'Wide' }, { text: 'é' }] },
        { type: 'LVGLLabelWidget', text: '"ř"', textType: 'expression' },
        { type: 'LVGLQRCodeWidget', text: 'ñ' }
    ];
    const fonts = [{ name: 'Wide', lvglRanges: '32-127', lvglSymbols: 'äö', embeddedFontFile: 'file' }];
    const { project } = open(widgets, { fonts });
    const messages = await checkProject(project);
    const usual = (characters: string) => `The font "MONTSERRAT_14" has no ${characters}`;
    // The QR code leaves no trace here: its text becomes a pattern and needs no font.
    expect(messages.filter(text => text.startsWith('The font'))).toEqual([usual('"ü"'), 'The font "Wide" has no "ß"', usual('"ö"'), usual('"é"'), usual('"ř"')]);
});

// The style is meant for panels but used on a button, and the project has no group "keys". The
// identifiers differ only in case and still count as the same.
test('names, styles and groups that widgets can not have are told', async () => {
    const styles = [{ name: 'card', forWidgetType: 'LVGLPanelWidget', childStyles: [], definition: {} }];
    const { project, store, widgets } = open([button({ identifier: 'MyButton', useStyle: 'card', group: 'keys' }), button({ identifier: 'myButton' })], { lvglStyles: { styles } });
    const check = () => checkProject(project);
    expect(await check()).toEqual(expect.arrayContaining(['Style "card" is not for this widget type', '"Group": "keys" not found.', 'Duplicate identifier']));
    // A new name for one of the two is enough to end the duplicate.
    store.updateObject(widgets[1]!, { identifier: 'other' });
    expect(await check()).not.toContain('Duplicate identifier');
});

// Every wrong list entry counts by itself: the meter's first scale has 0 and is told of, its
// second has 1 and isn't.
test('major ticks that come every 0 ticks are told of, in scales and meters', async () => {
    const { project } = open([{ type: 'LVGLScaleWidget', majorTickEvery: 0 }, { type: 'LVGLMeterWidget', scales: [{ nthMajor: 0, indicators: [] }, { nthMajor: 1, indicators: [] }] }]);
    const texts = await checkProject(project);
    expect(texts.filter(text => text.includes('should not be 0')).map(text => text.split(' should')[0])).toEqual(['Major tick every', 'Major tick distance']);
});

// The JSON gives neither angles nor mode, so loading has to fill them in, and the result must pass
// the checks without a single message.
test('an arc of an older file has what LVGL gives it', async () => {
    const { project, widgets } = open([{ type: 'LVGLArcWidget', value: 5, rangeMin: 0, rangeMax: 10 }]);
    expect(widgets[0]).toMatchObject({ bgStartAngle: 135, bgEndAngle: 45, rotation: 0, mode: 'NORMAL' });
    expect(await checkProject(project)).toEqual([]);
});

// A bar at the top is pulled by its upper and lower edges, one at the left by its sides.
test.each([
    ['TOP', ['n-resize', 's-resize'], 40],
    ['LEFT', ['w-resize', 'e-resize'], 90]
])('who pulls at a bar on the side %s makes it thicker', (tabviewPosition, handles, tabviewSize) => {
    const containers = [{ type: 'LVGLContainerWidget' }, { type: 'LVGLContainerWidget' }];
    const { widgets } = open([{ type: 'LVGLTabviewWidget', tabviewPosition, children: containers }]);
    const [tabview] = widgets as [LVGLWidget];
    const [bar, content] = tabview.children as [LVGLWidget, LVGLWidget];
    // Only the bar can be pulled; the content takes what is left and offers no handles.
    expect([bar.getResizeHandlers()?.map(({ type }) => type), content.getResizeHandlers()]).toEqual([handles, undefined]);
    // The same rectangle is used for both rows: at the top its height of 40 becomes the size, at
    // the left its width of 90. The size is stored in the tabview, not in the bar.
    bar.setRect({ width: 90, height: 40 });
    expect(tabview).toMatchObject({ tabviewSize });
});

// Four pictures are wanted but the project has three bitmaps, so the chosen b is followed by a, c
// and an item without a bitmap.
test('a new animation gets as many bitmaps as the user wants, in one step to undo', async () => {
    const bitmaps = ['a', 'b', 'c'].map(name => ({ name, image: 'data:image/png;base64,' }));
    const { store, widgets } = open([{ type: 'LVGLAnimationImageWidget', images: [] }], { bitmaps });
    const { images } = widgets[0] as LVGLWidget & { images: { image?: string }[] };
    // Replaces the dialog by one that answers at once with the given values, then calls newItem as
    // the editor would.
    const add = (values: object) => {
        provideProjectDialogs({ showGenericDialog: async () => ({ values }) } as never);
        return getClassInfo(images as never).newItem!(images as never);
    };
    // undefined means that newItem has added the items itself; the single item further down is
    // returned instead.
    expect(await add({ image: 'b', numImages: 4 })).toBeUndefined();
    expect(images.map(({ image }) => image)).toEqual(['b', 'a', 'c', undefined]);
    // All four must vanish with one undo.
    store.undoManager.undo();
    expect(images).toEqual([]);
    expect(await add({ image: 'c', numImages: 1 })).toMatchObject({ image: 'c' });
});

// "a +" breaks off and can't be parsed. In the first row it stands twice, but the second span
// holds it as plain text, so one message is expected. The meter has it in a label and in the value
// of an indicator, which makes two.
test.each([
    ['9.5.0', { type: 'LVGLSpanWidget', spans: [{ text: 'a +', textType: 'expression' }, { text: 'a +' }] }, 1],
    ['9.5.0', { type: 'LVGLScaleWidget', minValue: 0, maxValue: 1, rotation: 0, sections: [{ minValue: 'a +', minValueType: 'expression', maxValue: 1 }] }, 1],
    ['8.4.0', { type: 'LVGLMeterWidget', scales: [{ label: 'a +', indicators: [{ type: 'NEEDLE_LINE', value: 'a +', valueType: 'expression' }] }, { indicators: [] }] }, 2]
])('expressions inside the lists of a widget are checked: LVGL %s, %j', async (lvglVersion, widget, count) => {
    const { project } = open([widget], {}, lvglVersion);
    const texts = await checkProject(project);
    expect(texts.filter(text => text.startsWith('Invalid expression'))).toHaveLength(count);
});

/**
 * Begins with one ordinary button and appends the others. json is spread last, so "buttons" in it
 * replaces the entire list.
 */
const matrix = (json: object, ...buttons: object[]) => ({ type: 'LVGLButtonMatrixWidget', group: 'keys', buttons: [{ text: 'A', width: 1 }, ...buttons], ...json });
/**
 * Nests a button in a panel in a widget of the given type. The button always passes its events up;
 * whether the panel does is for the caller to say.
 */
const holding = (type: string, widgetFlags: string) => ({ type, children: [{ type: 'LVGLPanelWidget', widgetFlags, children: [button({ widgetFlags: 'EVENT_BUBBLE' })] }] });
// oneCheck is told of when the matrix is in a group and no usable button is checked: one that is
// checked but disabled doesn't help. A matrix with all its buttons hidden is told of by itself. In
// the nested rows the events have to reach a slider, and a panel without EVENT_BUBBLE stops them.
test.each([
    [matrix({ oneCheck: true }), 1],
    [matrix({ oneCheck: true }, { text: 'B', width: 1, ctrlChecked: true, ctrlDisabled: true }), 1],
    [matrix({ oneCheck: true }, { text: 'B', width: 1, ctrlChecked: true }), 0],
    [matrix({ oneCheck: true, group: undefined }), 0],
    [matrix({}), 0],
    [matrix({ buttons: [{ text: 'A', width: 1, ctrlHidden: true }] }), 1],
    [holding('LVGLSliderWidget', 'EVENT_BUBBLE'), 2],
    [holding('LVGLSliderWidget', ''), 0],
    [holding('LVGLPanelWidget', 'EVENT_BUBBLE'), 0]
])('what makes LVGL 8 read memory of others is told of: %j', async (widget, count) => {
    // Runs each row in both versions. With 9.2.2 the same widgets must give no such message.
    for (const [lvglVersion, expected] of [['8.4.0', count], ['9.2.2', 0]] as const) {
        const { project } = open([widget], { lvglGroups: { groups: [{ name: 'keys' }] } }, lvglVersion);
        const messages = await checkProject(project);
        expect(messages.filter(text => text.includes('LVGL 8'))).toHaveLength(expected);
    }
});

// The project is the same in both rows and only the export differs: L8 is told of when images are
// written as binary files, not when they become source code.
test.each([['binary', 1], ['source', 0]])('a format that LVGL reads from no file is told of: images as %s', async (imageExportMode, count) => {
    const { project } = open([], { bitmaps: [{ name: 'grey', image: 'data:image/svg+xml;base64,', bpp: CF_L8 }], build: { imageExportMode } });
    const texts = await checkProject(project);
    expect(texts.filter(text => text.includes('L8'))).toHaveLength(count);
});
