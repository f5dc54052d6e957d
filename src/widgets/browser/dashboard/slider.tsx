/*
 * Draws a slider whose track may reach beyond the values it can deliver. While the user drags, a
 * local position takes precedence over the flow's value; a timer passes the newest position on,
 * after which a bound slider follows the flow again.
 */
import { observer } from 'mobx-react-lite';
import { type CSSProperties, useRef, useState } from 'react';
import { clamp } from '../../../base/common/numbers.ts';
import { type ComponentViewProps, registerView } from '../../../pages/browser/views/component-views.ts';
import { getBooleanValue, getNumberValue } from '../../../pages/common/drawing/property-values.ts';
import { classNames } from '../../../ui/browser/class-names.ts';
import { SliderDashboardWidget } from '../../common/dashboard/slider.ts';
import { noValueClass, numberChange, report } from './widget-values.ts';

/** How often a slider that is being moved tells the flow, in milliseconds. */
const SLIDER_PERIOD = 20;

const Slider = observer(({ component: widget, flowContext, children }: ComponentViewProps<SliderDashboardWidget>) => {
    const value = (name: 'value' | 'step' | 'min' | 'max' | 'viewMin' | 'viewMax', defaultValue: number) => getNumberValue(flowContext, widget, name, defaultValue);
    const [min, max] = [value('min', 0), value('max', 100)];
    // The view can only widen the limits: with min 0 and max 100, a viewMin of -50 starts the
    // track at -50, while a viewMin of 20 leaves it at 0.
    const [from, to] = [Math.min(value('viewMin', min), min), Math.max(value('viewMax', max), max)];
    const [dragged, setDragged] = useState<number>();
    // A ref, because the timer's callback belongs to an earlier render and must still read the
    // newest position.
    const latest = useRef(0);
    const timer = useRef<ReturnType<typeof setTimeout> | undefined>(undefined);
    // The editor shows a quarter of the way.
    const flowValue = value('value', flowContext.flowState ? 25 : from + (to - from) / 4);
    const deliver = () => {
        // Cleared first, so that the next change can start a new timer.
        timer.current = undefined;
        report(flowContext, widget, latest.current, numberChange);
        // From here on the flow says where it stands, also when it hasn't taken the value.
        if (widget.value) setDragged(undefined);
    };
    const position = dragged ?? flowValue;
    // The style's share runs from 0 to 1 along the track. If both ends are equal, dividing by 1
    // avoids NaN.
    return (
        <>
            <input
                type="range"
                className={classNames('slider-widget', noValueClass(flowContext, widget, 'value'), ...widget.style.getClassNames(flowContext))}
                style={{ '--p': clamp((position - from) / (to - from || 1), 0, 1) } as CSSProperties}
                min={from}
                max={to}
                step={value('step', 1)}
                value={position}
                disabled={!getBooleanValue(flowContext, widget, 'enabled', true)}
                onChange={({ target }) => {
                    if (!flowContext.flowState) return;
                    // On a track from -50 to 150 with limits 0 and 100, dragging to 120 yields
                    // 100.
                    latest.current = clamp(target.valueAsNumber, min, max);
                    setDragged(latest.current);
                    // A waiting timer isn't restarted: changes within the period only replace the
                    // latest value, so steady dragging can't put off the report and the last
                    // position still gets through.
                    timer.current ??= setTimeout(deliver, SLIDER_PERIOD);
                }}
            />
            {children}
        </>
    );
});
registerView(SliderDashboardWidget, Slider);
