import { action, makeObservable, observableRef } from 'mobx';
import type { Point } from '../../../base/common/geometry.ts';
import type { ChartController } from '../stack/chart-controller.ts';
import type { LineController } from '../stack/line-controller.ts';
import type { IChartMouseHandler } from './chart-mouse-handler.ts';

/** The radius of the cursor, and of points that can be dragged. */
export const CONF_CURSOR_RADIUS = 6;

/** A place on a line. */
export interface CursorPoint {
    lineController: LineController;
    time: number;
    value: number;
    /** A press would add a point here. */
    addPoint?: boolean;
    /** What is wrong with the place. */
    error?: string | undefined;
    fillColor?: string;
    strokeColor?: string;
}

const NO_KEYS = { shiftKey: false };

/** Marks the place of a chart's lines that is nearest to the pointer. */
export class Cursor {
    point: CursorPoint | undefined;

    constructor(private readonly chart: ChartController) {
        makeObservable(this, { point: observableRef, update: action, hide: action });
    }

    /** The pointer is here now, or left the chart. */
    update(pointer: Point | undefined, handler: IChartMouseHandler | undefined, keys = NO_KEYS): void {
        if (handler) this.point = handler.findCursor?.();
        else this.point = pointer && this.isInPlot(pointer) ? this.findNearest(pointer, keys) : undefined;
    }

    hide(): void {
        this.point = undefined;
    }

    /** In pixels of the plot. */
    static place({ lineController, time, value }: CursorPoint): Point {
        return lineController.yAxisController.valueToPoint({ time, value });
    }

    /** Pixels are whole; places of values aren't. */
    private isInPlot({ x, y }: Point): boolean {
        const { chartWidth, chartHeight } = this.chart.chartsController;
        return x >= -1 && x <= chartWidth + 1 && y >= -1 && y <= chartHeight + 1;
    }

    private findNearest(pointer: Point, keys: { shiftKey: boolean }): CursorPoint | undefined {
        const distances = this.chart.lineControllers.flatMap(line => {
            const point = line.findCursor(pointer, keys);
            return point && this.isInPlot(Cursor.place(point)) ? [{ point, distance: line.distanceTo(pointer, point) }] : [];
        });
        return distances.sort((a, b) => a.distance - b.distance)[0]?.point;
    }
}
