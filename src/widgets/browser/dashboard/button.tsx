/*
 * Draws a button with the text of its data property, and picks its classes by whether the widget
 * is enabled in this flow context.
 */
import { observer } from 'mobx-react-lite';
import { type ComponentViewProps, registerView } from '../../../pages/browser/views/component-views.ts';
import { TextValueView } from '../../../pages/browser/views/text-value.tsx';
import { getTextValue } from '../../../pages/common/drawing/property-values.ts';
import { classNames } from '../../../ui/browser/class-names.ts';
import { ButtonDashboardWidget } from '../../common/dashboard/button.ts';

const Button = observer(({ component: widget, flowContext, children }: ComponentViewProps<ButtonDashboardWidget>) => {
    const isEnabled = widget.isEnabled(flowContext);
    const { style, disabledStyle } = widget;
    // While disabled, the classes of the disabled style stand in for the usual ones. The
    // conditional classes of the normal style are still added after them, so a condition goes on
    // changing the look of a disabled button.
    const names = isEnabled ? style.getClassNames(flowContext) : [...disabledStyle.classNames, ...style.getConditionalClassNames(flowContext)];
    return (
        <>
            <button type="button" className={classNames('button-widget', ...names)} disabled={!isEnabled}>
                <TextValueView value={getTextValue(flowContext, widget, 'data')} />
            </button>
            {children}
        </>
    );
});
registerView(ButtonDashboardWidget, Button);
