/*
 * Paints a chart of several lines over shared places, with optional title, axes, grid, marker and
 * legend. paintLineChart first fixes the plot, which holds the pixel edges and the ranges of both
 * axes; the later steps read it, mostly through toX and toY, and don't change it. Axes and grid
 * come before the lines so that these lie on top, and marker and legend follow. The lines are
 * drawn on a part of the surface with its own origin, while everything else uses the coordinates
 * of the widget.
 */
import { remap } from '../../../../base/common/numbers.ts';
import type { DrawnStyle } from '../../../../pages/common/device-drawing/drawn.ts';
import { Outline } from '../../../../pages/common/device-drawing/outline.ts';
import { drawBackground, drawHLine, drawText, drawVLine, getPixelColor, measureStr, setColor } from '../../../../pages/common/device-drawing/qel-gui-draw.ts';
import type { Surface } from '../../../../pages/common/device-drawing/surface.ts';
import type { SideWidths } from '../../../../pages/common/styles/style-values.ts';
import { getRoundTicks } from './ticks.ts';

export interface ChartLine {
    label: string;
    color: string | undefined;
    width: number;
    /** One for each place; NaN where the line is broken. */
    values: readonly number[];
}

interface LineChartLook {
    /** Absent where they aren't shown. */
    title?: string | undefined;
    showLegend: boolean;
    showXAxis: boolean;
    showYAxis: boolean;
    showGrid: boolean;
    /** The places of the values, from the least one on. */
    places: readonly number[];
    lines: readonly ChartLine[];
    /** Absent: as far as the values reach. */
    yRange?: Range | undefined;
    /** Around the lines, for all that is written. */
    margin: SideWidths;
    /** A place that is marked by an upright line. */
    marker?: number | undefined;
    style: DrawnStyle;
    titleStyle: DrawnStyle;
    legendStyle: DrawnStyle;
    xAxisStyle: DrawnStyle;
    yAxisStyle: DrawnStyle;
    markerStyle: DrawnStyle;
    /** How a place is written below the chart. */
    formatPlace?: (place: number) => string;
}

interface Range {
    from: number;
    to: number;
}

/** The part of the widget in which the lines are. */
interface Plot {
    left: number;
    top: number;
    /**
     * The last column that still belongs to the plot, so the plot is right - left + 1 wide; bottom
     * is meant likewise.
     */
    right: number;
    bottom: number;
    /**
     * What the left and the right edge stand for. It has passed through widen, so that a single
     * place doesn't leave a range of no extent to divide by.
     */
    x: Range;
    y: Range;
}

const GRID_OPACITY = 0.2;
/** Between what is drawn and what is written. */
const GAP = 4;

export function paintLineChart(surface: Surface, look: LineChartLook): void {
    const { width, height } = surface;
    const { style, margin, places, lines, titleStyle } = look;
    drawBackground(surface, 0, 0, width, height, style, true);
    // A width of 300 with margins of 40 and 10 gives the columns 40 to 289, which are 250. Without
    // places the x range is 0 to 1.
    const plot = {
        left: margin.left,
        top: margin.top,
        right: width - margin.right - 1,
        bottom: height - margin.bottom - 1,
        x: widen({ from: places[0] ?? 0, to: places.at(-1) ?? 1 }),
        y: widen(look.yRange ?? getExtent(lines))
    };
    // Margins that leave no more than one column or row end the painting here, with only the
    // background done.
    if (plot.right <= plot.left || plot.bottom <= plot.top) return;
    if (look.title) write(surface, look.title, plot.left, 0, plot.right - plot.left + 1, margin.top, titleStyle, style);
    paintYAxis(surface, plot, look);
    paintXAxis(surface, plot, look);
    // A given yRange may be narrower than the values, so the lines get a surface that ends at the
    // edges of the plot and can't run into the margins.
    const inside = surface.part(plot.left, plot.top, plot.right - plot.left + 1, plot.bottom - plot.top + 1);
    for (const line of lines) paintLine(inside, plot, places, line);
    // A marker beyond the shown places is left out, not moved to the nearest edge.
    if (look.marker !== undefined && look.marker >= plot.x.from && look.marker <= plot.x.to) {
        setColor(look.markerStyle.color);
        drawVLine(surface, Math.round(toX(plot, look.marker)), plot.top, plot.bottom - plot.top);
    }
    if (look.showLegend) paintLegend(surface, plot, look);
}

/** Texts stand on the ground of the chart, whatever ground their own style has. */
function write(surface: Surface, text: string, x: number, y: number, width: number, height: number, textStyle: DrawnStyle, { backgroundColor }: DrawnStyle): void {
    drawText(surface, text, x, y, width, height, textStyle, false, backgroundColor, true);
}

const toX = ({ left, right, x }: Plot, place: number): number => remap(place, x.from, left, x.to, right);
/**
 * The least value belongs to the bottom because y grows downwards. With values 0 to 10 between the
 * rows 120 and 20, a value of 2.5 stands at 95.
 */
const toY = ({ top, bottom, y }: Plot, value: number): number => remap(value, y.from, bottom, y.to, top);

function getExtent(lines: readonly ChartLine[]): Range {
    const range = { from: Infinity, to: -Infinity };
    for (const { values } of lines)
        for (const value of values) {
            // NaN fails both comparisons, so gaps don't touch the range; Math.min and Math.max
            // would let one NaN spoil it.
            if (value < range.from) range.from = value;
            if (value > range.to) range.to = value;
        }
    // If no number was found, from is still above to, and 0 to 1 stands in.
    return range.from <= range.to ? range : { from: 0, to: 1 };
}

/** A single value stands in the middle. */
const widen = ({ from, to }: Range): Range => (from < to ? { from, to } : { from: from - 0.5, to: from + 0.5 });

function paintYAxis(surface: Surface, plot: Plot, { showYAxis, showGrid, yAxisStyle, style }: LineChartLook): void {
    const lineHeight = yAxisStyle.font?.height ?? 16;
    // One tick for every two line heights is asked for, so that labels have space between them:
    // 200 pixels and a line height of 16 give 6.25.
    const ticks = getRoundTicks(plot.y, (plot.bottom - plot.top) / (2 * lineHeight));
    for (const tick of ticks) {
        const y = Math.round(toY(plot, tick));
        if (showGrid) paintGridLine(surface, yAxisStyle, () => drawHLine(surface, plot.left, y, plot.right - plot.left));
        // The box is centred on the tick's row and ends GAP before the plot.
        if (showYAxis) write(surface, String(tick), 0, y - Math.floor(lineHeight / 2), plot.left - GAP, lineHeight, yAxisStyle, style);
    }
    // Tested only after the loop, because the grid may be shown without the axis.
    if (!showYAxis) return;
    setColor(yAxisStyle.color);
    drawVLine(surface, plot.left, plot.top, plot.bottom - plot.top);
}

function paintXAxis(surface: Surface, plot: Plot, look: LineChartLook): void {
    const { showXAxis, showGrid, xAxisStyle, style, formatPlace = String } = look;
    const { font } = xAxisStyle;
    // The text of the last place sets the width for all labels, with 2 * GAP to spare on either
    // side.
    const labelWidth = measureStr(formatPlace(plot.x.to), font) + 4 * GAP;
    // Each tick gets one and a half label widths: 300 pixels and labels of 40 give 5.
    const ticks = getRoundTicks(plot.x, (plot.right - plot.left) / (1.5 * labelWidth));
    // A few seconds may have no two round times, and nobody could tell how long they are.
    const isShort = look.formatPlace !== undefined && ticks.length < 2 && 2 * labelWidth <= surface.width;
    for (const tick of isShort ? [plot.x.from, plot.x.to] : ticks) {
        const x = Math.round(toX(plot, tick));
        if (showGrid) paintGridLine(surface, xAxisStyle, () => drawVLine(surface, x, plot.top, plot.bottom - plot.top));
        // Centred on the tick, then pushed back into the widget: at 295 of 300 a label of 40 would
        // start at 275 and is moved to 260. The bound of 0 is applied last, so a label wider than
        // the widget keeps its beginning.
        const left = Math.max(Math.min(x - Math.floor(labelWidth / 2), surface.width - labelWidth), 0);
        if (showXAxis) write(surface, formatPlace(tick), left, plot.bottom + GAP, labelWidth, font?.height ?? 0, xAxisStyle, style);
    }
    if (!showXAxis) return;
    setColor(xAxisStyle.color);
    drawHLine(surface, plot.left, plot.bottom, plot.right - plot.left);
}

function paintGridLine(surface: Surface, { color }: DrawnStyle, draw: () => void): void {
    const { alpha } = surface;
    // Multiplied, so that a widget which is itself translucent gets a fainter grid too. The old
    // value has to return afterwards, or the labels and lines that follow would be as faint as the
    // grid.
    surface.alpha = alpha * GRID_OPACITY;
    setColor(color);
    draw();
    surface.alpha = alpha;
}

/** On a surface that ends where the plot does. */
function paintLine(surface: Surface, plot: Plot, places: readonly number[], { color, width, values }: ChartLine): void {
    const outline = new Outline();
    // True at the start, so that the first number begins a stretch. The values 1, NaN, 3, 4 give a
    // move to 1, a move to 3 and a line to 4; a number between two gaps adds no line.
    let isBroken = true;
    for (const [index, value] of values.entries()) {
        // The plot is in widget coordinates but this surface begins at its corner, hence the
        // subtraction. The 0.5 leads through the middle of the pixels.
        const [x, y] = [toX(plot, places[index]!) - plot.left + 0.5, toY(plot, value) - plot.top + 0.5];
        if (!Number.isFinite(y)) isBroken = true;
        else if (isBroken) outline.moveTo(x, y);
        else outline.lineTo(x, y);
        if (Number.isFinite(y)) isBroken = false;
    }
    setColor(color);
    outline.stroke(surface, width, getPixelColor());
}

/** One entry beside the other, at the bottom of the widget. */
function paintLegend(surface: Surface, plot: Plot, { lines, legendStyle, style }: LineChartLook): void {
    const { font } = legendStyle;
    if (!font) return;
    // The coloured sample is as wide as the font is high, so it grows with the text.
    const sample = font.height;
    const widths = lines.map(({ label }) => sample + GAP + measureStr(label, font));
    // Starting at minus one gap leaves gaps only between entries: widths of 50 and 70 give -12 +
    // 62 + 82 = 132.
    const total = widths.reduce((sum, width) => sum + width + 3 * GAP, -3 * GAP);
    // Centred below the plot, not in the widget. A legend that is too wide starts at the left edge
    // and loses its end.
    let x = Math.max(Math.floor((plot.left + plot.right - total) / 2), 0);
    const top = surface.height - font.height - GAP;
    for (const [index, { label, color }] of lines.entries()) {
        setColor(color);
        surface.fillRect(x, top + font.height / 2 - 1, sample, 2, getPixelColor());
        const start = x + sample + GAP;
        write(surface, label, start, top, widths[index]! - sample - GAP + 1, font.height, legendStyle, style);
        x += widths[index]! + 3 * GAP;
    }
}
