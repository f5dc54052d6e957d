/*
 * Answers what pages ask of the stores: to write, undo, redo, find a row or run a service. A
 * labelled write that only trashes or restores rows of one store goes to `database.move`. Other
 * writes wait until the database is writable and then run in order, inside one transaction if they
 * have a label. The ids that inserts give are collected on the way, so that later writes of the
 * same call can name the new rows, and go back to the page at the end.
 */
import { type PackedRows, unpackRows } from '../../common/database/packed-rows.ts';
import { replaceStandIns, storesService, type StoreWrite } from '../../common/database/stores-service.ts';
import type { Pages } from '../messages/pages.ts';
import type { ApplicationDatabase } from './application-database.ts';
import type { Move } from './move-rows.ts';

/** Lets pages read and write the stores that the main process knows. */
export function serveStores(pages: Pages, database: ApplicationDatabase, runService: (name: string, input: unknown) => Promise<unknown>): void {
    pages.serve(storesService, {
        write: (_page, label, marker, writes) => {
            // Without a label, a delete in the table is for good and not to the trash, so it can't
            // be a move.
            const move = label === null ? undefined : findMove(database, writes);
            if (move) return Promise.resolve(database.move(label!, move)).then(() => []);
            return database.whenWritable(() => {
                const run = () => runWrites(database, marker, writes);
                return label === null ? run() : database.transaction(label, run);
            });
        },
        undo: () => database.undoManager.undo(),
        redo: () => database.undoManager.redo(),
        find: (_page, storeName, column, value) => database.attempt(() => database.tableNamed(storeName).findValues(column, value) ?? null),
        runService: (_page, name, input) => runService(name, input)
    });
}

/** Where that is all that is written. */
function findMove(database: ApplicationDatabase, [write, ...others]: StoreWrite[]): Move | undefined {
    // An empty list ends here too: `write?.[0]` is then undefined, which differs from both names.
    if (others.length > 0 || (write?.[0] !== 'deleteAll' && write?.[0] !== 'undeleteAll')) return undefined;
    const [op, storeName, ids] = write;
    return { table: database.tableNamed(storeName), ids, isTrashed: op === 'deleteAll' };
}

function runWrites(database: ApplicationDatabase, marker: string, writes: StoreWrite[]): string[] {
    const ids: string[] = [];
    // Sees `ids` as it stands at that moment, so a write can only name rows that writes before it
    // have made.
    const withId = (value: unknown) => (typeof value === 'string' ? replaceStandIns(value, marker, ids) : value);
    const withIds = (record: object) => Object.fromEntries(Object.entries(record).map(([name, value]) => [name, withId(value)]));

    for (const [op, storeName, content, options] of writes) {
        const table = database.tableNamed(storeName);
        // The first place is the id: whatever the page sent there gives way to null, and the row
        // is numbered on insert.
        if (op === 'create') ids.push(table.insert([null, ...content.slice(1).map(withId)], options));
        else if (op === 'createAll') {
            // As long as nothing was created in this call, there is no id to fill in, and the
            // columns are unpacked untouched.
            const rows = unpackRows(ids.length ? (content.map(column => column.map(withId)) as PackedRows) : content);
            for (const id of table.insertAll(rows, options)) ids.push(id);
        } else if (op === 'update') {
            const { id, columns } = content;
            // `setColumns` puts these names into the text of its SQL, so only columns of the
            // store's format may pass.
            const unknown = Object.keys(columns).find(name => !table.store.format.has(name));
            if (unknown !== undefined) throw new Error(`"${storeName}" has no column "${unknown}"`);
            table.setColumns(withId(id) as string, withIds(columns), options);
        } else if (op === 'deleteAll') for (const id of content) table.delete({ id: withId(id) as string });
        else if (op === 'undeleteAll') for (const id of content) table.undelete({ id: withId(id) as string });
        else if (op === 'delete') table.delete(withIds(content), options);
        else table.undelete(withIds(content) as { id: string }, options);
    }
    return ids;
}
