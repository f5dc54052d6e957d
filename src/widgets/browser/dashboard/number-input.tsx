/*
 * Draws a number field whose value, limits and step come from the widget's properties, and hands
 * what is typed to the flow. A change is checked against the limits, reported if it fits, and kept
 * as typed text either way, so the field can show something the flow hasn't taken. Without a flow
 * state the field is read-only.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useRef } from 'react';
import { type ComponentViewProps, registerView } from '../../../pages/browser/views/component-views.ts';
import { getNumberValue } from '../../../pages/common/drawing/property-values.ts';
import { classNames } from '../../../ui/browser/class-names.ts';
import { type NumberInputDashboardExecutionState, NumberInputDashboardWidget } from '../../common/dashboard/number-input.ts';
import { useTypedText } from './use-typed-text.ts';
import { noValueClass, numberChange, report } from './widget-values.ts';

const NumberInput = observer(({ component: widget, flowContext, children }: ComponentViewProps<NumberInputDashboardWidget>) => {
    const value = (name: 'value' | 'min' | 'max' | 'step', defaultValue: number) => getNumberValue(flowContext, widget, name, defaultValue);
    const { text, isRefused, type, settle } = useTypedText(String(value('value', 0)));
    const [min, max] = [value('min', 0), value('max', 100)];
    // NaN fails both comparisons, so an emptied field counts as out of range.
    const isInRange = (number: number) => number >= min && number <= max;
    const field = useRef<HTMLInputElement>(null);
    const isRunning = flowContext.flowState !== undefined;
    const state = flowContext.flowState?.getComponentState(widget)?.executionState as NumberInputDashboardExecutionState | undefined;
    // The dependency keeps this to mounting and to a flow's start or end. After every render it
    // would pull the focus back from wherever the user has gone.
    useEffect(() => {
        // Among several, a key that was meant for none would change the last one.
        const isOnlyOne = field.current!.closest('.dashboard')?.querySelectorAll('.number-widget').length === 1;
        // A page larger than its window stays where it begins.
        if (isRunning && isOnlyOne) field.current!.focus({ preventScroll: true });
    }, [isRunning]);
    // A function that show returns becomes the effect's cleanup, which React calls before the next
    // state is shown and on unmounting.
    useEffect(() => state?.show(field.current!), [state]);
    return (
        <>
            <input
                ref={field}
                type="number"
                className={classNames('number-widget', noValueClass(flowContext, widget, 'value'), widget.disableDefaultTabHandling && 'brivon-disable-default-tab-handling', ...widget.style.getClassNames(flowContext))}
                value={text}
                aria-invalid={isRefused || !isInRange(parseFloat(text))}
                min={min}
                max={max}
                step={value('step', 1)}
                readOnly={!flowContext.flowState}
                // The flow hears of the key, and moves the focus.
                onKeyDown={event => event.key === 'Tab' && widget.disableDefaultTabHandling && event.preventDefault()}
                onChange={({ target }) => {
                    const { valueAsNumber: number } = target;
                    // With limits 0 and 100, a typed 150 stops at the range check and is never
                    // reported. It stays in the field, marked invalid, and leaving the field
                    // restores the flow's value.
                    const isTaken = isInRange(number) && report(flowContext, widget, number, numberChange);
                    // The flow will answer with the number's plain form: for a typed 1.0 that is
                    // 1. Being told so, useTypedText recognises the answer and leaves 1.0
                    // standing.
                    type(target.value, isTaken, String(number));
                }}
                // What the variable hasn't taken would look like its value.
                onBlur={() => isRefused && settle()}
            />
            {children}
        </>
    );
});
registerView(NumberInputDashboardWidget, NumberInput);
