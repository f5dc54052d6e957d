/*
 * Draws a line chart from what its execution state has recorded, and lets that state describe the
 * same chart as an instrument item. Both ways share getTraces, getLayout and getConfig; the screen
 * adds readable colours, a time axis and fewer points. A view that the user picks comes back
 * through onView and decides which points the next figure keeps.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { objectEqual } from '../../../base/common/objects.ts';
import { makeReadable } from '../../../base/common/readable-colors.ts';
import type { FigureColors } from '../../../charts/browser/figures/figure-theme.ts';
import { type ComponentViewProps, registerView } from '../../../pages/browser/views/component-views.ts';
import { LineChartWidget } from '../../common/figures/line-chart.ts';
import type { PlotlyLineChartExecutionState } from '../../common/figures/line-chart-samples.ts';
import { FigureView } from './figure-view.tsx';
import { getConfig, getLayout, getTimeAxis, getTraces, getView } from './line-chart-figure.ts';
import type { View } from './reduce-points.ts';

const LineChart = observer(({ component: chart, flowContext, width, height, children }: ComponentViewProps<LineChartWidget>) => {
    const state = flowContext.flowState?.getComponentState(chart)?.executionState as PlotlyLineChartExecutionState | undefined;
    useEffect(() => {
        if (!state) return;
        // Kept as the project describes it: another page has another look.
        const ground = { plot_bgcolor: 'white', paper_bgcolor: 'white' };
        // The message is built when it is asked for, so it has the values of that moment. Without
        // columns getTraces gives all points. The white ground comes before the layout, so a
        // background from the chart's own style wins.
        state.getInstrumentItemData = () => ({
            itemType: 'instrument/plotly',
            message: {
                data: getTraces(chart, flowContext, state),
                layout: { ...ground, ...getLayout(chart, flowContext), width, height },
                config: getConfig(chart)
            }
        });
    }, [state, chart, flowContext, width, height]);
    // What the user has chosen holds until the flow moves the axis.
    const [chosen, choose] = useState<{ view: View | undefined; range: unknown }>();
    const makeFigure = (colors: FigureColors) => {
        // What is recorded isn't observed itself.
        void state?.updated;
        const layout = getLayout(chart, flowContext);
        // If the user zooms while the flow's range is [0, 4], the choice holds until that range
        // becomes, say, [1, 5]. A chosen view that is undefined counts too: it shows the whole
        // line.
        const view = chosen && objectEqual(chosen.range, layout['xaxis'].range) ? chosen.view : getView(layout);
        // The width serves as the number of pixel columns, so long lines are thinned to what the
        // screen can show.
        const data = getTraces(chart, flowContext, state, width, view).map(trace => ({
            ...trace,
            // One value makes no line yet.
            mode: (trace['x'] as unknown[]).length === 1 ? 'markers' : 'lines',
            line: { width: 2, color: makeReadable((trace['line'] as { color: string }).color, colors.ground, 3) }
        }));
        return { data, layout: { ...layout, xaxis: { ...layout['xaxis'], ...getTimeAxis(state) } }, config: getConfig(chart) };
    };
    return (
        <>
            <FigureView
                isRunning={flowContext.flowState !== undefined}
                width={width}
                height={height}
                makeFigure={makeFigure}
                onView={layout => choose({ view: getView(layout), range: getLayout(chart, flowContext)['xaxis'].range })}
            />
            {children}
        </>
    );
});
registerView(LineChartWidget, LineChart);
