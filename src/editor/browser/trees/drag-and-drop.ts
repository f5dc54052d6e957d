/*
 * Carries a project object from the start of a drag to its drop. The object itself is kept in a
 * module variable, because a drop moves that very instance; the event carries only a serialized
 * form. The expected order is startDrag, canDrop for each place hovered, drop, then endDrag. Since
 * the variable is shared by the whole module, an object can be dragged from one tree into another.
 */
import type { DragEvent } from 'react';
import { Component } from '../../../pages/common/components/component.ts';
import { uncoverOthers } from '../../../pages/common/flows/uncover.ts';
import { findPastePlaceInside } from '../../../project/common/clipboard/paste-place.ts';
import { objectToClipboardData, PROJECT_EDITOR_DATA_TYPE } from '../../../project/common/clipboard/clipboard-data.ts';
import { createObject } from '../../../project/common/file/create-object.ts';
import { objectToJS } from '../../../project/common/file/object-writer.ts';
import { getClass, getClassInfo, getParent, isAncestor, isObjectInstanceOf, type QelNode } from '../../../project/common/model/object-tree.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import type { DropPosition } from '../../../ui/browser/list/drop-place.ts';

/** What is being dragged out of a tree of this window. */
let dragObject: QelObject | undefined;

export const getDragObject = (): QelObject | undefined => dragObject;

export function startDrag(object: QelObject, event: DragEvent): void {
    dragObject = object;
    // Allows both effects, so that the target can choose between copy and move while the drag goes
    // on.
    event.dataTransfer.effectAllowed = 'copyMove';
    event.dataTransfer.setData(PROJECT_EDITOR_DATA_TYPE, objectToClipboardData(getProjectStore(object), object));
}

export function endDrag(): void {
    dragObject = undefined;
}

/** Whether what is dragged may go there, and would then stand elsewhere than now. */
export function canDrop(target: QelNode, position: DropPosition): boolean {
    // An object can't be put somewhere beneath itself, as a move would cut that branch off from
    // the project.
    if (!dragObject || isAncestor(target, dragObject)) return false;
    if (position === 'inside') return findPastePlaceInside(target, getClassInfo(dragObject), true) !== undefined;
    const list = getParent(target);
    // Before and after make sense only in a list, and the list must take objects of this class.
    if (!Array.isArray(list) || !isObjectInstanceOf(dragObject, getClass(list).classInfo)) return false;
    // Whoever holds components may take some kinds only.
    if (list !== getParent(dragObject)) return !(dragObject instanceof Component) || findPastePlaceInside(getParent(list)!, getClassInfo(dragObject), true) === list;
    // Within one list, the place where it already stands is refused. In A, B, C, dragging A before
    // B gives 1 - 0 = 1, and dragging C after B gives 1 - 2 = -1: both would change nothing.
    // Dragging A after B gives 1, which isn't -1, so it is allowed.
    return list.indexOf(target as QelObject) - list.indexOf(dragObject) !== (position === 'before' ? 1 : -1);
}

/** Moves what is dragged, or adds a copy of it, in one undo step. Answers what now stands there. */
export function drop(target: QelNode, position: DropPosition, isCopy: boolean): QelObject | undefined {
    const source = dragObject;
    // The source is taken first, then the drag is cleared, so the state is gone even if the move
    // below throws.
    endDrag();
    if (!source) return undefined;
    const store = getProjectStore(target);
    return store.undoManager.inGroup(() => {
        // A copy is built anew from the plain data of the source; a move goes on with the same
        // instance.
        const object = isCopy ? createObject(store, objectToJS(source), getClass(source)) : source;
        // Inside a target, the place is either a list to add to or a property that holds a single
        // object. It is looked up before the source is deleted, while the tree is still as it was
        // when canDrop approved it.
        const place = position === 'inside' ? findPastePlaceInside(target, getClassInfo(source), true) : getParent(target);
        // A move deletes before it inserts, so the object never stands in two places. The deletion
        // is told where the object will go.
        if (!isCopy) store.deleteObject(source, { dropPlace: Array.isArray(place) ? place : (target as QelObject) });
        if (position === 'before') store.insertObjectBefore(target as QelObject, object);
        else if (position === 'after') store.insertObjectAfter(target as QelObject, object);
        else if (Array.isArray(place)) store.addObject(place, object);
        else store.updateObject(target as QelObject, { [(place as { name: string }).name]: object });
        // Done after the insertion, and for copied components only.
        if (isCopy && object instanceof Component) uncoverOthers([object]);
        return object;
    });
}
