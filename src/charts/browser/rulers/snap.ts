import type { AxisController } from '../axes/axis-controller.ts';

/** The value of the nearest line of the grid, unless the user holds Shift or wants no snapping. */
export function getSnapToValue(event: { shiftKey: boolean }, value: number, axis: AxisController): number {
    if (event.shiftKey || !axis.chartsController.viewOptions.axesLines.snapToGrid) return value;
    let nearest: number | undefined;
    for (const tick of axis.ticks)
        if (tick.allowSnapTo && (nearest === undefined || Math.abs(tick.value - value) < Math.abs(nearest - value))) nearest = tick.value;
    return nearest ?? value;
}

/** The time of the nearest sample of the longest line. */
export function snapToSample(time: number, { range, numSamples }: AxisController): number {
    if (numSamples < 2 || range === 0) return time;
    return (Math.round((time / range) * (numSamples - 1)) * range) / (numSamples - 1);
}
