import type { Figure, Trace } from '../../../charts/browser/figures/plotly.ts';
import type { FlowContext } from '../../../pages/common/components/flow-context.ts';
import { getAnyValue } from '../../../pages/common/drawing/property-values.ts';
import { colorForPage } from '../../../pages/common/styles/style-css.ts';
import { evalConstantExpression } from '../../../flow/common/expression/expression.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import type { LineChartWidget } from '../../common/figures/line-chart.ts';
import type { PlotlyLineChartExecutionState } from '../../common/figures/line-chart-samples.ts';
import { reducePoints, type View } from './reduce-points.ts';

/**
 * The lines as they are recorded; in the editor each shows that it is there. With a number of pixel columns, long lines have only the
 * points that are seen: those of the whole line, or of what is in view.
 */
export function getTraces(chart: LineChartWidget, flowContext: FlowContext, state: PlotlyLineChartExecutionState | undefined, columns?: number, view?: View): Trace[] {
    const { lines, showLegend: showlegend } = chart;
    if (!state) {
        const isRunning = flowContext.flowState !== undefined;
        return lines.map(({ label, color }, index) => ({
            x: isRunning ? [] : [1, 2, 3, 4],
            y: isRunning ? [] : [1, 2, 3, 4].map(x => (index + 1) * x),
            type: 'scatter',
            name: getConstantText(chart, label),
            showlegend,
            line: { color }
        }));
    }
    const { values } = state;
    const [places = [], ...lineNumbers] = state.numbers;
    const shown = lines.map((_, index) => index).filter(index => state.visible[index]);
    const canReduce = columns !== undefined && values.length > 4 * columns && places.at(-1)! > places[0]!;
    return shown.map(index => {
        const points = canReduce ? reducePoints(places, lineNumbers[index]!, columns, view).map(i => values[i]!) : values;
        const [x, y] = [points.map(({ xValue }) => xValue), points.map(({ lineValues }) => lineValues[index])];
        return { x, y, type: 'scatter', name: String(state.labels[index] ?? ''), showlegend, line: { color: lines[index]!.color } };
    });
}

/** What a layout shows of the places, as numbers; nothing while it shows all. */
export function getView({ xaxis = {} }: Figure['layout']): View | undefined {
    if (xaxis.autorange || !Array.isArray(xaxis.range)) return undefined;
    const [from, to] = xaxis.range.map(toPlace).toSorted((a: number, b: number) => a - b);
    return Number.isFinite(from) && Number.isFinite(to) ? [from, to] : undefined;
}

/** The library writes times without their zone, and leaves out what is zero. */
const toPlace = (end: unknown): number => (typeof end === 'string' ? Date.parse(end.includes(' ') ? end : `${end} 00:00`) : Number(end));

function getConstantText(chart: LineChartWidget, expression: string | undefined): string {
    try {
        return String(evalConstantExpression(getProject(chart), expression).value ?? '');
    } catch {
        return '';
    }
}

/** By the milliseconds between two marks. What is not here is left to the library. */
const TIMES = [
    { dtickrange: [null, 99], value: '%H:%M:%S.%3f' },
    { dtickrange: [100, 999], value: '%H:%M:%S.%1f' },
    { dtickrange: [1000, 59_999], value: '%H:%M:%S' },
    { dtickrange: [60_000, 3_599_999], value: '%H:%M' }
];

/** A plot that grows while one looks needs no date under its times. */
export const getTimeAxis = (state: PlotlyLineChartExecutionState | undefined): object =>
    state?.values[0]?.xValue instanceof Date ? { tickformatstops: TIMES } : {};

/** The layout without a size and without what the page gives. */
export function getLayout(chart: LineChartWidget, flowContext: FlowContext): Figure['layout'] {
    const { title, margin, showGrid: showgrid, showZeroLines: zeroline } = chart;
    const range = (axis: 'x' | 'y', to: number) => {
        if (chart[`${axis}AxisRangeOption`] !== 'fixed') return {};
        const end = (name: 'From' | 'To', otherwise: number) => {
            const value = getAnyValue(flowContext, chart, `${axis}AxisRange${name}`, undefined);
            return typeof value === 'number' || value instanceof Date ? Number(value) : otherwise;
        };
        return { range: [end('From', 0), end('To', to)] };
    };
    const background = colorForPage(chart.style, chart.style.getStyleProperty('backgroundColor'));
    return {
        title,
        xaxis: { visible: chart.showXAxis, showgrid, zeroline, ...range('x', 4), ticksuffix: chart.xAxisTickSuffix },
        // Values that differ by little have long labels: they get more room than the margin, where they need it.
        yaxis: { automargin: true, visible: chart.showYAxis, showgrid, zeroline, ...range('y', 10), ticksuffix: chart.yAxisTickSuffix },
        ...getMarker(chart, flowContext),
        margin: { t: margin.top, r: margin.right, b: margin.bottom, l: margin.left },
        ...(background && { plot_bgcolor: background, paper_bgcolor: background })
    };
}

/** How the library calls the styles of borders. */
const DASHES: Record<string, string> = { dotted: 'dot', dashed: 'dash' };

function getMarker(chart: LineChartWidget, flowContext: FlowContext): { shapes?: object[] } {
    const x = chart.marker ? getAnyValue(flowContext, chart, 'marker', undefined) : undefined;
    if (x === undefined) return {};
    const { markerStyle: style } = chart;
    const line = {
        color: colorForPage(style, style.getStyleProperty('borderColor')) ?? 'black',
        width: parseInt(style.borderSizeProperty ?? '', 10) || 1,
        dash: DASHES[style.getStyleProperty('borderStyle') ?? ''] ?? 'solid'
    };
    return { shapes: [{ type: 'line', x0: x, x1: x, y0: 0, y1: 100, yref: 'paper', line }] };
}

export const getConfig = ({ displayModebar }: LineChartWidget) => ({
    autosizable: false,
    displayModeBar: displayModebar === 'hover' ? 'hover' : displayModebar === 'always'
});
