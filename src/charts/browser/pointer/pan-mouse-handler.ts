/*
 * Pans each given axis by the pixels that the pointer went since the last event: a pointer that
 * goes right from 100 to 130 pans the x axis by -30.
 */
import { transaction } from 'mobx';
import type { Point } from '../../../base/common/geometry.ts';
import type { AxisController } from '../axes/axis-controller.ts';
import type { IChartMouseHandler } from './chart-mouse-handler.ts';

/** Moves what is shown with the pointer. */
export class PanMouseHandler implements IChartMouseHandler {
    readonly cursor = 'default';
    private last: Point = { x: 0, y: 0 };

    constructor(private readonly axes: readonly AxisController[]) {}

    down(point: Point): void {
        this.last = point;
    }

    move(point: Point): void {
        // One batch, so that observers react after the last axis has moved.
        transaction(() => {
            for (const axis of this.axes) axis.panByDistanceInPx(axis.position === 'x' ? this.last.x - point.x : this.last.y - point.y);
        });
        this.last = point;
    }

    up(): void {}
}
