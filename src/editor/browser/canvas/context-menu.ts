/*
 * Builds the menu of a canvas and opens it, either for a pointer or for a key. Both ways settle on
 * a point of the page, which is passed on for a new component. The entries are then made from the
 * current selection, so a pointer press must change the selection before createContextMenu runs.
 * The groups of entries are joined at the end, and those that don't apply are left empty.
 */
import { pointInRect, rectIntersection } from '../../../base/common/geometry.ts';
import type { Point } from '../../../pages/common/drawing/transform.ts';
import { ConnectionLine } from '../../../pages/common/flows/connection-line.ts';
import { Page } from '../../../pages/common/pages/page.ts';
import { areAllChildrenOfTheSameParent, getClassInfo } from '../../../project/common/model/object-tree.ts';
import { type ContextMenuEntry, showContextMenu } from '../../../ui/browser/menu/context-menu.tsx';
import { joinGroups, type MenuEntry } from '../../../ui/common/menu-entry.ts';
import { duplicateObjects } from './clipboard.ts';
import type { EditorFlowContext } from './editor-flow-context.ts';
import { FlowPanel } from './flow-panel.ts';
import type { FlowObject } from './flow-tab-state.ts';
import { groupItems } from './group-menu.ts';
import { getBoundingRectOf } from './object-rects.ts';
import { newComponentMenuItem } from './palette/new-component-menu-item.ts';
import { centerAllPages, zoomAllPages } from './all-pages.ts';

/** The menu of what is selected. What is pressed beside the selection becomes the selection. */
export function showFlowContextMenu(context: EditorFlowContext, event: PointerEvent): void {
    const { viewState, document } = context;
    const point = viewState.transform.pointerEventToPagePoint(event);
    const hit = document.objectFromPoint(point)?.object;
    // A press in a gap between selected objects still counts as one on the selection, because
    // their common rectangle is tested. The second test accepts a hit on a selected object even
    // where that rectangle doesn't contain the point.
    const isInSelection = viewState.selectedObjects.length > 0 && (pointInRect(point, getBoundingRectOf(viewState.selectedObjects)) || (hit && viewState.isObjectSelected(hit)));
    // With nothing hit the selection is cleared, which leads to the menu of the flow itself.
    if (!isInSelection) viewState.selectObjects(hit ? [hit] : []);
    showContextMenu(event, createContextMenu(context, point));
}

/** A key asks for the menu of what is selected, wherever the pointer is; without a selection for that of the middle. */
export function showFlowMenuByKey(context: EditorFlowContext, event: MouseEvent): void {
    const { transform, selectedObjects } = context.viewState;
    const view = transform.clientToPageRect(transform.clientRect);
    // Only the visible part of the selection counts, so that the menu opens in view. If there is
    // no selection, or none of it is visible, the whole view is taken.
    const { left, top, width, height } = (selectedObjects.length && rectIntersection(getBoundingRectOf(selectedObjects), view)) || view;
    // The middle of that rectangle: left 100 and width 60 give x 130.
    const point = { x: left + width / 2, y: top + height / 2 };
    const { x: clientX, y: clientY } = transform.pageToClientPoint(point);
    // The key's own event is stopped here, so the browser doesn't open its menu as well.
    event.preventDefault();
    event.stopPropagation();
    // The key's event isn't used for the place. A new one carries the middle, converted back from
    // page to client coordinates.
    showContextMenu(new MouseEvent('contextmenu', { clientX, clientY }), createContextMenu(context, point));
}

export function createContextMenu(context: EditorFlowContext, atPoint: Point): ContextMenuEntry[] {
    const { viewState } = context;
    const objects = viewState.selectedObjects;
    // Filled by the class of the first object below, which pushes its entries into this array.
    const ownItems: MenuEntry[] = [];
    const [first] = objects;
    // Entries of a class are offered only if the selected objects share a parent. The objects are
    // spread into new arrays, so the callee gets copies and not the selection's own list.
    if (first && areAllChildrenOfTheSameParent([...objects]))
        getClassInfo(first).extendContextMenu?.(first, { selectObject: object => context.tabState.selectObjects([object]) }, [...objects], ownItems, true);
    return joinGroups([
        newComponentMenuItem(context, first ?? context.flow, atPoint),
        editItems(context, objects),
        ownItems,
        groupItems(context, objects),
        objects.length || !(context.flow instanceof Page) ? [] : viewItems(context)
    ]);
}

function editItems(context: EditorFlowContext, objects: readonly FlowObject[]): MenuEntry[] {
    const panel = new FlowPanel(context);
    // Connection lines alone can't be copied, but one other object among them is enough. Delete
    // doesn't depend on this, so it can be offered for lines alone.
    const canCopy = objects.some(object => !(object instanceof ConnectionLine));
    const canDelete = panel.canDelete();
    return [
        ...(canCopy
            ? [
                  { text: 'Duplicate', shortcut: 'CmdOrCtrl+D', onClick: () => duplicateObjects(context) },
                  ...(canDelete ? [{ text: 'Cut', shortcut: 'CmdOrCtrl+X', onClick: () => panel.cutSelection() }] : []),
                  { text: 'Copy', shortcut: 'CmdOrCtrl+C', onClick: () => panel.copySelection() }
              ]
            : []),
        ...(panel.canPaste() ? [{ text: 'Paste', shortcut: 'CmdOrCtrl+V', onClick: () => panel.pasteSelection() }] : []),
        ...(canDelete ? [{ text: 'Delete', shortcut: 'Delete', onClick: () => panel.deleteSelection() }] : [])
    ];
}

/**
 * Used only when nothing is selected and the flow is a page; an action gets none of these.
 */
function viewItems(context: EditorFlowContext): MenuEntry[] {
    const { tabState, projectStore } = context;
    // With one zoom shared by all flows, setting the same zoom for all pages would have nothing to
    // do, so that entry is left out.
    return [
        { text: 'Center View', onClick: () => tabState.centerView() },
        { text: 'Center View on All Pages', onClick: () => centerAllPages(context) },
        ...(projectStore.uiStateStore?.globalFlowZoom ? [] : [{ text: 'Set the Same Zoom for All Pages', onClick: () => zoomAllPages(context) }])
    ];
}
