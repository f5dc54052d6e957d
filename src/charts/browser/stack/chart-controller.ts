/*
 * Keeps the y axes and lines of one chart and tells the stack which range its values cover, what
 * takes a drag and how its y axes are zoomed. The x axis belongs to `ChartsController` and is
 * passed on from there, so the charts of a stack share it. The y axis has to be created before
 * `yAxisController`, `yAxes` or `axes` is read; the one on the right is optional.
 * `lineControllers` is observed by reference, so lines are changed by assigning a new list.
 */
import { computedStruct, makeObservable, observableRef, runInAction } from 'mobx';
import type { ReactNode } from 'react';
import type { Point } from '../../../base/common/geometry.ts';
import type { AxisController } from '../axes/axis-controller.ts';
import { AxisHolder } from '../axes/axis-holder.ts';
import type { IAxisModel } from '../axes/axis-model.ts';
import type { ChartPlace, IChartMouseHandler } from '../pointer/chart-mouse-handler.ts';
import { ZoomToRectMouseHandler } from '../pointer/zoom-to-rect-mouse-handler.tsx';
import type { ChartsController } from './charts-controller.ts';
import type { LineController } from './line-controller.ts';

/** One value for each axis of a chart. */
export type AxisValues = Record<'x' | 'y' | 'yRight', number>;

/** One chart of a stack: its y axes and its lines. */
export class ChartController {
    /** In the order in which they are drawn. */
    lineControllers: LineController[] = [];
    private yAxis: AxisHolder | undefined;
    private yAxisOnRightSide: AxisHolder | undefined;

    constructor(
        readonly chartsController: ChartsController,
        /** Unique in the stack. */
        readonly id: string
    ) {
        // The type argument names the private fields, which the types of MobX would otherwise
        // refuse. Both ranges are compared by content, so a new object with the same numbers wakes
        // no observer.
        makeObservable<this, 'yAxis' | 'yAxisOnRightSide'>(this, {
            lineControllers: observableRef,
            yAxis: observableRef,
            yAxisOnRightSide: observableRef,
            minValue: computedStruct,
            maxValue: computedStruct
        });
    }

    /** Called before any line is added. */
    createYAxisController(axisModel: IAxisModel): void {
        runInAction(() => (this.yAxis = new AxisHolder('y', this.chartsController, this, axisModel)));
    }

    createYAxisControllerOnRightSide(axisModel: IAxisModel): void {
        runInAction(() => (this.yAxisOnRightSide = new AxisHolder('yRight', this.chartsController, this, axisModel)));
    }

    get yAxisController(): AxisController {
        if (!this.yAxis) throw new Error(`The chart "${this.id}" has no y axis`);
        return this.yAxis.controller;
    }

    get yAxisControllerOnRightSide(): AxisController | undefined {
        return this.yAxisOnRightSide?.controller;
    }

    get yAxes(): AxisController[] {
        return [this.yAxisController, ...(this.yAxisControllerOnRightSide ? [this.yAxisControllerOnRightSide] : [])];
    }

    get xAxisController(): AxisController {
        return this.chartsController.xAxisController;
    }

    get axes(): AxisController[] {
        return [this.xAxisController, ...this.yAxes];
    }

    get chartIndex(): number {
        // Picks this chart's entries in the lists of `RulersModel`, so it has to match the order
        // of the stack. A chart that isn't in the stack gives -1, for which no y rulers are found.
        return this.chartsController.chartControllers.indexOf(this);
    }

    get minValue(): AxisValues {
        return this.overLines(Math.min, 0, line => [line.xMin, line.yMin]);
    }

    get maxValue(): AxisValues {
        return this.overLines(Math.max, 1, line => [line.xMax, line.yMax]);
    }

    /** A y axis without lines has the range of an empty chart. */
    private overLines(choose: (...values: number[]) => number, empty: number, valuesOf: (line: LineController) => [x: number, y: number]): AxisValues {
        // `Math.min` without arguments gives Infinity and `Math.max` gives -Infinity, so an empty
        // list takes the fixed value instead.
        const found = (values: number[]) => (values.length > 0 ? choose(...values) : empty);
        // Two lines on "y" with a `yMin` of 3 and -2 give -2; with none on "yRight", that minimum
        // is 0. For x, the lines of both axes count together.
        const onAxis = (position: 'y' | 'yRight') => found(this.lineControllers.filter(line => line.position === position).map(line => valuesOf(line)[1]));
        return { x: found(this.lineControllers.map(line => valuesOf(line)[0])), y: onAxis('y'), yRight: onAxis('yRight') };
    }

    /** Titles, labels and margins lie beside it. */
    hasInPlot({ x, y }: Point): boolean {
        const { chartWidth, chartHeight } = this.chartsController;
        // The edges belong to the plot: with a width of 200, both 0 and 200 are inside.
        return x >= 0 && x <= chartWidth && y >= 0 && y <= chartHeight;
    }

    /** What takes a drag that begins here: rulers first, then lines. */
    onDragStart(place: ChartPlace): IChartMouseHandler | undefined {
        const { rulersController, mode } = this.chartsController;
        // Undefined without a controller, or when x rulers are off and this chart has no y rulers;
        // the drag then goes on to the lines.
        const handler = rulersController?.onDragStart(place);
        if (handler) return handler;
        for (const line of this.lineControllers) {
            // The first line that returns a handler gets the drag, and later ones aren't asked.
            const ofLine = line.onDragStart(place);
            if (ofLine) return ofLine;
        }
        return mode === 'interactive' ? new ZoomToRectMouseHandler(this) : undefined;
    }

    /** Each y axis; the stack zooms the x axis. */
    zoomAll(): void {
        for (const axis of this.yAxes) axis.zoomAll();
    }

    zoomDefault(): void {
        // As in `zoomAll`, x is left out: the stack zooms it once before it calls its charts.
        for (const axis of this.yAxes) axis.zoomDefault();
    }

    /** SVG behind the grid. */
    customRender(): ReactNode {
        return undefined;
    }
}
