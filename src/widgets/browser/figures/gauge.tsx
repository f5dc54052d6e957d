import { observer } from 'mobx-react-lite';
import type { FigureColors } from '../../../charts/browser/figures/figure-theme.ts';
import { type ComponentViewProps, registerView } from '../../../pages/browser/views/component-views.ts';
import { getShownNumber } from '../../../pages/common/drawing/property-values.ts';
import { GaugeWidget } from '../../common/figures/gauge.ts';
import { FigureView } from './figure-view.tsx';

const Gauge = observer(({ component: gauge, flowContext, width, height, children }: ComponentViewProps<GaugeWidget>) => {
    const isRunning = flowContext.flowState !== undefined;
    const makeFigure = ({ fill, track, text, muted }: FigureColors) => {
        // The style may colour the dial.
        gauge.style.getClassNames(flowContext);
        const { title, color, margin } = gauge;
        const value = getShownNumber(flowContext, gauge, 'data', 0.5);
        const range = [getShownNumber(flowContext, gauge, 'minRange', 0) ?? 0, getShownNumber(flowContext, gauge, 'maxRange', 1) ?? 1];
        const trace = {
            type: 'indicator',
            mode: value === undefined ? 'gauge' : 'gauge+number',
            value: value ?? range[0],
            title: { text: title, font: { size: 15, color: text, weight: 600 } },
            number: { valueformat: 'f', font: { size: Math.max(Math.min(width, height) / 7, 12), color: text, weight: 600 } },
            gauge: {
                axis: { range, tickcolor: color, tickfont: { size: 12, color: muted }, nticks: 6 },
                bar: { color: fill ?? color, thickness: 1 },
                bgcolor: track,
                borderwidth: 0
            }
        };
        const layout = { margin: { t: margin.top, r: margin.right, b: margin.bottom, l: margin.left } };
        return { data: [trace], layout, config: { displayModeBar: false, autosizable: false } };
    };
    return (
        <>
            <FigureView isRunning={isRunning} width={width} height={height} makeFigure={makeFigure} />
            {children}
        </>
    );
});
registerView(GaugeWidget, Gauge);
