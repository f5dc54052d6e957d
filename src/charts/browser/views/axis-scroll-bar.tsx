import { observer } from 'mobx-react-lite';
import { type CSSProperties, useEffect, useRef } from 'react';
import type { AxisController } from '../axes/axis-controller.ts';

const THICKNESS = 16;
/** Browsers know no longer elements. What is shown of an axis that would need one stands for less of the bar. */
const MAX_LENGTH = 10_000_000;

/** A native scroll bar along an axis, as long as there is more than what is shown. */
export const AxisScrollBar = observer(function AxisScrollBar({ axisController: axis }: { axisController: AxisController }) {
    const { chartsController, isScrollBarEnabled, isDigital } = axis;
    return chartsController.mode !== 'preview' && isScrollBarEnabled && !isDigital && chartsController.chartViewWidth > 0 ? <ScrollBar axis={axis} /> : null;
});

const ScrollBar = observer(function ScrollBar({ axis }: { axis: AxisController }) {
    const bar = useRef<HTMLDivElement>(null);
    /** Where the bar stands. That it was put there is heard later, when the axis may be elsewhere already. */
    const known = useRef(0);
    const { from, to, minValue, maxValue, scale, distancePx } = axis;
    const start = Math.min(minValue, from);
    const extent = Math.max(maxValue, to) - start;
    const length = Math.min(extent * scale, MAX_LENGTH);
    const pixelsPerValue = (length - distancePx) / (extent - distancePx / scale || 1);
    const isHorizontal = axis.position === 'x';
    // At the top of a vertical bar stand the largest values.
    const offset = (from - start) * pixelsPerValue;
    const expected = isHorizontal ? offset : length - distancePx - offset;

    useEffect(() => {
        const follow = () => {
            const element = bar.current!;
            const side = isHorizontal ? 'scrollLeft' : 'scrollTop';
            if (Math.abs(element[side] - expected) >= 1) element[side] = expected;
            known.current = element[side];
        };
        // Now, the page would have to be laid out once more.
        const frame = requestAnimationFrame(follow);
        return () => cancelAnimationFrame(frame);
    });
    const onScroll = () => {
        const { scrollLeft, scrollTop } = bar.current!;
        const position = isHorizontal ? scrollLeft : scrollTop;
        // A bar that gets shorter is moved to its new end by the browser, and that is no wish of the user's.
        const wasCutOff = known.current > length - distancePx + 1;
        if (axis.isAnimationActive || wasCutOff || Math.abs(position - known.current) < 1) return;
        known.current = position;
        axis.panTo(start + (isHorizontal ? position : length - distancePx - position) / pixelsPerValue);
    };
    return (
        <div ref={bar} className={`chart-scroll-bar chart-scroll-bar-${isHorizontal ? 'x' : 'y'} qel-flow-editor-capture-pointers`} style={placeOf(axis)} onScroll={onScroll}>
            <div style={isHorizontal ? { width: length, height: 1 } : { height: length, width: 1 }} />
        </div>
    );
});

function placeOf({ chartsController, position }: AxisController): CSSProperties {
    const { chartLeft, chartRight, chartTop, chartWidth, chartHeight, xAxisHeight, minLeftMargin, minRightMargin } = chartsController;
    if (position === 'x') return { left: chartLeft, top: xAxisHeight - THICKNESS, width: chartWidth, height: THICKNESS };
    const left = position === 'y' ? chartLeft - minLeftMargin : chartRight + minRightMargin - THICKNESS;
    return { left, top: chartTop, width: THICKNESS, height: chartHeight };
}
