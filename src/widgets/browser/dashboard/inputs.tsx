/*
 * Draws the widgets that take input: text and number fields, checkboxes, switches, radio buttons,
 * drop-down lists and sliders. They share one cycle: a property is read from the flow context,
 * shown, and a change by the user is sent back through report, whose result tells the two typed
 * fields whether the value was taken. Those fields keep their text in useTypedText, and the slider
 * holds a dragged position for a short while, so that what the user is doing stays visible in the
 * meantime.
 */
import { observer } from 'mobx-react-lite';
import { type CSSProperties, useEffect, useRef, useState } from 'react';
import { clamp } from '../../../base/common/numbers.ts';
import {
    CHECKBOX_CHANGE_EVENT_STRUCT_NAME,
    DROP_DOWN_LIST_CHANGE_EVENT_STRUCT_NAME,
    makeCheckboxActionParamsValue,
    makeDropDownListActionParamsValue,
    makeRadioActionParamsValue,
    makeSliderActionParamsValue,
    makeSwitchActionParamsValue,
    makeTextInputActionParamsValue,
    RADIO_CHANGE_EVENT_STRUCT_NAME,
    SLIDER_CHANGE_EVENT_STRUCT_NAME,
    SWITCH_CHANGE_EVENT_STRUCT_NAME,
    TEXT_INPUT_CHANGE_EVENT_STRUCT_NAME
} from '../../../flow/common/types/system-structures.ts';
import { type ComponentViewProps, registerView } from '../../../pages/browser/views/component-views.ts';
import { TextValueView } from '../../../pages/browser/views/text-value.tsx';
import type { FlowContext } from '../../../pages/common/drawing/flow-context.ts';
import { getAnyValue, getBooleanValue, getNumberValue, getTextValue } from '../../../pages/common/drawing/property-values.ts';
import { classNames } from '../../../ui/browser/class-names.ts';
import { CheckboxWidget, RadioWidget, SwitchDashboardWidget } from '../../common/dashboard/check-widgets.ts';
import { DropDownListDashboardWidget } from '../../common/dashboard/drop-down-list.ts';
import { type NumberInputDashboardExecutionState, NumberInputDashboardWidget } from '../../common/dashboard/number-input.ts';
import { SliderDashboardWidget } from '../../common/dashboard/slider.ts';
import { TextInputWidget } from '../../common/dashboard/text-input.ts';
import { useTypedText } from './use-typed-text.ts';
import { type Change, getData, noValueClass, report } from './widget-values.ts';

/**
 * Typing and committing send the same structure and differ in the event and in whether a property
 * is named.
 */
const textEvent = { structure: TEXT_INPUT_CHANGE_EVENT_STRUCT_NAME, makeValue: makeTextInputActionParamsValue };

/**
 * Works in two stages: each keystroke reports ON_INPUT for the data property, and Enter or leaving
 * the field reports ON_CHANGE through commit, which names no property.
 */
const TextInput = observer(({ component: widget, flowContext, children }: ComponentViewProps<TextInputWidget>) => {
    // A function, not a value, because the handlers need what the flow holds at the moment they
    // ask, which a report just before may have changed.
    const getText = () => String(getData(flowContext, widget, ''));
    const { text, isRefused, type, settle } = useTypedText(getText());
    const commit = () => {
        // With data the flow's present value is reported, which can differ from the typed text if
        // that was refused. Without data the typed text is all there is.
        report(flowContext, widget, widget.data ? getText() : text, { event: 'ON_CHANGE', ...textEvent });
        // A variable may hold it in another form.
        if (widget.data && !isRefused) settle();
    };
    // Kept apart from the case without a running flow: the field can't be edited in either, but
    // only the property adds the read-only class.
    const isReadOnly = Boolean(getAnyValue(flowContext, widget, 'readOnly', false));
    return (
        <>
            <input
                type={widget.password ? 'password' : 'text'}
                className={classNames(isReadOnly && 'read-only-widget')}
                value={text}
                aria-invalid={isRefused}
                placeholder={String(getAnyValue(flowContext, widget, 'placehoder', ''))}
                readOnly={!flowContext.flowState || isReadOnly}
                onChange={({ target }) => {
                    // Has to come before the call of type, which needs to know whether the text
                    // was taken and reads the flow's text again after the report.
                    const isTaken = report(flowContext, widget, target.value, { property: 'data', event: 'ON_INPUT', ...textEvent });
                    type(target.value, isTaken, getText());
                }}
                onKeyDown={({ key }) => key === 'Enter' && commit()}
                onBlur={commit}
            />
            {children}
        </>
    );
});
registerView(TextInputWidget, TextInput);

/**
 * Shared by the number input and the slider, so both send the slider's structure.
 */
const numberChange = { property: 'value', event: 'ON_CHANGE', structure: SLIDER_CHANGE_EVENT_STRUCT_NAME, makeValue: makeSliderActionParamsValue };

const NumberInput = observer(({ component: widget, flowContext, children }: ComponentViewProps<NumberInputDashboardWidget>) => {
    const value = (name: 'value' | 'min' | 'max' | 'step', defaultValue: number) => getNumberValue(flowContext, widget, name, defaultValue);
    // The hook works on text, so that the field can hold what isn't a number yet, such as an empty
    // string or a lone minus sign.
    const { text, isRefused, type } = useTypedText(String(value('value', 0)));
    const [min, max] = [value('min', 0), value('max', 100)];
    // Both ends belong to the range: with 0 and 100, 100 passes and 101 doesn't. NaN fails both
    // comparisons, so an empty field counts as out of range.
    const isInRange = (number: number) => number >= min && number <= max;
    const field = useRef<HTMLInputElement>(null);
    const isRunning = flowContext.flowState !== undefined;
    // Undefined while no flow runs, so the effect that uses it below has to check.
    const state = flowContext.flowState?.getComponentState(widget)?.executionState as NumberInputDashboardExecutionState | undefined;
    // Takes the focus when a flow starts, or on mounting if one runs already. It depends on
    // isRunning alone, so later changes of the value don't pull the focus back. Effects run after
    // the element is in place, hence the assertion.
    useEffect(() => {
        if (isRunning) field.current!.focus();
    }, [isRunning]);
    // Puts a function on the execution state, through which code outside this view can focus the
    // field. A new state object gets its own. The field is looked up at the time of the call, and
    // nothing happens if it has been unmounted by then.
    useEffect(() => {
        if (state) state.focus = () => field.current?.focus();
    }, [state]);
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
                onChange={({ target }) => {
                    // NaN while the field holds no valid number.
                    const { valueAsNumber: number } = target;
                    // A number outside the range never reaches report and counts as not taken:
                    // with 0 to 100, typing 150 sends nothing to the flow.
                    const isTaken = isInRange(number) && report(flowContext, widget, number, numberChange);
                    type(target.value, isTaken, String(number));
                }}
            />
            {children}
        </>
    );
});
registerView(NumberInputDashboardWidget, NumberInput);

/**
 * What differs between a checkbox and a switch is handed in; OnOff supplies the property and the
 * event itself.
 */
interface OnOffProps extends Pick<Change<boolean>, 'structure' | 'makeValue'> {
    widget: CheckboxWidget | SwitchDashboardWidget;
    flowContext: FlowContext;
    role?: 'switch';
}

/**
 * Keeps no state of its own: the tick follows what getData gives, with false as the default, and a
 * click merely reports the wanted value.
 */
const OnOff = observer(({ widget, flowContext, role, structure, makeValue }: OnOffProps) => (
    <input
        type="checkbox"
        role={role}
        checked={Boolean(getData(flowContext, widget, false))}
        disabled={!getBooleanValue(flowContext, widget, 'enabled', true)}
        onChange={({ target }) => report(flowContext, widget, target.checked, { property: 'data', event: 'ON_CHANGE', structure, makeValue })}
    />
));

/**
 * As the input lies within the label, clicking the text toggles it too.
 */
const Check = observer(({ component: widget, flowContext, children }: ComponentViewProps<CheckboxWidget>) => (
    <>
        <label className={classNames('check-widget', noValueClass(flowContext, widget, 'data'), ...widget.style.getClassNames(flowContext))}>
            <OnOff widget={widget} flowContext={flowContext} structure={CHECKBOX_CHANGE_EVENT_STRUCT_NAME} makeValue={makeCheckboxActionParamsValue} />
            <TextValueView value={getTextValue(flowContext, widget, 'label')} />
        </label>
        {children}
    </>
));
registerView(CheckboxWidget, Check);

/**
 * Has no text beside it, unlike the checkbox; the role tells assistive technology that it is a
 * switch.
 */
const Switch = observer(({ component: widget, flowContext, children }: ComponentViewProps<SwitchDashboardWidget>) => (
    <>
        <label className={classNames('switch-widget', noValueClass(flowContext, widget, 'data'), ...widget.style.getClassNames(flowContext))}>
            <OnOff role="switch" widget={widget} flowContext={flowContext} structure={SWITCH_CHANGE_EVENT_STRUCT_NAME} makeValue={makeSwitchActionParamsValue} />
        </label>
        {children}
    </>
));
registerView(SwitchDashboardWidget, Switch);

/** A number and a text that holds it mean the same choice, and so do 1 and true. */
const isSame = (a: unknown, b: unknown): boolean => a === b || (typeof a !== typeof b && a !== '' && b !== '' && Number(a) === Number(b));

const Radio = observer(({ component: widget, flowContext, children }: ComponentViewProps<RadioWidget>) => {
    // Serves twice: compared with the variable it decides whether the button is checked, and it
    // goes along with the report, where the value itself is only true.
    const own = getAnyValue(flowContext, widget, 'value', false);
    return (
        <>
            <label className={classNames('check-widget', noValueClass(flowContext, widget, 'variable'), ...widget.style.getClassNames(flowContext))}>
                <input
                    type="radio"
                    checked={isSame(getAnyValue(flowContext, widget, 'variable', true), own)}
                    disabled={!getBooleanValue(flowContext, widget, 'enabled', true)}
                    onChange={() =>
                        report(
                            flowContext,
                            widget,
                            true,
                            { property: 'variable', event: 'ON_CHANGE', structure: RADIO_CHANGE_EVENT_STRUCT_NAME, makeValue: makeRadioActionParamsValue },
                            own
                        )
                    }
                />
                <TextValueView value={getTextValue(flowContext, widget, 'label')} />
            </label>
            {children}
        </>
    );
});
registerView(RadioWidget, Radio);

/** Entries keep their places in the flow's list, of which only texts are shown. */
const DropDownList = observer(({ component: widget, flowContext, children }: ComponentViewProps<DropDownListDashboardWidget>) => {
    const options = getAnyValue(flowContext, widget, 'options', []);
    // The index is taken before other types are dropped, so it still fits the flow's list: in [7,
    // 'low', 'high'], low has index 1 and high 2. Options that aren't an array give no entries.
    const entries = (Array.isArray(options) ? options : []).map((text, index) => ({ text, index })).filter(({ text }) => typeof text === 'string');
    // If no entry has this index, as with -1, the select falls back to the hidden blank option.
    const selected = Number(getAnyValue(flowContext, widget, 'data', -1));
    return (
        <>
            <select
                className={classNames(noValueClass(flowContext, widget, 'data'))}
                value={entries.some(({ index }) => index === selected) ? selected : ''}
                disabled={!getBooleanValue(flowContext, widget, 'enabled', true)}
                onChange={({ target }) =>
                    report(flowContext, widget, Number(target.value), {
                        property: 'data',
                        event: 'ON_CHANGE',
                        structure: DROP_DOWN_LIST_CHANGE_EVENT_STRUCT_NAME,
                        makeValue: makeDropDownListActionParamsValue
                    })
                }
            >
                <option value="" hidden />
                {entries.map(({ text, index }) => (
                    <option key={index} value={index}>
                        {text}
                    </option>
                ))}
            </select>
            {children}
        </>
    );
});
registerView(DropDownListDashboardWidget, DropDownList);

/** How often a slider that is being moved tells the flow, in milliseconds. */
const SLIDER_PERIOD = 20;

/**
 * A drag is shown at once from local state, while the flow hears of it at most once per period.
 * Each change stores the clamped value in latest and makes sure a timer is waiting; deliver then
 * reports the newest value and, if the widget has a value property, gives the position back to the
 * flow.
 */
const Slider = observer(({ component: widget, flowContext, children }: ComponentViewProps<SliderDashboardWidget>) => {
    const value = (name: 'value' | 'step' | 'min' | 'max' | 'viewMin' | 'viewMax', defaultValue: number) => getNumberValue(flowContext, widget, name, defaultValue);
    const [min, max] = [value('min', 0), value('max', 100)];
    // The view can widen the track but not narrow it: min 0, max 100, viewMin 20 and viewMax 150
    // give a track from 0 to 150.
    const [from, to] = [Math.min(value('viewMin', min), min), Math.max(value('viewMax', max), max)];
    // Undefined means that nothing is being dragged and the flow's value is shown.
    const [dragged, setDragged] = useState<number>();
    // A ref, because the waiting timer runs the deliver of an earlier render, which wouldn't see
    // newer state but does see what was last written here.
    const latest = useRef(0);
    // Holds the waiting timer and, by being undefined, tells that none waits.
    const timer = useRef<ReturnType<typeof setTimeout> | undefined>(undefined);
    // The editor shows a quarter of the way.
    const flowValue = value('value', flowContext.flowState ? 25 : from + (to - from) / 4);
    const deliver = () => {
        // Cleared so that the next change can start a new period; otherwise ??= would never set
        // another timer.
        timer.current = undefined;
        report(flowContext, widget, latest.current, numberChange);
        // From here on the flow says where it stands, also when it hasn't taken the value.
        if (widget.value) setDragged(undefined);
    };
    // The style gets this as a share of the track in --p: 75 on a track from 0 to 150 gives 0.5.
    // If both ends are equal, the division is by 1 instead of 0, and the clamp keeps the result
    // from 0 to 1.
    const position = dragged ?? flowValue;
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
                    // In the editor moving the thumb has no effect, as no state changes and the
                    // position stays as it was.
                    if (!flowContext.flowState) return;
                    // The track may reach further than the allowed values: on one up to 150 with
                    // max 100, dragging to 130 gives 100, and the thumb is shown there.
                    latest.current = clamp(target.valueAsNumber, min, max);
                    setDragged(latest.current);
                    // Starts a timer only if none is waiting, so a steady drag can't put off the
                    // report. Changes at 0, 5 and 12 ms lead to one report at about 20 ms, with
                    // the value from 12 ms.
                    timer.current ??= setTimeout(deliver, SLIDER_PERIOD);
                }}
            />
            {children}
        </>
    );
});
registerView(SliderDashboardWidget, Slider);
