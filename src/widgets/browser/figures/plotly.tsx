/*
 * Shows a figure whose traces, layout and configuration come whole from the flow. getFigure reads
 * and checks the three properties, both for the screen and for the instrument item that the effect
 * hangs on the execution state.
 */
import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { isRecord } from '../../../base/common/is-record.ts';
import type { Figure } from '../../../charts/browser/figures/plotly.ts';
import { type ComponentViewProps, registerView } from '../../../pages/browser/views/component-views.ts';
import type { FlowContext } from '../../../pages/common/components/flow-context.ts';
import { getAnyValue } from '../../../pages/common/drawing/property-values.ts';
import { type PlotlyExecutionState, PlotlyWidget } from '../../common/figures/plotly.ts';
import { FigureView } from './figure-view.tsx';

/** Nothing while there are no traces. */
function getFigure(widget: PlotlyWidget, flowContext: FlowContext): Figure | undefined {
    const [data, layout, config] = (['plotlyData', 'layout', 'config'] as const).map(name => getAnyValue(flowContext, widget, name, undefined));
    // Traces that are no array mean no figure at all, while a layout or configuration of another
    // kind is just replaced by an empty one.
    if (!Array.isArray(data)) return undefined;
    return { data, layout: isRecord(layout) ? layout : {}, config: isRecord(config) ? config : {} };
}

const PlotlyView = observer(({ component: widget, flowContext, width, height, children }: ComponentViewProps<PlotlyWidget>) => {
    const state = flowContext.flowState?.getComponentState(widget)?.executionState as PlotlyExecutionState | undefined;
    useEffect(() => {
        if (!state) return;
        // An instrument item needs a message even without a figure, hence the empty defaults.
        // Width and height come last, so they override a size in the flow's layout.
        state.getInstrumentItemData = () => {
            const { data = [], layout = {}, config = {} } = getFigure(widget, flowContext) ?? {};
            return { itemType: 'instrument/plotly', message: { data, layout: { ...layout, width, height }, config } };
        };
    }, [state, widget, flowContext, width, height]);
    return (
        <>
            <FigureView isRunning={flowContext.flowState !== undefined} width={width} height={height} makeFigure={() => getFigure(widget, flowContext)} />
            {children}
        </>
    );
});
registerView(PlotlyWidget, PlotlyView);
