/*
 * Puts a div that listens for clicks around the children of a widget, if the widget gives a
 * handler for this flow.
 */
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import type { FlowContext } from '../../../pages/common/drawing/flow-context.ts';
import type { Widget } from '../../../pages/common/widgets/widget.ts';
import './clickable.css';

interface Props {
    widget: Widget;
    flowContext: FlowContext;
    children: ReactNode;
}

/** Hears of clicks on the children of a widget, where its flow does. */
export const Clickable = observer(function Clickable({ widget, flowContext, children }: Props) {
    const onClick = widget.onClick(flowContext);
    // Without a handler no extra element comes between a widget and its children.
    if (!onClick) return children;
    return (
        <div className="clickable-widget" onClick={onClick}>
            {children}
        </div>
    );
});
