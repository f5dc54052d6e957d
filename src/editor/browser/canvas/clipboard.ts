import { rectIntersection } from '../../../base/common/geometry.ts';
import { Component } from '../../../pages/common/components/component.ts';
import type { Point } from '../../../pages/common/drawing/transform.ts';
import { FlowFragment } from '../../../pages/common/flows/flow-fragment.ts';
import { clipboardDataToObject, objectsOf } from '../../../project/common/clipboard/clipboard-data.ts';
import { findCopyAround, rememberCopies, rememberPasted } from '../../../project/common/clipboard/copies.ts';
import { canPasteInto, copyProjectEditorDataToClipboard, pasteText } from '../../../project/common/clipboard/project-clipboard.ts';
import { getParent, getProjectStore, getPropertyInfo } from '../../../project/common/model/object-tree.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';
import type { EditorFlowContext } from './editor-flow-context.ts';
import type { FlowObject, FlowTabState } from './flow-tab-state.ts';
import { getBoundingRectOf, getObjectBoundingRect } from './object-rects.ts';

export const canPaste = ({ flow }: EditorFlowContext): boolean => canPasteInto(flow);

export function copyObjects({ flow }: EditorFlowContext, objects: readonly FlowObject[]): void {
    if (objects.length) copyProjectEditorDataToClipboard(flow.objectsToClipboardData(objects));
}

/** Components come near what is selected, and into view; pages, variables and the like go where they belong. */
export function pasteFromClipboard({ projectStore, flow, tabState }: EditorFlowContext, text: string): void {
    const fragment = readFragment(projectStore, text);
    if (fragment) pasteFragment(tabState, fragment, text);
    else projectStore.navigation?.showObjects(pasteText(projectStore, flow, text));
}

export function pasteFragment(tabState: FlowTabState, fragment: FlowFragment, text?: string): readonly Component[] {
    const { flow } = tabState;
    const [selected] = tabState.selectedObjects;
    const copy = selected && text && findCopyAround(text, selected);
    const pasted = addCopies(tabState, () => {
        const components = FlowFragment.paste(getProjectStore(flow), flow, fragment, copy ? getParent(copy) : selected);
        const toPlace = toMiddle(tabState, components);
        return components.map(component => [component, toPlace]);
    });
    if (text) rememberPasted(text, pasted);
    return pasted;
}

/** Each copy stands a little beside its original, in the same container. */
export function duplicateObjects({ projectStore, flow, tabState }: EditorFlowContext): void {
    const { selectedObjects } = tabState;
    const originals = FlowFragment.componentsOf(flow, selectedObjects);
    if (!originals.length) return;
    const fragment = FlowFragment.toJS(flow, selectedObjects);
    const copies = addCopies(tabState, () => {
        const components = FlowFragment.add(projectStore, flow, fragment, index => getParent(originals[index]!));
        return components.map((component, index) => [component, toOriginal(component, originals[index]!)]);
    });
    rememberCopies(originals.map(({ objID }) => objID), copies);
}

const BESIDE = { x: 20, y: 20 };

const readFragment = (store: ProjectStore, text: string) => FlowFragment.from(store, objectsOf(clipboardDataToObject(store, text)));

function toOriginal(copy: Component, original: Component): Point {
    if (getParent(copy) === getParent(original)) return BESIDE;
    // What a list repeats is alone there.
    const [from, to] = [copy.absolutePositionPoint, original.absolutePositionPoint];
    return { x: to.x - from.x + BESIDE.x, y: to.y - from.y + BESIDE.y };
}

/** Moves each copy from where its original stands in its container, all in one undo step, and selects them. */
function addCopies(tabState: FlowTabState, add: () => [Component, Point][]): readonly Component[] {
    const added = getProjectStore(tabState.flow).undoManager.inGroup(() =>
        add().map(([component, offset]) => {
            move([component], offset);
            return component;
        })
    );
    if (added.length) tabState.selectAdded(added);
    return added;
}

/** The branches of a select widget fill it. */
function isPlacedByList(component: Component): boolean {
    const list = getParent(component);
    return !Array.isArray(list) || getPropertyInfo(list)?.interceptAddObject !== undefined;
}

/** From where the components are to the middle of what is in view, of the page or of the widget that they all came into. */
function toMiddle({ transform }: FlowTabState, components: readonly Component[]): Point {
    const [first] = components;
    if (!first) return { x: 0, y: 0 };
    const view = transform.clientToPageRect(transform.clientRect);
    const { componentAround: holder } = first;
    const holderRect = holder && components.every(({ componentAround }) => componentAround === holder) ? getObjectBoundingRect(holder) : view;
    const area = rectIntersection(view, holderRect) ?? holderRect;

    const { left, top, width, height } = getBoundingRectOf(components);
    const toCenter = { x: Math.round(area.left + (area.width - width) / 2 - left), y: Math.round(area.top + (area.height - height) / 2 - top) };
    return besideOthers(components, toCenter);
}

/** Copies that were pasted before stay in sight. */
function besideOthers(components: readonly Component[], { x, y }: Point): Point {
    const [first] = components;
    const list = getParent(first!);
    const others = Array.isArray(list) ? (list as Component[]).filter(other => !components.includes(other)) : [];
    while (others.some(other => other.left === first!.left + x && other.top === first!.top + y)) [x, y] = [x + BESIDE.x, y + BESIDE.y];
    return { x, y };
}

/** What a tree has pasted stands where its originals do, and would cover them. */
export function uncoverOthers(pasted: readonly QelObject[]): void {
    const components = pasted.filter(object => object instanceof Component);
    if (components.length) move(components, besideOthers(components, { x: 0, y: 0 }));
}

function move(components: readonly Component[], { x, y }: Point): void {
    for (const component of components) if (!isPlacedByList(component)) component.setRect({ left: component.rect.left + x, top: component.rect.top + y });
}
