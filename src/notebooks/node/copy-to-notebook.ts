import { remapReferencedItemIds } from '../../history/common/item-references.ts';
import type { Store } from '../../platform/common/database/store.ts';
import type { ApplicationDatabase } from '../../platform/node/database/application-database.ts';
import { removeRows } from '../../platform/node/database/remove-rows.ts';
import { itemsStore, notebooksStore } from '../common/notebook-stores.ts';
import type { TargetNotebook } from '../common/notebooks-service.ts';
import type { ListedItem, Origin } from './items-of-store.ts';
import { copyItems } from './notebook-worker-services.ts';

/** What is written at once: others wait for so many bytes at most, or for one item. */
const STEP_SIZE = 256 << 10;
const STEP_ITEMS = 100;

/** An item without any bytes takes as much time as so many. */
const ITEM_SIZE = 2000;

interface Copying {
    origin: Origin;
    items: ListedItem[];
    notebook: TargetNotebook;
    /** The source in the notebook, by the owner of an item. */
    sourceOf(owner: string): string | null;
    /** Completes when the history has all of an item. */
    whenStored?(id: string): Promise<void>;
    onProgress(done: number, item: number): void;
}

interface Range {
    first: number;
    last: number;
}

/**
 * Copies items into a notebook and answers its id. Instruments go on recording meanwhile: each item is written by itself.
 * A new notebook is there when it is complete. If anything fails, nothing stays.
 */
export async function copyToNotebook(database: ApplicationDatabase, copying: Copying): Promise<string> {
    const { notebook, items } = copying;
    const { notebookId, ids } = await database.whenWritable(() =>
        database.atomically(() => ({
            notebookId: 'id' in notebook ? notebook.id : String(reserveIds(database, notebooksStore, 1)),
            ids: beginCopy(database, items.length)
        }))
    );
    try {
        await copyAll(database, copying, notebookId, ids);
        await database.whenWritable(() => database.atomically(() => finishCopy(database, notebook, notebookId, ids)));
        return notebookId;
    } catch (error) {
        await removeCopy(database, ids).catch(reason => console.error('What was copied into a notebook stays until the next start:', reason));
        throw error;
    }
}

/** Removes what the application was copying when it ended. */
export async function removeUnfinishedCopies(database: ApplicationDatabase): Promise<void> {
    const unfinished = database.connection.prepare('SELECT first, last FROM notebookCopies').all() as Range[];
    for (const ids of unfinished) await removeCopy(database, ids);
}

async function copyAll(database: ApplicationDatabase, { origin, items, sourceOf, whenStored, onProgress }: Copying, notebookId: string, ids: Range): Promise<void> {
    const table = database.table(itemsStore);
    const newIds = new Map<string, string>();
    const all = items.reduce((sum, { size }) => sum + size + ITEM_SIZE, 0);
    let done = 0;
    for (let start = 0; start < items.length; ) {
        const end = endOfStep(items, start);
        const step = items.slice(start, end);
        onProgress(done / all, start + 1);
        if (whenStored) await Promise.all(step.map(({ id }) => whenStored(id)));
        const prepare = ({ id, owner, chart }: ListedItem, index: number) => {
            const message = chart === undefined ? undefined : remapReferencedItemIds({ type: 'instrument/chart', message: chart }, newIds);
            const newId = String(ids.first + start + index);
            newIds.set(id, newId);
            return { id, newId, source: owner === null ? null : sourceOf(owner), message };
        };
        // Each item may be of another instrument: their sources wait for the disk once.
        const copies = await database.whenWritable(() => database.atomically(() => step.map(prepare)));
        await database.writeInWorker(() => copyItems({ origin, notebookId, items: copies }));
        table.announceCreated(copies.map(({ newId }) => newId));
        done += step.reduce((sum, { size }) => sum + size + ITEM_SIZE, 0);
        start = end;
    }
}

/** A large item goes alone. */
function endOfStep(items: ListedItem[], start: number): number {
    let end = start;
    for (let size = 0; end < items.length && end < start + STEP_ITEMS; end++) {
        size += items[end]!.size;
        if (size > STEP_SIZE) break;
    }
    return Math.max(end, start + 1);
}

/** Keeps ids for the copies, so that they are known before, and are found after a crash. */
function beginCopy(database: ApplicationDatabase, count: number): Range {
    const first = reserveIds(database, itemsStore, count);
    const last = first + count - 1;
    if (count) database.connection.prepare('INSERT INTO notebookCopies(first, last) VALUES (?, ?)').run(first, last);
    return { first, last };
}

function finishCopy(database: ApplicationDatabase, notebook: TargetNotebook, notebookId: string, { first, last }: Range): void {
    const table = database.table(notebooksStore);
    if ('name' in notebook) {
        const columns = table.store.format.toColumns({ name: notebook.name });
        columns[0] = notebookId;
        table.insert(columns);
    } else if (!table.findById(notebookId)) throw new Error('The notebook was deleted meanwhile');
    const { changes } = database.connection.prepare('DELETE FROM notebookCopies WHERE first = ?').run(first);
    if (changes === 0 && first <= last) throw new Error('Another program has removed what was copied');
}

async function removeCopy(database: ApplicationDatabase, { first, last }: Range): Promise<void> {
    const { connection } = database;
    const find = connection.prepare('SELECT id, CAST(oid AS TEXT) AS oid FROM "notebook/items" WHERE id BETWEEN ? AND ?');
    const rows = find.all(first, last) as { id: number; oid: string }[];
    await removeRows(database, itemsStore.storeName, rows.map(({ id }) => id));
    database.table(itemsStore).announceDeleted(rows.map(({ id, oid }) => ({ id: String(id), oid })));
    await database.whenWritable(() => connection.prepare('DELETE FROM notebookCopies WHERE first = ?').run(first));
}

/** Answers the first of so many ids in a row, which the table gives to nobody else. */
function reserveIds({ connection }: ApplicationDatabase, { storeName }: Store, count: number): number {
    const last = connection.prepare('SELECT seq FROM sqlite_sequence WHERE name = ?').pluck().get(storeName) as number | undefined;
    if (last === undefined) connection.prepare('INSERT INTO sqlite_sequence(name, seq) VALUES (?, ?)').run(storeName, count);
    else connection.prepare('UPDATE sqlite_sequence SET seq = ? WHERE name = ?').run(last + count, storeName);
    return (last ?? 0) + 1;
}
