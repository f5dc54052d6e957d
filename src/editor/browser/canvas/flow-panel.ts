/*
 * Offers the edit commands of a canvas and tells which of them are possible. The selection isn't
 * kept here: each read goes to the tab state in the context, so a command works on what is
 * selected at that moment. Commands hand over to the clipboard, paste and store helpers.
 */
import { canDelete, deleteItems } from '../../../project/common/store/items.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import type { SelectionPanel } from '../session/navigation/navigation-store.ts';
import { paste } from '../paste/paste.ts';
import { canPaste, copyObjects, pasteFromClipboard } from './clipboard.ts';
import type { EditorFlowContext } from './editor-flow-context.ts';
import type { FlowObject, FlowTabState } from './flow-tab-state.ts';

/** What the canvas offers to menus and the property grid while the user works in it. */
export class FlowPanel implements SelectionPanel {
    constructor(private readonly context: EditorFlowContext) {}

    get editorState(): FlowTabState {
        return this.context.tabState;
    }

    /** The page or action itself stands for an empty selection. */
    get selectedObject(): QelObject {
        return this.selectedObjects[0] ?? this.context.flow;
    }

    get selectedObjects(): readonly FlowObject[] {
        return this.context.tabState.selectedObjects;
    }

    canCut(): boolean {
        return this.canDelete();
    }

    canCopy(): boolean {
        return this.selectedObjects.length > 0;
    }

    canPaste(): boolean {
        return canPaste(this.context);
    }

    canDelete(): boolean {
        // `every` is true for an empty list, so `canCopy` has to rule that out first.
        return this.canCopy() && this.selectedObjects.every(canDelete);
    }

    cutSelection(): void {
        if (!this.canCut()) return;
        // Copying comes first, because deleted objects drop out of `selectedObjects` and nothing
        // would be left to copy.
        this.copySelection();
        this.deleteSelection();
    }

    copySelection(): void {
        copyObjects(this.context, this.selectedObjects);
    }

    pasteSelection(): void {
        paste(this.context.projectStore, text => pasteFromClipboard(this.context, text));
    }

    deleteSelection(): void {
        if (this.canDelete()) deleteItems([...this.selectedObjects]);
    }

    selectAll(): void {
        const { document, flow, frontFace, viewState } = this.context;
        const onTop = new Set(flow.topComponents);
        // Filtering `drawnComponents` keeps its order and leaves out components that don't stand
        // directly on the flow.
        const components = document.drawnComponents.filter(component => onTop.has(component));
        viewState.selectObjects(frontFace ? components : [...components, ...flow.connectionLines, ...flow.componentGroups]);
    }
}
