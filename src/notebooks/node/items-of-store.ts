import type Database from 'better-sqlite3';
import * as v from 'valibot';
import { activityLogStore } from '../../history/common/activity-log-store.ts';
import { getReferencedItemIds } from '../../history/common/item-references.ts';
import { historyStore } from '../../history/node/read-history.ts';
import { endTransfer } from '../../instrument/common/files/file-state.ts';

/** Where items are copied from: a table of the application database, or of another file with that table. */
export const originSchema = v.object({ storeName: v.string(), filePath: v.optional(v.string()) });

export type Origin = v.InferOutput<typeof originSchema>;

/** What must be known of an item before it is copied. */
export interface ListedItem {
    id: string;
    /** The instrument or, in a notebook, the source. */
    owner: string | null;
    /** Of its message and its bytes. */
    size: number;
    /** The message of a chart, which names other items. */
    chart?: string;
}

/** Lists the items with these ids, and before them all that their charts refer to, each once. Without ids: all items. What is gone is left out. */
export function listItems(database: Database.Database, origin: Origin, ids: string[] | null): ListedItem[] {
    const { storeName } = historyStore(origin.storeName);
    const owner = storeName === activityLogStore.storeName ? 'oid' : 'sid';
    const find = database.prepare(
        `SELECT CAST(id AS TEXT) AS id, CAST(${owner} AS TEXT) AS owner, octet_length(message) + coalesce(octet_length(data), 0) AS size,
         CASE WHEN type = 'instrument/chart' THEN message END AS chart FROM "${storeName}" WHERE id = ?`
    );
    const read = (id: string): ListedItem[] => {
        const row = find.get(id) as (Omit<ListedItem, 'chart'> & { chart: string | null }) | undefined;
        if (!row) return [];
        const { chart, ...item } = row;
        return [chart === null ? item : { ...item, chart }];
    };
    const chosen = (ids ?? (database.prepare(`SELECT CAST(id AS TEXT) FROM "${storeName}" ORDER BY id`).pluck().all() as string[])).flatMap(read);
    if (!ids) return chosen;
    const referred = chosen.flatMap(({ chart }) => (chart === undefined ? [] : getReferencedItemIds({ type: 'instrument/chart', message: chart })));
    return [...new Map([...referred.flatMap(read), ...chosen].map(item => [item.id, item])).values()];
}

/** The message for a copy of an item: nobody will go on with a transfer there. */
export function endCopiedTransfer(type: string, message: string): string {
    return /^instrument\/(file-|plotter)/.test(type) ? endTransfer(message, 'The file was not complete when it was copied') : message;
}
