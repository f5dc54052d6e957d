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

/** Those that move and have nothing moving next to them in this direction, with what is there: they are stopped first. */
function findFirstStopped(moving: readonly TimelineKeyframe[], direction: 1 | -1) {
    const isMoving = new Set(moving);
    const lists = new Set(moving.map(listOf));
    return [...lists].flatMap(list =>
        list.flatMap((keyframe, index) => {
            const next = list[index + direction];
            return isMoving.has(keyframe) && !(next && isMoving.has(next)) ? [{ last: keyframe, next }] : [];
        })
    );
}

/** How far back they can go; not more than 0. */
export function getMinDelta(keyframes: readonly TimelineKeyframe[], mode: KeyframeDragMode): number {
    const limits = mode === 'keyframe-end' ? keyframes.map(({ start, end }) => start - end) : findFirstStopped(keyframes, -1).map(({ last, next }) => (next?.end ?? 0) - last.start);
    return limits.reduce((most, limit) => Math.max(most, limit), -Infinity);
}

export function getMaxDelta(keyframes: readonly TimelineKeyframe[], mode: KeyframeDragMode, duration: number): number {
    const limits = mode === 'keyframe-start' ? keyframes.map(({ start, end }) => end - start) : findFirstStopped(keyframes, 1).map(({ last, next }) => (next?.start ?? duration) - last.end);
    return limits.reduce((least, limit) => Math.min(least, limit), Infinity);
}
