/*
 * Paints the grid lines of all axes of a chart onto one canvas, outside React's rendering. An
 * autorun calls the drawing function, which reads the layout and the ticks from observable state,
 * so a change there repaints the canvas without rendering the component again.
 */
import { autorun } from 'mobx';
import { useLayoutEffect, useRef } from 'react';
import type { ChartController } from '../stack/chart-controller.ts';

/** The lines of the grid, on a canvas of their own: there may be hundreds, and all move with the data. */
export function ChartGrid({ chartController }: { chartController: ChartController }) {
    const canvas = useRef<HTMLCanvasElement>(null);
    // The autorun's disposer is returned as the cleanup of the effect, so drawing stops when the
    // chart is replaced or unmounted.
    useLayoutEffect(() => autorun(() => drawGrid(canvas.current!, chartController)), [chartController]);
    return <canvas ref={canvas} className="chart-grid" />;
}

function drawGrid(canvas: HTMLCanvasElement, { chartsController, axes }: ChartController): void {
    const { chartViewWidth, chartViewHeight, chartLeft, chartTop, chartRight, chartBottom } = chartsController;
    const context = canvas.getContext('2d');
    if (!context || !chartViewWidth) return;
    const ratio = devicePixelRatio;
    const size = [Math.round(chartViewWidth * ratio), Math.round(chartViewHeight * ratio)] as const;
    // Setting the size of a canvas also empties it, so clearing is needed only when the size
    // stays.
    if (canvas.width !== size[0] || canvas.height !== size[1]) [canvas.width, canvas.height] = size;
    else context.clearRect(0, 0, ...size);
    // A ratio of 0.4 would round to 0 and the lines would vanish; they keep at least one device
    // pixel.
    const thickness = Math.max(Math.round(ratio), 1);
    const at = (length: number) => Math.round(length * ratio);
    const [left, top] = [Math.floor(chartLeft), Math.floor(chartTop)].map(at) as [number, number];
    for (const { position, ticks } of axes) {
        let last = '';
        // To set a colour takes longer than to draw a line.
        for (const { px, color } of ticks.toSorted((a, b) => Number(a.color > b.color) - Number(a.color < b.color))) {
            if (color !== last) context.fillStyle = last = color;
            // Rounded in CSS pixels first, then scaled: chartLeft 40.7, px 10.4 and ratio 1.5 give
            // 50, then 75. Ticks of y axes count upwards from the bottom, hence the subtraction
            // below.
            if (position === 'x') context.fillRect(at(Math.floor(chartLeft) + Math.round(px)), top, thickness, at(chartBottom) - top);
            else context.fillRect(left, at(Math.floor(chartBottom) - Math.round(px)), at(chartRight) - left, thickness);
        }
    }
}
