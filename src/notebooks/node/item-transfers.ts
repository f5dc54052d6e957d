/*
 * Moves items in three directions: from the history or notebooks into a notebook, from either into
 * a file, and from a file into a new notebook. Workers list, write and unpack the items, while
 * this side decides which source each item gets and turns the progress of the parts into one
 * number for the caller. An import first unpacks the file into a temporary database and then goes
 * the same way as a copy between tables, with that database as the origin.
 */
import { rm } from 'node:fs/promises';
import { activityLogStore } from '../../history/common/activity-log-store.ts';
import type { ActivityLogWriter } from '../../history/node/activity-log-writer.ts';
import type { ApplicationDatabase } from '../../platform/node/database/application-database.ts';
import { followProgress } from '../../platform/node/workers/shared-progress.ts';
import { itemsStore } from '../common/notebook-stores.ts';
import type { Selection, TargetNotebook } from '../common/notebooks-service.ts';
import { copyToNotebook } from './copy-to-notebook.ts';
import { type FindExtensionName, ItemSources, type Source } from './item-sources.ts';
import { listCopied, unpackFile, writeFile } from './notebook-worker-services.ts';

export interface TransfersSurroundings {
    database: ApplicationDatabase;
    activityLog: Pick<ActivityLogWriter, 'whenStored'>;
    findExtensionName: FindExtensionName;
}

/** How much is done, from 0 to 1, and where it's known the number of the item that it is about, and how many there are. */
export type OnProgress = (done: number, item?: number, count?: number) => void;

/** To unpack a file takes this part of the time of an import. */
const UNPACKING = 0.5;

const isHistory = (storeName: string): boolean => storeName === activityLogStore.storeName;

/** Takes items from the history, notebooks and files to notebooks and files. */
export class ItemTransfers {
    #database: ApplicationDatabase;
    #activityLog: TransfersSurroundings['activityLog'];
    #sources: ItemSources;

    constructor({ database, activityLog, findExtensionName }: TransfersSurroundings) {
        this.#database = database;
        this.#activityLog = activityLog;
        this.#sources = new ItemSources(database, findExtensionName);
    }

    /** Answers the notebook's id. */
    async addItems({ storeName, ids }: Selection, notebook: TargetNotebook, onProgress: OnProgress): Promise<string> {
        // The list can be longer than `ids`, as the waveforms of charts join it, or shorter, as
        // items that are gone drop out. Progress therefore counts `items.length`.
        const items = await listCopied({ origin: { storeName }, ids });
        return copyToNotebook(this.#database, {
            origin: { storeName },
            items,
            notebook,
            // Among notebooks, a source stays what it is.
            sourceOf: isHistory(storeName) ? remember(id => this.#sources.insertSourceFromInstrumentId(id)) : id => id,
            // Called for each step just before it is copied, so a long selection needn't be stored
            // completely before the copy starts.
            whenStored: id => this.#whenStored(storeName, id),
            onProgress: (done, item) => onProgress(done, item, items.length)
        });
    }

    async exportItems({ storeName, ids }: Selection, path: string, onProgress: OnProgress): Promise<void> {
        const listed = await listCopied({ origin: { storeName }, ids });
        // Unlike a copy, an export waits for all items first, because one call of the worker
        // writes the whole file.
        await Promise.all(listed.map(({ id }) => this.#whenStored(storeName, id)));
        // The messages of charts stay behind here: the worker is given the ids and reads from its
        // own database.
        const items = listed.map(({ id, owner, size }) => ({ id, owner, size }));
        const sources: Record<string, Source> = {};
        // Each owner is described once. An instrument that was deleted gets no entry, and its
        // items go into the file without a name.
        for (const owner of new Set(items.map(item => item.owner))) {
            const source = owner === null ? undefined : this.#getExternalSourceDescription(storeName, owner);
            if (source) sources[owner!] = source;
        }
        // The worker may not be at an item yet and show 0; the page then sees item 1.
        await followProgress(
            (done, item) => onProgress(done, Math.max(item, 1), items.length),
            progress => writeFile({ path, storeName, items, sources, progress })
        );
    }

    /** Answers the new notebook's id. */
    async importNotebook(path: string, name: string, onProgress: OnProgress): Promise<string> {
        // Unpacking fills the first half, and has no item numbers to show.
        const unpacked = await followProgress(done => onProgress(UNPACKING * done), progress => unpackFile({ path, progress }));
        try {
            const origin = { storeName: itemsStore.storeName, filePath: unpacked.filePath };
            // The keys are ids from the file. They mean nothing in this database, so
            // `insertSource` finds or creates a row here for each.
            const sources = new Map(unpacked.sources.map(source => [source.id, source]));
            return await copyToNotebook(this.#database, {
                origin,
                items: await listCopied({ origin, ids: null }),
                notebook: { name },
                sourceOf: remember(id => this.#sources.insertSource(sources.get(id)!)),
                // The second half: when 0.5 of the copy is done, the page sees 0.5 + 0.5 * 0.5 =
                // 0.75.
                onProgress: done => onProgress(UNPACKING + (1 - UNPACKING) * done)
            });
        } finally {
            // Runs after success and failure alike. The `await` in the `return` above is needed
            // for this: without it the file would be deleted while it is still being copied from.
            await rm(unpacked.filePath, { force: true });
        }
    }

    /** Completes when nothing of an item is on its way into the history any more. */
    async #whenStored(storeName: string, id: string): Promise<void> {
        if (isHistory(storeName)) await this.#activityLog.whenStored(id);
    }

    #getExternalSourceDescription(storeName: string, owner: string): Source | undefined {
        return isHistory(storeName) ? this.#sources.getSourceOfInstrument(owner) : this.#sources.getSource(owner);
    }
}

/** Asks once for each key. */
function remember<Value>(find: (key: string) => Value): (key: string) => Value {
    const known = new Map<string, Value>();
    return key => {
        // Asks with `has`, since null is an answer as well: a deleted instrument is looked up
        // once, not again for each of its items.
        if (!known.has(key)) known.set(key, find(key));
        return known.get(key)!;
    };
}
