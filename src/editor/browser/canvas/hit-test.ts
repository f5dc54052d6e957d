import { ActionComponent } from '../../../pages/common/components/action-component.ts';
import type { Point, Transform } from '../../../pages/common/drawing/transform.ts';
import type { ConnectionLine } from '../../../pages/common/flows/connection-line.ts';
import { findLineAt } from '../../../pages/common/flows/find-line.ts';
import type { Flow } from '../../../pages/common/flows/flow.ts';
import { Widget } from '../../../pages/common/widgets/widget.ts';
import { getWidget } from '../../../pages/common/widgets/widget-parent.ts';
import { getParent, isProperAncestor } from '../../../project/common/model/object-tree.ts';
import type { EditorFlowContext } from './editor-flow-context.ts';
import type { FlowObject } from './flow-tab-state.ts';
import { PULLED_CONNECTOR } from './pulled-connectors.tsx';

export interface HitTestResult {
    object: FlowObject;
    /** The connector under the pointer. */
    connectionInput?: string | undefined;
    connectionOutput?: string | undefined;
}

/** How near to a line the pointer has to be, in pixels of the screen. */
const LINE_REACH = 4;

/** The line under a point of the page, whatever else is there. */
export const findLineUnder = ({ connectionLines }: Flow, point: Point, { scale }: Transform): ConnectionLine | undefined => findLineAt(connectionLines, point, LINE_REACH / scale);

/**
 * What the user sees under a point of the page. A selected object is found also beneath others, unless only what lies on top counts; a
 * connector gives way only to one of the same kind.
 */
export function getObjectFromPoint(context: EditorFlowContext, point: Point, isTopOnly = false): HitTestResult | undefined {
    const isSelected = ({ object }: HitTestResult) => !isTopOnly && context.viewState.isObjectSelected(object);
    const { x, y } = context.viewState.transform.pageToClientPoint(point);
    let found: HitTestResult | undefined;
    for (const element of document.elementsFromPoint(x, y)) {
        const hit = context.element?.contains(element) ? toHit(context, element) : undefined;
        if (!hit || isOutOfSight(context, hit.object)) continue;
        // A tab fills its tab view: once selected, it would hide all that it holds.
        const takesOver = found && !isTab(hit.object) && isSelected(hit) && hasConnectorsOf(hit, found);
        if (!found || takesOver) found = hit;
    }
    if (found && (isOverLines(found) || isSelected(found))) return found;
    const line = context.frontFace ? undefined : findLineUnder(context.flow, point, context.viewState.transform);
    return line ? { object: line } : found;
}

const isTab = (object: FlowObject): boolean => object instanceof Widget && object.type === 'LVGLTabWidget';

/** Nobody sees an LVGL widget beside its page, unless it was selected elsewhere, or what is around it. */
function isOutOfSight({ document, viewState }: EditorFlowContext, object: FlowObject): boolean {
    if (!document.isOutsideOfPage(object)) return false;
    for (let node: Widget | undefined = object as Widget; node; node = getWidget(getParent(node)!)) if (viewState.isObjectSelected(node)) return false;
    return true;
}

/** Cheap enough for each move of the pointer: the browser has found the element already. */
export function getHovered(context: EditorFlowContext, element: Element, point: Point): HitTestResult | undefined {
    const hit = toHit(context, element);
    if (context.frontFace || (hit && isOverLines(hit))) return hit;
    const line = findLineUnder(context.flow, point, context.viewState.transform);
    return line ? { object: line } : hit;
}

/** The widget whose contents the pointer can scroll: the one there, or the nearest around it. */
export function findScrollable({ document, viewState }: EditorFlowContext, event: MouseEvent): Widget | undefined {
    const hit = document.objectFromPoint(viewState.transform.pointerEventToPagePoint(event));
    let found = hit?.object instanceof Widget ? hit.object : undefined;
    while (found && !found.canScrollContents) found = getWidget(getParent(found)!);
    return found;
}

function toHit({ document, viewState }: EditorFlowContext, element: Element): HitTestResult | undefined {
    const enclosure = element.closest<HTMLElement>('[data-qel-flow-object-id]');
    if (enclosure?.classList.contains('Brivon_Page')) return undefined;
    const isPulledOut = element.closest(`.${PULLED_CONNECTOR}`) !== null;
    const found = isPulledOut ? { object: viewState.selectedObjects[0]! } : enclosure ? document.findObjectById(enclosure.dataset.qelFlowObjectId!) : undefined;
    // What is being placed lies over all others.
    const { dragComponent } = viewState;
    if (!found || (dragComponent && (found.object === dragComponent || isProperAncestor(found.object, dragComponent)))) return undefined;
    const nameOf = (kind: 'Input' | 'Output') =>
        element.closest<HTMLElement>(`[data-connection-${kind.toLowerCase()}-id]`)?.dataset[`connection${kind}Id`] || undefined;
    return { object: found.object, connectionInput: nameOf('Input'), connectionOutput: nameOf('Output') };
}

const hasConnectorsOf = (hit: HitTestResult, other: HitTestResult): boolean =>
    (!other.connectionInput || hit.connectionInput !== undefined) && (!other.connectionOutput || hit.connectionOutput !== undefined);

/** Lines lie between the widgets and the steps of the flow. */
const isOverLines = ({ object, connectionInput, connectionOutput }: HitTestResult): boolean =>
    object instanceof ActionComponent || connectionInput !== undefined || connectionOutput !== undefined;
