/*
 * Checks the caps that limitTable puts on rows, columns and page buttons, and the fixed height of
 * long tables.
 */
import { expect, test } from 'vitest';
import { limitTable } from './limit-table.ts';

/**
 * One row of 400 cells, wider than the usual 300 columns, so the cap rises to 400 and no held cell
 * is cut off.
 */
const wide = [Array<number>(400).fill(1)];

test.each([
    ['that is small stays as it is', { data: [{ a: 1 }], height: 900, spreadsheetRows: 20 }, { data: [{ a: 1 }], height: 900, spreadsheetRows: 20 }],
    ['has no more than a window can hold', { paginationButtonCount: 1e9, spreadsheetColumns: 1e9 }, { paginationButtonCount: 100, spreadsheetColumns: 300 }],
    ['shows all that it holds', { spreadsheetSheets: [{ columns: 1e9, data: wide }] }, { spreadsheetSheets: [{ columns: 400, data: wide }] }],
    ['with many rows has a height', { spreadsheetRows: 1e9, height: '200px' }, { spreadsheetRows: 100_000, height: 200, renderVertical: 'virtual' }]
])('a table %s', (_, options, expected) => expect(limitTable(options)).toEqual(expected));
