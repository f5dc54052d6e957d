/*
 * Builds the context menu for the selection of a tree or list. Which entries appear is decided
 * while the menu is made, from what the adapter allows at that moment; a click then calls the
 * adapter, the rename callback or `add`. The caller's own entries come first, and those
 * contributed by the class of the selected objects come last.
 */
import { areAllChildrenOfTheSameParent, getClassInfo, getParent, isArrayElement, type QelNode } from '../../../project/common/model/object-tree.ts';
import { canAdd } from '../../../project/common/model/children.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { addItem, getAddItemName, isObjectReferencable } from '../../../project/common/store/items.ts';
import { joinGroups, type MenuEntry } from '../../../ui/common/menu-entry.ts';
import { findEditorSession } from '../session/editor-session.ts';
import { findAllReferences } from '../session/searches.ts';
import { canRename } from './rename-item.ts';
import type { TreeAdapter } from './tree-adapter.ts';

/** The same as on a page. */
export const DUPLICATE_KEYS = 'CmdOrCtrl+D';

const when = (condition: boolean, entry: MenuEntry): MenuEntry[] => (condition ? [entry] : []);

/** What can be done with the selection of a tree or list. */
export function createSelectionContextMenu(tree: TreeAdapter, rename: (object: QelNode) => void, addItems: readonly MenuEntry[] = []): MenuEntry[] {
    const { selectedObjects, isEditable } = tree;
    const [first] = selectedObjects;
    // Stays undefined for an empty selection or for objects that don't share a parent. Then Add
    // falls back to the root of the tree, and neither references nor class entries are offered.
    const common = first && areAllChildrenOfTheSameParent([...selectedObjects]) ? first : undefined;
    // A new item becomes a sibling of the selection, not its child: with a variable selected, the
    // target is the list that holds it.
    const target = common ? getParent(common)! : tree.options.root;
    const own: MenuEntry[] = [];
    // The class fills `own` in place, so this has to run before the groups are joined.
    if (common)
        getClassInfo(common).extendContextMenu?.(common, { selectObject: object => tree.selectItem(object) }, [...selectedObjects], own, isEditable);
    return joinGroups([
        [...addItems],
        [
            ...when(isEditable && canAdd(target), { text: `Add ${getAddItemName(target) ?? 'Item'}...`, onClick: () => void add(tree, target) }),
            ...when(tree.canDelete(), { text: 'Duplicate', shortcut: DUPLICATE_KEYS, onClick: () => tree.duplicateSelection() }),
            ...when(isEditable && selectedObjects.length === 1 && canRename(first!), { text: 'Rename', shortcut: 'F2', onClick: () => rename(first!) })
        ],
        when(common !== undefined && isArrayElement(common) && isObjectReferencable(common), {
            text: 'Find All References',
            onClick: () => findAllReferences(findEditorSession(getProjectStore(common!))!, common!)
        }),
        [
            ...when(tree.canCut(), { text: 'Cut', shortcut: 'CmdOrCtrl+X', onClick: () => tree.cutSelection() }),
            ...when(tree.canCopy(), { text: 'Copy', shortcut: 'CmdOrCtrl+C', onClick: () => tree.copySelection() }),
            ...when(tree.canPaste(), { text: 'Paste', shortcut: 'CmdOrCtrl+V', onClick: () => tree.pasteSelection() })
        ],
        when(tree.canDelete(), { text: 'Delete', shortcut: 'Delete', onClick: () => tree.deleteSelection() }),
        own
    ]);
}

async function add(tree: TreeAdapter, target: QelNode): Promise<void> {
    const added = await addItem(target);
    // Selecting also opens the branches around the new object, so that it gets a row.
    if (added) tree.selectItem(added);
}
