import type { ReactNode } from 'react';
import { type Point, pointDistance } from '../../../base/common/geometry.ts';
import type { SampleSource } from '../../common/samples/sample-source.ts';
import type { AxisController } from '../axes/axis-controller.ts';
import type { ChartPlace, IChartMouseHandler } from '../pointer/chart-mouse-handler.ts';
import type { CursorPoint } from '../pointer/cursor.ts';
import type { ChartController } from './chart-controller.ts';

/** What rulers and measurements ask of the samples of a line: sample i stands at i / samplingRate. */
export interface ChartWaveform {
    readonly length: number;
    readonly samplingRate: number;
    /** The name of the unit of the values. */
    readonly valueUnit: string;
    readonly source: SampleSource;
}

/** A line of a chart. */
export abstract class LineController {
    constructor(
        readonly chartController: ChartController,
        readonly id: string,
        /** The y axis that it belongs to. */
        readonly position: 'y' | 'yRight' = 'y'
    ) {}

    abstract get yMin(): number;
    abstract get yMax(): number;
    /** The point of the line that is nearest to a place in the chart, in values of the axes; nothing when there is none. */
    abstract getNearestValuePoint(point: Point): Point | undefined;
    /** The drawing, in pixels of the plot, which cuts it off at its edges. */
    abstract render(): ReactNode;
    /** Nothing for lines that can't be measured. */
    abstract getWaveformModel(): ChartWaveform | undefined;

    get yAxisController(): AxisController {
        const { yAxisController, yAxisControllerOnRightSide } = this.chartController;
        return this.position === 'y' ? yAxisController : yAxisControllerOnRightSide!;
    }

    get xAxisController(): AxisController {
        return this.chartController.xAxisController;
    }

    get xMin(): number {
        return this.xAxisController.axisModel.minValue;
    }

    get xMax(): number {
        return this.xAxisController.axisModel.maxValue;
    }

    get label(): string {
        return this.yAxisController.axisModel.label;
    }

    /** Where the cursor goes when the pointer is here; nothing when this line has no place for it. */
    findCursor(point: Point, _keys: { shiftKey: boolean }): CursorPoint | undefined {
        const nearest = this.getNearestValuePoint(point);
        return nearest && { lineController: this, time: nearest.x, value: nearest.y };
    }

    /** How far the pointer is from the line, in pixels: the nearest line of a chart has the cursor. */
    distanceTo(pointer: Point, cursor: CursorPoint): number {
        return pointDistance(this.yAxisController.valueToPoint(cursor), pointer);
    }

    /** What takes the drag when the cursor stands where a point can be added. */
    addPoint(_place: ChartPlace, _cursor: CursorPoint): IChartMouseHandler | undefined {
        return undefined;
    }

    /** What takes a drag that begins on this line. */
    onDragStart(_place: ChartPlace): IChartMouseHandler | undefined {
        return undefined;
    }
}
