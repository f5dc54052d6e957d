import type Database from 'better-sqlite3';
import { getReferencedItemIds } from '../../../history/common/item-references.ts';
import { findUnfinishedTransfers } from '../../../history/node/end-transfers.ts';
import { columnsOf } from './copy-history.ts';

/** How long the history is held for one step, in milliseconds. */
const SLICE = 50;

export interface Removal {
    /** So many of the ids have had their turn. */
    done: number;
    removed: number[];
}

/** Removes rows, for a moment, that the database attached as `archive` has too, without any difference. */
export function removeSameRows(database: Database.Database, ids: number[]): Removal {
    // The bytes come last: they are read only when all else is the same.
    const columns = columnsOf(database, 'main', 'activityLog').sort((a, b) => Number(a === '"data"') - Number(b === '"data"'));
    const isSame = columns.map(column => `copy.${column} IS activityLog.${column}`).join(' AND ');
    const remove = database.prepare(`DELETE FROM main.activityLog WHERE id = ? AND EXISTS (SELECT 1 FROM archive.activityLog copy WHERE ${isSame})`);
    const removed: number[] = [];
    let done = 0;
    database.transaction(() => {
        const end = performance.now() + SLICE;
        do {
            const id = ids[done++]!;
            if (remove.run(id).changes > 0) removed.push(id);
        } while (done < ids.length && performance.now() < end);
    })();
    return { done, removed };
}

/** The items that charts show, also those in the trash, and files that may still be on their way. */
export function findNeeded(database: Database.Database): number[] {
    const charts = database.prepare<[], { type: string; message: string }>("SELECT type, message FROM activityLog WHERE type = 'instrument/chart'");
    const shown = charts.all().flatMap(getReferencedItemIds).map(Number);
    return [...shown, ...findUnfinishedTransfers(database).map(({ id }) => id)];
}
