/*
 * Draws the steps of a table list as a grid of text fields, of which only the rows near the
 * visible part need to be in the document. A field keeps its text to itself until it loses the
 * focus; then the text is parsed, checked and either stored through `setCell` and `editListData`
 * or refused. Enter and the arrow keys first take the text in this way and move on only if it was
 * accepted. The cells and the key handler share one mutable object that tells whether the last
 * entry was refused.
 */
import { observer } from 'mobx-react-lite';
import { type KeyboardEvent, type Ref, useImperativeHandle, useLayoutEffect, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { CURRENT_UNIT, TIME_UNIT_NO_CUSTOM_FORMAT, VOLTAGE_UNIT } from '../../../base/common/units.ts';
import { drawRows } from '../../../ui/browser/list/draw-rows.tsx';
import { useVirtualRows } from '../../../ui/browser/list/use-virtual-rows.ts';
import { TableSpace } from '../../../ui/browser/table/virtual-table.tsx';
import { undoStepOf } from '../../../ui/browser/undo-keys.ts';
import { LIST_COLUMNS, type ListColumn } from '../../common/list-data.ts';
import { editListData, type ListOwner } from '../model/edit-list.ts';
import type { TableList } from '../model/instrument-list.ts';
import { selectCell, selectedCell } from '../model/selected-cell.ts';
import { setCell } from './table-changes.ts';

const UNITS = { dwell: TIME_UNIT_NO_CUSTOM_FORMAT, voltage: VOLTAGE_UNIT, current: CURRENT_UNIT };
const TITLES = { dwell: 'Dwell', voltage: 'Voltage', current: 'Current' };

/** Of a row with its border, and of the header. */
const ROW = 27;

/**
 * Lets the surrounding view move the focus without knowing how rows are drawn.
 */
export interface TableHandle {
    /** Soon: what has just been changed has to be drawn first. */
    focusCell(index: number, column: ListColumn): void;
}

interface TableProps {
    owner: ListOwner;
    list: TableList;
    /** What is wrong with the last entry. */
    setError: (error: string | undefined) => void;
}

/** The steps of a list, each value in a field. The empty row at the end takes another step. */
export const Table = observer(function Table({ ref, owner, list, setError }: TableProps & { ref: Ref<TableHandle> }) {
    const { numPoints } = list;
    // One more row than there are points, unless the list is full. With 3 points and a maximum of
    // 100 there are 4 rows; with 100 points there are 100.
    const rows = numPoints < owner.instrument.listsMaxPointsProperty ? numPoints + 1 : numPoints;
    // The same object for the life of the table. `take` writes it while a field loses the focus
    // and `moveByKey` reads it right after, which state could not offer, as it changes only with
    // the next rendering.
    const lastEntry = useRef({ isRefused: false }).current;
    const table = useRef<HTMLTableElement>(null);
    const { rows: drawn, holder } = useVirtualRows({ count: rows, keyAt: index => index, rowHeight: ROW, coveredTop: () => ROW });
    const enterCell = (index: number, column: ListColumn) => {
        // The row may not be drawn yet when it is out of view. Scrolling inside `flushSync` puts
        // it into the document before the query below looks for its field.
        flushSync(() => drawn.scrollTo(index));
        const input = table.current?.querySelector<HTMLInputElement>(`[data-cell="${cellName(index, column)}"]`);
        input?.focus();
        input?.select();
    };
    // Has no dependency list, so the handle is renewed with each rendering and calls the latest
    // `enterCell`.
    useImperativeHandle(ref, () => ({ focusCell: (...cell) => void setTimeout(() => enterCell(...cell)) }));
    return (
        <table ref={table} className="list-table" aria-rowcount={rows + 1} onKeyDown={event => moveByKey(event, rows, () => !lastEntry.isRefused, enterCell)}>
            <thead>
                <tr>
                    <td />
                    {LIST_COLUMNS.map(key => (
                        <th key={key} scope="col">
                            {TITLES[key]}
                        </th>
                    ))}
                </tr>
            </thead>
            <tbody ref={holder}>
                {drawRows(
                    drawn,
                    index => (
                        <tr key={index} data-row={index} aria-rowindex={index + 2}>
                            <th scope="row">{index < numPoints ? index + 1 : ''}</th>
                            {LIST_COLUMNS.map(key => (
                                <Cell key={key} {...{ owner, list, setError, lastEntry, index }} column={key} value={list.data[key][index]} />
                            ))}
                        </tr>
                    ),
                    (height, key) => (
                        <TableSpace key={key} height={height} columnCount={LIST_COLUMNS.length + 1} />
                    )
                )}
            </tbody>
        </table>
    );
});

interface CellProps extends TableProps {
    index: number;
    column: ListColumn;
    value: number | undefined;
    lastEntry: { isRefused: boolean };
}

/**
 * One field of the grid. `value` is what the list holds, `shown` is that value formatted, and
 * `text` is what the user sees and types.
 */
const Cell = observer(function Cell({ owner, list, setError, index, column, value, lastEntry }: CellProps) {
    const input = useRef<HTMLInputElement>(null);
    const shown = value === undefined ? '' : UNITS[column].formatValue(value);
    const [text, setText] = useState(shown);
    // Follows changes from outside the field, such as an undo. As a layout effect it runs before
    // the browser paints, so the old text does not flash up.
    useLayoutEffect(() => setText(shown), [shown]);

    // Takes the typed text when the field loses the focus. If the field is still the active
    // element, it was the window that lost the focus, and the unfinished text stays.
    const take = () => {
        // Another window is in front for a while.
        if (document.activeElement === input.current) return;
        // There are three outcomes: `undefined` for an empty field, `null` for text that cannot be
        // parsed, and otherwise a number.
        const typed = text.trim() === '' ? undefined : UNITS[column].parseValue(text);
        // The text is compared as well as the number: formatting may shorten a value, and parsing
        // it again would then change the list although nobody typed.
        const isSame = text === shown || typed === value;
        // Only the last value of a column can be taken away.
        const isGap = index < list.data[column].length - 1;
        // Files and instruments know no infinite values.
        const isUnfit = typed === undefined ? isGap : typed === null || !isFinite(typed) || (column === 'dwell' && typed <= 0);
        // An unchanged field is not refused. In a column of 3 values, emptying index 0 or 1 is
        // refused because it would leave a gap, while emptying index 2 is accepted.
        lastEntry.isRefused = !isSame && isUnfit;
        if (lastEntry.isRefused) {
            // Waits until the focus has finished moving, then brings it back. Focusing makes the
            // other cell lose the focus, and its own `take` clears the error, so the error is set
            // after that.
            return void setTimeout(() => {
                input.current?.focus();
                // The cell that had the focus meanwhile has nothing to complain about.
                setError('Invalid value');
            });
        }
        setError(undefined);
        // Needed when the typed text means the value already stored: `shown` then stays the same
        // and the effect above does not run. After a real change the effect brings in the new
        // text.
        setText(shown);
        // `null` does not get as far as `setCell`: it was refused above, or the text is unchanged
        // and there is no change at all.
        const change = isSame ? undefined : setCell(list.data, { index, key: column }, typed ?? undefined);
        if (change) editListData(owner, list, change);
    };
    const isSelected = selectedCell.index === index && selectedCell.key === column;
    return (
        <td data-selected={isSelected || undefined}>
            <input
                ref={input}
                data-cell={cellName(index, column)}
                aria-label={`${TITLES[column]} ${index + 1}`}
                value={text}
                onChange={event => setText(event.target.value)}
                onFocus={() => selectCell(index, column)}
                onBlur={take}
                onKeyDown={event => {
                    // A field has an undo of its own, but nothing was typed yet.
                    const step = text === shown && undoStepOf(event);
                    // Other keys, among them Enter and the arrows, go on to the handler of the
                    // table.
                    if (event.key !== 'Escape' && !step) return;
                    event.preventDefault();
                    event.stopPropagation();
                    if (step) return owner.undoManager[step]();
                    setText(shown);
                    setError(undefined);
                }}
            />
        </td>
    );
});

/**
 * Written into `data-cell`, used to find a field and split again in `moveByKey`, so the three have
 * to agree on this form.
 */
const cellName = (index: number, column: ListColumn): string => `${index}/${column}`;

/** Enter and the arrow keys go through the cells, and round at the ends. */
function moveByKey(event: KeyboardEvent<HTMLTableElement>, rows: number, isTaken: () => boolean, enterCell: TableHandle['focusCell']): void {
    const input = event.target as HTMLInputElement;
    const steps = stepsOf(event, input);
    if (steps === undefined) return;
    event.preventDefault();
    const [row, column] = input.dataset['cell']!.split('/') as [string, ListColumn];
    const cells = rows * LIST_COLUMNS.length;
    // Cells are numbered row by row. Adding `cells` keeps the number from being negative, as `%`
    // keeps the sign. In 4 rows of 3 columns, ArrowUp in the first cell gives (0 - 3 + 12) % 12 =
    // 9, which is the first column of the last row.
    const next = (Number(row) * LIST_COLUMNS.length + LIST_COLUMNS.indexOf(column) + steps + cells) % cells;
    // Its text is taken first, and drawn at once: the next key belongs to the next cell, however soon it comes.
    flushSync(() => input.blur());
    // The blur above has already run `take`, so the flag belongs to this entry. After a refusal
    // the focus stays with `take`, which returns it to the same field.
    if (isTaken()) enterCell(Math.floor(next / LIST_COLUMNS.length), LIST_COLUMNS[next % LIST_COLUMNS.length]!);
}

/**
 * Gives the number of cells to move, or `undefined` where the key keeps its usual meaning in the
 * field.
 */
function stepsOf({ key, shiftKey, ctrlKey, altKey, metaKey }: KeyboardEvent, { selectionStart, selectionEnd, value }: HTMLInputElement): number | undefined {
    if (key === 'Enter') return 1;
    if (shiftKey || ctrlKey) return undefined;
    const isFar = altKey || metaKey;
    // True after `enterCell`, which selects the text, and also in an empty field. Left and right
    // then change cells at once; otherwise they do so when the caret is at that end of the text.
    const isAllSelected = selectionStart === 0 && selectionEnd === value.length;
    switch (key) {
        case 'ArrowUp':
            return -LIST_COLUMNS.length;
        case 'ArrowDown':
            return LIST_COLUMNS.length;
        case 'ArrowLeft':
            return isFar || isAllSelected || selectionEnd === 0 ? -1 : undefined;
        case 'ArrowRight':
            return isFar || isAllSelected || selectionStart === value.length ? 1 : undefined;
        default:
            return undefined;
    }
}
