/*
 * Computes where a widget is and how it looks at a position of its timeline, and turns edits made
 * there back into keyframes. Reading starts from the resting values of the widget and lets the
 * interpolation apply the keyframes to them. Writing goes through the project store: it changes
 * the keyframe that ends at the position, cuts the one that spans it, or inserts a new one. The
 * list is kept in the order of time by this.
 */
import type { ObjectRect } from '../../../project/common/model/class-info.ts';
import { newObject } from '../../../project/common/file/create-object.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import type { ElementStyle, FlowContext } from '../components/flow-context.ts';
import type { Widget } from './widget.ts';
import { getTimelineRect, getTimelineValue } from '../timeline/interpolation.ts';
import { disabledSetting, type KeyframeProperty, type KeyframeSetting, TimelineKeyframe } from '../timeline/timeline-keyframe.ts';

/* How the keyframes of a widget act on it. */

const GEOMETRY = ['left', 'top', 'width', 'height'] as const;

/**
 * Reads the widget's own values and not its rect, because rect itself asks for the timeline
 * rectangle while the timeline is edited and would end up here again.
 */
const restingRect = (widget: Widget) => Object.fromEntries(GEOMETRY.map(name => [name, widget.getRestingValue(name)])) as unknown as ObjectRect;

export function getWidgetTimelineRect(widget: Widget, position: number): ObjectRect {
    const { isFirmware, hasFlowSupport } = getProject(widget).projectTypeTraits;
    return getTimelineRect(widget.timeline, restingRect(widget), position, isFirmware && hasFlowSupport);
}

export function getTimelineProperty(widget: Widget, position: number, name: KeyframeProperty): number {
    return getTimelineValue(widget.timeline, name, widget.getRestingValue(name), position);
}

/** Fades, turns and stretches the element of a widget that has keyframes. */
export function timelineStyleHook(widget: Widget, style: ElementStyle, { flowState, timelinePosition }: FlowContext): void {
    // The position of a running flow goes before that of the context. Zero is a valid position, so
    // only undefined means that there is none.
    const position = flowState?.timelinePosition ?? timelinePosition;
    if (position === undefined || getProject(widget).projectTypeTraits.isLVGL) return;
    const value = (name: KeyframeProperty) => getTimelineProperty(widget, position, name);
    style.opacity = value('opacity');
    // CSS applies the rightmost function first, so the element is turned and then stretched along
    // the axes of its parent.
    style.transform = `scale(${value('scaleX')}, ${value('scaleY')}) rotate(${value('rotate')}deg)`;
}

/** While the timeline is edited, a new place or size becomes a keyframe at the current position. */
export function setWidgetRectInTimelineEditor(widget: Widget, rect: Partial<ObjectRect>, position: number): void {
    const store = getProjectStore(widget);
    const { rect: now } = widget;
    // Sides that rect leaves out count as unchanged. Without this test, setting the same rectangle
    // again would add a keyframe.
    if (GEOMETRY.every(name => (rect[name] ?? now[name]) === now[name])) return;
    const animated = getWidgetTimelineRect(widget, position);
    // The place is shifted below by the distance between the animated and the shown corner. With
    // 50 shown and 10 animated, a move to 55 gives 55 + (10 - 50) = 15, so the widget moves by 5
    // in both.
    const target: Partial<ObjectRect> = { ...now, ...rect };
    // LVGL counts from elsewhere when it aligns an object.
    target.left! += animated.left - now.left;
    target.top! += animated.top - now.top;
    // A side that follows the contents gets no value, and settingFor then makes a disabled setting
    // of it.
    if (widget.autoSize === 'width' || widget.autoSize === 'both') delete target.width;
    if (widget.autoSize === 'height' || widget.autoSize === 'both') delete target.height;

    const ending = widget.timeline.find(({ end }) => end === position);
    if (ending) return store.updateObject(ending, changedSettings(widget, ending, target));

    const settings = Object.fromEntries(GEOMETRY.map(name => [name, settingFor(target[name])]));
    // Both comparisons are strict, so neither half of the cut is empty. A keyframe from 1 to 3
    // that is cut at 2 becomes one from 1 to 2 and one from 2 to 3.
    const around = widget.timeline.find(({ start, end }) => start < position && position < end);
    if (around) {
        // The first half has to be made before the store changes the keyframe, since its values
        // are interpolated from the uncut one.
        const before = newObject(store, TimelineKeyframe, { ...firstHalf(widget, around, settings, position), start: around.start, end: position });
        // One group, so that a single undo takes back both the shortening and the insertion.
        store.undoManager.inGroup(() => {
            store.updateObject(around, { start: position });
            store.insertObjectBefore(around, before);
        });
        return;
    }
    const keyframe = newObject(store, TimelineKeyframe, { ...settings, start: position, end: position });
    // With keyframes that start at 0 and 4, one at 2 goes before the second.
    const next = widget.timeline.find(({ start }) => start >= position);
    if (next) store.insertObjectBefore(next, keyframe);
    else store.addObject(widget.timeline, keyframe);
}

const settingFor = (value: number | undefined): KeyframeSetting =>
    value === undefined ? disabledSetting() : { enabled: true, value, easingFunction: 'linear' };

/** Only what the keyframe already moves, or what now differs from the widget at rest. */
function changedSettings(widget: Widget, keyframe: TimelineKeyframe, target: Partial<ObjectRect>): Record<string, KeyframeSetting> {
    const changed = GEOMETRY.filter(name => keyframe[name].enabled || (target[name] !== undefined && target[name] !== widget[name]));
    return Object.fromEntries(
        changed.map(name => [name, { ...settingFor(target[name]), easingFunction: keyframe[name].enabled ? keyframe[name].easingFunction : 'linear' }])
    );
}

/** A keyframe that is cut in two goes on as before: its first half ends with the values that it had at the cut. */
function firstHalf(widget: Widget, keyframe: TimelineKeyframe, settings: Record<string, KeyframeSetting>, position: number) {
    const half: Record<string, KeyframeSetting> = {};
    for (const name of GEOMETRY) half[name] = { ...settings[name]!, easingFunction: keyframe[name].enabled ? keyframe[name].easingFunction : 'linear' };
    // These aren't part of the rectangle, so an enabled one takes its value at the cut and a
    // disabled one is copied as it is.
    for (const name of ['scale', 'scaleX', 'scaleY', 'rotate', 'opacity'] as const)
        half[name] = keyframe[name].enabled ? { ...keyframe[name], value: getTimelineProperty(widget, position, name) } : { ...keyframe[name] };
    return half;
}
