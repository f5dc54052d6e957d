import { expect, test } from 'vitest';
import '../../pages/common/register-pages.ts';
import '../common/register-lvgl-widgets.ts';
import { openProject } from '../../flow/common/testing/open-project.ts';
import { createModule } from '../../lvgl/common/module/lvgl-module.ts';
import { readBuiltInFonts } from '../../lvgl/node/testing/fonts.ts';
import type { Page } from '../../pages/common/pages/page.ts';
import { findClass } from '../../project/common/model/class-registry.ts';
import type { NewValues } from '../../project/common/model/new-values.ts';
import { LVGLPageEditorRuntime, readShownStyle } from '../common/pages/page-editor-runtime.ts';
import { lvglPropertiesMap } from '../common/styles/catalog.ts';
import type { LVGLWidget } from '../common/widgets/lvgl-widget.ts';

const fonts = readBuiltInFonts();

const widget = (type: string, json: object = {}) => ({ ...findClass(`LVGL${type}Widget`)!.classInfo.defaultValue, type: `LVGL${type}Widget`, ...json });

function show(components: object[], { isUserWidget = false, ...more } = {}) {
    const page = { name: 'Main', width: 200, height: 100, components, isUsedAsUserWidget: isUserWidget };
    const general = { lvglVersion: '9.2.2', displayWidth: 200, displayHeight: 100 };
    const project = openProject({ projectType: 'lvgl', flowSupport: true, general, userPages: isUserWidget ? [] : [page], userWidgets: isUserWidget ? [page] : [], ...more });
    const module = createModule('9.2.2', { fonts });
    module._init!(0, 0, 0, 0, 200, 100, 0, 0, 0);
    const shown = (isUserWidget ? project.userWidgets : project.userPages)[0] as Page;
    const runtime = new LVGLPageEditorRuntime(shown, module);
    const draw = () => {
        runtime.build();
        runtime.scrollWidgets();
        runtime.placeWidgets();
    };
    draw();
    const widgets = ((shown.lvglScreenWidget as LVGLWidget | undefined)?.children ?? shown.components) as LVGLWidget[];
    return { store: project._store!, module, draw, widgets };
}

const centered = { localStyles: { definition: { MAIN: { DEFAULT: { align: 'CENTER' } } } } };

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

test('what a widget holds is scrolled as far as there is any, and can be pulled there', () => {
    const inside = widget('Panel', { left: 0, top: 0, width: 40, height: 200, widthUnit: 'px', heightUnit: 'px' });
    const { draw, widgets } = show([widget('Panel', { width: 100, height: 50, widthUnit: 'px', heightUnit: 'px', widgetFlags: 'SCROLLABLE', children: [inside] })]);
    const panel = widgets[0]!;
    const child = panel.children[0]!;
    expect([panel.canScrollContents, child.canScrollContents]).toEqual([true, false]);
    const { top } = child.rect;
    const scroll = (by: number) => {
        panel.scrollContents(0, by);
        draw();
        return top - child.rect.top;
    };
    expect([scroll(30), scroll(-10)]).toEqual([30, 20]);
    const end = scroll(1000);
    expect([end < 200, scroll(-10)]).toEqual([true, end - 10]);
    child.setRect({ top: child.rect.top + 5 });
    expect(child.top).toBe(5);
});

test('a page that is a user widget is shown as its instances will be', () => {
    const { widgets } = show([widget('Label', { left: 20, top: 10, text: 'Hi' })], { isUserWidget: true });
    const { left, top, width } = widgets[0]!.rect;
    expect([left, top, width > 5]).toEqual([20, 10, true]);
});

test('where nothing is set, the look of the theme is told', () => {
    const { store, draw, widgets } = show([widget('Button')]);
    const [button] = widgets as [LVGLWidget];
    const read = (name: string) => readShownStyle(button, 'MAIN', 'DEFAULT', lvglPropertiesMap.get(name)!);
    expect(['bg_color', 'bg_opa', 'text_font', 'text_align'].map(read)).toEqual(['#2196f3', 255, 'MONTSERRAT_14', 'AUTO']);
    const definition = { MAIN: { DEFAULT: { text_font: 'MONTSERRAT_20', text_align: 'CENTER' } } };
    store.updateObject(button.localStyles, { definition } as NewValues<LVGLWidget['localStyles']>);
    draw();
    expect(['text_font', 'text_align'].map(read)).toEqual(['MONTSERRAT_20', 'CENTER']);
});

test('the memory of a page is used again when the page is made anew', () => {
    const { module, draw } = show(['ButtonMatrix', 'Line', 'Roller', 'Tabview', 'Span', 'Scale', 'Label'].map(type => widget(type, centered)));
    const findFree = () => {
        const address = module._malloc!(4096);
        module._free!(address);
        return address;
    };
    for (let i = 0; i < 20; i++) draw();
    const before = findFree();
    for (let i = 0; i < 100; i++) draw();
    expect(findFree()).toBe(before);
});
