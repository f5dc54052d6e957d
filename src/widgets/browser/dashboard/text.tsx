/*
 * Shows a text widget's value in an element that carries the classes of its style, with the
 * children after it. The widget's name is passed as the fallback for its data, and being an
 * observer the view follows observable changes.
 */
import { observer } from 'mobx-react-lite';
import { type ComponentViewProps, registerView } from '../../../pages/browser/views/component-views.ts';
import { TextValueView } from '../../../pages/browser/views/text-value.tsx';
import { getTextValue } from '../../../pages/common/drawing/property-values.ts';
import { classNames } from '../../../ui/browser/class-names.ts';
import { TextDashboardWidget } from '../../common/dashboard/text.ts';

const Text = observer(({ component: widget, flowContext, children }: ComponentViewProps<TextDashboardWidget>) => (
    <>
        <div className={classNames('text-widget', ...widget.style.getClassNames(flowContext))}>
            <TextValueView value={getTextValue(flowContext, widget, 'data', widget.name)} />
        </div>
        {children}
    </>
));

registerView(TextDashboardWidget, Text);
