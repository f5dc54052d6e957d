import { type KeyboardEvent, type MouseEvent, type RefCallback, useId, useLayoutEffect, useRef, useState } from 'react';
import { isFromKeyboard } from '../menu/context-menu.tsx';
import { type DropMark, type RowDragging, useRowDragging } from './row-dragging.ts';
import type { RowKey } from './row-heights.ts';
import { rowForKey, TypeAhead } from './row-keys.ts';
import { range, rangeTo } from './row-ranges.ts';
import type { RowWindow, RowWindowOptions } from './row-window.ts';
import { useVirtualRows } from './use-virtual-rows.ts';

/** What rows can be chosen from, and what happens with them. The owner keeps the selection. */
export interface ChosenRowsOptions extends RowWindowOptions {
    isSelected: (index: number) => boolean;
    /** Makes the row the only selected one. Without it nothing can be selected. */
    select?: ((index: number) => void) | undefined;
    /** Given: several rows can be selected, by Shift, Ctrl and Ctrl+A. Gets all of them, in order. */
    selectAll?: ((indexes: number[]) => void) | undefined;
    /** A double click, or Enter. */
    open?: ((index: number) => void) | undefined;
    /** The text that typing its first letters finds. Without it that is the text which is drawn. */
    textAt?: ((index: number) => string | undefined) | undefined;
    /** Asks for the menu of the selection. The event says where it belongs: hand it to `showContextMenu`. */
    onContextMenu?: ((index: number, event: MouseEvent) => void) | undefined;
    /** Sees each key first. True: it was taken; false: it does nothing at all. */
    onKey?: ((event: KeyboardEvent, current: number) => boolean | undefined) | undefined;
    dragging?: RowDragging | undefined;
    /** Takes the new name of a row. F2 begins the renaming; a text that comes back says why the name can't be. */
    rename?: ((index: number, name: string) => string | void) | undefined;
    /** The selected row is brought into view when the view opens too, not only when another one is selected elsewhere. */
    revealAtStart?: boolean | undefined;
}

export interface ChosenRows {
    rows: RowWindow;
    holder: RefCallback<HTMLElement>;
    /** The row that keys start from, -1 for none. */
    current: number;
    /** For the element that takes the focus and holds the rows. */
    areaProps: object;
    /** For the element of a row, beside its `key`. */
    rowProps: (index: number) => { id: string; 'data-row': number; 'aria-selected': boolean; draggable: true | undefined };
    /** The row whose name is being typed: it shows a `RenameField` in place of its text. */
    renamed: RowKey | undefined;
    setRenamed: (key: RowKey | undefined) => void;
    /** Where what is being dragged would go. */
    dropMark: DropMark | undefined;
}

/** Where a click has a use of its own. */
const EDITORS = 'input, select, textarea, label, a[href]';

/** The text of a drawn row, without the names of its glyphs. */
function drawnText(row: Element | null | undefined): string {
    if (!row) return '';
    const texts = document.createTreeWalker(row, NodeFilter.SHOW_TEXT);
    let text = '';
    while (texts.nextNode()) if (!texts.currentNode.parentElement!.closest('[aria-hidden="true"], [role="img"]')) text += texts.currentNode.nodeValue;
    return text;
}

const findSelected = ({ count, isSelected }: ChosenRowsOptions): number => {
    for (let index = 0; index < count; index++) if (isSelected(index)) return index;
    return -1;
};

const allSelected = ({ count, isSelected }: ChosenRowsOptions): number[] => range(0, count - 1).filter(isSelected);

/**
 * Many rows, of which the user chooses some: by pointer, by keys (arrows, Page Up and Down, Home, End, first letters),
 * with a menu, by dragging and with new names. Lists, trees and tables are made of this. A row that is selected
 * elsewhere comes into view.
 */
export function useChosenRows(options: ChosenRowsOptions): ChosenRows {
    const { count, keyAt, isSelected, select, selectAll, open, onContextMenu, dragging, rename } = options;
    const { rows, holder } = useVirtualRows(options);
    const prefix = useId();
    const [renamed, setRenamed] = useState<RowKey>();
    const typeAhead = useRef(new TypeAhead()).current;
    const area = useRef<HTMLElement | null>(null);
    /** The row chosen last here, and the one from which Shift selects. New: the owner has not selected it yet. */
    const chosen = useRef<{ index: number; from: number; key?: RowKey; isNew?: boolean }>({ index: -1, from: -1 }).current;

    const isThere = chosen.index >= 0 && chosen.index < count && keyAt(chosen.index) === chosen.key && isSelected(chosen.index);
    const current = isThere ? chosen.index : findSelected(options);
    const currentKey = current < 0 ? undefined : keyAt(current);
    const shown = useRef(options.revealAtStart ? undefined : currentKey);
    useLayoutEffect(() => {
        if (currentKey === shown.current) return;
        shown.current = currentKey;
        if (current !== -1 && !(chosen.isNew && currentKey === chosen.key)) rows.scrollTo(current);
        chosen.isNew = false;
    });

    const choose = (index: number, from = index) => Object.assign(chosen, { index, from, key: keyAt(index), isNew: true });
    const chooseOne = (index: number) => {
        choose(index);
        select!(index);
    };
    const chooseRange = (index: number, from: number) => {
        choose(index, from);
        selectAll!(range(from, index));
    };

    const onKeyDown = (event: KeyboardEvent) => {
        if (event.target !== event.currentTarget) return;
        if (takeKey(event) !== true) return;
        event.preventDefault();
        event.stopPropagation();
    };
    const takeKey = (event: KeyboardEvent): boolean | undefined => {
        const taken = options.onKey?.(event, current);
        if (taken !== undefined) return taken;
        if (selectAll && (event.ctrlKey || event.metaKey) && event.key.toLowerCase() === 'a') {
            selectAll(range(0, count - 1));
            return true;
        }
        if (event.ctrlKey || event.altKey || event.metaKey) return false;
        if (event.key === 'Enter' && current !== -1 && open) {
            open(current);
            return true;
        }
        if (event.key === 'F2' && current !== -1 && rename) {
            setRenamed(keyAt(current));
            return true;
        }
        if (!select) return false;
        const moved = rowForKey(event.key, current, count, rows.page);
        const text = (index: number) => options.textAt?.(index) ?? drawnText(area.current?.querySelector(`[data-row="${index}"]`));
        const index = moved ?? typeAhead.find(event.key, event.timeStamp, current, count, text);
        if (index === undefined) return false;
        if (moved !== undefined && event.shiftKey && selectAll && current !== -1) chooseRange(index, isThere ? chosen.from : current);
        else chooseOne(index);
        rows.scrollTo(index);
        return true;
    };

    const rowOf = (event: { target: EventTarget }): number => {
        const row = (event.target as Element).closest<HTMLElement>('[data-row]');
        return row && area.current?.contains(row) ? Number(row.dataset.row) : -1;
    };
    /** A handler that keeps the events of rows to itself. */
    const ofRow = (handler: ((index: number, event: MouseEvent) => void) | undefined) =>
        handler &&
        ((event: MouseEvent) => {
            const index = rowOf(event);
            if (index === -1) return;
            if (!(event.target as Element).closest(EDITORS)) event.preventDefault();
            event.stopPropagation();
            handler(index, event);
        });
    const click = (index: number, event: MouseEvent) => {
        if (selectAll && event.shiftKey) {
            const selected = rangeTo(index, allSelected(options));
            choose(index, selected[0] === index ? selected.at(-1) : selected[0]);
            selectAll(selected);
        } else if (selectAll && (event.ctrlKey || event.metaKey)) {
            choose(index);
            selectAll(range(0, count - 1).filter(each => isSelected(each) !== (each === index)));
        } else chooseOne(index);
    };
    const openMenu = (event: MouseEvent) => {
        const index = isFromKeyboard(event) ? current : rowOf(event);
        if (index === -1) return;
        if (select && !isSelected(index)) chooseOne(index);
        event.preventDefault();
        event.stopPropagation();
        onContextMenu!(index, event);
    };
    const { dropMark, dragProps } = useRowDragging({ dragging, count, rowOf });

    return {
        rows,
        holder,
        current,
        renamed,
        setRenamed,
        dropMark,
        areaProps: {
            ref: area,
            'aria-activedescendant': current === -1 ? undefined : `${prefix}${current}`,
            'aria-multiselectable': selectAll ? true : undefined,
            onKeyDown,
            onClick: ofRow(select && click),
            onDoubleClick: ofRow(open && (index => open(index))),
            onContextMenu: onContextMenu && openMenu,
            ...dragProps
        },
        rowProps: index => ({
            id: `${prefix}${index}`,
            'data-row': index,
            'aria-selected': isSelected(index),
            draggable: (dragging && (dragging.canDrag?.(index) ?? true) && renamed !== keyAt(index)) || undefined
        })
    };
}
