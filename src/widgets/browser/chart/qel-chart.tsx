/*
 * Registers the view of QELChartWidget and chooses by chart type what it draws: a history row, a
 * data log or lines from expressions. Content decides this anew when something it observes
 * changes, while Signals keeps one SignalCharts and feeds it new samples. Whether there is a flow
 * state separates the running widget from the one in the editor, and decides whether charts are
 * interactive.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useLayoutEffect, useMemo } from 'react';
import { ChartsStack } from '../../../charts/browser/views/charts-stack.tsx';
import { type ComponentViewProps, registerView } from '../../../pages/browser/views/component-views.ts';
import type { FlowContext } from '../../../pages/common/components/flow-context.ts';
import { getAnyValue } from '../../../pages/common/drawing/property-values.ts';
import { classNames } from '../../../ui/browser/class-names.ts';
import { makeLazyComponent } from '../../../ui/browser/lazy/make-lazy-component.tsx';
import { QELChartWidget } from '../../common/chart/qel-chart.ts';
import { getSignals, type Signal } from './chart-signals.ts';
import { DlogChart, makeSampleDlog } from './dlog-chart.tsx';
import { SignalCharts } from './signal-charts.ts';
import './qel-chart.css';

/** The history comes with the first chart that shows a row of it: most projects have none. */
const HistoryChart = makeLazyComponent(
    (_props: { id: string }) => import('./history-chart.tsx'),
    (module, props) => <module.HistoryChart {...props} />
);

const QELChart = observer(({ component: chart, flowContext, children }: ComponentViewProps<QELChartWidget>) => (
    <>
        <div className={classNames('qel-chart', flowContext.flowState && 'interactive')}>
            <Content chart={chart} flowContext={flowContext} />
        </div>
        {children}
    </>
));
// Happens on import, so loading this module is what makes the view known.
registerView(QELChartWidget, QELChart);

interface Props {
    chart: QELChartWidget;
    flowContext: FlowContext;
}

const Content = observer(function Content({ chart, flowContext }: Props) {
    const isRunning = flowContext.flowState !== undefined;
    const { chartType } = chart;
    // Made once per mounted view: a new array for each render would make DlogChart decode and
    // build its charts again. As a hook it has to stand before the returns below.
    const sampleDlog = useMemo(makeSampleDlog, []);
    // In the editor a history chart passes both branches and is drawn from its signal, like a
    // plain chart.
    if (isRunning && chartType === 'history-item') {
        const id = getAnyValue(flowContext, chart, 'historyItemID', undefined);
        return id ? <HistoryChart id={String(id)} /> : null;
    }
    if (chartType === 'dlog') {
        const bytes = isRunning ? getAnyValue(flowContext, chart, 'chartData', undefined) : sampleDlog;
        return bytes instanceof Uint8Array ? <DlogChart bytes={bytes} isInteractive={isRunning} /> : null;
    }
    return <Signals signals={getSignals(chart, flowContext)} isInteractive={isRunning} />;
});

/** Charts stay as the user has moved them while their samples change. */
function Signals({ signals, isInteractive }: { signals: readonly Signal[]; isInteractive: boolean }) {
    const charts = useMemo(() => new SignalCharts(isInteractive), [isInteractive]);
    // show changes observable state, which must not happen while rendering; as a layout effect it
    // still comes before the browser paints.
    useLayoutEffect(() => charts.show(signals), [charts, signals]);
    useEffect(() => () => charts.controller.destroy(), [charts]);
    return signals.length > 0 ? <ChartsStack chartsController={charts.controller} /> : null;
}
