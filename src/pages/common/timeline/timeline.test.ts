/*
 * Pins down the animation arithmetic of timelines with numbers worked out by hand: the easing
 * curves, the parsing of control points, the rectangle at a moment of the timeline and the label
 * of a keyframe. The tests share one store made from an empty project, and the keyframes are built
 * from JSON without being attached to a widget.
 */
import { expect, test } from 'vitest';
import { ease, easingFunctions, getEasingFunctionCode } from '../../../base/common/easing.ts';
import { openProject } from '../../../flow/common/testing/open-project.ts';
import { createObject } from '../../../project/common/file/create-object.ts';
import type { JsonObject } from '../../../project/common/model/class-info.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import '../register-pages.ts';
import { getTimelineRect } from './interpolation.ts';
import { TimelineKeyframe } from './timeline-keyframe.ts';

const store = getProjectStore(openProject({}));
const keyframe = (json: JsonObject) => createObject(store, json, TimelineKeyframe);

test('every curve begins at 0 and ends at 1; devices count them', () => {
    // Rounding to nine decimals absorbs the floating-point residue that some curves leave at their
    // ends.
    for (const name of easingFunctions.keys()) expect([ease(name, 0), ease(name, 1)].map(value => Math.round(value * 1e9) / 1e9)).toEqual([0, 1].map(value => value + 0));
    expect([easingFunctions.size, getEasingFunctionCode('easeInBack'), getEasingFunctionCode('unknown')]).toEqual([31, 22, 0]);
    // Halves of curves worked by hand: 2 × 0.25² = 0.125, and 1 − (1 − 0.5)³ = 0.875.
    expect([ease('easeInOutQuad', 0.25), ease('easeOutCubic', 0.5)]).toEqual([0.125, 0.875]);
});

test.each([
    ['(10, 20) (30, 40)', [10, 20, 30, 40]],
    ['(10.6, -2.5)', [11, -2]],
    ['(1, 2) (3', [1, 2]],
    ['(1,2)', []]
])('the points of %s', (controlPoints, numbers) => {
    // Coordinates are rounded, with halves going up, so -2.5 gives -2. An unfinished point is
    // dropped, and a point without a space after its comma isn't recognised.
    expect(keyframe({ left: 0, top: 0, controlPoints }).controlPointsArray).toEqual(numbers);
    // Without a top there is no path, whatever the control points say.
    expect(keyframe({ left: 0, controlPoints }).controlPointsArray).toEqual([]);
});

test('a widget moves through its keyframes, on a path, and in whole pixels where the device has no others', () => {
    const own = { left: 0, top: 0, width: 10, height: 10 };
    const leftAt = (json: JsonObject, position: number, isWhole = false) =>
        getTimelineRect([keyframe({ start: 1, end: 3, ...json })], own, position, isWhole).left;
    expect([0.5, 2, 3, 9].map(position => leftAt({ left: 100 }, position))).toEqual([0, 50, 100, 100]);
    // Halfway in time, easeInQuad has covered 0.5² = 0.25 of the way from 0 to 100.
    expect(leftAt({ left: { enabled: true, value: 100, easingFunction: 'easeInQuad' } }, 2)).toBe(25);
    // The control point bends the path without lying on it: at the middle, top is 2 × 0.5 × 0.5 ×
    // 50 = 25.
    expect(getTimelineRect([keyframe({ start: 1, end: 3, left: 100, top: 0, controlPoints: '(50, 50)' })], own, 2, false)).toMatchObject({ left: 50, top: 25 });
    // Whole pixels cut the fraction off: 33.9 gives 33, where rounding would give 34.
    expect([leftAt({ left: 67.8 }, 2), leftAt({ left: 67.8 }, 2, true)]).toEqual([33.9, 33]);
    // A keyframe without duration is a jump: the value holds from its start on, with no division
    // by the zero length.
    expect([1.999, 2, 5].map(position => leftAt({ start: 2, end: 2, left: 7 }, position))).toEqual([0, 7, 7]);
});

test('a keyframe says what it does', () => {
    expect(TimelineKeyframe.classInfo.label!(keyframe({ start: 1, end: 1, opacity: 0 }))).toBe('At 1 s set Opacity to 0');
    const moving = keyframe({ start: 0, end: 2, left: { enabled: true, value: 100, easingFunction: 'easeInQuad' }, top: 50 });
    expect(TimelineKeyframe.classInfo.label!(moving)).toBe('From 0 s to 2 s animate Left to 100/easeInQuad, Top to 50');
});
