import { FlowFragment } from '../../../pages/common/flows/flow-fragment.ts';
import type { Component } from '../../../pages/common/components/component.ts';
import { clipboardDataToObject } from '../../../project/common/clipboard/clipboard-data.ts';
import { getBoundingRectOf } from './object-rects.ts';
import type { EditorFlowContext } from './editor-flow-context.ts';
import type { FlowObject } from './flow-tab-state.ts';

/** The last copied objects, as text. */
let copied: string | undefined;

export const canPaste = (): boolean => copied !== undefined;

export function copyObjects({ flow }: EditorFlowContext, objects: readonly FlowObject[]): void {
    if (!objects.length) return;
    copied = flow.objectsToClipboardData(objects);
    void navigator.clipboard.writeText(copied).catch(() => {});
}

/** Adds what was copied and selects it; one undo step. Without an offset it comes to the middle of what is in view. */
export function pasteObjects(context: EditorFlowContext, text = copied, offset?: { x: number; y: number }): void {
    const { projectStore, flow, viewState } = context;
    const fragment = text ? clipboardDataToObject(projectStore, text).object : undefined;
    if (!(fragment instanceof FlowFragment)) return;
    const added = projectStore.undoManager.inGroup(() => {
        const target = viewState.selectedObjects.length === 1 ? viewState.selectedObjects[0] : undefined;
        const components = FlowFragment.paste(projectStore, flow, fragment, target);
        const { x, y } = offset ?? toMiddle(context, components);
        for (const component of components) component.setRect({ left: component.rect.left + x, top: component.rect.top + y });
        return components;
    });
    viewState.selectObjects(added);
}

function toMiddle({ viewState: { transform } }: EditorFlowContext, components: readonly Component[]): { x: number; y: number } {
    const view = transform.clientToPageRect(transform.clientRect);
    const { left, top, width, height } = getBoundingRectOf(components);
    return { x: Math.round(view.left + (view.width - width) / 2 - left), y: Math.round(view.top + (view.height - height) / 2 - top) };
}

const BESIDE = { x: 20, y: 20 };

export function duplicateObjects(context: EditorFlowContext): void {
    const { flow, viewState } = context;
    if (viewState.selectedObjects.length) pasteObjects(context, flow.objectsToClipboardData(viewState.selectedObjects), BESIDE);
}
