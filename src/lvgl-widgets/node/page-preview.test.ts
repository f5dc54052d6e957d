/*
 * Tests what the editor learns from LVGL about a page: where widgets are, how they look and which
 * fonts they use. Most tests build a page with show, change the store or call methods of a widget,
 * draw, and then read rectangles, pixels or styles. The draw in between matters, because many of
 * the values come from the last layout. Later tests turn to fonts, which are converted
 * asynchronously, and to memory inside the LVGL module.
 */
import { autorun } from 'mobx';
import { expect, test, vi } from 'vitest';
import type { Font } from '../../assets/common/fonts/font.ts';
import { provideLvglConverter } from '../../assets/common/fonts/lvgl/convert.ts';
import { convertHere } from '../../assets/node/fonts/convert-lvgl-font.ts';
import type { NewValues } from '../../project/common/model/new-values.ts';
import { provideProjectFiles } from '../../project/common/store/project-files.ts';
import { nodeProjectFiles } from '../../project/node/project-files.ts';
import { readShownStyle } from '../common/pages/page-editor-runtime.ts';
import { lvglPropertiesMap } from '../common/styles/catalog.ts';
import type { LVGLWidget } from '../common/widgets/lvgl-widget.ts';
import { show, widget } from './testing/show-page.ts';

const centered = { localStyles: { definition: { MAIN: { DEFAULT: { align: 'CENTER' } } } } };

// The page is 200 by 100, so a centred panel of 100 by 50 stands at 50 and 25. Pulled to 60, it
// stores a left of 10: the property is the distance from the centred place, while rect counts from
// the edge.
test('widgets know where LVGL has put them, and stay there when they are pulled', () => {
    const panel = widget('Panel', { width: 100, height: 50, widthUnit: 'px', heightUnit: 'px', ...centered });
    const { store, draw, widgets } = show([panel]);
    const [shown] = widgets as [LVGLWidget];
    expect(shown.rect).toEqual({ left: 50, top: 25, width: 100, height: 50 });
    shown.setRect({ left: 60, top: 25 });
    draw();
    expect([shown.left, shown.rect.left]).toEqual([10, 60]);
    store.undoManager.undo();
    draw();
    expect(shown.rect.left).toBe(50);
});

// Without a draw between the pulls, each one has to start from the values just stored and not from
// the last layout. An alignment makes this harder, as a new size moves the widget too.
test.each(['TOP_LEFT', 'TOP_MID', 'CENTER', 'BOTTOM_RIGHT'])('a widget at %s that is pulled several times within one picture ends where it was pulled to', align => {
    const localStyles = { definition: { MAIN: { DEFAULT: { align } } } };
    // The width of 61 is odd on purpose for the case of CENTER: (200 - 61) / 2 is 69.5, and the
    // rounding must not add up over several pulls.
    const { draw, widgets } = show([widget('Panel', { width: 61, height: 50, widthUnit: 'px', heightUnit: 'px', localStyles })]);
    const [panel] = widgets as [LVGLWidget];
    const before = panel.rect;
    const places = [{ left: 30, top: 20, width: 100, height: 60 }, { left: 33, top: 24, width: 90, height: 47 }, before];
    // The first round pulls to two places and ends at the second. The other pulls to all three and
    // ends where the widget was at first.
    for (const end of [1, 2]) {
        for (const rect of places.slice(0, end + 1)) panel.setRect(rect);
        draw();
        expect(panel.rect).toEqual(places[end]);
    }
    // Three moves add up to 3 and 6. The width that follows names no left, so the left edge has to
    // hold even where the alignment would spread the 10 extra pixels to both sides.
    for (let times = 0; times < 3; times++) panel.moveBy({ x: 1, y: 2 });
    panel.setRect({ width: 71 });
    draw();
    expect(panel.rect).toEqual({ ...before, left: before.left + 3, top: before.top + 6, width: 71 });
});

test('a widget that has only moved, or another size, is drawn as if the page were made anew', () => {
    const place = { left: 10, top: 10, width: 40, height: 20, widthUnit: 'px', heightUnit: 'px' };
    // Without radius, border and shadow the panel is an even red up to its edge, so single pixels
    // tell where it is.
    const look = { localStyles: { definition: { MAIN: { DEFAULT: { bg_color: '#ff0000', radius: 0, border_width: 0, shadow_width: 0 } } } } };
    const { store, runtime, draw, widgets, getPixels } = show([widget('Panel', { ...place, ...look }), widget('Panel', { ...place, left: 100 })]);
    // Probes three points at a height of 20. The panel covers 10 to 50 at first and just the first
    // point is red; at left 50 it covers 50 to 90 and reaches the second; with a width of 80 it
    // ends at 130 and reaches the third as well.
    const isRed = () => [20, 60, 95].map(x => getPixels()(x, 20) === '#ff0000');
    // With nothing changed since the picture, moveWidgets answers false.
    expect([isRed(), runtime.moveWidgets()]).toEqual([[true, false, false], false]);
    // Stays at 1 through both changes: neither place nor size makes the page build again, and
    // moveWidgets does the work.
    let builds = 0;
    const stop = autorun(() => {
        runtime.build();
        builds++;
    });
    store.updateObject(widgets[0]!, { left: 50 });
    expect([builds, runtime.moveWidgets(), isRed()]).toEqual([1, true, [false, true, false]]);
    store.updateObject(widgets[0]!, { width: 80 });
    expect([builds, runtime.moveWidgets(), isRed()]).toEqual([1, true, [false, true, true]]);
    stop();
    draw();
    expect(isRed()).toEqual([false, true, true]);
});

// The container is as wide as its contents, and one panel stands at 80% of that width. Moving the
// other from 120 to 0 changes the container, and with it the place of a panel that nobody touched.
test('so is one among others that take a part of what is as large as they are', () => {
    const size = { width: 20, height: 20, widthUnit: 'px', heightUnit: 'px' };
    const inside = [widget('Panel', { ...size, left: 80, leftUnit: '%' }), widget('Panel', { ...size, left: 120 })];
    const { store, runtime, draw, widgets } = show([widget('Container', { widthUnit: 'content', heightUnit: 'content', children: inside })]);
    const [container] = widgets as [LVGLWidget];
    store.updateObject(container.children[1]!, { left: 0 });
    runtime.moveWidgets();
    runtime.placeWidgets();
    // Read before the draw, so that the width reached by moving can be compared with the one after
    // it.
    const { width } = container.rect;
    draw();
    expect(width).toBe(container.rect.width);
});

test('what a widget holds is scrolled as far as there is any, and can be pulled there', () => {
    const inside = widget('Panel', { left: 0, top: 0, width: 40, height: 200, widthUnit: 'px', heightUnit: 'px' });
    const { draw, widgets } = show([widget('Panel', { width: 100, height: 50, widthUnit: 'px', heightUnit: 'px', widgetFlags: 'SCROLLABLE', children: [inside] })]);
    const panel = widgets[0]!;
    const child = panel.children[0]!;
    expect([panel.canScrollContents, child.canScrollContents]).toEqual([true, false]);
    const { top } = child.rect;
    // Scrolls and answers how far the child has gone up since the start, not since the last call.
    // So 30 and then -10 give 30 and 20.
    const scroll = (by: number) => {
        panel.scrollContents(0, by);
        draw();
        return top - child.rect.top;
    };
    expect([scroll(30), scroll(-10)]).toEqual([30, 20]);
    // Far more than there is, so the scrolling stops at the end. Going back 10 from there has to
    // show at once, which means that the surplus isn't remembered.
    const end = scroll(1000);
    expect([end < 200, scroll(-10)]).toEqual([true, end - 10]);
    // The child is still scrolled, yet a pull by 5 stores 5. What is scrolled away must not get
    // into the stored place.
    child.setRect({ top: child.rect.top + 5 });
    expect(child.top).toBe(5);
});

// The panel spans 10 to 110. The button at 30 fits and keeps its place on the page; the one at 150
// would be outside, so it is brought in horizontally and keeps its height of 30.
test('a widget that moves into another one stays where it is, or as near as there is place', () => {
    const pixels = { widthUnit: 'px', heightUnit: 'px' };
    const buttons = [30, 150].map(left => widget('Button', { ...pixels, left, top: 30, width: 20, height: 10 }));
    const { store, draw, widgets } = show([widget('Panel', { ...pixels, left: 10, top: 10, width: 100, height: 60 }), ...buttons]);
    const [panel, near, far] = widgets as [LVGLWidget, LVGLWidget, LVGLWidget];
    for (const button of [near, far]) {
        // The drop place has to be told while the button is still in its old list, as its place on
        // the page is what has to be kept.
        store.deleteObject(button, { dropPlace: panel.children });
        store.addObject(panel.children, button);
    }
    draw();
    const isInside = ({ rect }: LVGLWidget) => rect.left > 0 && rect.left + rect.width < panel.rect.width;
    expect([near.absolutePositionPoint, isInside(far), far.absolutePositionPoint.y]).toEqual([{ x: 30, y: 30 }, true, 30]);
});

test('a page that is a user widget is shown as its instances will be', () => {
    const { widgets } = show([widget('Label', { left: 20, top: 10, text: 'Hi' })], { isUserWidget: true });
    const { left, top, width } = widgets[0]!.rect;
    expect([left, top, width > 5]).toEqual([20, 10, true]);
});

test('where nothing is set, the look of the theme is told', () => {
    const { store, draw, widgets } = show([widget('Button')]);
    const [button] = widgets as [LVGLWidget];
    // Reads what LVGL shows for the main part, wherever it comes from: the theme, an inherited
    // style or one of the widget's own.
    const read = (name: string) => readShownStyle(button, 'MAIN', 'DEFAULT', lvglPropertiesMap.get(name)!);
    expect(['bg_color', 'bg_opa', 'text_font', 'text_align'].map(read)).toEqual(['#2196f3', 255, 'MONTSERRAT_14', 'AUTO']);
    const definition = { MAIN: { DEFAULT: { text_font: 'MONTSERRAT_20', text_align: 'CENTER' } } };
    // Two of the properties now have a value of their own, and after a draw it wins over the
    // theme's.
    store.updateObject(button.localStyles, { definition } as NewValues<LVGLWidget['localStyles']>);
    draw();
    expect(['text_font', 'text_align'].map(read)).toEqual(['MONTSERRAT_20', 'CENTER']);
});

// On a width of 200, a left of 10% is told as 20 and a width of 50% as 100. The height, given in
// pixels, comes back unchanged.
test.each(['8.4.0', '9.2.2'] as const)('places and sizes are told in pixels, however they are given: LVGL %s', lvglVersion => {
    const { widgets } = show([widget('Panel', { left: 10, leftUnit: '%', width: 50, widthUnit: '%', height: 20, heightUnit: 'px' })], { lvglVersion });
    const read = (name: string) => readShownStyle(widgets[0]!, 'MAIN', 'DEFAULT', lvglPropertiesMap.get(name)!);
    expect(['x', 'width', 'height'].map(read)).toEqual([20, 100, 20]);
});

/** A font as projects have it. */
function fontOf(name: string, size: number, lvglRanges: string) {
    // Reading and converting fonts both need an implementation provided first. Doing it here means
    // that no test with a font can forget it.
    provideProjectFiles(nodeProjectFiles);
    provideLvglConverter(convertHere);
    // The path starts at the working directory, so the tests have to run where node_modules is.
    const filePath = `${process.cwd()}/node_modules/dejavu-fonts-ttf/ttf/DejaVuSans.ttf`;
    return { name, renderingEngine: 'LVGL', bpp: 4, source: { filePath, size }, lvglRanges };
}

test('an inherited font of the project is told by its name', async () => {
    const fonts = [fontOf('Large', 30, '65-67')];
    const localStyles = { definition: { MAIN: { DEFAULT: { text_font: 'Large' } } } };
    const { project, draw, widgets } = show([widget('Panel', { localStyles, children: [widget('Label')] })], { fonts });
    // The conversion is asynchronous. Drawn before it is finished, the label couldn't have the
    // font yet.
    await (project.fonts![0] as Font).getLvglBinFileAsync();
    draw();
    expect(readShownStyle(widgets[0]!.children[0]!, 'MAIN', 'DEFAULT', lvglPropertiesMap.get('text_font')!)).toBe('Large');
});

// Letters has no digits, so the text 00 depends on the fallback, which isn't converted at the
// first draw. The two fonts also name each other as fallback, a circle that must do no harm.
test('a fallback that is converted later is taken then', async () => {
    const letters = { ...fontOf('Letters', 20, '65-90'), lvglFallbackFont: 'ui_font_digits' };
    const digits = { ...fontOf('Digits', 60, '48-57'), lvglFallbackFont: 'ui_font_letters' };
    const localStyles = { definition: { MAIN: { DEFAULT: { text_font: 'Letters' } } } };
    const { project, draw, widgets } = show([widget('Label', { localStyles, text: '00' })], { fonts: [letters, digits] });
    for (const font of project.fonts as Font[]) {
        await font.getLvglBinFileAsync();
        draw();
    }
    // Two digits at size 60 are wider than 70, which a label without the converted fallback
    // wouldn't reach.
    expect(widgets[0]!.rect.width).toBeGreaterThan(70);
});

test('a font that has changed leaves nothing behind', async () => {
    const fonts = [fontOf('Letters', 10, '65-67')];
    const localStyles = { definition: { MAIN: { DEFAULT: { text_font: 'Letters' } } } };
    const { project, store, module, runtime, draw, widgets } = show([widget('Label', { localStyles, text: 'AB' })], { fonts });
    const [font] = project.fonts as Font[];
    // Changes the size, waits for the conversion and draws, then answers the pointer to the font
    // that is in use now.
    const resize = async (size: number) => {
        store.updateObject(font!.source!, { size });
        await font!.getLvglBinFileAsync();
        draw();
        return runtime.getFontPtr(font!);
    };
    // The spy still calls the real function, so the memory is in fact freed and the test just
    // watches.
    const free = vi.spyOn(module, '_lvglFreeFont');
    const first = await resize(20);
    const { width } = widgets[0]!.rect;
    await resize(30);
    expect(widgets[0]!.rect.width).toBeGreaterThan(width);
    // The font of size 20 has to be the last one freed, and this comes after the font of size 30
    // has taken its place.
    expect(free).toHaveBeenLastCalledWith(first);
});

test('the memory of a page is used again when the page is made anew, and that of texts when they change', () => {
    const types = ['ButtonMatrix', 'Line', 'Roller', 'Tabview', 'Span', 'Scale', 'Label', 'QRCode'];
    const { store, page, module, draw, widgets } = show(types.map(type => widget(type, centered)));
    // Each round gives the last widget another text and switches the page's height between 90 and
    // 91, so that the page differs from the one before and is made anew.
    const change = (count: number) => {
        for (let i = 0; i < count; i++) {
            store.updateObject(widgets.at(-1)!, { text: `text ${i}` } as NewValues<LVGLWidget>);
            store.updateObject(page, { height: 90 + (i % 2) });
            draw();
        }
    };
    // The first rounds let the heap grow to what such a page needs, before anything is measured.
    change(20);
    // Nothing of these sizes has been freed.
    const end = module._malloc!(2 ** 20) + 2 ** 20;
    change(100);
    // The new block has to begin exactly where the first one ended. Had a hundred more rounds left
    // something behind, the heap would have grown past that point and the address would be higher.
    expect(module._malloc!(2 ** 21)).toBe(end);
});
