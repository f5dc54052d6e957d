import { ease } from '../../../base/common/easing.ts';
import type { ObjectRect } from '../../../project/common/model/class-info.ts';
import type { KeyframeProperty, KeyframeSetting, TimelineKeyframe } from './timeline-keyframe.ts';

/** What animations need of a keyframe, wherever it comes from. Devices know five properties. */
export type Keyframe = Pick<TimelineKeyframe, 'start' | 'end' | 'left' | 'top' | 'width' | 'height' | 'opacity' | 'controlPointsArray'>;

/* Where an animation stands at a moment: pure functions of the keyframes and of what the widget is without them. */

const GEOMETRY = ['left', 'top', 'width', 'height'] as const;

type Advance<K> = (keyframe: K, progress: number) => void;

/** Calls back for each keyframe up to the position; only the last one may be under way. */
function play<K extends Keyframe>(keyframes: readonly K[], position: number, advance: Advance<K>): void {
    for (const keyframe of keyframes) {
        const { start, end } = keyframe;
        if (start > position) continue;
        if (end < position) advance(keyframe, 1);
        else return advance(keyframe, start === end ? 1 : (position - start) / (end - start));
    }
}

function move({ value = 0, easingFunction }: KeyframeSetting, from: number, progress: number): number {
    const eased = progress === 1 ? 1 : ease(easingFunction, progress);
    return from + eased * (value - from);
}

/** One coordinate on a path that is pulled by up to two points. */
function moveOnPath(setting: KeyframeSetting, from: number, pulls: readonly number[], progress: number): number {
    const { value = 0, easingFunction } = setting;
    const e = progress === 1 ? 1 : ease(easingFunction, progress);
    const rest = 1 - e;
    const [first, second] = pulls;
    if (first === undefined) return move(setting, from, progress);
    if (second === undefined) return rest * rest * from + 2 * rest * e * first + e * e * value;
    return rest ** 3 * from + 3 * rest * rest * e * first + 3 * rest * e * e * second + e ** 3 * value;
}

/** The devices of some projects know whole pixels only, while something moves. */
export function getTimelineRect(keyframes: readonly Keyframe[], own: ObjectRect, position: number, isInWholePixels: boolean): ObjectRect {
    const rect = { ...own };
    play(keyframes, position, (keyframe, progress) => {
        const points = keyframe.controlPointsArray;
        for (const name of GEOMETRY) {
            const setting = keyframe[name];
            if (!setting.enabled) continue;
            const pulls = name === 'left' ? points.filter((_, index) => index % 2 === 0) : name === 'top' ? points.filter((_, index) => index % 2 === 1) : [];
            const value = moveOnPath(setting, rect[name], pulls, progress);
            rect[name] = isInWholePixels && progress < 1 ? Math.floor(value) : value;
        }
    });
    return rect;
}

export function getTimelineValue<Name extends KeyframeProperty>(
    keyframes: readonly (Keyframe & Record<Name, KeyframeSetting>)[],
    name: Name,
    own: number,
    position: number
): number {
    let value = own;
    play(keyframes, position, (keyframe, progress) => {
        const setting: KeyframeSetting = keyframe[name];
        if (setting.enabled) value = move(setting, value, progress);
    });
    return value;
}

/** The value that all keyframes share; entries may be absent. */
export function getKeyframesValue<T>(keyframes: readonly (TimelineKeyframe | undefined)[], valueOf: (keyframe: TimelineKeyframe) => T): T | undefined {
    const values = keyframes.flatMap(keyframe => (keyframe ? [valueOf(keyframe)] : []));
    return values.every(value => value === values[0]) ? values[0] : undefined;
}
