import { findClass } from '../../../project/common/model/class-registry.ts';
import { getClass, getClassInfo, getKey, getParent, isObjectInstanceOf, type QelNode } from '../../../project/common/model/object-tree.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import type { Flow } from '../flows/flow.ts';
import type { Widget } from './widget.ts';

/** The widget that the object is or lies in. */
export function getWidget(object: QelNode): Widget | undefined {
    const widgetInfo = findClass('Widget')!.classInfo;
    for (let node: QelNode | undefined = object; node; node = getParent(node)) if (isObjectInstanceOf(node, widgetInfo)) return node as Widget;
    return undefined;
}

/** The widget around this one, or the page. */
export function getWidgetParent(widget: QelObject): Widget | Flow | undefined {
    const widgetInfo = findClass('Widget')!.classInfo;
    for (let node = getParent(widget); node; node = getParent(node))
        if (isObjectInstanceOf(node, widgetInfo) || getClassInfo(node).isFlow) if (!Array.isArray(node)) return node as Widget | Flow;
    return undefined;
}

/** What a list or a grid repeats begins in its corner, whatever place it says. */
export const isRepeated = (widget: QelObject): boolean => getKey(widget) === 'itemWidget';

/** Such a widget is a tab, which the user arranges. */
export function isInDockingContainer(widget: QelObject): boolean {
    const parent = getWidgetParent(widget);
    if (!parent || getClass(parent) !== findClass('ContainerWidget')) return false;
    return (parent as Widget & { layout?: string }).layout === 'docking-manager';
}
