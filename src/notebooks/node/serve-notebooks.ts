/*
 * Hands the requests of pages to one shared ItemTransfers and emits progress while they run. Each
 * call gets a reporter of its own, bound to the connection that asked and to its work number, by
 * which the events can be told apart.
 */
import type { PageConnection, Pages } from '../../platform/node/messages/pages.ts';
import { notebookProgressEvent, notebooksService } from '../common/notebooks-service.ts';
import { removeUnfinishedCopies } from './copy-to-notebook.ts';
import { ItemTransfers, type OnProgress, type TransfersSurroundings } from './item-transfers.ts';

/** Lets pages copy items between the history, notebooks and files. */
export function serveNotebooks({ pages, ...surroundings }: TransfersSurroundings & { pages: Pages }): void {
    const { database } = surroundings;
    const transfers = new ItemTransfers(surroundings);
    pages.serve(notebooksService, {
        addItems: (page, work, selection, notebook) => transfers.addItems(selection, notebook, tellPage(page, work)),
        exportItems: (page, work, selection, path) => transfers.exportItems(selection, path, tellPage(page, work)),
        importNotebook: (page, work, path, name) => transfers.importNotebook(path, name, tellPage(page, work))
    });
    // Not awaited: requests are served meanwhile, and a failure here is logged without stopping
    // them.
    removeUnfinishedCopies(database).catch(error => console.error('Parts of notebooks that never were complete can\'t be removed:', error));
}

/** How often a page hears of progress, in milliseconds. */
const INTERVAL = 100;

function tellPage(page: PageConnection, work: number): OnProgress {
    let last = 0;
    return (done, item = 0, count = 0) => {
        // What comes too early is dropped, not put off: after a report at 1000, one at 1099 is
        // lost and one at 1100 goes out.
        if (performance.now() < last + INTERVAL) return;
        last = performance.now();
        page.emit(notebookProgressEvent, { work, done, item, count });
    };
}
