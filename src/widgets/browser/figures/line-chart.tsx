import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { makeReadable } from '../../../base/common/readable-colors.ts';
import type { FigureColors } from '../../../charts/browser/figures/figure-theme.ts';
import { type ComponentViewProps, registerView } from '../../../pages/browser/views/component-views.ts';
import { LineChartWidget } from '../../common/figures/line-chart.ts';
import type { PlotlyLineChartExecutionState } from '../../common/figures/line-chart-samples.ts';
import { FigureView } from './figure-view.tsx';
import { getConfig, getLayout, getTraces } from './line-chart-figure.ts';

const LineChart = observer(({ component: chart, flowContext, width, height, children }: ComponentViewProps<LineChartWidget>) => {
    const state = flowContext.flowState?.getComponentState(chart)?.executionState as PlotlyLineChartExecutionState | undefined;
    useEffect(() => {
        if (!state) return;
        // Kept as the project describes it: another page has another look.
        const ground = { plot_bgcolor: 'white', paper_bgcolor: 'white' };
        state.getInstrumentItemData = () => ({
            itemType: 'instrument/plotly',
            message: {
                data: getTraces(chart, flowContext, state),
                layout: { ...ground, ...getLayout(chart, flowContext), width, height },
                config: getConfig(chart)
            }
        });
    }, [state, chart, flowContext, width, height]);
    const makeFigure = (colors: FigureColors) => {
        // What is recorded isn't observed itself.
        void state?.updated;
        const data = getTraces(chart, flowContext, state, width).map(trace => ({
            ...trace,
            mode: 'lines',
            line: { width: 2, color: makeReadable((trace['line'] as { color: string }).color, colors.ground, 3) }
        }));
        return { data, layout: getLayout(chart, flowContext), config: getConfig(chart) };
    };
    return (
        <>
            <FigureView isRunning={flowContext.flowState !== undefined} width={width} height={height} makeFigure={makeFigure} />
            {children}
        </>
    );
});
registerView(LineChartWidget, LineChart);
