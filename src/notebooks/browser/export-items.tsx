/*
 * Takes selected history items out of a store, into a file or into a notebook that is new or
 * already there. The exported functions first ask the user for the target and end quietly when
 * none is given. The copying then runs through the notebooks service inside showWork, whose toast
 * tells the progress and the outcome.
 */
import type { HistoryItem } from '../../history/browser/model/history-item.ts';
import { mainProcess } from '../../platform/browser/messages/main-process.ts';
import type { Store } from '../../platform/common/database/store.ts';
import { systemService } from '../../platform/common/system/system-service.ts';
import { showSaveDialog } from '../../ui/browser/file-dialog/show-file-dialog.tsx';
import { tellFailure } from '../../ui/browser/toast/tell-failure.ts';
import { ALL_FILES } from '../../ui/common/file-dialog.ts';
import { NOTEBOOK_FILE_EXTENSION, notebooksService, type TargetNotebook } from '../common/notebooks-service.ts';
import { askNotebook, askNotebookName } from './ask-notebook.ts';
import { showNotebook } from './notebooks.ts';
import { showWork, WorkDone } from './show-work.tsx';

type Items = readonly Pick<HistoryItem, 'id'>[];

export const NOTEBOOK_FILTERS = [
    { name: 'QEL Notebook files', extensions: [NOTEBOOK_FILE_EXTENSION] },
    ALL_FILES
];

const service = mainProcess.client(notebooksService);

/**
 * The service gets the name of the store and the ids, not the items themselves: items 4 and 7 of
 * the history travel as storeName 'activityLog' and ids ['4', '7'].
 */
const selectionOf = ({ storeName }: Store, items: Items) => ({ storeName, ids: items.map(({ id }) => id) });

/** Writes items into a file that the user names. */
export async function exportActivityLogItems(store: Store, items: Items): Promise<void> {
    const { filePath } = await showSaveDialog({ filters: NOTEBOOK_FILTERS, extension: NOTEBOOK_FILE_EXTENSION });
    // Without a path the user has cancelled, so no toast appears.
    if (filePath === undefined) return;
    // Runs from the toast's button, long after the export was awaited, so it has to report its own
    // failure.
    const showInFolder = () => void tellFailure(() => mainProcess.client(systemService).showItemInFolder(filePath));
    await showWork(work => service.exportItems(work, selectionOf(store, items), filePath), {
        start: 'Exporting...',
        describe: ({ item, count }) => `Exporting item ${item} of ${count} ...`,
        end: () => <WorkDone text="Export succeeded!" next="Show in Folder" onNext={showInFolder} />,
        fail: reason => reason
    });
}

export async function addToNewNotebook(store: Store, items: Items): Promise<void> {
    const name = await askNotebookName({ okButtonText: 'Export' });
    if (name !== undefined) await addItemsToNotebook(store, items, { name });
}

export async function addToExistingNotebook(store: Store, items: Items): Promise<void> {
    // The answer is an id, whereas a new notebook is given by its name; the key in the target
    // tells the service which of the two it is.
    const id = await askNotebook();
    if (id !== undefined) await addItemsToNotebook(store, items, { id });
}

async function addItemsToNotebook(store: Store, items: Items, notebook: TargetNotebook): Promise<void> {
    await showWork(work => service.addItems(work, selectionOf(store, items), notebook), {
        start: 'Exporting items to notebook...',
        // The service answers the notebook's id, so the button works for a new notebook too, whose
        // id wasn't known before.
        end: id => <WorkDone text="Items added to notebook!" next="Show Notebook" onNext={() => showNotebook(id)} />,
        fail: reason => `Failed to add items to notebook (${reason})`
    });
}
