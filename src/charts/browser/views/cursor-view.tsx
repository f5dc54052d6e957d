/*
 * Draws the cursor as a circle on a line and a popover with the values beside it. The circle is
 * placed in the coordinates of the chart's drawing, while the popover is an HTML element in the
 * body of the page and finds its place by measuring the circle on the screen. Nothing is drawn
 * while the cursor has no point.
 */
import { observer } from 'mobx-react-lite';
import { useLayoutEffect, useRef } from 'react';
import { createPortal } from 'react-dom';
import type { Point } from '../../../base/common/geometry.ts';
import { CONF_CURSOR_RADIUS, Cursor, type CursorPoint } from '../pointer/cursor.ts';
import type { ChartsController } from '../stack/charts-controller.ts';

/** A bar of the plus sign, by its place from the middle. */
const LONG = (4 / 3) * CONF_CURSOR_RADIUS;
/**
 * The plus sign consists of two such bars: a radius of 6 would make them 8 long and 1.5 thick.
 */
const THIN = CONF_CURSOR_RADIUS / 4;

/** The circle on the line, and what it stands on. */
export const CursorView = observer(function CursorView({ cursor, chartsController }: { cursor: Cursor; chartsController: ChartsController }) {
    const circle = useRef<SVGCircleElement>(null);
    const { point } = cursor;
    // The hook above has to stay before this return, as React needs the same hooks in each render.
    if (!point) return null;
    const place = Cursor.place(point);
    const x = Math.round(chartsController.chartLeft + place.x) + 0.5;
    // The place counts upwards from the bottom of the plot, whereas y in the drawing grows
    // downwards.
    const y = Math.round(chartsController.chartBottom - place.y) + 0.5;
    const { addPoint, error, fillColor = 'rgb(192 192 192 / 50%)', strokeColor = 'rgb(192 192 192)' } = point;
    // An error overrides the colours of the point. Where a point can be added, the circle takes
    // the chart's background so that the plus sign stands out on it.
    const look = error ? { fill: 'red', stroke: 'red' } : { fill: addPoint ? 'var(--chart)' : fillColor, stroke: strokeColor };
    return (
        <g className="chart-cursor" transform={`translate(${x} ${y})`}>
            <circle ref={circle} r={CONF_CURSOR_RADIUS} fillOpacity={addPoint ? 1 : 0.5} strokeWidth={2} {...look} />
            <circle className="chart-cursor-edge" r={CONF_CURSOR_RADIUS + 1.5} />
            {addPoint && <path fill={fillColor} d={`M${-THIN / 2} ${-LONG / 2}h${THIN}v${LONG}h${-THIN}zM${-LONG / 2} ${-THIN / 2}h${LONG}v${THIN}h${-LONG}z`} />}
            <CursorPopover point={point} place={{ x, y }} circle={circle} />
        </g>
    );
});

/** Between the popover and the circle. */
const GAP = 4;

/** The line, its value and its time. It stands above the circle or, where there is no room, below. */
const CursorPopover = observer(function CursorPopover({ point, place, circle }: { point: CursorPoint; place: Point; circle: React.RefObject<SVGCircleElement | null> }) {
    const box = useRef<HTMLDivElement>(null);
    // The box must be in the document before its size can be read, and it has to be moved before
    // the browser paints, or it would flash at a wrong place. The coordinates are compared as
    // numbers because the place object is new in each render.
    useLayoutEffect(() => {
        const target = circle.current!.getBoundingClientRect();
        const { offsetWidth, offsetHeight, style } = box.current!;
        const left = (target.left + target.right - offsetWidth) / 2;
        // With the circle's top at 30 and a box 40 high this is -14, less than the gap, so the box
        // goes below.
        const above = target.top - GAP - offsetHeight;
        // Centred on the circle, then kept within the window: a circle from 100 to 112 and a box
        // 80 wide give 66.
        style.left = `${Math.min(Math.max(left, GAP), innerWidth - GAP - offsetWidth)}px`;
        style.top = `${above < GAP ? target.bottom + GAP : above}px`;
    }, [circle, point, place.x, place.y]);
    const { lineController, value, time, error } = point;
    const { yAxisController, xAxisController } = lineController;
    return createPortal(
        <div ref={box} className="chart-popover">
            <span>{lineController.label || 'Value'}</span>
            <span>{yAxisController.writePlace(value)}</span>
            <span>{xAxisController.unit.name === 'time' ? 'Time' : 'X'}</span>
            <span>{xAxisController.writePlace(time, 6)}</span>
            {error && <span className="chart-popover-error">{error}</span>}
        </div>,
        document.body
    );
});
