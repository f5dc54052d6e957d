import type { Component } from '../../../../pages/common/components/component.ts';
import type { Point } from '../../../../pages/common/drawing/transform.ts';
import { Page } from '../../../../pages/common/pages/page.ts';
import { Widget } from '../../../../pages/common/widgets/widget.ts';
import { getClassInfo } from '../../../../project/common/model/object-tree.ts';
import type { QelObject } from '../../../../project/common/model/qel-object.ts';
import { hasFlowSupport } from '../../../../project/common/project/project-types.ts';
import type { MenuEntry } from '../../../../ui/common/menu-entry.ts';
import type { EditorFlowContext } from '../editor-flow-context.ts';
import { selectComponentDialog } from './select-component-dialog.tsx';

/** "Add Widget..." on a page and on widgets, "Add Action..." around it. */
export function newComponentMenuItem(context: EditorFlowContext, object: QelObject, point: Point): MenuEntry[] {
    const { flow } = context;
    const { width, height } = flow.rect;
    const isOnPage = flow instanceof Page && point.x >= 0 && point.x < width && point.y >= 0 && point.y < height;
    const type = isOnPage || object instanceof Widget ? 'widgets' : 'actions';
    if (type === 'actions' && !hasFlowSupport(flow)) return [];
    const add = async () => {
        const component = await selectComponentDialog(context.projectStore, type);
        if (component) placeComponent(context, object, component, point);
    };
    return [{ text: type === 'widgets' ? 'Add Widget...' : 'Add Action...', onClick: () => void add() }];
}

/** Into the widget, if it takes others, or onto the flow. */
function placeComponent({ projectStore, flow, viewState }: EditorFlowContext, object: QelObject, component: Component, { x, y }: Point): void {
    const inside = object instanceof Widget ? getClassInfo(object).findPastePlaceInside?.(object, getClassInfo(component), true) : undefined;
    const origin = Array.isArray(inside) ? (object as Widget).absolutePositionPoint : { x: 0, y: 0 };
    Object.assign(component, { left: Math.round(x - origin.x), top: Math.round(y - origin.y) });
    projectStore.addObject(Array.isArray(inside) ? inside : flow.components, component);
    viewState.selectObjects([component]);
}
