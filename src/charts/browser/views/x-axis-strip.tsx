/*
 * Draws the strip below the charts from the controller of their common x axis: tick labels and
 * zoom buttons in one drawing, the scroll bar beside it. The drawing waits until both the view
 * width and the axis range are above 0, while the scroll bar is rendered regardless.
 */
import { observer } from 'mobx-react-lite';
import { labelWidth } from '../axes/text-width.ts';
import type { ChartsController } from '../stack/charts-controller.ts';
import { AxisScrollBar } from './axis-scroll-bar.tsx';
import { areLabelsSteady } from './axis-view.tsx';
import { ZoomButtons } from './zoom-buttons.tsx';

const LABEL_FOOT = 10;
/** Labels keep this from the right end. */
const EDGE = 6;

/** What all charts have below them: the labels, buttons and scroll bar of the x axis. */
export const XAxisStrip = observer(function XAxisStrip({ chartsController }: { chartsController: ChartsController }) {
    const { xAxisController: axis, xAxisHeight, chartLeft, chartRight, chartViewWidth } = chartsController;
    // The two buttons meet here: with a chart from 50 to 850, zoom in begins at 418 and zoom out
    // at 450.
    const middle = (chartLeft + chartRight) / 2;
    const buttonY = xAxisHeight - 16 - 32 / 1.5;
    return (
        <div className="chart-x-axis" style={{ height: xAxisHeight }}>
            {chartViewWidth > 0 && axis.range > 0 && (
                <svg className="chart-drawing">
                    <Labels chartsController={chartsController} />
                    <ZoomButtons axisController={axis} zoomIn={{ x: middle - 32, y: buttonY }} zoomOut={{ x: middle, y: buttonY }} />
                </svg>
            )}
            <AxisScrollBar axisController={axis} />
        </div>
    );
});

/** They change with every movement, so they are drawn by themselves. */
const Labels = observer(function Labels({ chartsController }: { chartsController: ChartsController }) {
    const { xAxisController: axis, viewOptions, chartLeft, chartViewWidth } = chartsController;
    if (!viewOptions.showAxisLabels || !areLabelsSteady(axis)) return null;
    // Half a pixel of tolerance keeps ticks at both ends whose place was rounded slightly outward.
    const labelled = axis.ticks.filter(({ label, px }) => label && px >= -0.5 && px <= axis.distancePx + 0.5);
    // Labels are centred on x, so half their width counts at the right end: in a view 800 wide, a
    // label of 40 is centred at 774 at most.
    return (
        <g className="chart-labels" textAnchor="middle">
            {labelled.map(({ px, label, textColor }, index) => (
                <text key={index} x={Math.round(Math.min(chartLeft + px, chartViewWidth - EDGE - labelWidth(label) / 2))} y={LABEL_FOOT} fill={textColor}>
                    {label}
                </text>
            ))}
        </g>
    );
});
