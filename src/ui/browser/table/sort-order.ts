export interface SortOrderEntry {
    columnName: string;
    asc: boolean;
}

export interface SortableColumn {
    name: string;
    sortEnabled?: boolean | undefined;
}

export const isSortOrder = (value: unknown): value is SortOrderEntry[] =>
    Array.isArray(value) && value.every(entry => typeof entry?.columnName === 'string' && typeof entry.asc === 'boolean');

/** The default column first, then every other one that can sort, all ascending. */
export const defaultSortOrder = (columns: readonly SortableColumn[], first: string | undefined): SortOrderEntry[] => [
    ...(first === undefined ? [] : [{ columnName: first, asc: true }]),
    ...columns.filter(column => column.sortEnabled && column.name !== first).map(column => ({ columnName: column.name, asc: true }))
];

/** The first entry whose column the table has. Tables that share an order need not have the same columns. */
export const firstSorting = (order: readonly SortOrderEntry[], columns: readonly SortableColumn[]): SortOrderEntry | undefined =>
    order.find(entry => columns.some(column => column.name === entry.columnName));

/** The order after a click on a column's header: the first one turns round, another one comes to the front. */
export function sortBy(order: readonly SortOrderEntry[], columns: readonly SortableColumn[], columnName: string): SortOrderEntry[] {
    const entry = order.find(each => each.columnName === columnName);
    if (!entry) return [...order];
    if (entry === firstSorting(order, columns)) return order.map(each => (each === entry ? { columnName, asc: !entry.asc } : each));
    return [entry, ...order.filter(each => each !== entry)];
}

type Value = string | number | boolean | bigint | Date | undefined;

const sortValue = (value: unknown): Value => (typeof value === 'string' ? value.toLocaleLowerCase() : ((value ?? undefined) as Value));

/** Values that cannot be ordered against each other, such as a missing one, count as equal. */
const compare = (a: Value, b: Value): number => (typeof a !== typeof b ? 0 : a! < b! ? -1 : a! > b! ? 1 : 0);

/**
 * The order of the rows of one table. While neither the values that count nor the order have changed, it doesn't sort
 * again, nor does it copy the rows: a table is drawn at each step of its selection.
 */
export class RowSorter {
    private by = '';
    /** Per entry of the order the values of all rows, as they were given. */
    private values: unknown[][] = [];
    /** For each place the index of its row among the given ones, and the reverse. */
    private rowAt: readonly number[] = [];
    private placeOf = new Uint32Array();

    /** Takes the rows in this order; those equal under every entry keep their places. */
    sort(rows: readonly object[], order: readonly SortOrderEntry[], columns: readonly SortableColumn[]): void {
        const entries = order.filter(entry => columns.some(column => column.name === entry.columnName));
        const by = JSON.stringify(entries);
        if (by === this.by && rows.length === this.rowAt.length && this.holds(entries, rows)) return;
        this.by = by;
        this.values = entries.map(({ columnName }) => rows.map(row => (row as Record<string, unknown>)[columnName]));
        this.rowAt = sortPlaces(this.values, entries, rows.length);
        this.placeOf = new Uint32Array(rows.length);
        this.rowAt.forEach((row, place) => (this.placeOf[row] = place));
    }

    /** The index of the row that stands at a place. */
    at(place: number): number {
        return this.rowAt[place];
    }

    /** Where a row stands; -1 for none. */
    find(row: number): number {
        return row === -1 ? -1 : this.placeOf[row];
    }

    /** Whether every value that counts is as it was. Runs at each drawing of the table, over all of its rows. */
    private holds(entries: readonly SortOrderEntry[], rows: readonly object[]): boolean {
        for (let at = 0; at < entries.length; at++) {
            const { columnName } = entries[at];
            const values = this.values[at];
            for (let index = 0; index < rows.length; index++) if ((rows[index] as Record<string, unknown>)[columnName] !== values[index]) return false;
        }
        return true;
    }
}

function sortPlaces(given: readonly unknown[][], entries: readonly SortOrderEntry[], count: number): number[] {
    const values = given.map(column => column.map(sortValue));
    const places = Array.from({ length: count }, (_, index) => index);
    return places.sort((a, b) => {
        for (let at = 0; at < entries.length; at++) {
            const difference = compare(values[at][a], values[at][b]);
            if (difference !== 0) return entries[at].asc ? difference : -difference;
        }
        return a - b;
    });
}
