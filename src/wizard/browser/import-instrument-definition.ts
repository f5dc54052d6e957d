/*
 * Asks whether a zipped instrument definition is to become an extension or a project, and carries
 * out the choice. An extension is handed on at once. A project first needs a place to be saved,
 * and consent if the folder beside it exists already. Only after these questions does a toast
 * appear, and the same toast then changes to success or failure.
 */
import { messageOf } from '../../base/common/error-message.ts';
import { getFileName, getFileNameWithoutExtension, getFolderName } from '../../base/common/file-names.ts';
import { importInstrumentDefinitionAsExtension } from '../../extensions/browser/install-instrument-definition.ts';
import { mainProcess } from '../../platform/browser/messages/main-process.ts';
import { runWindowCommand } from '../../platform/browser/windows/window-commands.ts';
import { PROJECT_FILE_FILTERS } from '../../project/common/project/settings/file-checks.ts';
import { normalizeFilePath } from '../../project/common/store/file-paths.ts';
import { projectFilesService } from '../../project/common/store/project-files-service.ts';
import { showMessageBox } from '../../ui/browser/dialog/message-box.tsx';
import { showSaveDialog } from '../../ui/browser/file-dialog/show-file-dialog.tsx';
import { showGenericDialog } from '../../ui/browser/generic-dialog/show-generic-dialog.tsx';
import * as toast from '../../ui/browser/toast/toast.tsx';
import { importDefinitionAsProject } from '../common/import-definition.ts';

const projectFiles = mainProcess.client(projectFilesService);

/**
 * The ids are what `answer.values.importAs` is compared with: 'extension' is tested by name, and
 * anything else goes on as a project.
 */
const WAYS = [
    { id: 'extension', label: 'Instrument Extension (ZIDI)' },
    { id: 'project', label: 'Project' }
];

/** The description of an instrument is installed, or becomes a project in which it can be changed. */
export async function importInstrumentDefinition(zipPath: string): Promise<void> {
    // A rejection of the dialog becomes undefined, which ends the import quietly below instead of
    // reaching the caller.
    const answer = await showGenericDialog({
        dialogDefinition: { title: 'Import Instrument Definition', fields: [{ name: 'importAs', type: 'enum', enumItems: WAYS }] },
        values: { importAs: 'extension' }
    }).catch(() => undefined);
    if (!answer) return;
    if (answer.values.importAs === 'extension') return importInstrumentDefinitionAsExtension(zipPath);
    const { filePath } = await showSaveDialog({
        defaultPath: `${getFileNameWithoutExtension(zipPath)}.qel-project`,
        filters: PROJECT_FILE_FILTERS,
        extension: 'qel-project'
    });
    if (filePath) await importInstrumentDefinitionAsProject(zipPath, filePath);
}

/** Unpacks the package beside the project, and opens the project. One toast tells how it goes, and how it ended. */
async function importInstrumentDefinitionAsProject(zipPath: string, projectPath: string): Promise<void> {
    // The folder takes its name from the project, not from the package: "/work/supply.qel-project"
    // gives "/work/supply".
    const folder = `${getFolderName(projectPath)}/${getFileNameWithoutExtension(projectPath)}`;
    // The user is asked only if the folder exists, and before the toast is shown, so declining
    // leaves no toast behind.
    if ((await projectFiles.exists(folder)) && !(await mayUseFolder(folder))) return;
    // Stays open without a time limit, because both outcomes below need its id to update it; they
    // also set the time after which it closes.
    const id = toast.info('Importing...', { autoClose: false });
    try {
        // This has to come before the import. Thrown inside the `try`, the error reaches the same
        // toast as one from the import itself.
        if (await projectFiles.isEdited(normalizeFilePath(projectPath))) throw new Error('This project is open. Close its tab first, so that nothing is lost.');
        await importDefinitionAsProject({ zipPath, projectPath });
        runWindowCommand({ window: 'open-project', args: [projectPath, false] });
        toast.update(id, { type: 'success', render: 'Instrument definition imported', autoClose: 1000 });
    } catch (error) {
        console.error(error);
        toast.update(id, { type: 'error', render: messageOf(error), autoClose: 5000 });
    }
}

/** Only files of the package are written there. */
async function mayUseFolder(folder: string): Promise<boolean> {
    const answer = await showMessageBox({
        type: 'warning',
        message: `"${getFileName(folder)}" exists already`,
        detail: `The definition would be unpacked into the folder "${folder}". Files there that are called like its own would be replaced.`,
        buttons: ['Unpack There', 'Cancel'],
        defaultId: 1,
        cancelId: 1
    });
    // The answer is the index of a button. Cancel, at 1, is both the default and the answer to
    // dismissing the box, so only choosing the first button allows the unpacking.
    return answer === 0;
}
