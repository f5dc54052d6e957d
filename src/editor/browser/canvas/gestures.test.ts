/*
 * Plays pointer gestures and keys against a small page and checks places, sizes, lines, selection
 * and undo steps. Each test gets a freshly opened page and an editor context at zoom 1 without
 * offset, so window points can be read as page points. `play` sends a handler through down, moves
 * and up, as the canvas would, but with made-up events and times. Expected values follow from the
 * page described below, so changing a position there affects several tests.
 */
import { beforeEach, expect, test } from 'vitest';
import type { Component } from '../../../pages/common/components/component.ts';
import { openPage } from '../../../pages/common/testing/open-page.ts';
import type { ObjectRect } from '../../../project/common/model/class-info.ts';
import { onCanvasKey } from './canvas-keys.ts';
import { EditorFlowContext } from './editor-flow-context.ts';
import { type FlowObject, FlowTabState } from './flow-tab-state.ts';
import { DragMouseHandler } from './gestures/drag-mouse-handler.ts';
import type { MouseHandler } from './gestures/mouse-handler.ts';
import { MoveConnectionLinesMouseHandler } from './gestures/move-connection-lines-mouse-handler.ts';
import { NewConnectionLineMouseHandler } from './gestures/new-connection-line-mouse-handler.ts';
import { ResizeMouseHandler } from './gestures/resize-mouse-handler.ts';
import { RubberBandSelectionMouseHandler } from './gestures/rubber-band-selection-mouse-handler.tsx';

/**
 * `rest` comes last, so it can replace the defaults; without it a box is 50 by 20.
 */
const box = (objID: string, left: number, top: number, rest = {}) => ({ objID, type: 'Plain', left, top, width: 50, height: 20, ...rest });
const probe = (objID: string, left: number, top: number) => ({ objID, type: 'Probe', left, top, width: 0, height: 0 });

/**
 * Places are relative to the parent: `in1` at 5, 5 inside `k` at 200, 100 stands at 205, 105 on
 * the page.
 */
const page = {
    components: [
        box('a', 0, 0),
        box('b', 100, 0),
        box('locked', 20, 50, { locked: true }),
        { ...box('k', 200, 100), type: 'Container', width: 150, height: 100, widgets: [box('in1', 5, 5), box('in2', 5, 40)] },
        { ...box('list', 1000, 1000), type: 'List', itemWidget: box('item', 0, 0) },
        probe('p', 0, 200),
        probe('q', 100, 220),
        probe('r', 200, 240)
    ],
    componentGroups: [{ objID: 'g', description: '', components: ['q', 'r'] }],
    lines: ['p -> q', 'p.out -> q.in', 'r -> q']
};

let opened: ReturnType<typeof openPage>;
let context: EditorFlowContext;

beforeEach(() => {
    // The clone keeps edits made by one test out of the description that the next one opens.
    opened = openPage(structuredClone(page));
    context = new EditorFlowContext(opened.store, new FlowTabState(opened.page));
    // Page coordinates are those of the window.
    context.tabState.transform.set({ translate: { x: 0, y: 0 }, scale: 1 });
    context.tabState.transform.clientRect = { left: 0, top: 0, width: 0, height: 0 };
});

const find = (id: string) => opened.find<Component & FlowObject>(id);
const placeOf = (id: string) => [find(id).left, find(id).top];
const select = (...ids: string[]) => context.viewState.selectObjects(ids.map(find));
const selectedIds = () => context.viewState.selectedObjects.map(({ objID }) => objID).join(' ');

/** Moves the pointer through the points; without more time than a click takes unless the distance says that it is none. */
function play(handler: MouseHandler, points: [x: number, y: number][], { cancelled = false, time = 250, ...keys } = {}) {
    // The first event is at time 0 and all later ones at `time`, so a gesture's length doesn't
    // depend on its number of points. `keys` comes last and replaces the defaults, such as
    // `shiftKey`.
    const events = points.map(([clientX, clientY], index) => ({
        ...{ clientX, clientY, movementX: 1, movementY: 1, ctrlKey: false, metaKey: false, shiftKey: false, timeStamp: index ? time : 0 },
        ...keys
    }));
    // With a single point there is a down and an up but no move.
    handler.down(context, events[0]);
    for (const event of events.slice(1)) handler.move(context, event);
    handler.up(context, cancelled);
}

test('a drag moves what is selected, in one undo step', () => {
    select('a', 'b');
    // From 10, 10 to 42, 17 is an offset of 32, 7. The middle point leaves no trace in the result
    // and no undo step of its own.
    play(new DragMouseHandler(), [[10, 10], [30, 25], [42, 17]]);
    expect([placeOf('a'), placeOf('b')]).toEqual([[32, 7], [132, 7]]);
    opened.store.undoManager.undo();
    expect([placeOf('a'), placeOf('b')]).toEqual([[0, 0], [100, 0]]);
    expect(opened.store.undoManager.canUndo).toBe(false);
});

// The first row moves 7 units in 150 ms and counts as a click; the second moves just 2 but takes
// 250 ms, and is a drag. Escape keeps the place reached. In the last two rows the pointer goes 97
// to the right: after 400 ms `a` snaps to 100, the left edge of `b`, unless Shift is held.
test.each([
    ['a click with a shaking hand', [[10, 10], [17, 12]], { time: 150 }, [0, 0]],
    ['a slow one', [[10, 10], [12, 10]], { time: 250 }, [2, 0]],
    ['Escape', [[10, 10], [60, 60]], { cancelled: true }, [50, 50]],
    ['near others, after a moment', [[10, 10], [107, 70]], { time: 400 }, [100, 60]],
    ['with Shift', [[10, 10], [107, 70]], { time: 400, shiftKey: true }, [97, 60]]
] as [string, [number, number][], object, number[]][])('where a drag ends: %s', (_, points, options, expected) => {
    select('a');
    play(new DragMouseHandler(), points, options);
    expect(placeOf('a')).toEqual(expected);
    expect(context.viewState.dragOffset).toBeUndefined();
});

test('keys move what is selected, and nothing that is still on its way from the palette', () => {
    const press = () => onCanvasKey({ key: 'ArrowRight', target: { closest: () => null }, preventDefault: () => {}, stopPropagation: () => {} } as never, context, undefined as never);
    select('a');
    press();
    expect(placeOf('a')).toEqual([1, 0]);
    // What stands in another selected one goes with it.
    select('g', 'q', 'k', 'in1');
    // `q` is selected itself and through `g`, yet goes from 100 to 101, not 102. `in1` keeps its
    // 5, 5 because that is relative to `k`, which moved.
    press();
    expect(['q', 'k', 'in1'].map(placeOf)).toEqual([[101, 220], [201, 100], [5, 5]]);
    // With the selection empty, `b` as the dragged component is the only thing the key could move.
    select();
    context.viewState.setDragComponent(find('b'));
    press();
    expect(placeOf('b')).toEqual([100, 0]);
});

test('a group takes its members along, and what is inside a widget goes with it, each of them once', () => {
    select('g', 'q', 'k', 'in1');
    play(new DragMouseHandler(), [[0, 0], [30, 40]]);
    // The offset is 30, 40. `r` isn't selected but moves as a member of `g`, from 200, 240 to 230,
    // 280.
    expect(['q', 'r', 'k', 'in1'].map(placeOf)).toEqual([[130, 260], [230, 280], [230, 140], [5, 5]]);
});

test('an item takes its list along, which does not snap to where it was', () => {
    select('item');
    // 400 ms is long enough for snapping, as the table above shows, so a list that snapped to its
    // old place would end at 1000, 1000.
    play(new DragMouseHandler(), [[0, 0], [3, 4]], { time: 400 });
    expect([placeOf('list'), placeOf('item'), selectedIds()]).toEqual([[1003, 1004], [0, 0], 'item']);
});

test('a resize follows the pointer at every zoom, and is one undo step or none', () => {
    const rect = (): ObjectRect => find('in1').rect;
    select('in1');
    context.tabState.transform.set({ scale: 2 });
    play(new ResizeMouseHandler('se-resize'), [[0, 0], [20, 10], [41, 20]]);
    // At zoom 2 the pointer's 41, 20 is 20.5, 10 on the page: the width of 70.5 becomes 71, the
    // height 30.
    expect(rect()).toEqual({ left: 5, top: 5, width: 71, height: 30 });
    opened.store.undoManager.undo();
    play(new ResizeMouseHandler('nw-resize'), [[0, 0], [20, 10]], { cancelled: true });
    // The top left corner moves by 10, 5 and the size shrinks by as much, so the opposite corner
    // stays. Cancelling keeps the size reached, as with a drag.
    expect(rect()).toEqual({ left: 15, top: 10, width: 40, height: 15 });
    opened.store.undoManager.undo();
    expect(rect()).toEqual({ left: 5, top: 5, width: 50, height: 20 });
    play(new ResizeMouseHandler('se-resize'), [[0, 0], [0, 0]]);
    expect(opened.store.undoManager.canUndo).toBe(false);
});

// `locked` lies wholly inside the first band and is still left out. The third band holds `b` on
// the page but both `in1` and `in2` in `k`, so those two win; `k` itself reaches to 350, beyond
// the band's 300.
test.each([
    ['whole objects, but no locked ones', [[-5, -5], [160, 75]], 'a b'],
    ['drawn the other way round', [[160, 75], [-5, -5]], 'a b'],
    ['of parts of several containers the fuller one', [[90, -5], [300, 190]], 'in1 in2'],
    ['nothing without a move', [[1, 1]], '']
] as [string, [number, number][], string][])('a band selects %s', (_, points, expected) => {
    // Something is selected beforehand, so the last row also shows that a press without a move
    // clears it.
    select('p');
    play(new RubberBandSelectionMouseHandler(), points);
    expect(selectedIds()).toBe(expected);
});

/** What the pointer is over at the end. */
const aimAt = (id: string, connector: object) => (context.document.objectFromPoint = () => ({ object: find(id), ...connector }));

test('a line is drawn from either end, and never twice', () => {
    aimAt('r', { connectionInput: 'in' });
    play(new NewConnectionLineMouseHandler({ component: find('p'), name: 'out' }, 'source'), [[0, 0], [5, 5]]);
    aimAt('q', { connectionOutput: 'out' });
    play(new NewConnectionLineMouseHandler({ component: find('r'), name: '@seqin' }, 'target'), [[0, 0], [5, 5]]);
    const added = ['p.out -> r.in', 'q.out -> r.@seqin'];
    // The first three lines are the page's own. The second new line was drawn from its target, but
    // still runs from `q` to `r`.
    expect(opened.lines().slice(3)).toEqual(added);
    aimAt('r', { connectionInput: 'in' });
    play(new NewConnectionLineMouseHandler({ component: find('p'), name: 'out' }, 'source'), [[0, 0], [5, 5]]);
    expect(opened.lines().slice(3)).toEqual(added);
});

test('lines are taken to another connector; one that would be there twice goes', () => {
    aimAt('r', { connectionOutput: '@seqout' });
    play(new MoveConnectionLinesMouseHandler({ component: find('p'), name: '@seqout' }, 'source'), [[0, 0], [5, 5]]);
    // `p -> q` would become a second `r -> q`, so two of the three lines remain.
    expect(opened.lines()).toEqual(['p.out -> q.in', 'r.@seqout -> q.@seqin']);
    aimAt('r', { connectionInput: 'in' });
    play(new MoveConnectionLinesMouseHandler({ component: find('q'), name: 'in' }, 'target'), [[0, 0], [5, 5]]);
    expect(opened.lines()).toEqual(['p.out -> r.in', 'r.@seqout -> q.@seqin']);
    // Two undos bring back all three lines: dropping the duplicate belongs to the same step as the
    // move.
    opened.store.undoManager.undo();
    opened.store.undoManager.undo();
    expect(opened.lines()).toHaveLength(3);
});

test('keys move by one unit, or to the edges of what is around', () => {
    const { viewState } = context;
    select('in1', 'in2');
    viewState.moveSelection('right');
    viewState.moveSelection('end-x');
    // `k` is 150 wide and `in1` 50, so its left ends at 100.
    expect(placeOf('in1')).toEqual([100, 5]);
    viewState.moveSelection('home-y');
    // Both move up by 5, the distance of the upper one from the edge, and so stay 35 apart.
    expect([placeOf('in1'), placeOf('in2')]).toEqual([[100, 0], [100, 35]]);
    select('a', 'in1');
    viewState.moveSelection('home-x');
    expect(placeOf('in1')).toEqual([100, 0]);
});

test('what stands in a list inside another one knows both of them', () => {
    const inner = context.overrideDataContext({ $index: 1 }).enterPage(opened.page).overrideDataContext({ $index: 2 });
    // The inner `$index` hides the outer 1, while the page entered on the way is kept in
    // `enclosingPages`.
    expect([inner.dataContext.get('$index'), inner.enclosingPages, inner.flow]).toEqual([2, [opened.page], opened.page]);
});
