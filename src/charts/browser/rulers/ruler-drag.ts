/*
 * Moves a pair of rulers while the pointer is held. `RulerDrag` has the steps common to both axes:
 * `down` remembers where the drag began, `move` turns the pointer into a snapped and limited
 * value, and `up` ends the pause in storing. The two subclasses say which fields of `RulersModel`
 * are the first and second ruler, how a point becomes a value and how it snaps. `down` has to come
 * first, since `move` counts from what it saved.
 */
import { action, makeObservable } from 'mobx';
import { type Point, pointDistance } from '../../../base/common/geometry.ts';
import { clamp } from '../../../base/common/numbers.ts';
import type { AxisController } from '../axes/axis-controller.ts';
import type { IChartMouseHandler } from '../pointer/chart-mouse-handler.ts';
import type { RulersModel } from './rulers-model.ts';
import { getSnapToValue, snapToSample } from './snap.ts';

/** "both" moves the area between the rulers, "new" draws another pair. A click beside the plot changes nothing. */
export type DraggedRuler = 'first' | 'second' | 'both' | 'new' | 'new-from-outside';

type Keys = { shiftKey: boolean };

/** A hand that clicks moves by less, in pixels. */
const CLICK_DISTANCE = 5;

/** Drags one pair of rulers along its axis. */
abstract class RulerDrag implements IChartMouseHandler {
    abstract readonly cursor: string;
    protected abstract first: number;
    protected abstract second: number;
    private place: Point = { x: 0, y: 0 };
    private pressed = 0;
    private firstAtStart = 0;
    /**
     * Signed: negative where the second ruler has the lower value.
     */
    private distance = 0;

    constructor(
        protected readonly rulers: RulersModel,
        protected readonly axis: AxisController,
        protected dragged: DraggedRuler
    ) {
        // Neither ruler is read here: `chartIndex` of the y handler is set only after this
        // constructor returns.
        makeObservable(this, { down: action, move: action, up: action });
    }

    protected abstract valueAt(point: Point): number;
    protected abstract snap(event: Keys, value: number): number;

    down(point: Point, event: Keys): void {
        this.rulers.pauseDbUpdate = true;
        this.place = point;
        this.pressed = this.valueAt(point);
        // Comes before the start values are saved, so that these belong to the new pair.
        if (this.dragged === 'new') this.drawPair(event);
        this.firstAtStart = this.first;
        this.distance = this.second - this.first;
    }

    private drawPair(event: Keys): void {
        this.first = this.second = clamp(this.snap(event, this.pressed), this.axis.minValue, this.axis.maxValue);
    }

    move(point: Point, event: Keys): void {
        if (this.dragged === 'new-from-outside') {
            // The old pair stays until the pointer is 5 pixels away; then the new one starts at
            // the pressed value, limited to the axis.
            if (pointDistance(this.place, point) < CLICK_DISTANCE) return;
            this.dragged = 'new';
            this.drawPair(event);
        }
        const value = this.valueAt(point);
        // Counts from the press: a first ruler at 20, pressed at 30 and dragged to 37, is wanted
        // at 27 before snapping. Small steps added to a snapped value might never leave a grid
        // line.
        if (this.dragged === 'both') this.moveBoth(this.snap(event, this.firstAtStart + value - this.pressed));
        else this.moveOne(clamp(this.snap(event, value), this.axis.minValue, this.axis.maxValue));
    }

    up(): void {
        this.rulers.pauseDbUpdate = false;
    }

    protected moveOne(value: number): void {
        if (this.dragged === 'first') this.first = value;
        else this.second = value;
    }

    /** The pair stops at the ends of the axis as it is. */
    private moveBoth(first: number): void {
        const { distance, axis } = this;
        // On an axis from 0 to 10 with a distance of -3, the first ruler may go from 3 to 10,
        // which keeps the second between 0 and 7.
        const lowest = axis.minValue - Math.min(distance, 0);
        const highest = axis.maxValue - Math.max(distance, 0);
        this.first = Math.min(Math.max(first, lowest), highest);
        this.second = this.first + distance;
    }
}

export class DragXRulerMouseHandler extends RulerDrag {
    readonly cursor = 'ew-resize';

    protected get first(): number {
        return this.rulers.x1;
    }
    protected set first(value: number) {
        this.rulers.x1 = value;
    }
    protected get second(): number {
        return this.rulers.x2;
    }
    protected set second(value: number) {
        this.rulers.x2 = value;
    }

    protected valueAt({ x }: Point): number {
        return this.axis.pxToValue(x);
    }

    protected snap(event: Keys, value: number): number {
        // Shift turns off the grid alone; an x ruler still goes to a sample.
        return snapToSample(getSnapToValue(event, value, this.axis), this.axis);
    }

    /** A ruler that is pulled past the other one becomes the other one. */
    protected override moveOne(value: number): void {
        super.moveOne(value);
        const { x1, x2 } = this.rulers;
        if (x1 <= x2) return;
        // With x1 at 5 and x2 pulled to 3, the fields become 3 and 5 and the drag goes on with x1.
        // If `dragged` stayed as it was, the next move would pull the ruler that stood still.
        Object.assign(this.rulers, { x1: x2, x2: x1 });
        this.dragged = this.dragged === 'first' ? 'second' : 'first';
    }
}

export class DragYRulerMouseHandler extends RulerDrag {
    readonly cursor = 'ns-resize';

    constructor(
        rulers: RulersModel,
        axis: AxisController,
        dragged: DraggedRuler,
        private readonly chartIndex: number
    ) {
        super(rulers, axis, dragged);
    }

    protected get first(): number {
        return this.rulers.y1[this.chartIndex]!;
    }
    protected set first(value: number) {
        this.rulers.y1[this.chartIndex] = value;
    }
    protected get second(): number {
        return this.rulers.y2[this.chartIndex]!;
    }
    protected set second(value: number) {
        this.rulers.y2[this.chartIndex] = value;
    }

    protected valueAt({ y }: Point): number {
        return this.axis.pxToValue(y);
    }

    protected snap(event: Keys, value: number): number {
        return getSnapToValue(event, value, this.axis);
    }
}
