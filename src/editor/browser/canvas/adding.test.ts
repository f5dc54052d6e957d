/*
 * Checks where components land when they are added, pasted or duplicated, which list takes them,
 * and how undo treats this. A fresh page with nested containers is opened before each test, and
 * the helpers turn its lists into short texts that can be compared. The numbers expected follow
 * from three things: the page's own origin, the size of the view, and a step of 20 by which copies
 * stand aside.
 */
import { beforeEach, expect, test } from 'vitest';
import type { Component } from '../../../pages/common/components/component.ts';
import type { Flow } from '../../../pages/common/flows/flow.ts';
import { openPage } from '../../../pages/common/testing/open-page.ts';
import { getCopiedText } from '../../../project/common/clipboard/project-clipboard.ts';
import { createObject } from '../../../project/common/file/create-object.ts';
import { getClass } from '../../../project/common/model/object-tree.ts';
import { UIStateStore } from '../session/ui-state/ui-state-store.ts';
import { addComponent } from './add-component.ts';
import { placeAdded } from './place-when-drawn.ts';
import { copyObjects, duplicateObjects, pasteFromClipboard } from './clipboard.ts';
import { EditorFlowContext } from './editor-flow-context.ts';
import { FlowPanel } from './flow-panel.ts';
import { type FlowObject, FlowTabState } from './flow-tab-state.ts';
import { getObjectBoundingRect } from './object-rects.ts';
import { getPageTree } from './structure/page-tree.ts';

/**
 * The rest comes last, so it can replace the type and the size given here.
 */
const box = (objID: string, left: number, top: number, rest = {}) => ({ objID, type: 'Plain', left, top, width: 50, height: 20, ...rest });
const holder = (objID: string, left: number, top: number, ...widgets: object[]) => box(objID, left, top, { type: 'Container', width: 200, height: 100, widgets });
/** A file may lack the size of what sizes itself. */
const probe = (objID: string, left: number, top: number) => ({ objID, type: 'Probe', left, top });

let opened: ReturnType<typeof openPage>;

/** A page that begins at 100, 50, and has containers in containers. */
beforeEach(() => {
    // Places count from the parent. On the page's plane k begins at 140, 110 (100 + 40, 50 + 60),
    // and inner at 160, 140.
    opened = openPage(
        { left: 100, top: 50, components: [holder('k', 40, 60, box('low', 5, 5), box('high', 10, 10), holder('inner', 20, 30)), box('a', 0, 0), probe('p', 600, 0)] },
        { actions: [{ objID: 'action', name: 'act', implementationType: 'flow', components: [], connectionLines: [], localVariables: [] }] }
    );
    opened.store.uiStateStore = new UIStateStore(opened.store, () => undefined);
});

const find = (id: string) => opened.find<Component & FlowObject>(id);

function openCanvas(flow: Flow = opened.page) {
    const context = new EditorFlowContext(opened.store, new FlowTabState(flow));
    // Page coordinates are those of the window.
    context.tabState.transform.set({ translate: { x: -500, y: -400 }, scale: 1 });
    // The translation of -500, -400 takes away half of this size, so the middle of the view is the
    // page point 500, 400. The places expected after pasting rest on that.
    context.tabState.transform.clientRect = { left: 0, top: 0, width: 1000, height: 800 };
    return context;
}

/** Names and places of what a list holds, with what that holds; copies are called by their class. */
const describe = (components: readonly Component[]): string =>
    components
        .map(component => {
            const { widgets = [] } = component as { widgets?: Component[] };
            // The ids written in this test are shorter than eight characters, so a longer one
            // belongs to a copy.
            const name = component.objID.length < 8 ? component.objID : component.type;
            return `${name} ${component.left},${component.top}${widgets.length ? ` (${describe(widgets)})` : ''}`;
        })
        .join(' ');

const INSIDE = 'low 5,5 high 10,10 inner 20,30';

// Every copy is 20 further right and down within its own parent: low at 5, 5 gives 25, 25. In the
// second case high is selected first, yet the copy of low comes first, as in the list. One undo
// has to remove all copies.
test.each([
    ['a container', ['k'], `k 40,60 (${INSIDE}) a 0,0 p 600,0 Container 60,80 (Plain 5,5 Plain 10,10 Container 20,30)`],
    ['some of a container, the upper one first', ['high', 'low'], `k 40,60 (${INSIDE} Plain 25,25 Plain 30,30) a 0,0 p 600,0`],
    ['things of several places', ['a', 'low', 'p'], `k 40,60 (${INSIDE} Plain 25,25) a 0,0 p 600,0 Plain 20,20 Probe 620,20`]
])('duplicates stand beside their originals, in their order: %s', (_, ids, expected) => {
    const context = openCanvas();
    context.viewState.selectObjects(ids.map(find));
    duplicateObjects(context);
    expect(describe(opened.page.components)).toBe(expected);
    opened.store.undoManager.undo();
    expect(describe(opened.page.components)).toBe(`k 40,60 (${INSIDE}) a 0,0 p 600,0`);
});

// A container of 200 by 100 in the middle of the view begins at 400, 350, which is 500 - 100 and
// 400 - 50. The later copies each stand 20 further. They must not go into the copy that is
// selected, though it is a container too.
test('pasting again and again, with the last copy still selected, puts none into another', () => {
    const context = openCanvas();
    context.viewState.selectObjects([find('k')]);
    copyObjects(context, context.viewState.selectedObjects);
    for (let times = 0; times < 3; times++) pasteFromClipboard(context, getCopiedText());
    // Skips the three originals k, a and p.
    const copies = opened.page.components.slice(3);
    // In the middle of the view, and then beside each other.
    expect(copies.map(getObjectBoundingRect).map(({ left, top }) => [left, top])).toEqual([[400, 350], [420, 370], [440, 390]]);
});

// The widget comes to the middle of its container: (200 - 50) / 2 is 75 and (100 - 20) / 2 is 40.
// In the second case the closing bracket matters, as it shows that the copy is the last one inside
// k and not on the page.
test.each([
    ['into the selected container', 'inner', 'inner 20,30 (Plain 75,40)'],
    ['into the one around the selected widget', 'low', 'Plain 75,40)']
])('what is pasted comes %s, and into sight there', (_, selected, expected) => {
    const context = openCanvas();
    copyObjects(context, [find('a')]);
    context.viewState.selectObjects([find(selected)]);
    pasteFromClipboard(context, getCopiedText());
    expect(describe(opened.page.components)).toContain(expected);
});

test('widgets that are pasted with their steps stay on the page, and these beside it, a little aside', () => {
    const context = openCanvas();
    copyObjects(context, [find('a'), find('p')]);
    context.viewState.deselectAllObjects();
    pasteFromClipboard(context, getCopiedText());
    expect(opened.page.components.slice(3).map(({ left, top }) => [left, top])).toEqual([[20, 20], [620, 20]]);
});

const newOne = (like: string) => createObject(opened.store, { ...box('', 0, 0), type: find(like).type }, getClass(find(like)) as never) as Component;

test('a new widget goes into the container that is pressed, and lands at the point of the page', () => {
    const context = openCanvas();
    const added = newOne('a');
    // The point is on the page's plane, where inner begins at 160, 140. That leaves 20, 20 as the
    // place within it.
    addComponent(context, added, { x: 180, y: 160 }, find('inner'));
    expect(describe((find('inner') as unknown as { widgets: Component[] }).widgets)).toBe('Plain 20,20');
    expect(getObjectBoundingRect(added)).toMatchObject({ left: 180, top: 160 });
});

// The placing moves the widget from 20, 0 to 120, 40, a shift of 100, 40. Undoing the update must
// bring back its old left of 0 with the same shift, hence 100, 40.
test('what was moved before it had its place is moved there by undo and redo, too', () => {
    const { store, page } = opened;
    store.savedRevision = store.lastRevision;
    const added = store.addObject(page.components, newOne('a'));
    store.updateObject(added, { left: 20 });
    placeAdded([[added, { left: 120, top: 40 }]]);
    const places = (['undo', 'redo'] as const).map(way => {
        store.undoManager[way]();
        return [added.left, added.top];
    });
    expect(places).toEqual([[100, 40], [120, 40]]);
    // Two steps, the update and the addition, lead back to the saved revision. The placing must
    // therefore have added no step of its own.
    for (let steps = 0; steps < 2; steps++) store.undoManager.undo();
    expect(store.isModified).toBe(false);
});

// The Plain widget leaves the front face showing, and only the Probe switches to the back.
test('a step that comes to the front face shows the back, where it can be seen', () => {
    const context = openCanvas();
    opened.store.uiStateStore!.pageEditorFrontFace = true;
    addComponent(context, newOne('a'), { x: 0, y: 0 });
    expect(context.frontFace).toBe(true);
    const step = newOne('p');
    addComponent(context, step, { x: 0, y: 0 });
    expect([context.frontFace, context.viewState.selectedObjects]).toEqual([false, [step]]);
});

// Of k, a and p only the Probe arrives, with its corner in the middle of the view.
test('a user action takes the steps of a page, and no widgets', () => {
    copyObjects(openCanvas(), [...opened.page.components] as FlowObject[]);
    const [action] = opened.project.actions;
    pasteFromClipboard(openCanvas(action), getCopiedText());
    expect(describe(action!.components)).toBe('Probe 500,400');
});

test('the tree of a page puts copies beside their originals too, in one undo step', () => {
    const tree = getPageTree(new FlowTabState(opened.page));
    tree.selectItem(find('k'));
    tree.duplicateSelection();
    // Here the copy follows its original directly, while duplicating on the canvas puts it at the
    // end of the list.
    expect(describe(opened.page.components)).toBe(`k 40,60 (${INSIDE}) Container 60,80 (Plain 5,5 Plain 10,10 Container 20,30) a 0,0 p 600,0`);
    opened.store.undoManager.undo();
    expect(opened.store.undoManager.canUndo).toBe(false);
});

test('a list whose item was deleted takes the next widget for it, pasted on the canvas or in the tree', () => {
    opened = openPage({ components: [box('list', 0, 0, { type: 'List', itemWidget: box('item', 0, 0) }), box('a', 0, 0)] });
    const tabState = new FlowTabState(opened.page);
    const context = new EditorFlowContext(opened.store, tabState);
    context.tabState.transform.clientRect = { left: 0, top: 0, width: 1000, height: 800 };
    const list = find('list') as Component & { itemWidget?: Component };
    // Both views work on one tab state and one page, so each round must leave the list as it found
    // it.
    for (const view of [new FlowPanel(context), getPageTree(tabState)]) {
        tabState.selectObjects([find('item')]);
        view.deleteSelection();
        expect(list.itemWidget).toBe(undefined);
        tabState.selectObjects([find('a')]);
        view.copySelection();
        tabState.selectObjects([list]);
        view.pasteSelection();
        // The page still holds two components, the list and a, so the copy went into the list and
        // not beside it.
        expect([list.itemWidget?.type, opened.page.components.length]).toEqual(['Plain', 2]);
        // The first undo takes back the paste and the second the deletion. The very same item
        // object must return, not an equal one.
        opened.store.undoManager.undo();
        opened.store.undoManager.undo();
        expect(list.itemWidget).toBe(find('item'));
    }
});
