/*
 * Collects the points of a line chart while the flow runs, and paints them. The component
 * evaluates a place and one value per line for an arriving input and appends them to a ChartPoints
 * record, which the widget finds again through the same flow state and component. The version in
 * that record connects the two: the component raises it, move compares it with the one last seen
 * and invalidates the chart, and paint reads the lists.
 */
import { toNumber, toText } from '../../../../flow/common/expression/dynamic-values.ts';
import { WIDGET_TYPE_LINE_CHART } from '../../../../flow/common/component-type-ids.ts';
import { paintLineChart } from '../../../../widgets/common/device/painters/line-chart.ts';
import { registerComponent } from '../../components/registry.ts';
import type { RecordReader } from '../../image/record-reader.ts';
import type { Engine } from '../../run/engine.ts';
import { ofComponent } from '../of-component.ts';
import type { ShownWidget } from '../shown-widget.ts';
import { registerWidget } from '../widget-kind.ts';

const FIXED_RANGE = 0;

/** What a chart has collected. */
export interface ChartPoints {
    /**
     * Entry i belongs to entry i in the list of each line, so places and values have to be
     * appended and trimmed together.
     */
    places: number[];
    /** The places are moments. */
    isTime: boolean;
    /** For each line. */
    values: number[][];
    /** Counts the changes. */
    version: number;
}

export const getChartPoints = ofComponent<ChartPoints>(() => ({ places: [], isTime: false, values: [], version: 0 }));

/**
 * Used for collecting and for painting, so that a line has the same index in both.
 */
const readLines = (specific: RecordReader) => specific.list(8);
const decodeAt = (engine: Engine, record: RecordReader, offset: number) => engine.decode(record.reference(offset)!);

/** Each value that arrives is a further point; the input "reset", which is the first, begins anew. */
registerComponent(WIDGET_TYPE_LINE_CHART, (engine, component) => {
    const { specific, inputs } = component.data;
    // 0: nothing was set.
    const maxPoints = specific.uint32(0) || Infinity;
    // The expressions are decoded once here and then evaluated for each point. In the record of a
    // line the value is at 12; paint reads the label, color and width in front of it.
    const evaluatePlace = decodeAt(engine, specific, 4);
    const evaluateValues = readLines(specific).map(line => decodeAt(engine, line, 12));
    return (state, _value, input) => {
        const points = getChartPoints(state, component);
        // Raised before the test for a reset, because an emptied chart has to be painted again
        // too.
        points.version++;
        if (input === inputs[0]) {
            // The record itself stays and gets new lists; isTime keeps its state until the next
            // point sets it.
            Object.assign(points, { places: [], values: [] });
            return;
        }
        const place = evaluatePlace(state);
        // Has to be noted here, as the list holds plain numbers. The latest place decides for the
        // whole axis.
        points.isTime = place instanceof Date;
        // Worked out before places grows, so that all lists lose equally many of their oldest
        // entries. With 3 points kept and 3 there, 3 + 1 - 3 = 1 goes; without a limit the result
        // is 0.
        const excess = Math.max(points.places.length + 1 - maxPoints, 0);
        const add = (list: number[], value: unknown) => {
            list.push(toNumber(value));
            list.splice(0, excess);
        };
        add(points.places, place);
        // The list of a line is made with its first value, which is also the case after a reset.
        for (const [line, evaluate] of evaluateValues.entries()) add((points.values[line] ??= []), evaluate(state));
    };
});

/**
 * Local time of day, cut after the seconds, as in "14:05:09".
 */
const formatTime = (place: number): string => new Date(place).toTimeString().slice(0, 8);

registerWidget(WIDGET_TYPE_LINE_CHART, ({ specific }) => {
    const [title, showTitle, showLegend, showXAxis, showYAxis, showGrid, rangeOption, from, to] = specific.int16s(0, 9);
    // The groups follow each other without a gap: nine numbers of two bytes end at 18, five more
    // at 28 and another five at 38, where the component index is.
    const [left, top, right, bottom, marker] = specific.int16s(18, 5);
    const [titleStyle, legendStyle, xAxisStyle, yAxisStyle, markerStyle] = specific.int16s(28, 5);
    const getComponent = (chart: ShownWidget) => chart.getComponent(specific.uint16(38));
    return {
        move(chart) {
            const { version } = getChartPoints(chart.state, getComponent(chart));
            // A chart that has just been shown starts with the present version, so that only later
            // changes invalidate it.
            const seen = chart.keep(() => ({ version }));
            if (seen.version !== version) chart.invalidate();
            seen.version = version;
        },
        paint(surface, chart) {
            const { screen, state } = chart;
            const component = getComponent(chart);
            const { places, values, isTime } = getChartPoints(state, component);
            // A value that is neither a number nor a Date gives no marker.
            const markedPlace = chart.getValue(marker);
            paintLineChart(surface, {
                margin: { left, top, right, bottom },
                title: chart.isTrue(showTitle) ? String(chart.getValue(title) ?? '') : undefined,
                ...{ showLegend: chart.isTrue(showLegend), showXAxis: chart.isTrue(showXAxis) },
                ...{ showYAxis: chart.isTrue(showYAxis), showGrid: chart.isTrue(showGrid) },
                places,
                lines: readLines(component.data.specific).map((line, index) => ({
                    label: toText(decodeAt(screen.engine, line, 0)(state) ?? ''),
                    color: screen.styles.getColor(line.uint16(4)),
                    width: line.float(8),
                    values: values[index] ?? []
                })),
                yRange: rangeOption === FIXED_RANGE ? { from: chart.getNumber(from, 0), to: chart.getNumber(to, 10) } : undefined,
                marker: typeof markedPlace === 'number' || markedPlace instanceof Date ? toNumber(markedPlace) : undefined,
                style: chart.getStyle(),
                titleStyle: chart.getStyle(titleStyle),
                legendStyle: chart.getStyle(legendStyle),
                xAxisStyle: chart.getStyle(xAxisStyle),
                yAxisStyle: chart.getStyle(yAxisStyle),
                markerStyle: chart.getStyle(markerStyle),
                ...(isTime && { formatPlace: formatTime })
            });
        }
    };
});
