/*
 * Draws a text field that reports each change as ON_INPUT and a finished entry, on Enter or on
 * leaving the field, as ON_CHANGE. The typed text stays visible through useTypedText while the
 * flow's value catches up.
 */
import { observer } from 'mobx-react-lite';
import { makeTextInputActionParamsValue, TEXT_INPUT_CHANGE_EVENT_STRUCT_NAME } from '../../../flow/common/types/system-structures.ts';
import { type ComponentViewProps, registerView } from '../../../pages/browser/views/component-views.ts';
import { getAnyValue } from '../../../pages/common/drawing/property-values.ts';
import { classNames } from '../../../ui/browser/class-names.ts';
import { TextInputWidget } from '../../common/dashboard/text-input.ts';
import { useTypedText } from './use-typed-text.ts';
import { getData, report } from './widget-values.ts';

/**
 * No property is named here, so a commit only sends its event; the assignment belongs to ON_INPUT.
 */
const textEvent = { structure: TEXT_INPUT_CHANGE_EVENT_STRUCT_NAME, makeValue: makeTextInputActionParamsValue };

const TextInput = observer(({ component: widget, flowContext, children }: ComponentViewProps<TextInputWidget>) => {
    const getText = () => String(getData(flowContext, widget, ''));
    const { text, isRefused, type, settle } = useTypedText(getText());
    const commit = () => {
        // A bound widget reports what its variable holds by now, an unbound one what stands in the
        // field.
        report(flowContext, widget, widget.data ? getText() : text, { event: 'ON_CHANGE', ...textEvent });
        // A variable may hold it in another form.
        if (widget.data && !isRefused) settle();
    };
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
                    const isTaken = report(flowContext, widget, target.value, { property: 'data', event: 'ON_INPUT', ...textEvent });
                    // The value is read again after the report, because the variable may have
                    // changed its form. If a typed 07 reads back as 7, the field expects 7 as the
                    // answer and keeps 07 until the commit settles it.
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
