import { roundNumber } from '../../../../base/common/numbers.ts';

/** No axis needs more; a range may be so small that its steps can't be told apart. */
const MOST = 1000;

/** A round number that divides the range into about so many parts. */
export function getStep(range: number, parts: number): number {
    const part = range / parts;
    const power = 10 ** Math.floor(Math.log10(part));
    return power * (part / power > 5 ? 10 : part / power > 2 ? 5 : 2);
}

export function getTicks(first: number, last: number, step: number): number[] {
    const ticks: number[] = [];
    for (let index = 0; index < MOST; index++) {
        const value = roundNumber(first + index * step, 9);
        if (!(value <= last)) break;
        ticks.push(value);
    }
    return ticks;
}

/** The multiples of a step in a range. */
export function getRoundTicks({ from, to }: { from: number; to: number }, parts: number): number[] {
    const step = getStep(to - from, Math.max(parts, 1));
    return getTicks(Math.ceil(from / step) * step, to, step);
}
