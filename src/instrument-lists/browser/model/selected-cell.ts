import { observable, runInAction } from 'mobx';
import { countPoints, type ListColumn, type TableData } from '../../common/list-data.ts';

/** The cell of a table in which the user works. It stays when he goes on to another list. */
export const selectedCell = observable<{ index: number; key: ListColumn }>({ index: 0, key: 'dwell' });

export const selectCell = (index: number, key: ListColumn = selectedCell.key): void => runInAction(() => void Object.assign(selectedCell, { index, key }));

/** When a row begins and ends. The empty row after the last one has a time too. */
export function findRowSpan({ dwell }: TableData, row: number): { from: number; to: number } {
    let from = 0;
    for (let i = 0; i < row; i++) from += dwell[i] ?? dwell.at(-1) ?? 0;
    return { from, to: from + (dwell[row] ?? dwell.at(-1) ?? 0) };
}

/** The row in which a time lies. */
export function findRowAt(table: TableData, time: number): number | undefined {
    const count = countPoints(table);
    let end = 0;
    for (let row = 0; row < count; row++) {
        end += table.dwell[row] ?? table.dwell.at(-1)!;
        if (time < end) return row;
    }
    return undefined;
}
