/*
 * Shows a number within a range as a bar, a progress bar or a gauge. Each kind reads the item and
 * style numbers of its record once and fetches the values behind them with each painting. The bar
 * and the progress bar work out here how far the value has come between the limits; the gauge
 * leaves that to its painter.
 */
import { WIDGET_TYPE_BAR_GRAPH, WIDGET_TYPE_GAUGE, WIDGET_TYPE_PROGRESS } from '../../../../flow/common/component-type-ids.ts';
import { type BarOrientation, paintBarGraph } from '../../../../widgets/common/device/painters/bar-graph.ts';
import { paintGauge } from '../../../../widgets/common/device/painters/gauge.ts';
import { paintProgress } from '../../../../widgets/common/device/painters/progress.ts';
import type { ShownWidget } from '../shown-widget.ts';
import { registerWidget } from '../widget-kind.ts';

/* Numbers as something that one sees at a glance. */

const ORIENTATIONS: readonly BarOrientation[] = ['left-right', 'right-left', 'top-bottom', 'bottom-top'];
/**
 * A flag above the four bits that hold the orientation, which counts from 1: 18 is 16 + 2, so
 * 'right-left' without text.
 */
const HIDES_VALUE = 16;

registerWidget(WIDGET_TYPE_BAR_GRAPH, ({ specific, data }) => {
    const [textStyle, line1, line1Style, line2, line2Style, min, max, refreshRate] = specific.int16s(0, 8);
    const orientation = specific.uint8(16);
    return {
        paint(surface, graph) {
            const [from, to] = [graph.getNumber(min, 0), graph.getNumber(max, 1)];
            // Between 20 and 70, a value of 30 gives 0.2. Nothing is clamped here: 80 gives 1.2.
            // When value and both limits are equal, 0 / 0 is NaN and becomes 0.
            const partOf = (value: number) => (value - from) / (to - from) || 0;
            // Undefined means no line, whereas 0 would be a line at the lower limit.
            const getLine = (item: number) => (item === 0 ? undefined : partOf(graph.getNumber(item, from)));
            paintBarGraph(surface, {
                orientation: ORIENTATIONS[(orientation & (HIDES_VALUE - 1)) - 1],
                ...{ value: partOf(graph.getNumber(data, from)), line1: getLine(line1), line2: getLine(line2) },
                text: orientation & HIDES_VALUE ? undefined : graph.getText(),
                style: graph.getStyle(),
                textStyle: graph.getStyle(textStyle),
                line1Style: graph.getStyle(line1Style),
                line2Style: graph.getStyle(line2Style)
            });
            // Comes after the reads above, because `WidgetValues` sets an interval only for an
            // item that is watched already.
            graph.slowDown(refreshRate);
        }
    };
});

registerWidget(WIDGET_TYPE_PROGRESS, ({ specific }) => {
    const [min, max, isHorizontal] = [specific.int16(0), specific.int16(2), specific.uint8(4) === 0];
    const getPercent = (widget: ShownWidget): number => {
        const [from, to, value] = [widget.getValue(min), widget.getValue(max), widget.getValue()];
        // Without this check a missing number would turn into NaN. Otherwise min 20, max 70 and
        // value 30 give 100 * 10 / 50 = 20.
        if ([from, to, value].includes(undefined)) return 0;
        return (100 * (Number(value) - Number(from))) / (Number(to) - Number(from));
    };
    return {
        paint: (surface, widget) => paintProgress(surface, { isHorizontal, percent: getPercent(widget), style: widget.getStyle() })
    };
});

registerWidget(WIDGET_TYPE_GAUGE, ({ specific }) => {
    const [min, max, threshold, unit, barStyle, valueStyle, ticksStyle, thresholdStyle] = specific.int16s(0, 8);
    return {
        // Value, limits and threshold go to the painter as they are, even if undefined. Only the
        // unit is made a text, with '' for a missing one, as `String` would write 'undefined'.
        paint: (surface, gauge) =>
            paintGauge(surface, {
                ...{ value: gauge.getValue(), min: gauge.getValue(min), max: gauge.getValue(max) },
                ...{ threshold: gauge.getValue(threshold), unit: String(gauge.getValue(unit) ?? '') },
                style: gauge.getStyle(),
                barStyle: gauge.getStyle(barStyle),
                valueStyle: gauge.getStyle(valueStyle),
                ticksStyle: gauge.getStyle(ticksStyle),
                thresholdStyle: gauge.getStyle(thresholdStyle)
            })
    };
});
