/*
 * Draws checkboxes, switches and radio buttons and reports what the user does with them to the
 * flow. Checkbox and switch share OnOff, which differs between them just in its role and in the
 * event value it builds. A radio button instead compares the value held by its variable with its
 * own. Changes go out through report, with the property, the event and the structure that describe
 * them.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import {
    CHECKBOX_CHANGE_EVENT_STRUCT_NAME,
    makeCheckboxActionParamsValue,
    makeRadioActionParamsValue,
    makeSwitchActionParamsValue,
    RADIO_CHANGE_EVENT_STRUCT_NAME,
    SWITCH_CHANGE_EVENT_STRUCT_NAME
} from '../../../flow/common/types/system-structures.ts';
import { type ComponentViewProps, registerView } from '../../../pages/browser/views/component-views.ts';
import { TextValueView } from '../../../pages/browser/views/text-value.tsx';
import type { FlowContext } from '../../../pages/common/components/flow-context.ts';
import { evalProperty, getAnyValue, getBooleanValue, getTextValue } from '../../../pages/common/drawing/property-values.ts';
import { classNames } from '../../../ui/browser/class-names.ts';
import { CheckboxWidget, RadioWidget, SwitchDashboardWidget } from '../../common/dashboard/check-widgets.ts';
import { type Change, getData, noValueClass, report } from './widget-values.ts';

/**
 * The structure and the function that makes its value come from the caller; the property and the
 * event are the same for both widgets, so OnOff fills them in.
 */
interface OnOffProps extends Pick<Change<boolean>, 'structure' | 'makeValue'> {
    widget: CheckboxWidget | SwitchDashboardWidget;
    flowContext: FlowContext;
    role?: 'switch';
}

const OnOff = observer(({ widget, flowContext, role, structure, makeValue }: OnOffProps) => {
    // One that stands for no value keeps what the user does.
    const [isOn, setOn] = useState(false);
    return (
        <input
            type="checkbox"
            role={role}
            checked={widget.data ? Boolean(getData(flowContext, widget, false)) : isOn}
            disabled={!getBooleanValue(flowContext, widget, 'enabled', true)}
            onChange={({ target }) => {
                // Set in either case, but read only while the widget has no data. With data, the
                // box goes on showing what getData gives.
                setOn(target.checked);
                report(flowContext, widget, target.checked, { property: 'data', event: 'ON_CHANGE', structure, makeValue });
            }}
        />
    );
});

/**
 * The label encloses the input, so a click on the text toggles the box as well.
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
 * To the browser this is a checkbox; the role makes assistive technology announce it as a switch.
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
    // The choice this button stands for. By isSame, 2 matches '2', but '' doesn't match 0, though
    // Number('') is 0. It is also passed to report by itself, because the value reported there is
    // just true.
    const own = getAnyValue(flowContext, widget, 'value', false);
    // In a running flow the result is taken without a default: undefined adds the no-value class,
    // and null leaves the button unchecked. The check for null below is needed because
    // Number(null) is 0, which isSame would match with an own value of 0.
    const held = flowContext.flowState && widget.variable ? evalProperty(flowContext, widget, 'variable') : getAnyValue(flowContext, widget, 'variable', true);
    return (
        <>
            <label className={classNames('check-widget', held === undefined && 'no-value', ...widget.style.getClassNames(flowContext))}>
                <input
                    type="radio"
                    checked={held !== null && isSame(held, own)}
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
