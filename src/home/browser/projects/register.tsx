/*
 * Puts the Open page among the home pages, and opens project files that are dropped on the window.
 * In the application's own window a dropped file is opened where it lies. In a browser the user
 * first chooses a place for a copy, and that copy is opened.
 */
import { getFileName } from '../../../base/common/file-names.ts';
import { saveFile } from '../../../platform/browser/files/file-path.ts';
import { mainProcess } from '../../../platform/browser/messages/main-process.ts';
import { isApplicationWindow } from '../../../platform/browser/messages/window-address.ts';
import { runWindowCommand } from '../../../platform/browser/windows/window-commands.ts';
import { isProjectFile } from '../../../platform/common/windows/project-files.ts';
import { projectFilesService } from '../../../project/common/store/project-files-service.ts';
import { showSaveDialog } from '../../../ui/browser/file-dialog/show-file-dialog.tsx';
import { registerFileDrop } from '../../../ui/browser/file-drop/file-drop.ts';
import { registerHomePage } from '../home-pages.ts';
import { Projects } from './projects-page.tsx';

registerHomePage({
    id: 'open',
    order: 30,
    label: 'Open',
    tooltip: 'Open a local project or select one from the recent list',
    icon: 'material:folder_open',
    render: () => <Projects />
});

registerFileDrop(async (path, { file }) => {
    if (!isProjectFile(path)) return false;
    // Nothing comes back when the save dialog was cancelled. Then no project is opened, but the
    // drop still counts as handled.
    const place = isApplicationWindow ? path : await keepProject(file);
    if (place !== undefined) runWindowCommand({ window: 'open-project', args: [place] });
    return true;
});

/** A browser doesn't tell its pages where a dropped file lies, so "Save" would write to nowhere. */
async function keepProject(file: File): Promise<string | undefined> {
    // Takes what follows the last dot: "pump.v2.qel-project" gives "qel-project".
    const extension = file.name.replace(/^.*\./, '');
    const { filePath } = await showSaveDialog({ title: `Choose where to keep ${file.name}`, buttonLabel: 'Keep and Open', defaultPath: file.name, extension });
    if (filePath === undefined) return undefined;
    // This has to come before the file is saved: otherwise the copy would replace a file that an
    // open editor still works on.
    if (await mainProcess.client(projectFilesService).isEdited(filePath))
        throw new Error(`"${getFileName(filePath)}" is open already. Close it first, or choose another name.`);
    await saveFile(file, filePath);
    return filePath;
}
