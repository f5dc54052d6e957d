/*
 * Draws the rows of a tree adapter and turns mouse, keyboard and drag events into calls on it. The
 * adapter owns the rows, the selection and what is expanded, while LevelRows does the drawing;
 * this component keeps no state beyond a handle for renaming in place. Dragged project objects
 * take the path through the drag-and-drop module, whereas files from outside are caught earlier,
 * in the capture phase. Focus ties the tree to the session by making it the selected panel.
 */
import { observer } from 'mobx-react-lite';
import { type DragEvent, type MouseEvent, type ReactNode, useEffect, useRef } from 'react';
import { getFilePath } from '../../../platform/browser/files/file-path.ts';
import { isPressed } from '../../../platform/common/windows/menu-keys.ts';
import { isPartOfNavigation } from '../../../project/common/model/children.ts';
import { getObjectIcon } from '../../../project/common/model/labels.ts';
import { getId, type QelNode } from '../../../project/common/model/object-tree.ts';
import { QelObject } from '../../../project/common/model/qel-object.ts';
import type { Empty } from '../../../ui/browser/empty-state/empty-state.tsx';
import { Icon } from '../../../ui/browser/icon/icon.tsx';
import { enterPanel } from '../../../ui/browser/docking/panel-focus.ts';
import { isCopyHeld, isMac } from '../../../ui/browser/keys-and-buttons.ts';
import { showContextMenu } from '../../../ui/browser/menu/context-menu.tsx';
import { tellFailure } from '../../../ui/browser/toast/tell-failure.ts';
import { LevelRows, type LevelRowsHandle } from '../../../ui/browser/tree/level-rows.tsx';
import type { MenuEntry } from '../../../ui/common/menu-entry.ts';
import { useEditorSession } from '../session/editor-session.ts';
import { getEditorComponent } from '../session/editors/editor-registry.ts';
import { TABS } from '../session/layout/tabs.ts';
import { canDrop, drop, endDrag, startDrag } from './drag-and-drop.ts';
import { canRename, nameOf, renameItem } from './rename-item.ts';
import { labelOf } from './label-of.ts';
import { createSelectionContextMenu, DUPLICATE_KEYS } from './selection-menu.ts';
import type { TreeAdapter } from './tree-adapter.ts';
import type { TreeRow } from './tree-rows.ts';
import './project-tree.css';

export interface ProjectTreeProps {
    /** The name that assistive technology reads. */
    label: string;
    /**
     * Besides being read, it is written to: on focus the component stores the focused element in
     * its area.
     */
    tree: TreeAdapter;
    /** Shown while there are no rows. */
    empty?: Empty | undefined;
    /** What a row shows. Without it, the object's icon and label. */
    renderItem?: ((object: QelNode) => ReactNode) | undefined;
    /** What the menu offers first, beside what the list itself takes. */
    addItems?: readonly MenuEntry[] | undefined;
    /** Takes files that are dropped on the tree, with their paths. */
    onFilesDrop?: ((files: File[], paths: string[]) => Promise<void>) | undefined;
}

/**
 * Looks at items because browsers keep the list of files empty until the drop, while the kind of
 * each item is known during the drag. The length is checked since every is true for an empty list.
 * A mix of files and other data doesn't count.
 */
const holdsFiles = (event: DragEvent) => {
    const items = [...event.dataTransfer.items];
    return items.length > 0 && items.every(({ kind }) => kind === 'file');
};

/** Shows a hierarchy or a plain list of project objects: chosen, renamed, dragged, copied and deleted. It fills its panel. */
export const ProjectTree = observer(function ProjectTree({ label, tree, empty, renderItem, addItems, onFilesDrop }: ProjectTreeProps) {
    const { navigationStore, layoutModels } = useEditorSession();
    const handle = useRef<LevelRowsHandle>(null);
    const { options, isEditable } = tree;
    // With a maxLevel of 0 nothing nests, and the rows get the look of a plain list.
    const isList = options.maxLevel === 0;
    // Also what was selected elsewhere, such as by a message.
    const selected = tree.selectedNode;
    // Runs when the selection changes, not at each render, so a branch closed by hand isn't opened
    // again by the next redraw.
    useEffect(() => selected && tree.expandAround(selected), [tree, selected]);
    // Renaming from the menu happens in the row itself, so the menu gets a callback that finds the
    // row by the object's id.
    const openMenu = (event: MouseEvent) => showContextMenu(event, createSelectionContextMenu(tree, object => handle.current?.rename(getId(object)), addItems));
    const click = (row: TreeRow, event: MouseEvent) => {
        // Clicks with a modifier key don't reduce the selection to this one row here. A detail
        // above 1 marks the later clicks of a double click, so onClick runs only for the first of
        // them.
        if (event.shiftKey || event.ctrlKey || event.metaKey || event.detail > 1) return;
        tree.selectItem(row.object);
        options.onClick?.(row.object);
    };
    const open = ({ object, isOpen }: TreeRow) => {
        // An isOpen of undefined marks a row that can't be expanded; only such a row passes the
        // double click on to the options.
        if (isOpen !== undefined) tree.toggleExpanded(object);
        else options.onDoubleClick?.(object);
    };
    const dropFiles = (event: DragEvent) => {
        // Drops of anything but files go on to the rows, which handle dragged objects.
        if (!onFilesDrop || !holdsFiles(event)) return;
        // Without this the browser may open the file itself. Stopping the event in the capture
        // phase also keeps the rows from treating it as a dropped object.
        event.preventDefault();
        event.stopPropagation();
        // Copied into an array at once, because the browser empties the data transfer after the
        // event, while the paths are awaited later.
        const files = [...event.dataTransfer.files];
        // Promise.all keeps the order, so paths[i] belongs to files[i].
        void tellFailure(async () => onFilesDrop(files, await Promise.all(files.map(getFilePath))));
    };
    // Without a row, as below the last one, the target is the root of the tree. The tuple is
    // spread into canDrop and drop, so both judge the same place.
    const place = (row: TreeRow | undefined, position: Parameters<typeof canDrop>[1]) => [row?.object ?? options.root, position] as const;
    return (
        <div
            className="project-tree"
            data-first-focus
            onClick={event => !(event.target as Element).closest('[data-row]') && tree.selectItems([])}
            onContextMenu={event => {
                // Emptied before the menu is created, so that it isn't made for rows selected
                // earlier.
                tree.selectItems([]);
                openMenu(event);
            }}
            onDragOverCapture={event => {
                // Cancelling dragover is what tells the browser that a drop is accepted here. For
                // project objects only the cursor effect is set, and it follows the copy key while
                // the drag goes on.
                if (onFilesDrop && holdsFiles(event)) event.preventDefault();
                else event.dataTransfer.dropEffect = isCopyHeld(event) ? 'copy' : 'move';
            }}
            onDropCapture={dropFiles}
        >
            <LevelRows<TreeRow>
                ref={handle}
                label={label}
                rows={tree.allRows}
                empty={empty}
                keyOf={({ object }) => getId(object)}
                levelOf={({ level }) => level}
                isOpen={({ isOpen }) => isOpen}
                isSelected={({ object }) => tree.isSelected(object)}
                textOf={({ object }) => (canRename(object) ? nameOf(object) : labelOf(object))}
                renderRow={({ object }) => (renderItem ? renderItem(object) : <ItemLabel object={object} />)}
                attributesOf={row => ({ onClick: event => click(row, event) })}
                select={({ object }) => tree.selectItem(object)}
                selectAll={rows => tree.selectItems(rows.map(({ object }) => object))}
                toggle={({ object }) => tree.toggleExpanded(object)}
                open={open}
                onContextMenu={(_row, event) => openMenu(event)}
                onKey={(event, row) => {
                    // Checked before Enter and without asking for a row, because it works on the
                    // selection, not on the row with the focus.
                    if (isPressed(DUPLICATE_KEYS, event, isMac())) {
                        tree.duplicateSelection();
                        return true;
                    }
                    // Returns undefined for keys that aren't handled here, and true for those that
                    // are.
                    if (event.key !== 'Enter' || !row) return undefined;
                    options.onClick?.(row.object);
                    // What has no editor is edited there.
                    if (!getEditorComponent(row.object) && !tree.doNotUsePropertyGrid()) {
                        // The tab is brought to the front first, then the focus moves into its
                        // panel.
                        layoutModels.selectTab(layoutModels.root, TABS.PROPERTIES);
                        enterPanel(event.currentTarget, TABS.PROPERTIES);
                    }
                    return true;
                }}
                rename={isEditable ? ({ object }, name) => renameItem(object, name) : undefined}
                dragging={{
                    // Rows may also stand for nodes that aren't a QelObject, such as arrays; these
                    // can't be dragged, which makes the cast in onDragStart hold.
                    canDrag: ({ object }) => object instanceof QelObject,
                    onDragStart: ({ object }, event) => startDrag(object as QelObject, event),
                    onDragEnd: endDrag,
                    // A tree that can't be edited refuses each drop, though its objects can still
                    // be dragged out.
                    canDrop: (row, position) => isEditable && canDrop(...place(row, position)),
                    onDrop: (row, position, event) => {
                        const dropped = drop(...place(row, position), isCopyHeld(event));
                        // Selects what now stands at the place: the moved object, or the new copy
                        // rather than its source. If nothing was being dragged, the selection
                        // stays.
                        if (dropped) tree.selectItem(dropped);
                    }
                }}
                revealAtStart
                className={isList ? 'project-tree-rows project-list-rows' : 'project-tree-rows'}
                onFocus={({ currentTarget }) => {
                    tree.area = currentTarget;
                    // A list outside the navigation doesn't become the selected panel, so the
                    // previous one stays. A root that isn't an array does so without this check.
                    if (!Array.isArray(options.root) || isPartOfNavigation(options.root)) navigationStore.setSelectedPanel(tree);
                }}
            />
        </div>
    );
});

/**
 * The icon and the badge are optional, and the label is read inside this observer, so a renamed
 * object redraws its own label.
 */
export const ItemLabel = observer(function ItemLabel({ object, badge }: { object: QelNode; badge?: string | undefined }) {
    const icon = getObjectIcon(object);
    return (
        <span className="project-tree-item">
            {icon && <Icon icon={icon} size={16} />}
            {badge && <ItemBadge text={badge} />}
            <span>{labelOf(object)}</span>
        </span>
    );
});

/** A word about an object, before its name. */
export const ItemBadge = ({ text }: { text: string }) => <small className="item-badge">{text}</small>;
