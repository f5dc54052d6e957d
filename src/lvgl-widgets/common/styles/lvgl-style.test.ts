/*
 * Checks named styles in a small LVGL project: how local values move into them, how names are kept
 * unique, which values are redundant, and what is offered for selection. `open` builds the same
 * project each time, with a button that uses the style "child" inside "base", and only the LVGL
 * version differs. The tests then act on the live objects it returns and read the results from the
 * project itself.
 */
import { expect, test } from 'vitest';
import '../../../pages/common/register-pages.ts';
import '../register-lvgl-widgets.ts';
import { openProject } from '../../../flow/common/testing/open-project.ts';
import type { Page } from '../../../pages/common/pages/page.ts';
import { provideProjectDialogs } from '../../../project/common/dialogs/project-dialogs.ts';
import { loadProject } from '../../../project/common/store/project-text.ts';
import type { EnumItem } from '../../../project/common/model/class-info.ts';
import { getClassInfo } from '../../../project/common/model/object-tree.ts';
import { uniqueValue } from '../../../project/common/project/unique-value.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import type { LVGLWidget } from '../widgets/lvgl-widget.ts';
import { localStylesMenu } from './local-styles-menu.ts';
import { LVGLStyle } from './lvgl-style.ts';
import { text_font_property_info } from './catalog.ts';
import { getStyledTypes } from './styled-types.ts';

/**
 * Wraps the values as a definition object is stored: a `definition` that holds part, state and
 * then properties.
 */
const values = (values: object) => ({ definition: { MAIN: { DEFAULT: values } } });
const button = { name: 'base', forWidgetType: 'LVGLButtonWidget' };

function open(lvglVersion: string) {
    // The radius repeats that of the style around it, which makes it redundant; bg_opa is the
    // child's own.
    const child = { ...button, name: 'child', definition: values({ radius: 4, bg_opa: 100 }) };
    const styles = [{ ...button, definition: values({ radius: 4, pad_top: 2 }), childStyles: [child] }];
    // One value that the style has as well, 50 against 100, and one that it lacks: so both
    // replacing and adding can be seen.
    const widget = { type: 'LVGLButtonWidget', useStyle: 'child', localStyles: values({ bg_opa: 50, pad_left: 1 }) };
    const project = openProject({
        projectType: 'lvgl',
        general: { lvglVersion },
        lvglStyles: { styles, defaultStyles: { LVGLButtonWidget: 'base' } },
        userPages: [{ name: 'Main', width: 100, height: 100, components: [widget] }]
    });
    const screen = (project.userPages[0] as Page).lvglScreenWidget as LVGLWidget;
    // The button is the first child of the page's screen widget.
    return { project, store: getProjectStore(project), widget: screen.children[0]!, base: project.lvglStyles.styles[0]!, child: project.lvglStyles.styles[0]!.childStyles[0]! };
}

test('what a widget sets itself can go to its style, for all widgets that have it', () => {
    const { store, widget, child } = open('9.5.0');
    // Menu entries needn't be objects, hence the test of the type before the text is read.
    for (const entry of localStylesMenu([widget])) if (typeof entry === 'object' && entry.text === 'Update Style') entry.onClick?.();
    // The radius of 4 stays, bg_opa goes from 100 to 50 and pad_left is added. The widget's
    // definition is undefined, not an empty map.
    expect([child.definition.definition, widget.localStyles.definition]).toEqual([values({ radius: 4, bg_opa: 50, pad_left: 1 }).definition, undefined]);
    // With nothing left on the widget, the menu has nothing to offer.
    expect(localStylesMenu([widget])).toEqual([]);
    // A single undo must take back both the change of the style and the reset of the widget.
    store.undoManager.undo();
    expect([child.definition.definition!.MAIN!.DEFAULT!.bg_opa, widget.localStyles.hasModifications]).toEqual([100, true]);
});

test('a style made of what a widget sets itself keeps the look that the widget has by default', async () => {
    const { store, widget, base } = open('9.5.0');
    // Without a named style the widget falls back on "base", the default for buttons.
    store.updateObject(widget, { useStyle: undefined });
    // Answers the dialog at once with a name, so no user interface is needed.
    provideProjectDialogs({ showGenericDialog: async () => ({ values: { name: 'made' } }) } as never);
    for (const entry of localStylesMenu([widget])) if (typeof entry === 'object' && entry.text === 'Create New Style') entry.onClick?.();
    // The menu entry starts an asynchronous function and doesn't hand out its promise, so the test
    // has to wait for the effect.
    await expect.poll(() => widget.useStyle).toBe('made');
    // The new style stands inside "base" and not beside it; otherwise the widget would lose the
    // radius and the padding from there.
    expect(base.childStyles.map(({ name }) => name)).toEqual(['child', 'made']);
});

test('a name that a style has anywhere in the tree is taken', () => {
    const { base, child, project } = open('9.5.0');
    const nameInfo = LVGLStyle.classInfo.properties.find(({ name }) => name === 'name');
    // `uniqueValue` gives a validator, which answers null when the name is free.
    const isTaken = (object: object, name: string) => uniqueValue(object, project.lvglStyles.styles, nameInfo)({ name }, 'name') !== null;
    // Only the top list is passed in, yet "child" is found inside "base". A style may keep its own
    // name, so the third answer is false.
    expect([isTaken({}, 'child'), isTaken(base, 'child'), isTaken(child, 'child'), isTaken({}, 'other')]).toEqual([true, true, false, false]);
});

test('a style that sets what it would have anyway can do without', () => {
    const { base, child } = open('9.5.0');
    // A style with none around it can have nothing redundant. "base" is the default because
    // `defaultStyles` names it for buttons.
    expect([base.redundantModifications.length, base.isDefault, child.isDefault]).toEqual([0, true, false]);
    // The radius goes, since 4 is also what "base" gives, while bg_opa stays, since "base" doesn't
    // set it.
    child.removeRedundantModifications();
    expect(child.definition.definition).toEqual(values({ bg_opa: 100 }).definition);
});

test('styles are made for the widgets that the version of LVGL has', () => {
    const typesOf = (version: string) => getStyledTypes(open(version).store).map(({ label }) => label);
    const [older, newer] = [typesOf('8.4.0'), typesOf('9.5.0')];
    // Each pair says whether 8.4.0 and 9.5.0 have the type: Meter only the older, Scale only the
    // newer, Screen both.
    expect(['Meter', 'Scale', 'Screen'].map(name => [older.includes(name), newer.includes(name)])).toEqual([[true, false], [false, true], [true, true]]);
});

test('styles and fonts of imported projects are offered too', () => {
    const { project, store, widget } = open('9.5.0');
    // Of the two styles in the library only the first is for buttons, so the second must not be
    // offered to the widget.
    const lvglStyles = { styles: [button, { ...button, name: 'other', forWidgetType: 'LVGLPanelWidget' }] };
    const library = loadProject(store, { settings: { general: { projectType: 'lvgl', lvglVersion: '9.5.0' }, build: {} }, fonts: [{ name: 'Digits' }], lvglStyles });
    const imports = [{ projectFilePath: 'lib.qel-project', importAs: 'lib' }];
    store.updateObject(project.settings.general, { imports: imports as never });
    // Puts the library among the open projects by hand, so that the import is resolved without
    // reading a file.
    store.openProjectsManager.openProjects = [{ filePath: 'lib', project: library, masterOf: [], importedBy: [...project.settings.general.imports] }];
    // Both lists of items are functions of the object, and are called here with the widget.
    const idsOf = (enumItems: unknown) => (enumItems as (object: LVGLWidget) => EnumItem[])(widget).map(({ id }) => id);
    const useStyle = getClassInfo(widget).properties.find(({ name }) => name === 'useStyle')!;
    // What is imported has the import's name in front. The project has no fonts of its own, so the
    // library's font comes first, before the built-in ones.
    expect([idsOf(useStyle.enumItems), idsOf(text_font_property_info.enumItems)[0]]).toEqual([['base', 'child', 'lib.base'], 'lib.Digits']);
});
