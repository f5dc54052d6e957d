/*
 * Turns the keyframes stored in a device image into those that the timeline's interpolation takes,
 * with easings by name instead of by number.
 */
import { easingFunctions } from '../../../base/common/easing.ts';
import type { Keyframe } from '../../../pages/common/timeline/interpolation.ts';
import type { KeyframeData, KeyframeValue } from '../image/widget-image.ts';

/**
 * A stored easing is an index into this list, so the order of the map's keys matters.
 */
const NAMES = [...easingFunctions.keys()];
const RESTING = { enabled: false, easingFunction: 'linear' };

/**
 * A missing setting leaves its property disabled; a number beyond the list eases linearly.
 */
const read = (setting: KeyframeValue | undefined) => (setting ? { enabled: true, value: setting.value, easingFunction: NAMES[setting.easing] ?? 'linear' } : RESTING);

/** The keyframes of a record as animations take them. */
export const readKeyframes = (timeline: readonly KeyframeData[]): readonly Keyframe[] =>
    timeline.map(({ start, end, left, top, width, height, opacity, controlPoints }) => ({
        ...{ start, end, left: read(left), top: read(top), width: read(width), height: read(height), opacity: read(opacity) },
        controlPointsArray: controlPoints
    }));
