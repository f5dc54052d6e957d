import { rm } from 'node:fs/promises';
import { activityLogStore } from '../../history/common/activity-log-store.ts';
import { listHistoryIds } from '../../history/common/history-queries.ts';
import type { ActivityLogWriter } from '../../history/node/activity-log-writer.ts';
import { purgeRows } from '../../history/node/purge-history.ts';
import type { ApplicationDatabase } from '../../platform/node/database/application-database.ts';
import type { PageConnection, Pages } from '../../platform/node/messages/pages.ts';
import { followProgress } from '../../platform/node/workers/shared-progress.ts';
import { itemsStore, notebooksStore } from '../common/notebook-stores.ts';
import { notebookProgressEvent, notebooksService, type Selection, type TargetNotebook } from '../common/notebooks-service.ts';
import { copyToNotebook, removeUnfinishedCopies } from './copy-to-notebook.ts';
import { type FindExtensionName, ItemSources, type Source } from './item-sources.ts';
import { listCopied, unpackFile, writeFile } from './notebook-worker-services.ts';

export interface NotebooksSurroundings {
    pages: Pages;
    database: ApplicationDatabase;
    activityLog: Pick<ActivityLogWriter, 'whenStored'>;
    findExtensionName: FindExtensionName;
}

type OnProgress = (done: number, item?: number, count?: number) => void;

/** To unpack a file takes this part of the time of an import. */
const UNPACKING = 0.5;

/** Lets pages copy items between the history, notebooks and files. */
export function serveNotebooks({ pages, database, activityLog, findExtensionName }: NotebooksSurroundings): void {
    const sources = new ItemSources(database, findExtensionName);
    const isHistory = (storeName: string) => storeName === activityLogStore.storeName;
    const whenStored = (id: string) => activityLog.whenStored(id);

    const addItems = async ({ storeName, ids }: Selection, notebook: TargetNotebook, onProgress: OnProgress): Promise<string> => {
        const origin = { storeName };
        const items = await listCopied({ origin, ids });
        const insertSource = (instrumentId: string) => {
            const source = sources.getSourceOfInstrument(instrumentId);
            return source ? sources.insertSource(source) : null;
        };
        return copyToNotebook(database, {
            origin,
            items,
            notebook,
            sourceOf: isHistory(storeName) ? remember(insertSource) : id => id,
            ...(isHistory(storeName) && { whenStored }),
            onProgress: (done, item) => onProgress(done, item, items.length)
        });
    };

    const exportItems = async ({ storeName, ids }: Selection, path: string, onProgress: OnProgress): Promise<void> => {
        const items = (await listCopied({ origin: { storeName }, ids })).map(({ id, owner, size }) => ({ id, owner, size }));
        if (isHistory(storeName)) await Promise.all(items.map(({ id }) => whenStored(id)));
        const getExternalSourceDescription = (owner: string) => (isHistory(storeName) ? sources.getSourceOfInstrument(owner) : sources.getSource(owner));
        const used: Record<string, Source> = {};
        for (const owner of new Set(items.map(item => item.owner))) {
            const source = owner === null ? undefined : getExternalSourceDescription(owner);
            if (source) used[owner!] = { instrumentName: source.instrumentName, instrumentExtensionId: source.instrumentExtensionId };
        }
        await followProgress(
            (done, item) => onProgress(done, Math.max(item, 1), items.length),
            progress => writeFile({ path, storeName, items, sources: used, progress })
        );
    };

    const importFile = async (path: string, name: string, onProgress: OnProgress): Promise<string> => {
        const unpacked = await followProgress(done => onProgress(UNPACKING * done), progress => unpackFile({ path, progress }));
        try {
            const origin = { storeName: itemsStore.storeName, filePath: unpacked.filePath };
            const items = await listCopied({ origin, ids: null });
            const byId = new Map(unpacked.sources.map(source => [source.id, source]));
            return await copyToNotebook(database, {
                origin,
                items,
                notebook: { name },
                sourceOf: remember(id => sources.insertSource(byId.get(id)!)),
                onProgress: done => onProgress(UNPACKING + (1 - UNPACKING) * done)
            });
        } finally {
            await rm(unpacked.filePath, { force: true });
        }
    };

    pages.serve(notebooksService, {
        addItems: (page, work, selection, notebook) => addItems(selection, notebook, tellPage(page, work)),
        exportItems: (page, work, selection, path) => exportItems(selection, path, tellPage(page, work)),
        importFile: (page, work, path, name) => importFile(path, name, tellPage(page, work)),
        deletePermanently: async (_page, ids) => {
            for (const id of ids) await deleteNotebook(database, id);
        }
    });
    removeUnfinishedCopies(database).catch(error => console.error('Parts of notebooks that never were complete can\'t be removed:', error));
}

async function deleteNotebook(database: ApplicationDatabase, id: string): Promise<void> {
    const { storeName } = itemsStore;
    await purgeRows(database, await listHistoryIds({ storeName, oid: id }), { storeName, oids: [id], sid: null, onlyTrash: false });
    await database.whenWritable(() => database.table(notebooksStore).delete({ id }, { deletePermanently: true }));
}

/** How often a page hears of progress, in milliseconds. */
const INTERVAL = 100;

function tellPage(page: PageConnection, work: number): OnProgress {
    let last = 0;
    return (done, item = 0, count = 0) => {
        if (performance.now() < last + INTERVAL) return;
        last = performance.now();
        page.emit(notebookProgressEvent, { work, done, item, count });
    };
}

/** Asks once for each key. */
function remember<Value>(find: (key: string) => Value): (key: string) => Value {
    const known = new Map<string, Value>();
    return key => {
        if (!known.has(key)) known.set(key, find(key));
        return known.get(key)!;
    };
}
