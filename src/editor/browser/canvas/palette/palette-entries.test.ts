/*
 * Tries the palette against real projects. For each project type, the first test takes every
 * widget and action entry through placing, duplicating and undoing, and compares the project with
 * its state at the start. The second puts a text widget into holders that already stand on a page
 * and checks where it ends up. Both need the parts loaded and the editor initialised, which is
 * done once beforehand.
 */
import { readdirSync } from 'node:fs';
import { join } from 'node:path';
import { beforeAll, expect, test } from 'vitest';
import { openProject } from '../../../../flow/common/testing/open-project.ts';
import { ActionComponent } from '../../../../pages/common/components/action-component.ts';
import { getAllComponentClasses, getGroups } from '../../../../pages/common/palette/component-palette.ts';
import { newComponent } from '../../../../pages/common/palette/new-component.ts';
import { Widget } from '../../../../pages/common/widgets/widget.ts';
import { objectToJson } from '../../../../project/common/file/object-writer.ts';
import type { QelObjectClass } from '../../../../project/common/model/qel-object.ts';
import { initProjectEditor } from '../../../../project/common/project-editor.ts';
import { getProjectStore } from '../../../../project/common/store/get-project-store.ts';
import { addComponent } from '../add-component.ts';
import { duplicateObjects } from '../clipboard.ts';
import { EditorFlowContext } from '../editor-flow-context.ts';
import { FlowTabState } from '../flow-tab-state.ts';
import { getObjectBoundingRect } from '../object-rects.ts';

/**
 * Four levels up from this folder is src, where the search for parts begins.
 */
const SOURCES = join(import.meta.dirname, '../../../..');

beforeAll(async () => {
    // Takes files that lie directly in a common folder and end in -part.ts. The dot after common
    // stands for the path separator of either platform.
    const parts = readdirSync(SOURCES, { recursive: true, encoding: 'utf8' }).filter(file => /common.[\w-]+-part\.ts$/.test(file));
    // All parts are loaded, one after another, before the editor is initialised.
    for (const part of parts) await import(join(SOURCES, part));
    await initProjectEditor();
});

test.each(['dashboard', 'firmware', 'firmware-module', 'applet', 'resource', 'qel-gui-lite', 'lvgl'])('everything in the palette of a project "%s" is put on the page, selected, duplicated and undone', projectType => {
    // An LVGL project starts with a screen widget as large as the page; the others start with an
    // empty page.
    const screen = projectType === 'lvgl' ? [{ type: 'LVGLScreenWidget', left: 0, top: 0, width: 400, height: 300, children: [] }] : [];
    const general = { projectVersion: 'v3', lvglVersion: '9.4.0' };
    // The page isn't at the origin, so a mix-up of page coordinates with those of a parent shows
    // in the positions checked below.
    const page = { name: 'Main', left: 100, top: 50, width: 400, height: 300, components: screen, connectionLines: [] };
    const project = openProject({ projectType, flowSupport: true, general, userPages: [page] });
    const store = getProjectStore(project);
    const context = new EditorFlowContext(store, new FlowTabState(project.userPages[0]!));
    const before = objectToJson(project);
    // Faults are collected, so that one run names all entries that fail and not just the first.
    const faults: string[] = [];
    // The groups matter only for display, so they are flattened into one list, for widgets and
    // then for actions.
    const entries = [Widget, ActionComponent].flatMap(base => [...getGroups(getAllComponentClasses(store, base as unknown as QelObjectClass), store).values()].flat());
    for (const entry of entries) {
        const expectThat = (isSo: boolean, what: string) => isSo || faults.push(`${entry.name} ${what}`);
        const component = newComponent(store, entry);
        // The point lies inside the page, which reaches from (100, 50) to (500, 350).
        addComponent(context, component, { x: 150, y: 120 });
        expectThat(context.viewState.selectedObjects[0] === component, 'is not selected');
        const { left, top, width, height } = getObjectBoundingRect(component);
        expectThat(left === 150 && top === 120, `stands at ${left}, ${top}`);
        // Only widgets have to have a size here; actions are let off.
        expectThat(component instanceof ActionComponent || (width > 0 && height > 0), 'has no size');
        duplicateObjects(context);
        const [copy] = context.viewState.selectedObjects;
        // The duplicate is expected 20 to the right: 150 + 20 = 170.
        expectThat(copy !== component && getObjectBoundingRect(copy!).left === 170, 'has no duplicate beside it');
        // One undo for the duplicate and one for the component, so each has to be a single step.
        // This also gives the next entry an unchanged page.
        store.undoManager.undo();
        store.undoManager.undo();
        expectThat(objectToJson(project) === before, 'is not undone');
    }
    // Without entries the loop would find no faults and the test would pass for nothing.
    expect(entries.length).toBeGreaterThan(0);
    expect(faults).toEqual([]);
});

// Only the properties named in the last column are compared. In the grid, the point is 70 - 10 =
// 60 from the left, past the item's width of 40, yet the text is expected in the item at left 0;
// its top is 30 - 10 = 20.
test.each([
    ['a select fills it', { type: 'SelectWidget', widgets: [] }, { left: 0, top: 0, width: 100, height: 60 }],
    ['a grid, beside its item, comes into that', { type: 'GridWidget', itemWidget: { type: 'ContainerWidget', width: 40, height: 60, widgets: [] } }, { left: 0, top: 20 }]
])('what is put into %s', (_, holder, expected) => {
    const components = [{ left: 10, top: 10, width: 100, height: 60, ...holder }];
    const project = openProject({ projectType: 'dashboard', userPages: [{ name: 'Main', left: 0, top: 0, width: 400, height: 300, components, connectionLines: [] }] });
    const store = getProjectStore(project);
    const page = project.userPages[0]!;
    const context = new EditorFlowContext(store, new FlowTabState(page));
    const entry = [...getGroups(getAllComponentClasses(store, Widget as unknown as QelObjectClass), store).values()].flat().find(({ name }) => name === 'TextDashboardWidget')!;
    const text = newComponent(store, entry);
    // The last argument is the holder, which stands first on the page.
    addComponent(context, text, { x: 70, y: 30 }, page.components[0]);
    expect(text).toMatchObject(expected);
    // The page still has just the holder, so the text didn't land beside it.
    expect(page.components).toHaveLength(1);
});
