/*
 * Checks the table changes against one small table whose columns differ in length. Each case holds
 * the result of a change and the columns expected from it, or `undefined` where the change has no
 * effect. The results are computed while the case list is built, before any test runs.
 */
import { expect, test } from 'vitest';
import type { ListColumn, TableData } from '../../common/list-data.ts';
import { clearColumnFromCursorDown, deleteAll, deleteAllFromCursorDown, deleteRow, insertRowAbove, insertRowBelow, setCell } from './table-changes.ts';

/**
 * Shared by nearly all cases, so a change that modified its input would spoil the cases after it.
 * The rows have the indexes 0 to 2, and index 3 stands for the empty row at the end.
 */
const data: TableData = { dwell: [1, 2, 3], voltage: [5], current: [7, 8] };
const at = (index: number, key: ListColumn = 'dwell') => ({ index, key });

// Filling cells above: voltage has one value, so setting index 3 to 6 leaves 3 - 1 = 2 cells
// missing. They get 6 as well, which gives 5, 6, 6, 6.
test.each<[string, Partial<TableData> | undefined, Partial<TableData> | undefined]>([
    ['a row is inserted above', insertRowAbove(data, at(1)), { dwell: [1, 2, 2, 3], voltage: [5], current: [7, 8, 8] }],
    ['a row is inserted below', insertRowBelow(data, at(0)), { dwell: [1, 1, 2, 3], voltage: [5, 5], current: [7, 7, 8] }],
    ['the empty row is not copied', insertRowBelow(data, at(3)), undefined],
    ['a row is deleted', deleteRow(data, at(0)), { dwell: [2, 3], voltage: [], current: [8] }],
    ['a column is cut off', clearColumnFromCursorDown(data, at(1, 'current')), { current: [7] }],
    ['a column that ends before has nothing to cut off', clearColumnFromCursorDown(data, at(1, 'voltage')), undefined],
    ['all columns are cut off', deleteAllFromCursorDown(data, at(1)), { dwell: [1], voltage: [5], current: [7] }],
    ['all is deleted', deleteAll(data, at(2)), { dwell: [], voltage: [], current: [] }],
    ['nothing is deleted from nothing', deleteAll({ dwell: [], voltage: [], current: [] }, at(0)), undefined],
    ['a value is changed', setCell(data, at(1), 9), { dwell: [1, 9, 3] }],
    ['cells above without a value get the new one too', setCell(data, at(3, 'voltage'), 6), { voltage: [5, 6, 6, 6] }],
    ['the last value is taken away', setCell(data, at(1, 'current'), undefined), { current: [7] }],
    ['the same value is no change', setCell(data, at(1, 'current'), 8), undefined]
])('%s', (_, changed, expected) => expect(changed).toEqual(expected));
