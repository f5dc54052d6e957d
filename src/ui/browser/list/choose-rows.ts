import { type KeyboardEvent, type MouseEvent, type RefCallback, type RefObject, useId, useLayoutEffect, useRef, useState } from 'react';
import { isCommandHeld } from '../keys-and-buttons.ts';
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

/**
 * Many rows, of which the user chooses some: by pointer, by keys (arrows, Page Up and Down, Home, End, first letters),
 * with a menu, by dragging and with new names. Lists, trees and tables are made of this. A row that is selected
 * elsewhere comes into view.
 */
export function useChosenRows(options: ChosenRowsOptions): ChosenRows {
    const { count, keyAt, isSelected, dragging } = options;
    const { rows, holder } = useVirtualRows(options);
    const prefix = useId();
    const [renamed, setRenamed] = useState<RowKey>();
    const area = useRef<HTMLElement>(null);
    const selection = useSelection(options, rows);
    const { current } = selection;
    const onKeyDown = useRowKeys({ options, rows, selection, area, rename: index => setRenamed(keyAt(index)) });
    const rowOf = ({ target }: { target: EventTarget }): number => {
        const row = (target as Element).closest<HTMLElement>('[data-row]');
        return row && area.current?.contains(row) ? Number(row.dataset.row) : -1;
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
            'aria-multiselectable': options.selectAll ? true : undefined,
            onKeyDown,
            ...pointerHandlers(options, selection, rowOf),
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

interface Selection {
    /** The row that keys start from, -1 for none. */
    current: number;
    /** Makes the row the only selected one. */
    one: (index: number) => void;
    /** Selects the rows up to this one from where the last selection began. */
    upTo: (index: number) => void;
    /** As a click with Shift does. */
    stretch: (index: number) => void;
    /** Adds the row to the selected ones, or takes it away. */
    toggle: (index: number) => void;
    all: () => void;
}

const allRows = (count: number): number[] => Array.from({ length: count }, (_, index) => index);

function firstSelected({ count, isSelected }: ChosenRowsOptions): number {
    for (let index = 0; index < count; index++) if (isSelected(index)) return index;
    return -1;
}

function useSelection(options: ChosenRowsOptions, rows: RowWindow): Selection {
    const { count, keyAt, isSelected, select, selectAll } = options;
    /** The row chosen last here, and the one from which Shift selects. New: the owner has not selected it yet. */
    const chosen = useRef<{ index: number; from: number; key?: RowKey; isNew?: boolean }>({ index: -1, from: -1 }).current;
    const isThere = chosen.index >= 0 && chosen.index < count && keyAt(chosen.index) === chosen.key && isSelected(chosen.index);
    const current = isThere ? chosen.index : firstSelected(options);
    const currentKey = current < 0 ? undefined : keyAt(current);

    const shown = useRef(options.revealAtStart ? undefined : currentKey);
    useLayoutEffect(() => {
        if (currentKey === shown.current) return;
        shown.current = currentKey;
        if (current !== -1 && !(chosen.isNew && currentKey === chosen.key)) rows.scrollTo(current);
        chosen.isNew = false;
    });

    const choose = (index: number, from = index) => Object.assign(chosen, { index, from, key: keyAt(index), isNew: true });
    return {
        current,
        one(index) {
            choose(index);
            select?.(index);
        },
        upTo(index) {
            const from = isThere ? chosen.from : current;
            choose(index, from);
            selectAll?.(range(from, index));
        },
        stretch(index) {
            const selected = rangeTo(index, allRows(count).filter(isSelected));
            choose(index, selected[0] === index ? selected.at(-1) : selected[0]);
            selectAll?.(selected);
        },
        toggle(index) {
            choose(index);
            selectAll?.(allRows(count).filter(each => isSelected(each) !== (each === index)));
        },
        all: () => selectAll?.(allRows(count))
    };
}

interface RowKeysOptions {
    options: ChosenRowsOptions;
    rows: RowWindow;
    selection: Selection;
    area: RefObject<HTMLElement | null>;
    rename: (index: number) => void;
}

/** Keys count only while the rows themselves have the focus, not what stands in them. */
function useRowKeys({ options, rows, selection, area, rename }: RowKeysOptions) {
    const typeAhead = useRef(new TypeAhead()).current;
    const { count, select, selectAll, open } = options;
    const { current } = selection;
    const textAt = (index: number) => options.textAt?.(index) ?? drawnText(area.current?.querySelector(`[data-row="${index}"]`));
    const take = (event: KeyboardEvent): boolean => {
        const taken = options.onKey?.(event, current);
        if (taken !== undefined) return taken;
        const { key, shiftKey } = event;
        if (selectAll && isCommandHeld(event) && key.toLowerCase() === 'a') selection.all();
        else if (event.ctrlKey || event.altKey || event.metaKey) return false;
        else if (key === 'Enter' && current !== -1 && open) open(current);
        else if (key === 'F2' && current !== -1 && options.rename) rename(current);
        else {
            const moved = select && rowForKey(key, current, count, rows.page);
            const next = moved ?? (select && typeAhead.find(key, event.timeStamp, current, count, textAt));
            if (next === undefined) return false;
            if (moved !== undefined && shiftKey && selectAll && current !== -1) selection.upTo(next);
            else selection.one(next);
            rows.scrollTo(next);
        }
        return true;
    };
    return (event: KeyboardEvent) => {
        if (event.target !== event.currentTarget || !take(event)) return;
        event.preventDefault();
        event.stopPropagation();
    };
}

/** The text of a drawn row, without the names of its glyphs. */
function drawnText(row: Element | null | undefined): string {
    if (!row) return '';
    const texts = document.createTreeWalker(row, NodeFilter.SHOW_TEXT);
    let text = '';
    while (texts.nextNode()) if (!texts.currentNode.parentElement!.closest('[aria-hidden="true"], [role="img"]')) text += texts.currentNode.nodeValue;
    return text;
}

/** Where a click has a use of its own. */
const EDITORS = 'input, select, textarea, label, a[href]';

/** They stand on the element that holds the rows, and keep the events of rows to themselves. */
function pointerHandlers(options: ChosenRowsOptions, selection: Selection, rowOf: (event: MouseEvent) => number) {
    const { select, selectAll, open, onContextMenu, isSelected } = options;
    const ofRow = (handler: ((index: number, event: MouseEvent) => void) | undefined) =>
        handler &&
        ((event: MouseEvent) => {
            const index = isFromKeyboard(event) && event.type === 'contextmenu' ? selection.current : rowOf(event);
            if (index === -1) return;
            if (!(event.target as Element).closest(EDITORS)) event.preventDefault();
            event.stopPropagation();
            handler(index, event);
        });
    return {
        onClick: ofRow(
            select &&
                ((index, event) => {
                    if (selectAll && event.shiftKey) selection.stretch(index);
                    else if (selectAll && isCommandHeld(event)) selection.toggle(index);
                    else selection.one(index);
                })
        ),
        onDoubleClick: ofRow(open && (index => open(index))),
        onContextMenu: ofRow(
            onContextMenu &&
                ((index, event) => {
                    if (!isSelected(index)) selection.one(index);
                    onContextMenu(index, event);
                })
        )
    };
}
