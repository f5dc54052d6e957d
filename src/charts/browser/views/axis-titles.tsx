/*
 * Places each axis title at a corner of the plot and picks its colours. The outer component turns
 * the plot's edges into CSS offsets, one set per axis position, and the inner one reads the label
 * and colours from the axis model. Both are observers, so a changed layout or label redraws the
 * titles.
 */
import { observer } from 'mobx-react-lite';
import type { CSSProperties } from 'react';
import type { AxisController } from '../axes/axis-controller.ts';
import { readableOnChart } from '../lines/chart-ground.ts';
import type { ChartController } from '../stack/chart-controller.ts';

/** The titles of the axes, at the corners of the plot: those of y axes above it, where they share its width. */
export const AxisTitles = observer(function AxisTitles({ chartController }: { chartController: ChartController }) {
    const { axes, yAxes, chartsController } = chartController;
    const { chartLeft, chartRight, chartTop, chartBottom, chartWidth, chartViewWidth, chartViewHeight } = chartsController;
    const left = Math.floor(chartLeft);
    // Counted from the bottom of the view, so a title grows upwards from the plot's top edge: a
    // view 400 high with chartTop 30.6 gives 370.
    const above = chartViewHeight - Math.floor(chartTop);
    const right = chartViewWidth - Math.floor(chartRight) - 1;
    // Two y axes over a plot 601 wide get 300 each, so their titles can't run into one another.
    const maxWidth = Math.floor(chartWidth / yAxes.length);
    const places: Record<AxisController['position'], CSSProperties> = {
        x: { right, bottom: chartViewHeight - Math.floor(chartBottom) - 1 },
        y: { left, bottom: above, maxWidth },
        yRight: { right, bottom: above, maxWidth }
    };
    return axes.map(axis => <AxisTitle key={axis.position} axis={axis} place={places[axis.position]} />);
});

const AxisTitle = observer(function AxisTitle({ axis, place }: { axis: AxisController; place: CSSProperties }) {
    const { label, labelLines, color, colorInverse } = axis.axisModel;
    if (!label) return null;
    // Sets a CSS variable rather than a colour, so a line of a list can override what the title
    // around it has set. Without a colour for the present background it falls back to the text
    // colour.
    const series = (dark: string | undefined, light: string | undefined) => {
        const chosen = axis.isOnBlack ? dark : light;
        return { '--series': chosen ? readableOnChart(chosen) : 'var(--text)' } as CSSProperties;
    };
    // A single line is shown as the plain label, in the colour of the axis.
    const isList = labelLines && labelLines.length > 1;
    return (
        <div className={`chart-title chart-title-${axis.position}${isList ? ' chart-title-lines' : ''}`} style={{ ...place, ...series(color, colorInverse) }}>
            {isList
                ? labelLines.map(({ text, color: dark, colorInverse: light }, index) => (
                      <div key={index} style={series(dark, light)}>
                          {text}
                      </div>
                  ))
                : label}
        </div>
    );
});
