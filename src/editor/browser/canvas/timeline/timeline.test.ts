/*
 * Tests editing on the timeline against a real page, store and undo manager, without rendering
 * anything. `open` builds the page, its timeline state and a `TimelineDrag`; `play` sends a whole
 * drag through the latter, and `timesOf` reads the result as text. The later tests call the
 * keyframe and path functions directly. Because `beforeEach` opens a new page, no keyframes or
 * undo steps carry over.
 */
import { beforeEach, expect, test } from 'vitest';
import { openPage } from '../../../../pages/common/testing/open-page.ts';
import type { TimelineKeyframe } from '../../../../pages/common/timeline/timeline-keyframe.ts';
import { getTimelineProperty } from '../../../../pages/common/widgets/widget-timeline.ts';
import { provideTimelineEditorState } from '../../../../pages/common/timeline/timeline-editor-state.ts';
import { Widget } from '../../../../pages/common/widgets/widget.ts';
import { duplicateObjects } from '../clipboard.ts';
import { EditorFlowContext } from '../editor-flow-context.ts';
import { FlowTabState } from '../flow-tab-state.ts';
import { insertKeyframes } from './keyframe-edits.ts';
import { snapToTicks } from './keyframe-times.ts';
import { PageTimelineEditorState } from './page-timeline-state.ts';
import { TimelineDrag } from './timeline-drag.ts';
import { mirrorPull } from './widget-timeline-path.ts';

const widget = (objID: string, ...timeline: object[]) => ({ objID, type: 'Plain', left: 0, top: 0, width: 10, height: 10, timeline });
const times = (start: number, end: number, rest = {}) => ({ start, end, ...rest });

let opened: ReturnType<typeof openPage>;
let timeline: PageTimelineEditorState;
let drag: TimelineDrag;

function open(...components: object[]) {
    opened = openPage({ components });
    timeline = new PageTimelineEditorState(new FlowTabState(opened.page));
    drag = new TimelineDrag(timeline);
}

const find = (id: string) => opened.find<Widget>(id);
const timesOf = (id: string) => find(id).timeline.map(({ start, end }) => `${start}-${end}`).join(' ');

// Widget `a` has a gap from 2 to 3, so its last keyframe has room to the left before it meets a
// neighbour.
beforeEach(() => open(widget('a', times(0, 1), times(1, 2), times(3, 4)), widget('b', times(0, 2))));

/** From a time in a row to another time; 200 pixels are a second. */
function play(row: number, from: number, to: number, isAdding = false) {
    // The 10 is the offset of time 0, the 40 the ruler's height; each row is 20 high, and the last
    // 10 aims at its middle.
    const point = (time: number) => ({ x: 10 + time * 200, y: 40 + row * 20 + 10 });
    drag.down(point(from), isAdding);
    drag.move(point(to));
    drag.up();
}

test.each([
    ['to a tick', [0, 3.5, 2.87], '0-1 1-2 2.4-3.4'],
    ['up to its neighbour', [0, 3.5, 0], '0-1 1-2 2-3'],
    ['by its end, not past its start', [0, 4.05, 0], '0-1 1-2 3-3'],
    ['by its start, not past its end', [0, 2.95, 9], '0-1 1-2 4-4']
] as [string, [number, number, number], string][])('a keyframe is moved %s, in one undo step', (_, [row, from, to], expected) => {
    // The second case asks for a shift of -3.5 but gets -1, where 3-4 meets 1-2. The presses at
    // 4.05 and 2.95 fall 10 pixels outside the keyframe, so they take its end and its start.
    play(row, from, to);
    expect(timesOf('a')).toBe(expected);
    opened.store.undoManager.undo();
    // That `canUndo` is false after a single undo shows that the drag left one step and no more.
    expect([timesOf('a'), opened.store.undoManager.canUndo]).toEqual(['0-1 1-2 3-4', false]);
});

test('selected keyframes move together, as far as the first one that is not selected', () => {
    // A press and release in the same place selects 0-1; the next one adds 1-2 and takes the
    // needle to 2.
    play(0, 0.5, 0.5);
    play(0, 1.5, 1.5, true);
    // Nothing has moved yet, so there is nothing to undo.
    expect([timeline.position, timeline.selectedKeyframes.length, opened.store.undoManager.canUndo]).toEqual([2, 2, false]);
    // The press is on a selected keyframe, so both stay selected. The pointer goes 4.5 seconds,
    // but the pair stops after 1, where 1-2 reaches 3-4.
    play(0, 0.5, 5);
    expect(timesOf('a')).toBe('1-2 2-3 3-4');
});

test('a press on the ruler moves the needle to a tick within the timeline', () => {
    drag.down({ x: 10 + 1.234 * 200, y: 5 }, false);
    expect(timeline.position).toBe(1.2);
    // Left of the timeline the time is negative and is held at 0.
    drag.move({ x: -500, y: 5 });
    expect(timeline.position).toBe(0);
    // Halfway between two ticks the earlier one is taken, and times past the duration end at it.
    expect([snapToTicks(0.25, 0.1, 60), snapToTicks(1.234, 0.01, 60), snapToTicks(70, 0.1, 60)]).toEqual([0.2, 1.23, 60]);
});

// The new keyframe ends at the given position and starts where the one before ends, or at 0.
// Inside an existing keyframe it cuts that one in two.
test.each([
    ['behind the others', [times(0, 3)], 5, '0-3 3-5'],
    ['where there is none', [], 5, '0-5'],
    ['in a gap', [times(0, 1), times(3, 4)], 2, '0-1 1-2 3-4'],
    ['not where one ends already', [times(1, 2)], 2, '1-2'],
    ['into another one', [times(1, 3)], 2, '1-2 2-3']
])('a keyframe is inserted %s', (_, keyframes, position, expected) => {
    open(widget('w', ...keyframes));
    insertKeyframes([find('w')], position);
    expect(timesOf('w')).toBe(expected);
});

test.each([
    ['straight', {}],
    ['pulled once', { controlPoints: '(50, 80)' }],
    ['pulled twice', { controlPoints: '(20, 80) (80, -40)' }]
])('an animation that is cut in two goes on as it was: %s', (_, path) => {
    const json = times(0, 4, { left: 100, top: 40, opacity: 0.2, ...path });
    open(widget('w', json));
    // One moment before the cut at 1, the cut itself, and three behind it.
    const moments = [0.5, 1, 2, 3, 4];
    // Takes the first two values of the rectangle, its left and top.
    const positions = () => moments.map(moment => Object.values(find('w').getTimelineRect(moment)).slice(0, 2));
    const opacity = () => moments.map(moment => getTimelineProperty(find('w'), moment, 'opacity'));
    // Evaluated before the insertion, as both functions read the widget as it is when they are
    // called.
    const before = { positions: positions(), opacity: opacity() };
    insertKeyframes([find('w')], 1);
    opacity().forEach((value, index) => expect(value).toBeCloseTo(before.opacity[index]!));
    // Points of paths are whole numbers.
    positions().forEach((place, index) => place.forEach((value, axis) => expect(Math.abs(value - before.positions[index]![axis]!)).toBeLessThan(1.5)));
    expect((find('w').timeline[0] as TimelineKeyframe).end).toBe(1);
});

test('while an animation is edited, a new place is one at that moment; a copy begins beside its original', () => {
    open(widget('w', times(1, 3, { left: 100 })));
    timeline.position = 2;
    provideTimelineEditorState(() => timeline);
    const original = find('w');
    const rectAt = (position: number) => original.getTimelineRect(position);
    Widget.classInfo.setRect!(original, { top: 30 });
    // At 2 the move from left 0 to 100 is halfway, so left is 50. The new top holds from there on,
    // while the start keeps top 0.
    expect([rectAt(0), rectAt(2), rectAt(3)]).toMatchObject([{ left: 0, top: 0 }, { left: 50, top: 30 }, { left: 100, top: 30 }]);

    const context = new EditorFlowContext(opened.store, timeline.tabState);
    context.viewState.selectObjects([original]);
    duplicateObjects(context);
    // Takes the provider back, so that the timeline no longer has a say in what follows.
    provideTimelineEditorState(() => undefined);
    // The copy is 20 away from the stored place (0, 0), not from (50, 30), where the animation has
    // the original at that moment.
    expect(opened.page.components[1]).toMatchObject({ left: 20, top: 20, width: 10, height: 10 });
});

test('the pull on the far side of a joint keeps its distance', () => {
    // The moved pull is 10 above the joint, the other one 20 to its right. The result is straight
    // below the joint, still 20 away.
    expect(mirrorPull({ x: 10, y: 10 }, { x: 10, y: 0 }, { x: 30, y: 10 })).toEqual({ x: 10, y: 30 });
    // A pull that lies on the joint gives no direction, so the other stays as it was.
    expect(mirrorPull({ x: 10, y: 10 }, { x: 10, y: 10 }, { x: 30, y: 10 })).toEqual({ x: 30, y: 10 });
});
