import type { LvObject } from '../object.ts';

/** Keeps a length within the smallest and the largest that the styles allow. */
export function clampLength(object: LvObject, side: 'width' | 'height', length: number, whole: number | (() => number)): number {
    return Math.max(object.resolve(`min_${side}`, whole), Math.min(object.resolve(`max_${side}`, whole), length));
}
