/*
 * Declares the services that the main process calls for notebooks, each with the schema of its
 * input, and implements them for the worker. Listing and exporting read through the context's
 * `database`, while copying goes through its `writer`, where one SQL statement moves a row with
 * its bytes from table to table. An origin with a file path is another SQLite file: it is opened
 * by itself for listing and attached to the writer for copying.
 */
import { dirname } from 'node:path';
import Database from 'better-sqlite3';
import * as v from 'valibot';
import { historyStore } from '../../history/node/read-history.ts';
import { service } from '../../platform/common/database/service.ts';
import { sharedProgressSchema, showIn } from '../../platform/node/workers/shared-progress.ts';
import { implement, type ServiceContext, type WorkerService } from '../../platform/node/workers/worker-services.ts';
import { itemsStore } from '../common/notebook-stores.ts';
import { readNotebookName } from '../common/notebooks-service.ts';
import { endCopiedTransfer, type ListedItem, listItems, type Origin, originSchema } from './items-of-store.ts';
import { sourcesSchema } from './notebook-file.ts';
import { readNameOf, type UnpackedNotebook, unpackNotebook } from './read-notebook-file.ts';
import { writeNotebookFile } from './write-notebook-file.ts';

// What copies items from one place to another. Their bytes never come to the main process.

const owner = v.nullable(v.string());

/** Without ids: everything that is there, as it is there. */
export const listCopied = service<ListedItem[]>()('notebooks/list-copied', v.object({ origin: originSchema, ids: v.nullable(v.array(v.string())) }));

/** Copies items into a notebook, each in a transaction of its own. To be called in `writeInWorker`, for a few items or a large one. */
export const copyItems = service()(
    'notebooks/copy-items',
    v.object({
        origin: originSchema,
        notebookId: v.string(),
        items: v.array(v.object({ id: v.string(), newId: v.string(), source: owner, /** In place of the item's own. */ message: v.optional(v.string()) }))
    })
);

/**
 * `sources` is keyed by the `owner` of the items. An owner without an entry is allowed.
 */
export const writeFile = service()(
    'notebooks/write-file',
    v.object({
        path: v.string(),
        storeName: v.string(),
        items: v.array(v.object({ id: v.string(), owner, size: v.number() })),
        sources: sourcesSchema,
        progress: sharedProgressSchema
    })
);

/**
 * Answers where the unpacked database lies and which sources it names. The caller has to delete
 * that database.
 */
export const unpackFile = service<UnpackedNotebook>()('notebooks/unpack-file', v.object({ path: v.string(), progress: sharedProgressSchema }));

export const notebookWorkerServices: WorkerService[] = [
    implement(listCopied, ({ origin, ids }, { database }) => {
        // An origin without a path is the application's own database, whose connection stays open
        // for later calls.
        if (origin.filePath === undefined) return listItems(database, origin, ids);
        const file = new Database(origin.filePath, { readonly: true });
        try {
            return listItems(file, origin, ids);
        } finally {
            // Closed even when listing fails, so that no handle is left on a file that the import
            // is about to delete.
            file.close();
        }
    }),
    implement(copyItems, ({ origin, notebookId, items }, context) =>
        withOrigin(context, origin, table => {
            // The copy gets the id that was reserved for it, and the notebook as its `oid`.
            // `deleted` is 0 whatever the original has, so an item chosen from among the deleted
            // ones is a normal one in the notebook.
            const copy = context.writer.prepare(
                `INSERT INTO main."${itemsStore.storeName}"(id, date, sid, oid, type, message, data, deleted)
                 SELECT ?, date, ?, ?, type, endCopiedTransfer(type, coalesce(?, message)), data, 0 FROM ${table} WHERE id = ?`
            );
            // Only charts bring a message, with the ids of the copied waveforms; for others null
            // is bound and `coalesce` takes the row's own. If an item has gone since it was
            // listed, the SELECT finds no row and nothing is inserted.
            for (const { id, newId, source, message = null } of items) copy.run(newId, source, notebookId, message, id);
        })
    ),
    implement(writeFile, ({ progress, ...file }, { database }) => writeNotebookFile(database, file, showIn(progress))),
    implement(readNotebookName, path => readNameOf(path)),
    implement(unpackFile, ({ path, progress }, { databasePath }) => unpackNotebook(path, dirname(databasePath), showIn(progress)))
];

/** Gives the table where SQLite can copy from it without bringing anything here. */
function withOrigin({ writer }: ServiceContext, { storeName, filePath }: Origin, copy: (table: string) => void): void {
    // A table name can't be bound as a parameter, so it is put into the SQL as `historyStore`
    // answers it, not as it came in.
    const table = `"${historyStore(storeName).storeName}"`;
    // SQLite looks up functions when it prepares a statement, so this has to come before `copy`.
    // It holds for this connection only.
    writer.function('endCopiedTransfer', { deterministic: true }, endCopiedTransfer as (...values: unknown[]) => string);
    // Both databases have tables of the same names; `main.` and `origin.` tell them apart.
    if (filePath === undefined) return copy(`main.${table}`);
    writer.prepare('ATTACH ? AS origin').run(filePath);
    try {
        copy(`origin.${table}`);
    } finally {
        // The writer outlives this call. If `origin` stayed attached after an error, the next
        // ATTACH under that name would fail.
        writer.exec('DETACH origin');
    }
}
