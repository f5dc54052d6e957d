import type { Unit } from '../../../base/common/unit.ts';

/** A line of the grid across an axis. */
export interface AxisTick {
    /** From the left or the lower edge of the plot. */
    px: number;
    value: number;
    /** Empty where there is no room for one. */
    label: string;
    color: string;
    textColor: string;
    /** Rulers may snap to it. */
    allowSnapTo: boolean;
    /** The distance to the next line of its level, on dynamic axes. */
    step?: number | undefined;
    /** On fixed axes. */
    isMajorLine?: boolean | undefined;
}

/** What labels are made from. */
export interface LabelledAxis {
    readonly position: 'x' | 'y' | 'yRight';
    readonly unit: Unit;
    toShown(value: number): number;
}

/** The digits of a label, where it needs no more. */
export const LABEL_PRECISION = 4;

/** Closer labels would run into each other. */
const MIN_LABEL_SPACING = { x: 100, y: 20 };
/** The width of a letter of a label, about. */
const LETTER_WIDTH = 7;

export const minLabelSpacing = ({ position }: LabelledAxis, label = ''): number =>
    position === 'x' ? Math.max(MIN_LABEL_SPACING.x, label.length * LETTER_WIDTH) : MIN_LABEL_SPACING.y;

/** Has as many digits as it takes to tell it from the labels beside it, however far from zero they are. */
export function labelOf(axis: LabelledAxis, value: number, step: number, digits = LABEL_PRECISION): string {
    const shown = axis.toShown(value);
    return axis.unit.formatApart(shown, Math.abs(axis.toShown(value + step) - shown), digits);
}

/** The first tick with a label keeps it; the others with the same one are left out. */
export function dropRepeatedLabels(ticks: AxisTick[]): AxisTick[] {
    const seen = new Set<string>();
    return ticks.filter(({ label }) => {
        if (label === '') return true;
        const isNew = !seen.has(label);
        seen.add(label);
        return isNew;
    });
}
