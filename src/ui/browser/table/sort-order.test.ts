/*
 * Checks the functions that build and change a sort order, and the RowSorter that ranks rows by
 * one. Orders are written as short texts, which `order` turns into entries, and `sorted` reads a
 * ranking back as a list of rows to compare. The last test keeps one sorter through several calls,
 * since its subject is what the sorter remembers.
 */
import { describe, expect, test } from 'vitest';
import { defaultSortOrder, firstSorting, RowSorter, sortBy, type SortOrderEntry } from './sort-order.ts';

const column = (name: string, sortEnabled = true) => ({ name, sortEnabled });
/**
 * A leading minus means descending: 'name -color' gives name ascending, then color descending.
 * Only the first hyphen is removed, so column names here must not contain one.
 */
const order = (text: string): SortOrderEntry[] =>
    text.split(' ').map(entry => ({ columnName: entry.replace('-', ''), asc: !entry.startsWith('-') }));
const columns = [column('color'), column('name'), column('group'), column('action', false)];

/**
 * The sorter leaves the given array as it is and only tells which index stands at a place, so the
 * sorted list is put together through `at`.
 */
function sorted<Row extends object>(sorter: RowSorter, rows: Row[], ...by: [SortOrderEntry[], typeof columns]): Row[] {
    sorter.sort(rows, ...by);
    return rows.map((_, place) => rows[sorter.at(place)]!);
}

describe('sort order of a table', () => {
    test('starts with the default column and holds every one that can sort', () => {
        expect(defaultSortOrder(columns, 'name')).toEqual(order('name color group'));
    });

    test.each([
        ['the first sorting column turns round', 'name color', 'name', '-name color'],
        ['another column comes first with the direction it had', 'name -color group', 'color', '-color name group'],
        ['a column without an entry changes nothing', 'name color', 'group', 'name color'],
        ['the first column that this table has turns round, though another stands before it', 'other name color', 'name', 'other -name color']
    ])('%s', (_, before, clicked, after) => expect(sortBy(order(before), columns, clicked)).toEqual(order(after)));

    test('the marker stands at the first column that the table has', () => {
        expect(firstSorting(order('other -name'), columns)).toEqual({ columnName: 'name', asc: false });
    });

    test.each([
        ['letter case does not count and equal rows keep their places', 'name', ['b', 'A', 'a'], ['A', 'a', 'b']],
        ['descending puts the larger first', '-name', [2, 10, 1], [10, 2, 1]],
        ['false stands before true', 'name', [true, false], [false, true]],
        ['a missing value equals every other', 'name', [1, null], [1, null]],
        ['a text equals every number', 'name', ['10', 5], ['10', 5]]
    ])('%s', (_, by, values, expected) => {
        const rows = values.map((name, id) => ({ id, name }));
        expect(sorted(new RowSorter(), rows, order(by), columns).map(row => row.name)).toEqual(expected);
    });

    test('the next column decides between equal rows', () => {
        const rows = [{ name: 'x', color: 2 }, { name: 'X', color: 1 }, { name: 'a', color: 3 }];
        // No column is called missing, so that entry is dropped. The name puts a before x and X,
        // which are equal without letter case; color then puts 1 before 2.
        expect(sorted(new RowSorter(), rows, order('missing name color'), columns).map(row => row.color)).toEqual([3, 1, 2]);
    });

    test('a changed value sorts anew, others do not count', () => {
        const sorter = new RowSorter();
        const names = (rows: { id: number; name: string }[]) => sorted(sorter, rows, order('name'), [column('name')]).map(row => row.id);
        expect(names([{ id: 1, name: 'b' }, { id: 2, name: 'a' }])).toEqual([2, 1]);
        // The ids are new but the names are as before, so the places from the first call still
        // hold: index 1, then 0.
        expect(names([{ id: 3, name: 'b' }, { id: 4, name: 'a' }])).toEqual([4, 3]);
        expect(names([{ id: 1, name: 'b' }, { id: 2, name: 'c' }])).toEqual([1, 2]);
    });
});
