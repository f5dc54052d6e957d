/*
 * Turns a notebook file into a notebook, under the name the file gives or one that the user
 * enters. The check of the name happens inside the running work, because reading it from the file
 * can take time or fail. When the name is taken, that work ends without a result and a question
 * follows, which may start the import again with another name.
 */
import { mainProcess } from '../../platform/browser/messages/main-process.ts';
import { confirmPromise } from '../../ui/browser/dialog/message-box.tsx';
import { showOpenDialog } from '../../ui/browser/file-dialog/show-file-dialog.tsx';
import { tellFailure } from '../../ui/browser/toast/tell-failure.ts';
import { isNotebookFile, NOTEBOOK_FILE_EXTENSION, notebooksService, readNotebookName } from '../common/notebooks-service.ts';
import { askNotebookName, isNameTaken } from './ask-notebook.ts';
import { NOTEBOOK_FILTERS } from './export-items.tsx';
import { notebooksReady, showNotebook } from './notebooks.ts';
import { showWork, WorkDone } from './show-work.tsx';

interface ImportOptions {
    /** In place of the name that the file gives. */
    notebookName?: string;
    /** Show it as soon as it is there. */
    showNotebook?: boolean;
}

const IMPORTED = 'Notebook imported!';

/** Makes a notebook of a file that the user chooses. */
export async function chooseImport(): Promise<void> {
    const { filePaths } = await showOpenDialog({ filters: NOTEBOOK_FILTERS });
    // A cancelled dialog leaves the list empty, so path is undefined.
    const [path] = filePaths;
    if (path === undefined) return;
    if (!(await importNotebook(path, { showNotebook: true }))) throw new Error(`"${path}" is no notebook file. Their names end in ".${NOTEBOOK_FILE_EXTENSION}".`);
}

/** Makes a notebook of a file. False: it is another kind of file. */
export async function importNotebook(path: string, options: ImportOptions = {}): Promise<boolean> {
    if (!isNotebookFile(path)) return false;
    const run = async (work: number) => {
        const name = options.notebookName ?? (await readNotebookName(path));
        // Before this the collection may still lack notebooks, and a taken name would pass as
        // free.
        await notebooksReady;
        if (!isNameTaken(name)) return mainProcess.client(notebooksService).importNotebook(work, path, name);
        // Not awaited on purpose: the work has to end and its toast has to go while the user is
        // still thinking about the question.
        void tellFailure(() => importUnderOtherName(path, name, options));
        return undefined;
    };
    const id = await showWork(run, {
        start: 'Importing...',
        end: id => {
            // Without an id there is nothing to tell, and undefined makes showWork dismiss the
            // toast. If the notebook is shown at once, the plain text is enough and the button is
            // left out.
            if (id === undefined || options.showNotebook) return id && IMPORTED;
            return <WorkDone text={IMPORTED} next="Show Notebook" onNext={() => showNotebook(id)} />;
        },
        fail: reason => `Import failed (${reason})`
    });
    // The id is undefined after a failure as well as after a taken name; neither has a notebook to
    // show.
    if (id !== undefined && options.showNotebook) showNotebook(id);
    // This answers whether the file was of the right kind, not whether the import succeeded: a
    // failure has been told in the toast by now.
    return true;
}

async function importUnderOtherName(path: string, name: string, options: ImportOptions): Promise<void> {
    if (!(await confirmPromise(`Notebook with the name "${name}" already exists.`, 'Do you want to enter a different name?'))) return;
    const notebookName = await askNotebookName({ okButtonText: 'Import' });
    // The new name goes through the whole import again, so it is checked once more in case another
    // notebook took it meanwhile.
    if (notebookName !== undefined) await importNotebook(path, { ...options, notebookName });
}
