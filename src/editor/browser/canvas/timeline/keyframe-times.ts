import type { TimelineKeyframe } from '../../../../pages/common/timeline/timeline-keyframe.ts';
import { getParentNotObservable } from '../../../../project/common/model/object-tree.ts';

/* Where keyframes may go in time, in seconds. They stay in their order and never overlap. */

/** What of a keyframe moves: all of it, or one of its ends. */
export type KeyframeDragMode = 'keyframe' | 'keyframe-start' | 'keyframe-end';

/** Two decimals are as fine as the timeline is. */
export const roundPosition = (position: number): number => Math.round(position * 100) / 100;

/** Where the limits cross, as they may for a keyframe beyond the duration, `min` wins; `clamp` doesn't promise that. */
export const clampTo = (value: number, min: number, max: number): number => Math.max(Math.min(value, max), min);

/** The nearest tick; of two equally near ones the earlier. */
export function snapToTicks(position: number, step: number, duration: number): number {
    const last = Math.floor(roundPosition(duration / step));
    const index = clampTo(Math.ceil(roundPosition(position / step) - 0.5), 0, last);
    const tick = roundPosition(index * step);
    return Math.abs(tick - position) > duration ? position : tick;
}

const listOf = (keyframe: TimelineKeyframe) => getParentNotObservable(keyframe) as TimelineKeyframe[];

/** From a keyframe on in one direction: the last of those that move with it, and the first that doesn't. */
function findNeighbours(keyframe: TimelineKeyframe, moving: readonly TimelineKeyframe[], direction: 1 | -1) {
    const list = listOf(keyframe);
    let index = list.indexOf(keyframe);
    while (list[index + direction] && moving.includes(list[index + direction]!)) index += direction;
    return { last: list[index]!, next: list[index + direction] };
}

/** How far back they can go; not more than 0. */
export function getMinDelta(keyframes: readonly TimelineKeyframe[], mode: KeyframeDragMode): number {
    const limits = keyframes.map(keyframe => {
        if (mode === 'keyframe-end') return keyframe.start - keyframe.end;
        const { last, next } = findNeighbours(keyframe, keyframes, -1);
        return (next?.end ?? 0) - last.start;
    });
    return Math.max(-Infinity, ...limits);
}

export function getMaxDelta(keyframes: readonly TimelineKeyframe[], mode: KeyframeDragMode, duration: number): number {
    const limits = keyframes.map(keyframe => {
        if (mode === 'keyframe-start') return keyframe.end - keyframe.start;
        const { last, next } = findNeighbours(keyframe, keyframes, 1);
        return (next?.start ?? duration) - last.end;
    });
    return Math.min(Infinity, ...limits);
}
