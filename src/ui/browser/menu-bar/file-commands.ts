/*
 * Binds the commands that need a file before they can run, and prints HTML into a PDF file. Each
 * choosing command shows a dialog and hands the chosen path to a further window command or to the
 * `windows` service. Leaving a dialog without a path ends the command quietly.
 */
import { getFileName, getFolderName } from '../../../base/common/file-names.ts';
import { isProjectFile } from '../../../platform/common/windows/project-files.ts';
import { PRINT_PDF } from '../../../platform/common/windows/printing.ts';
import { mainProcess } from '../../../platform/browser/messages/main-process.ts';
import { windows } from '../../../platform/browser/windows/current-window.ts';
import { onWindowCommand, runWindowCommand } from '../../../platform/browser/windows/window-commands.ts';
import { ALL_FILES, type FileFilter } from '../../common/file-dialog.ts';
import { error, showMessageBox } from '../dialog/message-box.tsx';
import { showOpenDialog, showSaveDialog } from '../file-dialog/show-file-dialog.tsx';
import { settingsController } from '../settings/settings-controller.ts';
import { tellFailure } from '../toast/tell-failure.ts';
import * as toast from '../toast/toast.tsx';

const PROJECTS: FileFilter[] = [
    { name: 'QEL Projects and Dashboards', extensions: ['qel-project', 'qel-dashboard'] },
    { name: 'QEL Project', extensions: ['qel-project'] },
    { name: 'QEL Dashboard', extensions: ['qel-dashboard'] },
    ALL_FILES
];
const DEBUG_INFO: FileFilter[] = [{ name: 'QEL Debug Info', extensions: ['qel-debug-info'] }, ALL_FILES];
const INSTRUMENT_DEFINITIONS: FileFilter[] = [{ name: 'Instrument Definition Files', extensions: ['zip'] }, ALL_FILES];

/** The commands of the "File" menu that ask for a file first. */
export function bindFileCommands(): void {
    // `ALL_FILES` lets the user pick anything, so the path is tested again, and one that is not a
    // project file opens nothing. With no recent project, the folder is derived from an empty
    // path.
    onWindowCommand('choose-project', () =>
        // Beside the project that was opened last.
        chooseFile(PROJECTS, path => isProjectFile(path) && runWindowCommand({ window: 'open-project', args: [path, false] }), getFolderName(settingsController.mru[0]?.filePath ?? ''))
    );
    onWindowCommand('choose-debug-info', () => chooseFile(DEBUG_INFO, path => runWindowCommand({ window: 'load-debug-info', args: [path] })));
    onWindowCommand('choose-instrument-definition', () => chooseFile(INSTRUMENT_DEFINITIONS, path => windows.importInstrumentDefinition(path)));
    onWindowCommand('open-recent', openRecent);
}

/**
 * Uses the first path only; an empty list means that nothing was chosen. `use` is called inside
 * `tellFailure`, so that its failure is handled there.
 */
async function chooseFile(filters: FileFilter[], use: (path: string) => unknown, defaultPath?: string) {
    const { filePaths } = await showOpenDialog({ filters, defaultPath });
    const [path] = filePaths;
    if (path !== undefined) await tellFailure(() => use(path));
}

/**
 * A falsy answer from `windows.openRecent` is taken to mean that the file is gone.
 */
async function openRecent(path: string) {
    if (await windows.openRecent(path)) return;
    await error('File does not exist.', `The file '${path}' does not seem to exist anymore.`);
}

/** Prints HTML into a PDF file that the user names, and opens it. The options are the page setup. */
export async function printPDF(content: string, options?: Record<string, unknown>): Promise<void> {
    const { filePath } = await showSaveDialog({ filters: [{ name: 'PDF files', extensions: ['pdf'] }] });
    if (filePath === undefined) return;
    // The toast has no time limit, so each way out below must dismiss it or turn it into another.
    const name = getFileName(filePath);
    // Thousands of rows take a while.
    const work = toast.info(`Printing into "${name}"...`, { autoClose: false, isLoading: true });
    try {
        // Without options the spread adds nothing, and the parameter is absent rather than the
        // text "undefined". The HTML itself travels as the body.
        const query = new URLSearchParams({ path: filePath, ...(options && { options: JSON.stringify(options) }) });
        const response = await mainProcess.fetch(`${PRINT_PDF}?${query}`, { method: 'POST', headers: { 'content-type': 'application/octet-stream' }, body: content });
        // `fetch` does not reject on an HTTP error status. Throwing here leads it to the same
        // message box as a lost connection, with the answer's text as the message.
        if (!response.ok) throw new Error(await response.text());
        // The answer is JSON: a truthy value means that the PDF was opened, so the toast just
        // goes. Otherwise the same toast becomes a success notice that closes after 10 seconds.
        if (await response.json()) toast.dismiss(work);
        else toast.update(work, { type: 'success', render: `"${name}" is saved. This computer has no program that shows it.`, autoClose: 10_000, isLoading: false });
    } catch (reason) {
        toast.dismiss(work);
        await showMessageBox({ type: 'error', title: 'Print to PDF - Brivon', message: (reason as Error).message });
    }
}
