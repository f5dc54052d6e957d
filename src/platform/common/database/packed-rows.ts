import type { RowValues } from './row-format.ts';

/**
 * Many rows on their way between processes: a list for each column, the ids first. A column that has the same value in
 * every row holds it once. That takes half the time of a list for each row, to write, send and read.
 */
export type PackedRows = [ids: string[], ...columns: unknown[][]];

export function packRows(rows: RowValues[]): PackedRows {
    const first = rows[0] ?? [''];
    return first.map((value, place) => {
        const isSame = place > 0 && rows.every(row => row[place] === value);
        return isSame ? [value] : rows.map(row => row[place]);
    }) as PackedRows;
}

export function unpackRows(packed: PackedRows): RowValues[] {
    const isSame = packed.map(column => column.length === 1);
    return packed[0].map((_, row) => packed.map((column, place) => column[isSame[place] ? 0 : row]) as RowValues);
}
