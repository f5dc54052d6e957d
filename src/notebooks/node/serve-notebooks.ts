import { listHistoryIds } from '../../history/common/history-queries.ts';
import { purgeRows } from '../../history/node/purge-history.ts';
import type { ApplicationDatabase } from '../../platform/node/database/application-database.ts';
import type { PageConnection, Pages } from '../../platform/node/messages/pages.ts';
import { itemsStore, notebooksStore } from '../common/notebook-stores.ts';
import { notebookProgressEvent, notebooksService } from '../common/notebooks-service.ts';
import { removeUnfinishedCopies } from './copy-to-notebook.ts';
import { ItemTransfers, type OnProgress, type TransfersSurroundings } from './item-transfers.ts';

/** Lets pages copy items between the history, notebooks and files, and remove notebooks for good. */
export function serveNotebooks({ pages, ...surroundings }: TransfersSurroundings & { pages: Pages }): void {
    const { database } = surroundings;
    const transfers = new ItemTransfers(surroundings);
    pages.serve(notebooksService, {
        addItems: (page, work, selection, notebook) => transfers.addItems(selection, notebook, tellPage(page, work)),
        exportItems: (page, work, selection, path) => transfers.exportItems(selection, path, tellPage(page, work)),
        importNotebook: (page, work, path, name) => transfers.importNotebook(path, name, tellPage(page, work)),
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
