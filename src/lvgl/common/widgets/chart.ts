/*
 * Draws series of values as lines, bars or scattered points, with division lines, cursors and
 * outside ticks. Each series is a ring of fixed length: addValue writes at its start and moves
 * that on, and drawing reads from the start as the oldest value, or from slot 0 when the chart is
 * circular. The ranges turn values into pixels through scaleValue. A press goes the other way,
 * from a pixel to a point through pointAt, and is announced as VALUE_CHANGED. Changes made through
 * the methods invalidate the chart, while fields such as type and divisions are plain and do not.
 */
import { DPI, Part, percent } from '../constants/codes.ts';
import { type Area, intersect } from '../draw/area.ts';
import { drawLine, type Point } from '../draw/line.ts';
import type { Surface } from '../draw/surface.ts';
import type { Engine } from '../engine/engine.ts';
import type { LvEvent } from '../engine/events.ts';
import { placeOf } from '../input/input-device.ts';
import { drawBox, readBox } from '../objects/box.ts';
import { LvObject } from '../objects/object.ts';
import { ChartAxis, type ChartTicks, drawChartTicks } from './chart-ticks.ts';
import { lineLookOf } from './line.ts';

export const ChartType = { none: 0, line: 1, bar: 2, scatter: 3 } as const;

/**
 * The two arrays run in parallel and are as long as the chart has points. The noPoint value marks
 * an empty slot. The places are the horizontal values and matter to scatter charts only.
 */
export class ChartSeries {
    isHidden = false;
    /** Where the next value goes. */
    start = 0;

    constructor(
        public color: number,
        readonly axis: number,
        public values: number[],
        public places: number[]
    ) {}
}

/**
 * A cursor stands at a fixed position, counted from the corner of the chart, or follows a point of
 * a series. The position wins if both are set, and with neither the cursor isn't drawn. The index
 * is a slot in the series' arrays, not the order on screen.
 */
export class ChartCursor {
    position: Point | undefined;
    point: { series: ChartSeries; index: number } | undefined;

    constructor(
        public color: number,
        readonly direction: number
    ) {}
}

/**
 * Bits that can be combined: left and right together, 3, make a line across the whole chart.
 */
const Side = { left: 1, right: 2, top: 4, bottom: 8 } as const;

export class Chart extends LvObject {
    type: number = ChartType.line;
    private pointCount = 10;
    divisions = { horizontal: 3, vertical: 5 };
    isCircular = false;
    readonly series: ChartSeries[] = [];
    private readonly cursors: ChartCursor[] = [];
    private readonly ticks = new Map<number, ChartTicks>();
    private readonly ranges = new Map<number, { min: number; max: number }>();

    /** The point that is pressed. */
    pressedPoint: number | undefined;

    constructor(engine: Engine, parent: LvObject | undefined) {
        super(engine, parent, 'chart');
    }

    override get defaultWidth() {
        return percent(100);
    }
    override get defaultHeight() {
        return DPI * 2;
    }

    private get noPoint() {
        return this.engine.traits.noPoint;
    }

    get points() {
        return this.pointCount;
    }
    /**
     * Keeps values by slot, drops those beyond the new count and fills new slots with noPoint. At
     * least one point remains, since the count is a divisor elsewhere.
     */
    set points(count: number) {
        this.pointCount = Math.max(1, count);
        const fit = (values: number[]) => Array.from({ length: this.pointCount }, (_, index) => values[index] ?? this.noPoint);
        for (const series of this.series) {
            series.values = fit(series.values);
            series.places = fit(series.places);
            // The old start could lie beyond the shorter arrays.
            series.start = 0;
        }
        this.invalidate();
    }

    rangeOf(axis: number): { min: number; max: number } {
        return this.ranges.get(axis) ?? { min: 0, max: 100 };
    }

    setRange(axis: number, min: number, max: number): void {
        // scaleValue divides by the difference of the ends, so equal ends are moved apart: 50 and
        // 50 become 50 to 51.
        this.ranges.set(axis, { min, max: max === min ? max + 1 : max });
        this.invalidate();
    }

    setTicks(axis: number, ticks: ChartTicks): void {
        this.ticks.set(axis, ticks);
        this.invalidate();
    }

    /**
     * Ticks lie outside the chart's own area, so the widest room asked for by an axis has to count
     * as extra size.
     */
    override get extraSize(): number {
        return Math.max(super.extraSize, ...[...this.ticks.values()].map(({ size }) => size));
    }

    addSeries(color: number, axis: number): ChartSeries {
        // A function, as values and places each need an array of their own. A shared one would let
        // a place overwrite its value.
        const empty = () => Array<number>(this.pointCount).fill(this.noPoint);
        const series = new ChartSeries(color, axis, empty(), empty());
        this.series.push(series);
        this.invalidate();
        return series;
    }

    /**
     * Overwrites the slot at the start, which holds the oldest value once the ring is full.
     * Without a place, the slot keeps the one it had.
     */
    addValue(series: ChartSeries, value: number, place?: number): void {
        series.values[series.start] = value;
        if (place !== undefined) series.places[series.start] = place;
        // With 10 points, slot 9 is followed by slot 0.
        series.start = (series.start + 1) % this.pointCount;
        this.invalidate();
    }

    addCursor(color: number, direction: number): ChartCursor {
        const cursor = new ChartCursor(color, direction);
        this.cursors.push(cursor);
        return cursor;
    }

    /** Keys press the first point. */
    override handle(event: LvEvent): void {
        if (event.name === 'RELEASED') this.pressedPoint = undefined;
        if (event.name !== 'PRESSED') return;
        const place = placeOf(event);
        // Points are laid out from the content's left edge, so both the chart's position and its
        // padding come off.
        const point = place ? this.pointAt(place.x - this.area.x1 - this.style('pad_left')) : 0;
        // Pressing the same point again before a release sends nothing.
        if (point === this.pressedPoint) return;
        this.pressedPoint = point;
        this.send('VALUE_CHANGED');
    }

    /** The point nearest to a distance from the left. */
    private pointAt(x: number): number {
        const { contentWidth: width, pointCount, type } = this;
        if (x < 0) return 0;
        if (x > width) return pointCount - 1;
        // Half the width is added to round to the nearest point. With 10 points over 90 pixels
        // they stand 10 apart: x = 14 gives 171 / 90, point 1, and x = 15 gives 180 / 90, point 2.
        if (type === ChartType.line) return Math.trunc((x * (pointCount - 1) + (width >> 1)) / width);
        return type === ChartType.bar ? Math.trunc((x * pointCount) / width) : 0;
    }

    /** A value between the ends of its axis, in pixels. */
    private scaleValue(value: number, axis: number, length: number): number {
        const { min, max } = this.rangeOf(axis);
        // In a range of 0 to 100 over 200 pixels, 25 becomes 50. Values outside the range are not
        // held back: they land beyond the ends, where the clip set in draw cuts them off.
        return Math.trunc(((value - min) * length) / (max - min));
    }

    /** Where a point is drawn. */
    private placeOf(series: ChartSeries, order: number): (Point & { value: number }) | undefined {
        const { contentArea: area, contentWidth: width, contentHeight: height } = this;
        // The order counts from the left of the screen. With 10 points and a start of 3, order 8
        // is slot 11 % 10 = 1.
        const index = ((this.isCircular ? 0 : series.start) + order) % this.pointCount;
        const value = series.values[index]!;
        const place = series.places[index]!;
        // Callers take undefined as a gap. A scatter point needs both of its values.
        if (value === this.noPoint || (this.type === ChartType.scatter && place === this.noPoint)) return undefined;
        const x =
            this.type === ChartType.scatter
                ? this.scaleValue(place, ChartAxis.primaryX, width)
                : Math.trunc((width * order) / Math.max(1, this.pointCount - 1));
        // Values grow upwards and pixels downwards, hence the subtraction from the lower edge.
        return { x: area.x1 + x, y: area.y1 + height - this.scaleValue(value, series.axis, height), value };
    }

    override draw(surface: Surface): void {
        super.draw(surface);
        // Ticks come before the clip below, which would cut them away as they lie outside the
        // area.
        for (const [axis, ticks] of this.ticks) {
            // Unless this is a scatter chart, the horizontal axes just number the points, so their
            // ticks are counted instead of reading a range.
            const hasValues = this.type === ChartType.scatter || axis === ChartAxis.primaryY || axis === ChartAxis.secondaryY;
            drawChartTicks(surface, this, hasValues ? this.rangeOf(axis) : undefined, axis, ticks);
        }
        surface.within(intersect(this.area, surface.clip), () => {
            this.drawDivisions(surface);
            // What is drawn later covers what came before, so going backwards leaves the first
            // series on top. The copy keeps reverse from changing the stored order. The cursors
            // below do the same.
            if (this.type === ChartType.bar) this.drawBars(surface);
            else if (this.type !== ChartType.none) for (const series of [...this.series].reverse()) if (!series.isHidden) this.drawPoints(surface, series);
            for (const cursor of [...this.cursors].reverse()) this.drawCursor(surface, cursor);
        });
    }

    private drawDivisions(surface: Surface): void {
        const { area, contentArea: content, contentWidth: width, contentHeight: height } = this;
        const look = lineLookOf(this);
        const { horizontal, vertical } = this.divisions;
        // A single line has no spacing, and the check avoids dividing by zero. Three lines over a
        // height of 100 stand at 0, 50 and 100, and run on through the padding to the chart's
        // edges.
        for (let i = 0; i < horizontal && horizontal > 1; i++) {
            const y = content.y1 + Math.trunc((height * i) / (horizontal - 1));
            drawLine(surface, { x: area.x1, y }, { x: area.x2, y }, look);
        }
        for (let i = 0; i < vertical && vertical > 1; i++) {
            const x = content.x1 + Math.trunc((width * i) / (vertical - 1));
            drawLine(surface, { x, y: area.y1 }, { x, y: area.y2 }, look);
        }
    }

    private drawPoints(surface: Surface, series: ChartSeries): void {
        const line = { ...lineLookOf(this, Part.items), color: series.color };
        const dot = readBox(this, Part.indicator);
        dot.background.color = series.color;
        const halfWidth = this.style('width', Part.indicator) >> 1;
        const halfHeight = this.style('height', Part.indicator) >> 1;
        const places = Array.from({ length: this.pointCount }, (_, order) => this.placeOf(series, order));
        // Each dot waits until the line that leaves it is drawn, so that it covers the ends of
        // both its lines. The last dot has no such line and follows after the loop. A missing
        // point breaks the line on both sides.
        places.forEach((point, order) => {
            const before = places[order - 1];
            if (point && before) drawLine(surface, before, point, line);
            if (before) this.drawDot(surface, before, halfWidth, halfHeight, dot);
        });
        const last = places.at(-1);
        if (last) this.drawDot(surface, last, halfWidth, halfHeight, dot);
    }

    private drawDot(surface: Surface, { x, y }: Point, halfWidth: number, halfHeight: number, look: ReturnType<typeof readBox>): void {
        // Both ends belong to the box, so a width of 8 covers x - 4 to x + 4, nine pixels. A size
        // of 0 or 1 halves to 0 and draws no dot.
        if (halfWidth && halfHeight) drawBox(surface, { x1: x - halfWidth, x2: x + halfWidth, y1: y - halfHeight, y2: y + halfHeight }, look);
    }

    private drawBars(surface: Surface): void {
        const { contentArea: area, contentWidth: width, contentHeight: height, pointCount } = this;
        // Filtered first, so that hidden series take up no room in a block.
        const shown = this.series.filter(series => !series.isHidden);
        const gap = this.style('pad_column', Part.items);
        // A block holds the bars of one point. With a width of 290, 10 points and a column gap of
        // 10, it is (290 - 90) / 10 = 20 wide. Two series with a gap of 2 then get bars of 9.
        const block = Math.trunc((width - (pointCount - 1) * this.style('pad_column')) / pointCount);
        const bar = Math.trunc((block - (shown.length - 1) * gap) / shown.length);
        const look = readBox(this, Part.items);
        look.background.opa = 255;
        for (let order = 0; order < pointCount; order++) {
            // Placed from the whole free width rather than by adding up rounded blocks, so the
            // last block ends at the right edge: 270 to 289 in the example above.
            let x = area.x1 + Math.trunc(((width - block) * order) / Math.max(1, pointCount - 1));
            for (const series of shown) {
                const value = series.values[((this.isCircular ? 0 : series.start) + order) % pointCount]!;
                // The bars reach beyond the lower edge, where their round corners are cut off.
                const column: Area = {
                    x1: x,
                    x2: x + bar - 1,
                    y1: area.y1 + height - this.scaleValue(value, series.axis, height),
                    y2: this.area.y2 + look.radius
                };
                // Moves on before the check for a missing value, so the other series keep their
                // places in the block.
                x += bar + gap;
                if (value === this.noPoint) continue;
                look.background.color = series.color;
                drawBox(surface, column, look);
            }
        }
    }

    private drawCursor(surface: Surface, { color, direction, position, point }: ChartCursor): void {
        const { area } = this;
        // Undoes the index step in placeOf: slot 1 with a start of 3 and 10 points gives (1 - 3 +
        // 10) % 10 = 8. Adding the count keeps the remainder from going negative.
        const order = point && (point.index - (this.isCircular ? 0 : point.series.start) + this.pointCount) % this.pointCount;
        const at = position ? { x: area.x1 + position.x, y: area.y1 + position.y } : point && this.placeOf(point.series, order!);
        if (!at) return;
        const line = { ...lineLookOf(this, Part.cursor), color };
        const dot = readBox(this, Part.cursor);
        Object.assign(dot.background, { color, opa: 255 });
        this.drawDot(surface, at, this.style('width', Part.cursor) >> 1, this.style('height', Part.cursor) >> 1, dot);
        // A side whose bit is not set ends the line at the cursor itself.
        if (direction & (Side.left | Side.right))
            drawLine(surface, { x: direction & Side.left ? area.x1 : at.x, y: at.y }, { x: direction & Side.right ? area.x2 : at.x, y: at.y }, line);
        if (direction & (Side.top | Side.bottom))
            drawLine(surface, { x: at.x, y: direction & Side.top ? area.y1 : at.y }, { x: at.x, y: direction & Side.bottom ? area.y2 : at.y }, line);
    }
}
