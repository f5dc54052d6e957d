/*
 * Checks what copying, pasting, dragging and deleting do to a page, from the canvas panel as well
 * as from the trees beside it. Each test starts with a new project, whose page has a screen
 * holding a label, an arc and a panel with an inner label. Objects are fetched by id, and the
 * nesting is compared as a line of text. Loops undo each round, so that the next one finds the
 * page as it was.
 */
import { beforeEach, expect, test } from 'vitest';
import '../../../lvgl-widgets/common/register-lvgl-widgets.ts';
import { openProject } from '../../../flow/common/testing/open-project.ts';
import { Component } from '../../../pages/common/components/component.ts';
import { ConnectionLine } from '../../../pages/common/flows/connection-line.ts';
import { Page } from '../../../pages/common/pages/page.ts';
import '../../../pages/common/register-pages.ts';
import { createObject } from '../../../project/common/file/create-object.ts';
import { objectToJS } from '../../../project/common/file/object-writer.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';
import { canDrop, drop, startDrag } from '../trees/drag-and-drop.ts';
import { renameItem } from '../trees/rename-item.ts';
import { TreeAdapter } from '../trees/tree-adapter.ts';
import { EditorFlowContext } from './editor-flow-context.ts';
import { FlowPanel } from './flow-panel.ts';
import { type FlowObject, FlowTabState } from './flow-tab-state.ts';
import { getPageTree } from './structure/page-tree.ts';

/**
 * Shared by the page and its widgets, so all of them begin at 0, 0. A copy that has another place
 * has therefore been shifted on purpose.
 */
const SIZE = { left: 0, top: 0, width: 100, height: 40 };
const widget = (objID: string, type: string, ...children: object[]) => ({ objID, type, ...SIZE, children });

let page: Page;
let store: ProjectStore;
let tabState: FlowTabState;
let panel: FlowPanel;

beforeEach(() => {
    // These ids are the names which the tests pass to find, and all are shorter than eight
    // characters, as describe needs.
    const widgets = [widget('label', 'LVGLLabelWidget'), widget('arc', 'LVGLArcWidget'), widget('panel', 'LVGLPanelWidget', widget('inner', 'LVGLLabelWidget'))];
    const components = [widget('screen', 'LVGLScreenWidget', ...widgets)];
    const project = openProject({
        projectType: 'lvgl',
        flowSupport: true,
        general: { lvglVersion: '9.2.2' },
        userPages: [{ ...SIZE, objID: 'page', name: 'Main', components, localVariables: [{ objID: 'speed', name: 'speed', type: 'integer' }] }]
    });
    store = getProjectStore(project);
    page = project.userPages[0] as Page;
    // One tab state serves the canvas panel and the structure tree, so a selection made in it
    // counts for both.
    tabState = new FlowTabState(page);
    panel = new FlowPanel(new EditorFlowContext(store, tabState));
});

/**
 * The cast hides that an unknown id gives undefined; a mistyped id shows up only where the result
 * is used.
 */
const find = (id: string) => store.project!._objectsMap.get(id) as Component & FlowObject;

/** What holds what: "screen (arc label panel (inner))"; copies are called by their class. */
const describe = (components: readonly Component[]): string =>
    components
        .map(component => {
            const { children = [] } = component as { children?: Component[] };
            // Ids given by the tests are short, those of copies are longer. A copy is called by
            // its type without the first four and last six characters: LVGLLabelWidget becomes
            // Label. The names are then sorted, capitals first, so the order of siblings isn't
            // checked here.
            const name = component.objID.length < 8 ? component.objID : component.type.slice(4, -6);
            return children.length ? `${name} (${describe(children)})` : name;
        })
        .sort()
        .join(' ');

/**
 * Functions, so that each call works with the page and tab state of the running test.
 */
const panels = {
    canvas: () => panel,
    structure: () => getPageTree(tabState),
    variables: () => new TreeAdapter({ root: page.localVariables })
};

// Each row tells what is copied, what is selected when pasting, and what the screen then holds. A
// target without children gets the copies beside it, a panel gets them inside. The last row is the
// exception: a panel that is pasted while it is itself selected comes beside itself, not into
// itself.
test.each<[what: string, copied: string[], target: string[], expected: string]>([
    ['one beside another', ['label'], ['arc'], 'Label arc label panel (inner)'],
    ['several beside another', ['label', 'arc'], ['inner'], 'arc label panel (Arc Label inner)'],
    ['several where nothing is selected', ['label', 'arc'], [], 'Arc Label arc label panel (inner)'],
    ['several into what holds others', ['label', 'arc'], ['panel'], 'arc label panel (Arc Label inner)'],
    ['what holds others while it is still selected', ['panel'], ['panel'], 'Panel (Label) arc label panel (inner)']
])('copied widgets come to the same place from the canvas and its tree: %s', (_, copied, target, expected) => {
    // Four rounds for each row: copied on the canvas or in the tree, and pasted in either.
    for (const from of ['canvas', 'structure'] as const)
        for (const to of ['canvas', 'structure'] as const) {
            tabState.selectObjects(copied.map(find));
            panels[from]().copySelection();
            // The target is selected after copying, since pasting goes by the selection at that
            // moment.
            tabState.selectObjects(target.map(find));
            panels[to]().pasteSelection();
            // The two names stand in the comparison so that a failure tells which round it was.
            expect([from, to, describe(page.components)]).toEqual([from, to, `screen (${expected})`]);
            // One undo has to take back the whole paste, even of several widgets; anything left
            // over would spoil the next round.
            store.undoManager.undo();
        }
});

test('the tree of a page copies all that is selected on the canvas, as the canvas does', () => {
    // The line joins the two widgets that are copied along with it. It isn't a component, so the
    // test counts the lines separately: one before, two after.
    store.addObject(page.connectionLines, createObject(store, { objID: 'line', source: 'label', output: 'a', target: 'arc', input: 'b' }, ConnectionLine, undefined, false));
    tabState.selectObjects(['label', 'arc', 'line'].map(find));
    panels.structure().copySelection();
    panels.structure().pasteSelection();
    expect([describe(page.components), page.connectionLines.length]).toEqual(['screen (Arc Label arc label panel (inner))', 2]);
});

test('widgets that are pasted among the variables of a page come onto the page', () => {
    for (const ids of [['label'], ['label', 'arc']])
        for (const from of ['canvas', 'structure'] as const) {
            tabState.selectObjects(ids.map(find));
            panels[from]().copySelection();
            const variables = panels.variables();
            // In the rounds from the canvas a variable is selected in the tree, in the others
            // nothing is, so both cases are covered. The same tree must then paste, as the
            // selection is made in it.
            if (from === 'canvas') variables.selectItem(page.localVariables[0]!);
            variables.pasteSelection();
            expect(page.localVariables).toHaveLength(1);
            const { children } = page.lvglScreenWidget!;
            // Three originals and the copies: 4 for one widget, 5 for two.
            expect(children).toHaveLength(3 + ids.length);
            // The copies don't cover their originals.
            expect(children.at(-1)!.left).toBe(20);
            store.undoManager.undo();
        }
});

test('copies of what stands at so many per cent cover neither it nor each other', () => {
    const label = find('label') as Component;
    // Here left and top are per cent, so the shift has to work in that unit, too.
    store.updateObject(label, { leftUnit: '%', topUnit: '%', left: 50, top: 50 } as never);
    tabState.selectObjects([label as FlowObject]);
    panel.copySelection();
    // The second paste has to avoid the first copy as well as the original.
    for (let times = 0; times < 2; times++) panel.pasteSelection();
    const copies = page.lvglScreenWidget!.children.slice(3);
    // Places are compared as text, such as "50 50" for the label. The set has three members only
    // if the label and both copies stand at different places.
    expect(new Set([label, ...copies].map(({ left, top }) => `${left} ${top}`)).size).toBe(3);
});

test('the screen of a page stands for the page: it is neither selected nor deleted', () => {
    // Something else is selected first, to show that selecting the screen replaces it with the
    // page.
    tabState.selectObjects([find('label')]);
    tabState.selectObjects([find('screen')]);
    expect(panel.selectedObject).toBe(page);
    // A tree over all components can select the screen itself, so the ban on deleting is checked
    // there as well.
    const all = new TreeAdapter({ root: page.components });
    all.selectItem(find('screen'));
    expect([panel, all].map(view => view.canDelete())).toEqual([false, false]);
    tabState.selectObjects([find('label')]);
    // The counterpart: deleting is possible for an ordinary widget, so the refusals above are due
    // to the screen.
    expect(panel.canDelete()).toBe(true);
});

test('a copy that is dragged out of its tree covers nothing either', () => {
    startDrag(find('label'), { dataTransfer: { setData: () => {} } } as never);
    // With true as its last argument the drop makes a copy. It lands beside the label, both in the
    // screen, and is moved by 20 each way, while the original stays at 0.
    expect(drop(find('panel'), 'before', true)).toMatchObject({ left: 20, top: 20 });
    expect(find('label').left).toBe(0);
});

test('into a tab view only tabs are dragged, and they come where its tabs are', () => {
    const tabview = widget('view', 'LVGLTabviewWidget', widget('bar', 'LVGLContainerWidget'), widget('content', 'LVGLContainerWidget', widget('tab', 'LVGLTabWidget')));
    // A tab outside any tab view, to be compared with the label as something to drag.
    store.addObject(page.components, createObject(store, widget('other', 'LVGLTabWidget'), Component, undefined, false));
    store.addObject(page.components, createObject(store, tabview, Component, undefined, false));
    // Tries eight places, before and inside each of the four targets, and returns those that
    // accept the dragged object.
    const places = (id: string) => {
        startDrag(find(id), { dataTransfer: { setData: () => {} } } as never);
        const targets = ['view', 'bar', 'content', 'tab'].flatMap(target => (['before', 'inside'] as const).map(position => [position, target] as const));
        return targets.filter(([position, target]) => canDrop(find(target), position)).map(place => place.join(' '));
    };
    expect(places('label')).toEqual(['before view', 'inside bar', 'inside tab']);
    expect(places('other')).toEqual(['inside view', 'inside bar', 'inside content', 'before tab', 'inside tab']);
    // Dropped on the tab view itself, the tab ends up in its content, next to the tab that is
    // there.
    drop(find('view'), 'inside', false);
    expect(describe([find('view')])).toBe('view (bar content (other tab))');
});

test('pages and user widgets share their names, and are what their list asks for, however they come there', () => {
    const { userPages, userWidgets } = store.project!;
    store.addObject(userWidgets, createObject(store, { name: 'Knob', isUsedAsUserWidget: true, components: [widget('dial', 'LVGLArcWidget')] }, Page));
    // Hides the outer function of this name: each entry gives the name, whether it is a user
    // widget, and how many children its screen has. Without a screen the last part is empty, hence
    // the blank at the end of "Knob true ".
    const describe = () => [userPages, userWidgets].map(list => list.map(page => [page.name, Boolean(page.isUsedAsUserWidget), page.lvglScreenWidget?.children.length].join(' ')));
    const before = describe();
    expect(before).toEqual([['Main false 3'], ['Knob true ']]);

    // Goes through plain data, so the copy is an object of its own.
    const copy = (original: Page) => createObject(store, objectToJS(original), Page);
    store.addObject(userPages, copy(userWidgets[0]!));
    store.insertObjectBefore(userWidgets[0]!, copy(page));
    // Each copy takes on the kind of the list it enters and gets a free name. Knob, which had no
    // screen, now has one that holds its dial.
    expect(describe()).toEqual([['Main false 3', 'Knob_1 false 1'], ['Main_1 true 3', 'Knob true ']]);
    // Knob is the name of a user widget, not of another page, and is refused all the same.
    expect(renameItem(userPages[1]!, 'Knob')).toContain('unique');
    // Two steps, one for each copy that was added.
    for (let times = 0; times < 2; times++) store.undoManager.undo();

    startDrag(userWidgets[0]!, { dataTransfer: { setData: () => {} } } as never);
    drop(page, 'after', false);
    // A move, unlike a copy, keeps the name Knob, because the original leaves its list.
    expect(describe()).toEqual([['Main false 3', 'Knob false 1'], []]);
    store.undoManager.undo();
    // One undo restores everything the move changed, including that Knob has no screen.
    expect(describe()).toEqual(before);
});
