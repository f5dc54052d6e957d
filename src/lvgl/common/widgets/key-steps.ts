import { Key } from '../constants/keys.ts';
import type { LvEvent } from '../engine/events.ts';

const stepOf = ({ name, param }: LvEvent, forward: number, back: number): -1 | 0 | 1 => {
    if (name !== 'KEY') return 0;
    return param === Key.right || param === forward ? 1 : param === Key.left || param === back ? -1 : 0;
};

/** How a key changes a value: up and right make it greater. 0 for everything else that happens. */
export const valueStepOf = (event: LvEvent) => stepOf(event, Key.up, Key.down);

/** How a key moves a choice: down and right lead to the next one. 0 for everything else that happens. */
export const choiceStepOf = (event: LvEvent) => stepOf(event, Key.down, Key.up);
