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

/** The digits of a label, where it needs no more. */
export const LABEL_PRECISION = 4;

/** Closer labels would run into each other. */
export const MIN_LABEL_SPACING = { x: 100, y: 20 };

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
