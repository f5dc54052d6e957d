import { countPoints, LIST_COLUMNS, type ListColumn, type TableData } from '../../common/list-data.ts';

// What the user can do with the steps of a table. Each gives other data, or nothing where it has no effect.

interface Cell {
    index: number;
    key: ListColumn;
}

type Change = (data: TableData, cell: Cell) => Partial<TableData> | undefined;

const inEachColumn = (data: TableData, change: (column: number[]) => number[]): TableData => ({
    dwell: change(data.dwell),
    voltage: change(data.voltage),
    current: change(data.current)
});

/** A copy of the selected row beside it. Columns that end before it stay as they are. */
const insertRow =
    (distance: 0 | 1): Change =>
    (data, { index }) => {
        if (index >= countPoints(data)) return undefined;
        return inEachColumn(data, column => (index < column.length ? column.toSpliced(index + distance, 0, column[index]!) : column));
    };

export const insertRowAbove = insertRow(0);
export const insertRowBelow = insertRow(1);

export const deleteRow: Change = (data, { index }) => (index < countPoints(data) ? inEachColumn(data, column => column.toSpliced(index, 1)) : undefined);

export const clearColumnFromCursorDown: Change = (data, { index, key }) => (index < data[key].length ? { [key]: data[key].slice(0, index) } : undefined);

export const deleteAllFromCursorDown: Change = (data, { index }) => (index < countPoints(data) ? inEachColumn(data, column => column.slice(0, index)) : undefined);

export const deleteAll: Change = data => (LIST_COLUMNS.some(key => data[key].length > 0) ? { dwell: [], voltage: [], current: [] } : undefined);

/** Without a value, the cell is emptied: that is possible only at the end of a column. Cells above without a value get this one. */
export function setCell(data: TableData, { index, key }: Cell, value: number | undefined): Partial<TableData> | undefined {
    const column = data[key];
    if (column[index] === value) return undefined;
    if (value === undefined) return index === column.length - 1 ? { [key]: column.slice(0, index) } : undefined;
    const missing = new Array<number>(Math.max(0, index - column.length)).fill(value);
    return { [key]: index < column.length ? column.with(index, value) : [...column, ...missing, value] };
}
