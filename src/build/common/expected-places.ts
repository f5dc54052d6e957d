import { makePauses } from '../../base/common/delay.ts';
import { getDigest } from '../../base/common/digest.ts';
import { messageOf } from '../../base/common/error-message.ts';
import { getFileName } from '../../base/common/file-names.ts';
import { agree } from '../../project/common/dialogs/project-dialogs.ts';
import { ownChangesFollowed } from '../../project/common/store/own-projects.ts';
import { BuildException } from './build-exception.ts';
import type { BuildFolder, BuildFolders, PlaceUse, PlannedFile } from './build-folder.ts';
import type { GeneratedFile } from './template-files.ts';

/* A project says itself where its files go and what its packages hold, and it may come from anybody. It does what the user expects. */

const SHOWN = 10;

interface Question {
    ask(place: string): string;
    /** What the project does with the place. */
    reason: string;
    refuse(place: string): string;
}

/** Of help, the view that shows it asks. */
const QUESTIONS: Record<Exclude<PlaceUse, 'help folder'>, Question> = {
    'build folder': {
        ask: place => `Build into "${place}"?`,
        reason: 'puts its files there, which is not a folder of its own',
        refuse: place => `Nothing is written into "${place}"`
    },
    'package content': {
        ask: place => `Put "${place}" into the package?`,
        reason: 'takes it along. It lies where other things of yours may be, and whoever gets the package can read it',
        refuse: place => `No package is built: "${place}" is not the project's own, and nobody has agreed to put it in`
    }
};

/** Asks before a project uses a place that isn't its own, once. */
async function agreeToPlace(folders: BuildFolders, path: string, projectPath: string, use: keyof typeof QUESTIONS): Promise<void> {
    await ownChangesFollowed();
    const place = await folders.findUnexpected(path, projectPath, use).catch(refuse);
    if (place === undefined) return;
    const question = QUESTIONS[use];
    const detail = `The project "${getFileName(projectPath)}" ${question.reason}. Agree only when you expect that.`;
    if (!(await agree(question.ask(place), detail))) throw new BuildException(question.refuse(place));
    await folders.expect(place, projectPath, use);
}

/** Opens the folder for the files of a project. */
export async function openDestination(folders: BuildFolders, path: string, projectPath: string): Promise<BuildFolder> {
    await agreeToPlace(folders, path, projectPath, 'build folder');
    return folders.open(path, projectPath).catch(refuse);
}

/** To be called before files and folders that a project names go into a package. */
export async function agreeToContent(folders: BuildFolders, paths: readonly string[], projectPath: string): Promise<void> {
    for (const path of paths) await agreeToPlace(folders, path, projectPath, 'package content');
}

/** Asks before a file is replaced that no build has written. Those of dashboards have endings that only builds give. */
export async function agreeToReplace(folder: BuildFolder, files: readonly GeneratedFile[], isDashboard: boolean): Promise<void> {
    const planned: PlannedFile[] = [];
    const pause = makePauses();
    for (const { path, content } of files) {
        planned.push({ path, digest: await getDigest(content) });
        await pause();
    }
    const others = await folder.findOthersFiles(planned).catch(refuse);
    if (isDashboard || others.length === 0) return;
    const names = others.slice(0, SHOWN).join(', ') + (others.length > SHOWN ? ` and ${others.length - SHOWN} more` : '');
    if (!(await agree(others.length === 1 ? 'Replace a file?' : `Replace ${others.length} files?`, `No build has written what is there now: ${names}`)))
        throw new BuildException(`Nothing is written, so that these files stay as they are: ${names}`);
}

function refuse(error: unknown): never {
    throw new BuildException(messageOf(error));
}
