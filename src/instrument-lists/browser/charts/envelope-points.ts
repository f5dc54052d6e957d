import type { EnvelopePoint } from '../../common/list-data.ts';

type Curve = readonly EnvelopePoint[];

/** Puts a new point before the one at the index; three points never share a time. */
export function insertPoint(curve: Curve, index: number, point: EnvelopePoint): { curve: Curve; index: number } {
    const replaces = curve[index - 2]?.time === point.time;
    const at = replaces ? index - 1 : index;
    return { curve: curve.toSpliced(at, replaces ? 1 : 0, point), index: at };
}

/**
 * Moves a point between its neighbours. One that comes to lie on another becomes one with it, and of three points at one
 * time the middle one goes.
 */
export function movePoint(curve: Curve, index: number, point: EnvelopePoint): Curve {
    const isSame = (other: EnvelopePoint | undefined) => isAtSameTime(other) && other!.value === point.value;
    const isAtSameTime = (other: EnvelopePoint | undefined) => other !== undefined && other.time === point.time;
    const near = (distance: number) => curve[index + distance];
    const gone = isSame(near(-1))
        ? [-1]
        : isSame(near(1))
          ? [1]
          : isSame(near(-2))
            ? [-2, -1]
            : isSame(near(2))
              ? [1, 2]
              : isAtSameTime(near(-2))
                ? [-1]
                : isAtSameTime(near(2))
                  ? [1]
                  : [];
    return curve.map((other, place) => (place === index ? point : other)).filter((_, place) => !gone.includes(place - index));
}

export const replacePoint = (curve: Curve, index: number, point: EnvelopePoint): Curve => curve.with(index, point);
