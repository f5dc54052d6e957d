/*
 * Layers one chart and keeps its size and pointer handling connected to the controllers. The first
 * chart measures its element and writes the size to the shared charts controller, from which the
 * charts of the stack read their layout. The pointer object listens on the outer element, and its
 * current handler and cursor decide the mouse cursor and what is drawn on top. Later elements
 * cover earlier ones, so the order of the layers matters.
 */
import { runInAction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { Fragment, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { Rulers } from '../rulers/rulers.tsx';
import type { ChartController } from '../stack/chart-controller.ts';
import { AxisView } from './axis-view.tsx';
import { Bookmarks } from './bookmarks-view.tsx';
import { ChartGrid } from './chart-grid.tsx';
import { ChartPointer } from '../pointer/chart-pointer.ts';
import { CursorView } from './cursor-view.tsx';
import { AxisTitles } from './axis-titles.tsx';

/** One chart of a stack: the grid, above it the lines, above them all that is drawn with vectors. */
export const ChartView = observer(function ChartView({ chartController }: { chartController: ChartController }) {
    const view = useRef<HTMLDivElement>(null);
    const { chartsController, lineControllers, xAxisController, yAxes } = chartController;
    const { chartLeft, chartTop, chartWidth, chartHeight, chartViewWidth, mode } = chartsController;
    // Made in the initialiser of the state, so one pointer lasts through all renders of this view
    // and a drag isn't lost when the chart is drawn again.
    const [pointer] = useState(() => new ChartPointer(chartController));
    useChartSize(view, chartController);
    // What attach returns serves as the cleanup, which also runs when the mode changes to preview.
    // The effect runs after mounting, when the element exists.
    useEffect(() => (mode === 'preview' ? undefined : pointer.attach(view.current!)), [pointer, mode]);

    // Without a range on the x axis there is nothing to scale by, so grid, axes, bookmarks and
    // titles are left out.
    const hasRange = xAxisController.range > 0;
    // Whole pixels, so that the border, which is shifted by half a pixel, encloses the same box as
    // the lines.
    const plot = { left: Math.floor(chartLeft), top: Math.floor(chartTop), width: Math.floor(chartWidth), height: Math.floor(chartHeight) };
    return (
        <div ref={view} className="chart" style={{ cursor: pointer.handler?.cursor ?? (pointer.cursor.point?.addPoint ? 'copy' : undefined) }}>
            {hasRange && <ChartGrid chartController={chartController} />}
            <svg className="chart-drawing">{chartController.customRender()}</svg>
            {chartViewWidth > 0 && (
                <div className="chart-plot" style={plot}>
                    {lineControllers.map(line => (
                        <Fragment key={line.id}>{line.render()}</Fragment>
                    ))}
                </div>
            )}
            <svg className="chart-drawing">
                {hasRange && yAxes.map(axis => <AxisView key={axis.position} axisController={axis} />)}
                <rect className="chart-border" x={plot.left + 0.5} y={plot.top + 0.5} width={plot.width} height={plot.height} />
                {mode !== 'preview' && <Rulers chartController={chartController} />}
                {hasRange && <Bookmarks chartsController={chartsController} />}
                {pointer.handler?.render?.()}
                <CursorView cursor={pointer.cursor} chartsController={chartsController} />
            </svg>
            {hasRange && <AxisTitles chartController={chartController} />}
        </div>
    );
});

/** No screen has so many pixels. A project can name any size, and what is drawn grows with it. */
const LARGEST = { width: 8192, height: 4096 };

/** All charts have the size of the first. */
function useChartSize(view: React.RefObject<HTMLDivElement | null>, chart: ChartController): void {
    const { chartsController } = chart;
    const isFirst = chart.chartIndex === 0;
    useLayoutEffect(() => {
        // The other charts must not write the size too, or several observers would compete for the
        // same two fields.
        if (!isFirst) return;
        const measure = () => {
            const { clientWidth, clientHeight } = view.current ?? {};
            // An element that is hidden measures 0; the last size is then kept.
            if (!clientWidth || !clientHeight) return;
            // One action for both fields, so nothing is drawn with the new width and the old
            // height. A width of 10000 is stored as 8192.
            runInAction(() => Object.assign(chartsController, { chartViewWidth: Math.min(clientWidth, LARGEST.width), chartViewHeight: Math.min(clientHeight, LARGEST.height) }));
        };
        // Measured at once, before the browser paints, as the observer reports only later.
        measure();
        const observer = new ResizeObserver(measure);
        observer.observe(view.current!);
        return () => observer.disconnect();
    }, [view, chartsController, isFirst]);
}
