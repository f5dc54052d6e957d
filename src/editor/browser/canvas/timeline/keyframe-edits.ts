/*
 * Works out and stores changes to a widget's list of keyframes. A new keyframe either fills the
 * time since the one before it or, when the position lies inside an existing one, cuts that in two
 * along with the curve of its path. The searches for neighbours rely on the list being in order of
 * time, so insertions must keep that order.
 */
import { splitCurveAt } from '../../../../base/common/curves.ts';
import {
    disabledSetting,
    KEYFRAME_PROPERTIES,
    type KeyframeProperty,
    type KeyframeSetting,
    TimelineKeyframe
} from '../../../../pages/common/timeline/timeline-keyframe.ts';
import { getTimelineProperty } from '../../../../pages/common/widgets/widget-timeline.ts';
import type { Widget } from '../../../../pages/common/widgets/widget.ts';
import { newObject } from '../../../../project/common/file/create-object.ts';
import { getProjectStore } from '../../../../project/common/store/get-project-store.ts';

type Settings = Partial<Record<KeyframeProperty, KeyframeSetting>>;

/** What a property is when the keyframe begins: what the last one before it has made of it. */
export function getFromValue(widget: Widget, keyframe: TimelineKeyframe, name: KeyframeProperty): number {
    // The keyframe has to be in the widget's list already. For one that isn't, `indexOf` gives -1
    // and the slice would merely leave out the last entry.
    const before = widget.timeline.slice(0, widget.timeline.indexOf(keyframe)).findLast(other => other[name].enabled);
    return before ? (before[name].value ?? 0) : widget.getRestingValue(name);
}

/**
 * Compares without tolerance: a keyframe that ends at 1.5 is not found at 1.501.
 */
export const getKeyframeAt = (widget: Widget, position: number): TimelineKeyframe | undefined => widget.timeline.find(({ end }) => end === position);

export function formatControlPoints(numbers: readonly number[]): string {
    // An incomplete pair is dropped: [10, 20, 30] gives "(10, 20)", and an empty list gives an
    // empty string.
    const points = [numbers.slice(0, 2), numbers.slice(2, 4)].filter(({ length }) => length === 2);
    return points.map(([x, y]) => `(${x}, ${y})`).join(' ');
}

/** Gives each widget a keyframe that ends at the position, unless it has one. One undo step. */
export function insertKeyframes(widgets: readonly Widget[], position: number): void {
    const store = getProjectStore(widgets[0]!);
    store.undoManager.inGroup(() => {
        for (const widget of widgets) if (!getKeyframeAt(widget, position)) insertKeyframe(widget, position);
    });
}

function insertKeyframe(widget: Widget, position: number): void {
    const store = getProjectStore(widget);
    const next = widget.timeline.find(({ end }) => end > position);
    // Only a position strictly inside is a cut. With keyframes from 0 to 1 and 3 to 4, position 2
    // is in the gap, so the new one goes from 1 to 2 and is inserted before the later one.
    if (next && next.start < position) return splitKeyframe(widget, next, position);
    const start = widget.timeline.findLast(({ end }) => end <= position)?.end ?? 0;
    const keyframe = newKeyframe(widget, start, position, {});
    if (next) store.insertObjectBefore(next, keyframe);
    else store.addObject(widget.timeline, keyframe);
}

function newKeyframe(widget: Widget, start: number, end: number, settings: Settings, controlPoints = ''): TimelineKeyframe {
    // Properties without a setting are filled in as disabled, so a keyframe holds a setting for
    // each of them.
    const all = Object.fromEntries(KEYFRAME_PROPERTIES.map(name => [name, settings[name] ?? disabledSetting()])) as Required<Settings>;
    return newObject(getProjectStore(widget), TimelineKeyframe, { ...all, start, end, controlPoints });
}

/** The animation goes on as it was: the first half ends with the values that the widget has at the cut. */
function splitKeyframe(widget: Widget, keyframe: TimelineKeyframe, position: number): void {
    const store = getProjectStore(widget);
    const settings: Settings = {};
    // Must run before the keyframe is changed below, as the values at the cut come from the
    // animation as it still is.
    for (const name of KEYFRAME_PROPERTIES)
        if (keyframe[name].enabled) settings[name] = { ...keyframe[name], value: getTimelineProperty(widget, position, name) };

    // The share of the time that has passed: a cut at 1.5 between 1 and 3 gives 0.25. The divisor
    // can't be 0, because the position lies strictly between the two ends.
    const path = splitPath(widget, keyframe, (position - keyframe.start) / (keyframe.end - keyframe.start));
    if (path) {
        settings.left = { ...keyframe.left, value: path.x };
        settings.top = { ...keyframe.top, value: path.y };
    }
    // Built first, because the update on the next line overwrites the start that is read here. The
    // old keyframe remains as the second half, with its end, values and easing.
    const before = newKeyframe(widget, keyframe.start, position, settings, formatControlPoints(path?.before ?? []));
    store.updateObject<TimelineKeyframe>(keyframe, { start: position, ...(path && { controlPoints: formatControlPoints(path.after) }) });
    store.insertObjectBefore(keyframe, before);
}

/** The point of the path at the progress, and what pulls its two halves. */
function splitPath(widget: Widget, keyframe: TimelineKeyframe, progress: number) {
    // There is a path only when both coordinates are animated. Otherwise the caller keeps the
    // values read for each property and leaves the control points alone.
    if (!keyframe.left.enabled || !keyframe.top.enabled) return undefined;
    const from = [getFromValue(widget, keyframe, 'left'), getFromValue(widget, keyframe, 'top')] as const;
    const to = [keyframe.left.value ?? 0, keyframe.top.value ?? 0] as const;
    const pulls = keyframe.controlPointsArray;
    if (!pulls.length) {
        const [x, y] = from.map((value, axis) => Math.round(value + progress * (to[axis]! - value)));
        return { x: x!, y: y!, before: [], after: [] };
    }
    // One control point makes a quadratic curve, two make a cubic one.
    const [x1, y1, x2, y2] = pulls as [number, number, number?, number?];
    const numbers = (
        x2 === undefined || y2 === undefined ? splitCurveAt(progress, ...from, x1, y1, ...to) : splitCurveAt(progress, ...from, x1, y1, x2, y2, ...to)
    ).map(Math.round);
    // Where the halves meet: behind the first point and its pulls.
    const middle = 2 + pulls.length;
    // With one control point the numbers are start (0, 1), pull (2, 3), meeting point (4, 5), pull
    // (6, 7) and end (8, 9), so `middle` is 4. With two it is 6.
    return { x: numbers[middle]!, y: numbers[middle + 1]!, before: numbers.slice(2, middle), after: numbers.slice(middle + 2, -2) };
}
