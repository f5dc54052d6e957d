import type { TableData } from '../../instrument/common/list-transfer.ts';

export { LIST_COLUMNS, type ListColumn, type TableData } from '../../instrument/common/list-transfer.ts';

export interface EnvelopePoint {
    /** Seconds from the start. */
    time: number;
    value: number;
}

/** Two curves over the same time. Each begins at 0 and never goes back in time; two points at one time are a step. */
export interface EnvelopeData {
    duration: number;
    /** How many steps the instrument gets, at most. */
    numSamples: number;
    voltage: readonly EnvelopePoint[];
    current: readonly EnvelopePoint[];
}

export type ListType = 'table' | 'envelope';

/** The steps that an output goes through. Without any time there are none. */
export const countPoints = ({ dwell, voltage, current }: TableData): number =>
    dwell.length === 0 ? 0 : Math.max(dwell.length, voltage.length, current.length);

/** The limits of an instrument's lists. */
export interface ListLimits {
    readonly minDwell: number;
    readonly maxDwell: number;
}
