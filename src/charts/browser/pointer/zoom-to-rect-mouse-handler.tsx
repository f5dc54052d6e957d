/*
 * Turns a drag into a zoom: the press fixes one corner, each move sets the opposite one and
 * decides which axes are meant, and the release zooms those axes. The corners are observable, so
 * an observer that calls `render` follows the drag. Drawing and release both take their axes and
 * pixel ranges from `sides`, which is empty until the first move, so a mere click zooms nothing.
 * Points count in pixels of the plot, with y growing upwards from its bottom.
 */
import { action, makeObservable, observable, observableRef } from 'mobx';
import type { Point } from '../../../base/common/geometry.ts';
import { clamp } from '../../../base/common/numbers.ts';
import { SvgLabel } from '../../../ui/browser/svg-label/svg-label.tsx';
import type { AxisController } from '../axes/axis-controller.ts';
import type { ChartController } from '../stack/chart-controller.ts';
import type { IChartMouseHandler } from './chart-mouse-handler.ts';

/** A shorter side is no wish to zoom. */
const MIN_SIZE = 5;
/** A rectangle that is so many times longer than wide zooms one axis only. */
const ONE_AXIS_RATIO = 4;
const LABEL_PRECISION = 3;
const LABEL_DISTANCE = 2;

type Side = { from: number; to: number };

/** Draws a rectangle and shows what is in it when it is released. */
export class ZoomToRectMouseHandler implements IChartMouseHandler {
    readonly cursor = 'default';
    startPoint: Point = { x: 0, y: 0 };
    endPoint: Point = { x: 0, y: 0 };
    /** None until the pointer has moved. */
    orientation: 'x' | 'y' | 'both' | undefined;

    constructor(private readonly chart: ChartController) {
        makeObservable(this, { startPoint: observableRef, endPoint: observableRef, orientation: observable, down: action, move: action });
    }

    down(point: Point): void {
        // A press beside the plot starts at its nearest edge, since `limit` clamps the point.
        this.startPoint = this.endPoint = this.limit(point);
    }

    move(point: Point): void {
        this.endPoint = this.limit(point);
        const dx = Math.abs(this.startPoint.x - this.endPoint.x);
        const dy = Math.abs(this.startPoint.y - this.endPoint.y);
        // With 50 by 10 pixels the ratio is 5, so x alone is meant; 40 by 10 gives exactly 4 and
        // means both. If one difference is zero, the other axis gets a ratio of Infinity; if both
        // are, the ratios are NaN and the result is "both".
        this.orientation = dx / dy > ONE_AXIS_RATIO ? 'x' : dy / dx > ONE_AXIS_RATIO ? 'y' : 'both';
    }

    up(_point: Point | undefined, _event: unknown, cancel: boolean): void {
        if (cancel) return;
        // The list is built once, before the first zoom, and both ends of a side are turned into
        // values before that axis changes.
        for (const { axis, side } of this.sides) if (isLong(side)) axis.zoom(axis.pxToLinearValue(side.from), axis.pxToLinearValue(side.to));
    }

    render() {
        const { sides } = this;
        if (sides.length === 0 || !sides.every(({ side }) => isLong(side))) return;
        const { chartsController } = this.chart;
        const { chartLeft, chartBottom, chartWidth, chartHeight } = chartsController;
        // An axis that isn't zoomed is covered in full: a drag along x draws a rectangle as high
        // as the plot.
        const x = sides.find(({ axis }) => axis.position === 'x')?.side ?? { from: 0, to: chartWidth };
        const y = sides.find(({ axis }) => axis.position !== 'x')?.side ?? { from: 0, to: chartHeight };
        // SVG counts y downwards, so distances from the bottom are subtracted: with a bottom of
        // 300.5 and y from 100 to 200, the middle is at 150.5.
        const middle = { x: chartLeft + (x.from + x.to) / 2, y: chartBottom - (y.from + y.to) / 2 };
        return (
            <>
                <rect className="chart-zoom-area" x={chartLeft + x.from} y={chartBottom - y.to} width={x.to - x.from} height={y.to - y.from} />
                {sides.map(({ axis, side }) => (
                    <SideLabel key={axis.position} axis={axis} side={side} middle={middle} isAlone={sides.length === 1} />
                ))}
            </>
        );
    }

    /** The axes that would be zoomed, with the part of each. */
    private get sides(): { axis: AxisController; side: Side }[] {
        const { startPoint, endPoint, orientation, chart } = this;
        // Sorted, because the pointer may go left or down from the start; `isLong` and the drawn
        // width need `to` to be the larger.
        const side = (a: number, b: number) => ({ from: Math.min(a, b), to: Math.max(a, b) });
        const x = { axis: chart.xAxisController, side: side(startPoint.x, endPoint.x) };
        const y = { axis: chart.yAxisController, side: side(startPoint.y, endPoint.y) };
        if (!orientation) return [];
        return orientation === 'both' ? [x, y] : [orientation === 'x' ? x : y];
    }

    private limit({ x, y }: Point): Point {
        return { x: clamp(x, 0, this.chart.xAxisController.distancePx), y: clamp(y, 0, this.chart.yAxisController.distancePx) };
    }
}

const isLong = ({ from, to }: Side): boolean => to - from >= MIN_SIZE;

/** "X1 = 10ms, X2 = 20ms, ΔX = 10ms". With both sides, one label stands above the middle and one below. */
function SideLabel({ axis, side, middle, isAlone }: { axis: AxisController; side: Side; middle: Point; isAlone: boolean }) {
    const name = axis.position === 'x' ? 'X' : 'Y';
    const [from, to] = [axis.pxToValue(side.from), axis.pxToValue(side.to)];
    const write = (value: number) => axis.writePlace(value, LABEL_PRECISION);
    const isAbove = name === 'X';
    return (
        <SvgLabel
            text={`${name}1 = ${write(from)}, ${name}2 = ${write(to)}, Δ${name} = ${axis.writeDistance(from, to, LABEL_PRECISION)}`}
            x={middle.x}
            y={isAlone ? middle.y : middle.y + (isAbove ? -LABEL_DISTANCE : LABEL_DISTANCE)}
            horizontalAlignment="center"
            verticalAlignment={isAlone ? 'center' : isAbove ? 'bottom' : 'top'}
        />
    );
}
