import { messageOf } from '../../base/common/error-message.ts';
import { getFileName } from '../../base/common/file-names.ts';
import { confirm } from '../../project/common/dialogs/project-dialogs.ts';
import { BuildException } from './build-exception.ts';
import type { BuildFolder, BuildFolders } from './build-folder.ts';
import type { GeneratedFile } from './template-files.ts';

/* A project says itself where its files go, and it may come from anybody. It writes where the user expects it. */

const SHOWN = 10;

const agree = (message: string, detail: string): Promise<boolean> => new Promise(resolve => confirm(message, detail, () => resolve(true), () => resolve(false)));

/** Opens the folder for the files of a project. For one that isn't the project's own the user is asked, once. */
export async function openDestination(folders: BuildFolders, path: string, projectPath: string): Promise<BuildFolder> {
    const place = await folders.findUnexpected(path, projectPath).catch(refuse);
    if (place !== undefined) {
        const message = `Build into "${place}"?`;
        const detail = `The project "${getFileName(projectPath)}" puts its files there, which is not a folder of its own. Agree only when you expect that.`;
        if (!(await agree(message, detail))) throw new BuildException(`Nothing is written into "${place}"`);
        await folders.expect(place, projectPath);
    }
    return folders.open(path, projectPath).catch(refuse);
}

/** Asks before a file is replaced that no build has written. Those of dashboards have endings that only builds give. */
export async function agreeToReplace(folder: BuildFolder, files: readonly GeneratedFile[], isDashboard: boolean): Promise<void> {
    const others = await folder.findOthersFiles(files.map(({ path }) => path)).catch(refuse);
    if (isDashboard || others.length === 0) return;
    const names = others.slice(0, SHOWN).join(', ') + (others.length > SHOWN ? ` and ${others.length - SHOWN} more` : '');
    if (!(await agree(others.length === 1 ? 'Replace a file?' : `Replace ${others.length} files?`, `No build has written what is there now: ${names}`)))
        throw new BuildException(`Nothing is written, so that these files stay as they are: ${names}`);
}

function refuse(error: unknown): never {
    throw new BuildException(messageOf(error));
}
