/*
 * Adds warnings for a widget that sticks out of its parent and, in projects without flow support,
 * checks the object that its data refers to. The place is checked only outside LVGL, where the
 * widget neither allows it nor sits in a docking container.
 */
import { type Message, MessageType } from '../../../project/common/model/message.ts';
import { propertyMessage } from '../../../project/common/messages/property-messages.ts';
import { checkObjectReference } from '../../../project/common/project/asset-checks.ts';
import { hasFlowSupport, isLVGLProject } from '../../../project/common/project/project-types.ts';
import type { Widget } from './widget.ts';
import { getWidgetParent, isInDockingContainer } from './widget-parent.ts';

export function checkWidget(widget: Widget, messages: Message[]): void {
    if (!isLVGLProject(widget) && !widget.allowOutside && !isInDockingContainer(widget)) checkPlace(widget, messages);
    if (!hasFlowSupport(widget)) checkObjectReference(widget, 'data', messages);
}

function checkPlace(widget: Widget, messages: Message[]): void {
    const parent = getWidgetParent(widget);
    if (!parent) return;
    // Not where the widget is in an animation that is being edited.
    const { left, top, componentWidth: width, componentHeight: height } = widget;
    // Keys are property names, so each warning points at the property to change. Touching an edge
    // is fine: left 90 with width 10 fits a parent 100 wide.
    const outside = {
        left: left < 0,
        top: top < 0,
        width: left + width > parent.rect.width,
        height: top + height > parent.rect.height
    };
    for (const [name, isOutside] of Object.entries(outside))
        if (isOutside) messages.push(propertyMessage(widget, name, 'Widget is outside of its parent', MessageType.WARNING));
}
