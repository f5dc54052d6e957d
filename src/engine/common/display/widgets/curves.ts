/*
 * Draws lists of numbers as curves, and reads the lists from the widget with each painting. One
 * kind places the values by their index; the other makes steps of two lists with a third list of
 * times, and can mark a step with a cursor.
 */
import { WIDGET_TYPE_LIST_GRAPH, WIDGET_TYPE_YT_GRAPH } from '../../../../flow/common/component-type-ids.ts';
import { getSteps, paintCurves } from '../../../../widgets/common/device/painters/curves.ts';
import type { ShownWidget } from '../shown-widget.ts';
import { registerWidget } from '../widget-kind.ts';

/* Lists of numbers as curves. Of anything else only the ground is shown: the program of a device may know more about it. */

const getNumbers = (graph: ShownWidget, item?: number): number[] => {
    const value = graph.getValue(item);
    // What remains closes up: [1, NaN, 3] becomes [1, 3], so the 3 moves to index 1. A text such
    // as '5' is dropped, not converted.
    return Array.isArray(value) ? value.filter(Number.isFinite) : [];
};

registerWidget(WIDGET_TYPE_YT_GRAPH, () => ({
    paint(surface, graph) {
        const values = getNumbers(graph);
        const style = graph.getStyle();
        paintCurves(surface, { style, curves: [{ places: [...values.keys()], values, style }] });
    }
}));

registerWidget(WIDGET_TYPE_LIST_GRAPH, ({ specific }) => {
    const [dwellTimes, y1, y1Style, y2, y2Style, cursor, cursorStyle] = specific.int16s(0, 7);
    return {
        paint(surface, graph) {
            const times = getNumbers(graph, dwellTimes);
            const lists = [
                { values: getNumbers(graph, y1), style: graph.getStyle(y1Style) },
                { values: getNumbers(graph, y2), style: graph.getStyle(y2Style) }
            ];
            // Both curves are made with the length of the longer list.
            const count = Math.max(...lists.map(({ values }) => values.length));
            const curves = lists.map(({ values, style }) => ({ ...getSteps(values, times, count), style }));
            const step = graph.getValue(cursor);
            // A step counts for two entries in `places`, so step 3 is looked up at 6. The first
            // curve with any places is used; beyond its end the result is undefined, and there is
            // no cursor.
            const place = typeof step === 'number' ? curves.find(({ places }) => places.length)?.places[step * 2] : undefined;
            paintCurves(surface, {
                style: graph.getStyle(),
                curves,
                cursor: place === undefined ? undefined : { place, style: graph.getStyle(cursorStyle) }
            });
        }
    };
});
