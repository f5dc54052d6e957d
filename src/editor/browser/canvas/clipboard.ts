import { FlowFragment } from '../../../pages/common/flows/flow-fragment.ts';
import type { Component } from '../../../pages/common/components/component.ts';
import { clipboardDataToObject } from '../../../project/common/clipboard/clipboard-data.ts';
import { canPasteInto, checkClipboard, copyProjectEditorDataToClipboard } from '../../../project/common/clipboard/project-clipboard.ts';
import { getParent } from '../../../project/common/model/object-tree.ts';
import { pasteItem } from '../../../project/common/store/items.ts';
import { getBoundingRectOf } from './object-rects.ts';
import type { EditorFlowContext } from './editor-flow-context.ts';
import type { FlowObject } from './flow-tab-state.ts';

export const canPaste = ({ flow }: EditorFlowContext): boolean => canPasteInto(flow);

export function copyObjects({ flow }: EditorFlowContext, objects: readonly FlowObject[]): void {
    if (objects.length) copyProjectEditorDataToClipboard(flow.objectsToClipboardData(objects));
}

/** Pages, variables and the like go where they belong. */
export function pasteFromClipboard(context: EditorFlowContext): void {
    const clipboard = checkClipboard(context.projectStore, context.flow);
    const { object } = clipboard?.serializedData ?? {};
    if (object instanceof FlowFragment) pasteFragment(context, object);
    else pasteItem(context.flow, clipboard);
}

/** Adds a piece of a flow and selects it; one undo step. Without an offset it comes to the middle of what is in view. */
function pasteFragment(context: EditorFlowContext, fragment: FlowFragment, offset?: { x: number; y: number }): void {
    const { projectStore, flow, viewState } = context;
    const added = projectStore.undoManager.inGroup(() => {
        const target = viewState.selectedObjects.length === 1 ? viewState.selectedObjects[0] : undefined;
        const components = FlowFragment.paste(projectStore, flow, fragment, target);
        const { x, y } = offset ?? toMiddle(context, components);
        for (const component of components) component.setRect({ left: component.rect.left + x, top: component.rect.top + y });
        return components;
    });
    viewState.selectObjects(added);
}

/** Copies that were pasted before stay in sight. */
function toMiddle({ viewState: { transform } }: EditorFlowContext, components: readonly Component[]): { x: number; y: number } {
    const view = transform.clientToPageRect(transform.clientRect);
    const { left, top, width, height } = getBoundingRectOf(components);
    let [x, y] = [Math.round(view.left + (view.width - width) / 2 - left), Math.round(view.top + (view.height - height) / 2 - top)];
    const [first] = components;
    const others = first ? (getParent(first) as unknown as Component[]).filter(other => !components.includes(other)) : [];
    while (others.some(other => other.left === first!.left + x && other.top === first!.top + y)) [x, y] = [x + BESIDE.x, y + BESIDE.y];
    return { x, y };
}

const BESIDE = { x: 20, y: 20 };

export function duplicateObjects(context: EditorFlowContext): void {
    const { projectStore, flow, viewState } = context;
    if (!viewState.selectedObjects.length) return;
    const { object } = clipboardDataToObject(projectStore, flow.objectsToClipboardData(viewState.selectedObjects));
    if (object instanceof FlowFragment) pasteFragment(context, object, BESIDE);
}
