import { clamp, roundNumber } from '../../../base/common/numbers.ts';

export interface NumberRange {
    min: number;
    max: number;
}

/** How many steps the wheel takes through a long range. */
const STEPS = 100;

/** Between whole numbers there are only whole numbers, unless there is no room for any. */
const isWhole = ({ min, max }: NumberRange): boolean => Number.isInteger(min) && Number.isInteger(max) && max - min > 1;

/** The value of the range that is nearest to a number. */
export function toRange(value: number, range: NumberRange): number {
    const clamped = clamp(value, range.min, range.max);
    return isWhole(range) ? Math.round(clamped) : roundNumber(clamped, 9);
}

export function stepInRange(value: number, step: number, range: NumberRange): number {
    const size = (range.max - range.min) / STEPS;
    return toRange(value + step * (isWhole(range) ? Math.max(Math.round(size), 1) : size), range);
}
