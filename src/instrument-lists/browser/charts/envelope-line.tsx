/*
 * Draws the voltage or current column of an envelope as a polyline with a circle at each point
 * and, given an owner, lets the pointer shape it. findCursor snaps the pointer and reports an
 * existing point or a place for a new one, with the error that a point there would cause. addPoint
 * and onDragStart then pass the index of a point to a drag handler. The curve is read from the
 * list at each access, so an index holds only until the curve changes.
 */
import { observer } from 'mobx-react-lite';
import { closestPointOnSegment, type Point, pointDistance } from '../../../base/common/geometry.ts';
import { TIME_UNIT } from '../../../base/common/units.ts';
import type { ChartPlace, IChartMouseHandler } from '../../../charts/browser/pointer/chart-mouse-handler.ts';
import { CONF_CURSOR_RADIUS, type CursorPoint } from '../../../charts/browser/pointer/cursor.ts';
import { getSnapToValue } from '../../../charts/browser/rulers/snap.ts';
import type { ChartController } from '../../../charts/browser/stack/chart-controller.ts';
import { LineController } from '../../../charts/browser/stack/line-controller.ts';
import type { EnvelopePoint } from '../../common/list-data.ts';
import { editListData, type ListOwner } from '../model/edit-list.ts';
import type { EnvelopeList } from '../model/instrument-list.ts';
import { sampleFor } from '../model/list-contents.ts';
import type { ListInstrument } from '../model/list-instrument.ts';
import { DragEnvelopePointMouseHandler } from './drag-envelope-point.ts';
import { insertPoint } from './envelope-points.ts';
import { findLimitError, findPowerLimitError } from './list-limit-error.ts';
import { lineColor } from './table-line.tsx';

type Curve = readonly EnvelopePoint[];

/** One curve of an envelope. With an owner, the user can shape it. */
export class EnvelopeLineController extends LineController {
    readonly yMin = 0;
    /** The drawn points, for what is shown beside them. */
    element: SVGSVGElement | null = null;

    constructor(
        chartController: ChartController,
        position: 'y' | 'yRight',
        readonly list: EnvelopeList,
        readonly column: 'voltage' | 'current',
        readonly instrument: ListInstrument,
        readonly owner: ListOwner | undefined
    ) {
        super(chartController, `envelope-${position}`, position);
    }

    get values(): Curve {
        return this.list.data[this.column];
    }

    get yMax(): number {
        return this.yAxisController.axisModel.maxValue;
    }

    /**
     * Both columns are sampled into steps first, because power is the product of the voltage and
     * the current at the same step. The lines for voltage and for current therefore report the
     * same error.
     */
    get powerLimitError(): string | undefined {
        return findPowerLimitError(sampleFor(this.instrument, this.list.data), this.instrument);
    }

    getNearestValuePoint(): undefined {}
    getWaveformModel(): undefined {}

    render() {
        return <EnvelopeLineView line={this} />;
    }

    /**
     * In pixels, so that time and value weigh the same. A curve without points is infinitely far
     * away, and a single point has no segment, so its own distance counts. Otherwise slice(1)
     * pairs each end with the point before it: three points give the segments 0-1 and 1-2, and the
     * nearer one decides.
     */
    override distanceTo(pointer: Point): number {
        const points = this.values.map(point => this.yAxisController.valueToPoint(point));
        const [first] = points;
        if (points.length < 2) return first ? pointDistance(first, pointer) : Infinity;
        return Math.min(...points.slice(1).map((end, index) => pointDistance(closestPointOnSegment(pointer, points[index]!, end), pointer)));
    }

    /** On a point of the curve, or where another can be added. */
    override findCursor(pointer: Point, keys: { shiftKey: boolean }): CursorPoint | undefined {
        if (!this.owner) return undefined;
        const { chartWidth, chartHeight } = this.chartController.chartsController;
        const place = this.snap(pointer, keys);
        const snapped = this.yAxisController.valueToPoint(place);
        // The snapped place is tested, not the pointer, since snapping can carry it over the edge.
        // One pixel of slack keeps places on the border: at a width of 800, x may run from -1 to
        // 801.
        const isInChart = snapped.x >= -1 && snapped.x <= chartWidth + 1 && snapped.y >= -1 && snapped.y <= chartHeight + 1;
        if (!isInChart) return undefined;
        const points = this.values.map(point => this.yAxisController.valueToPoint(point));
        // A point wins if it lies within the radius of the snapped place, or nearer to the pointer
        // than that place does. The second test keeps points off the snapping grid within reach:
        // with the pointer 4 px from a point and 10 px from the snapped place, the point is taken.
        // Of several matches, the first in the curve counts.
        const near = points.findIndex(point => pointDistance(point, snapped) <= CONF_CURSOR_RADIUS || pointDistance(point, pointer) < pointDistance(snapped, pointer));
        if (near >= 0) return { lineController: this, ...this.values[near]! };
        // A place that breaks a limit still gives a cursor, with the message in it, but addPoint
        // is false there.
        const error = this.findErrorAt(place, this.insertionIndex(place));
        return { lineController: this, ...place, addPoint: error === undefined, error };
    }

    /** The new point can be dragged at once. */
    override addPoint(place: ChartPlace, { time, value }: CursorPoint): IChartMouseHandler | undefined {
        const { owner } = this;
        if (!owner) return undefined;
        // insertPoint may replace a point instead of adding one, and then returns an index one
        // lower than it was given. The drag has to go on with the returned index, or it would move
        // a neighbour.
        const { curve, index } = insertPoint(this.values, this.insertionIndex({ time, value }), { time, value });
        editListData(owner, this.list, { [this.column]: curve });
        return new DragEnvelopePointMouseHandler(this, owner, index, true);
    }

    override onDragStart({ point }: ChartPlace): IChartMouseHandler | undefined {
        if (!this.owner) return undefined;
        // Measured from the unsnapped press, with one pixel more than the radius of the drawn
        // circle.
        const pressed = this.values.findIndex(value => pointDistance(this.yAxisController.valueToPoint(value), point) <= CONF_CURSOR_RADIUS + 1);
        return pressed < 0 ? undefined : new DragEnvelopePointMouseHandler(this, this.owner, pressed, false);
    }

    /**
     * Time and value snap independently, each to its own axis.
     */
    snap(pointer: Point, keys: { shiftKey: boolean }): EnvelopePoint {
        const { time, value } = this.yAxisController.pointToValue(pointer);
        return { time: getSnapToValue(keys, time, this.xAxisController), value: getSnapToValue(keys, value, this.yAxisController) };
    }

    /** After all points that stand at the same pixel. */
    private insertionIndex({ time }: EnvelopePoint): number {
        // Whole pixels are compared, so points that look as if they stand at one time count as
        // such. With points at 0, 50, 50 and 90 px, a new one at 50 px gets index 3, behind the
        // step. If no point lies further right, it goes to the end.
        const px = Math.round(this.xAxisController.valueToPx(time));
        const index = this.values.findIndex(point => Math.round(this.xAxisController.valueToPx(point.time)) > px);
        return index < 0 ? this.values.length : index;
    }

    /**
     * Time is checked first, against the list's duration. Then a trial curve with the new point is
     * sampled together with the unchanged other column, so a point within its own limit can still
     * fail on power. The list itself stays as it is.
     */
    private findErrorAt(place: EnvelopePoint, index: number): string | undefined {
        const { duration } = this.list.data;
        if (place.time < 0) return 'Time must be >= 0';
        if (place.time > duration) return `Time must be <= ${TIME_UNIT.formatValue(duration, this.instrument.getDigits(TIME_UNIT))}`;
        const { curve } = insertPoint(this.values, index, place);
        return findLimitError(sampleFor(this.instrument, { ...this.list.data, [this.column]: curve }), this.instrument);
    }
}

const EnvelopeLineView = observer(function EnvelopeLineView({ line }: { line: EnvelopeLineController }) {
    const { values, yAxisController } = line;
    const { chartHeight } = line.chartController.chartsController;
    const color = lineColor(line);
    const points = values.map(value => {
        const { x, y } = yAxisController.valueToPoint(value);
        // Chart points count upwards from the bottom, SVG downwards from the top: in a chart 200
        // px high, a y of 0 is drawn at 200.
        return { x, y: chartHeight - y };
    });
    // React calls the ref with null on unmount, which clears the element again; void keeps the
    // callback from returning the assigned value. The circles have the radius that findCursor uses
    // for a hit.
    return (
        <svg ref={element => void (line.element = element)} className="list-line" stroke={color} fill={color}>
            <path d={points.map(({ x, y }, index) => `${index ? 'L' : 'M'}${x.toFixed(2)} ${y.toFixed(2)}`).join('')} />
            {points.map(({ x, y }, index) => (
                <circle key={index} cx={x} cy={y} r={CONF_CURSOR_RADIUS} />
            ))}
        </svg>
    );
});
