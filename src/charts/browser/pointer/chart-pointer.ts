import { makeObservable, observableRef, runInAction } from 'mobx';
import type { Point } from '../../../base/common/geometry.ts';
import { Draggable, type DragPointer } from '../../../ui/browser/drag/draggable.ts';
import { buttonsOf, isZoom, PRIMARY_BUTTON } from '../../../ui/browser/keys-and-buttons.ts';
import type { AxisController } from '../axes/axis-controller.ts';
import type { ChartController } from '../stack/chart-controller.ts';
import type { IChartMouseHandler } from './chart-mouse-handler.ts';
import { Cursor } from './cursor.ts';
import { PanMouseHandler } from './pan-mouse-handler.ts';

/** Touchpads send many small turns: so much of them is one step. */
const WHEEL_STEP = 10;

/** Turns what the pointer does in a chart into drags, moves of the axes and places of the cursor. */
export class ChartPointer {
    readonly cursor: Cursor;
    /** What carries out the present drag. */
    handler: IChartMouseHandler | undefined;
    private element: HTMLElement | undefined;
    private turned = 0;

    constructor(private readonly chart: ChartController) {
        this.cursor = new Cursor(chart);
        makeObservable(this, { handler: observableRef });
    }

    /** Answers the way to take it back. */
    attach(element: HTMLElement): () => void {
        this.element = element;
        const draggable = new Draggable({
            onDragStart: event => this.start(event),
            onDragMove: event => this.move(event),
            onDragEnd: (event, cancelled) => this.end(event, cancelled),
            onMove: event => {
                // During the drag that may begin here, the pointer keeps its shape.
                draggable.cursor = event.target instanceof Element ? getComputedStyle(event.target).cursor : 'default';
                this.cursor.update(this.toPoint(event), undefined, event);
            }
        });
        draggable.attach(element);
        const hideCursor = () => this.cursor.hide();
        element.addEventListener('wheel', this.onWheel, { passive: false });
        element.addEventListener('pointerleave', hideCursor);
        return () => {
            this.end(undefined, true);
            draggable.attach(null);
            element.removeEventListener('wheel', this.onWheel);
            element.removeEventListener('pointerleave', hideCursor);
        };
    }

    /** In pixels from the lower left corner of the plot. */
    private toPoint({ clientX, clientY }: Pick<PointerEvent, 'clientX' | 'clientY'>): Point {
        const { left, top } = this.element!.getBoundingClientRect();
        const { chartLeft, chartBottom } = this.chart.chartsController;
        return { x: clientX - left - chartLeft, y: chartBottom - (clientY - top) };
    }

    private start(event: PointerEvent): void {
        this.end(undefined, true);
        const point = this.toPoint(event);
        const part = event.target instanceof Element ? event.target.closest<SVGElement>('[data-part]')?.dataset.part : undefined;
        const place = { chartController: this.chart, point, part };
        const cursorPoint = this.cursor.point;
        const handler =
            buttonsOf(event) !== PRIMARY_BUTTON
                ? new PanMouseHandler(this.chart.axes)
                : cursorPoint?.addPoint
                  ? cursorPoint.lineController.addPoint(place, cursorPoint)
                  : this.chart.onDragStart(place);
        handler?.down(point, event);
        this.setHandler(handler, point);
    }

    private move(event: DragPointer & { buttons?: number }): void {
        // The button was released where nobody saw it. A key that repeats the last move tells nothing of buttons.
        if (event.buttons === 0) return this.end(undefined, true);
        const point = this.toPoint(event);
        this.handler?.move(point, event);
        this.cursor.update(point, this.handler);
    }

    private end(event: PointerEvent | undefined, cancelled: boolean): void {
        const { handler } = this;
        if (!handler) return;
        const point = event && this.toPoint(event);
        this.setHandler(undefined, point);
        handler.up(point, event, cancelled);
        // What was under the pointer may have moved away, until the pointer moves again.
        this.cursor.hide();
    }

    private setHandler(handler: IChartMouseHandler | undefined, point: Point | undefined): void {
        runInAction(() => (this.handler = handler));
        this.cursor.update(point, handler);
    }

    private readonly onWheel = (event: WheelEvent): void => {
        event.preventDefault();
        event.stopPropagation();
        this.cursor.hide();
        this.turned += event.deltaY || event.deltaX;
        if (Math.abs(this.turned) <= WHEEL_STEP) return;
        const isUp = this.turned < 0;
        this.turned = 0;
        const { axis, pivot } = this.findTurnedAxis(this.toPoint(event), event.shiftKey);
        if (isZoom(event)) axis.zoomAroundPivotPoint(pivot, isUp);
        else axis.panByDirection(isUp ? 1 : -1);
    };

    /** The wheel over a margin turns the axis beside it; over the plot it is the x axis, with Shift a y axis. */
    private findTurnedAxis({ x, y }: Point, isShift: boolean): { axis: AxisController; pivot: number } {
        const { xAxisController, yAxisController, yAxisControllerOnRightSide: right, chartsController } = this.chart;
        const { chartWidth } = chartsController;
        if (x < 0) return { axis: yAxisController, pivot: y };
        if (x > chartWidth && right) return { axis: right, pivot: y };
        if (!isShift) return { axis: xAxisController, pivot: x };
        return { axis: right && x >= chartWidth / 2 ? right : yAxisController, pivot: y };
    }
}
