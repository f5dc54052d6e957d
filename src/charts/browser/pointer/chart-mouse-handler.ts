import type { ReactNode } from 'react';
import type { Point } from '../../../base/common/geometry.ts';
import type { DragPointer } from '../../../ui/browser/drag/draggable.ts';
import type { ChartController } from '../stack/chart-controller.ts';
import type { CursorPoint } from './cursor.ts';

/** Where something happens in a chart: pixels from the lower left corner of the plot, and what was hit there. */
export interface ChartPlace {
    chartController: ChartController;
    point: Point;
    /** The part of a ruler or line under the pointer, as its `data-part` says. */
    part?: string | undefined;
}

/** Carries out one drag. */
export interface IChartMouseHandler {
    /** The pointer's shape meanwhile. */
    readonly cursor: string;
    down(point: Point, event: DragPointer): void;
    move(point: Point, event: DragPointer): void;
    /** Without a point the drag was given up. */
    up(point: Point | undefined, event: DragPointer | undefined, cancel: boolean): void;
    /** Where the cursor stands meanwhile. Without it, it is hidden. */
    findCursor?(): CursorPoint | undefined;
    /** SVG over the plot. */
    render?(): ReactNode;
}
