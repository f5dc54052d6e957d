/*
 * Shows a drop-down list whose entries come from the options property, and reports the place of
 * the chosen entry instead of its text. The selection is read from the widget's data, or from
 * local state if it has none.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { DROP_DOWN_LIST_CHANGE_EVENT_STRUCT_NAME, makeDropDownListActionParamsValue } from '../../../flow/common/types/system-structures.ts';
import { type ComponentViewProps, registerView } from '../../../pages/browser/views/component-views.ts';
import { getAnyValue, getBooleanValue } from '../../../pages/common/drawing/property-values.ts';
import { classNames } from '../../../ui/browser/class-names.ts';
import { DropDownListDashboardWidget } from '../../common/dashboard/drop-down-list.ts';
import { noValueClass, report } from './widget-values.ts';

/**
 * The part of the reported change that doesn't depend on the render; the handler adds the property
 * and the event.
 */
const choice = { structure: DROP_DOWN_LIST_CHANGE_EVENT_STRUCT_NAME, makeValue: makeDropDownListActionParamsValue };

/** Entries keep their places in the flow's list, of which only texts are shown. */
const DropDownList = observer(({ component: widget, flowContext, children }: ComponentViewProps<DropDownListDashboardWidget>) => {
    const options = getAnyValue(flowContext, widget, 'options', []);
    // Numbered before filtering, so places aren't shifted by entries that are left out: of ['a',
    // 5, 'b'], b keeps index 2, and choosing it reports 2.
    const entries = (Array.isArray(options) ? options : []).map((text, index) => ({ text, index })).filter(({ text }) => typeof text === 'string');
    // One that stands for no value keeps what the user chooses.
    const [chosen, setChosen] = useState(-1);
    // -1 matches no entry. The select then gets an empty value, which shows the hidden blank
    // option in place of some entry that wasn't chosen.
    const selected = widget.data ? Number(getAnyValue(flowContext, widget, 'data', -1)) : chosen;
    return (
        <>
            <select
                className={classNames(noValueClass(flowContext, widget, 'data'))}
                value={entries.some(({ index }) => index === selected) ? selected : ''}
                disabled={!getBooleanValue(flowContext, widget, 'enabled', true)}
                onChange={({ target }) => {
                    // The DOM gives option values as strings, while the flow and the comparison
                    // with the entries need a number.
                    const index = Number(target.value);
                    setChosen(index);
                    report(flowContext, widget, index, { ...choice, property: 'data', event: 'ON_CHANGE' });
                }}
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
