import { messageOf } from '../../base/common/error-message.ts';
import { getFolderName } from '../../base/common/file-names.ts';
import { mainProcess } from '../../platform/browser/messages/main-process.ts';
import type { Project } from '../../project/common/project/project.ts';
import { loadProjectInSteps } from '../../project/common/store/project-text.ts';
import { findFilesLeftBehind } from '../../project/common/store/follow-files.ts';
import { readProjectText, toText } from '../../project/common/store/project-file.ts';
import { ProjectStore } from '../../project/common/store/project-store.ts';
import { inSlices } from '../../project/common/work-in-slices.ts';
import type { ComparePair } from '../common/changes.ts';
import { REVISION_ADDRESS } from '../common/project-history-service.ts';
import { getFilePathFromHash, getHashLabel, isCommit, MEMORY_HASH, type Revision, UNSTAGED_HASH } from '../common/revisions.ts';

/** The two sides of a comparison. */
export interface BeforeAndAfter {
    /** Absent: there is nothing to compare with. */
    projectBefore: Project | undefined;
    projectAfter: Project;
}

/** Told in percent. What it throws ends the work. */
export type OnProgress = (percent: number) => void;

export async function getBeforeAndAfterProject(
    store: ProjectStore,
    { revisionBefore, revisionAfter }: ComparePair,
    onProgress: OnProgress
): Promise<BeforeAndAfter> {
    const projectBefore = revisionBefore && (await getRevisionProject(store, revisionBefore, percent => onProgress(percent * 0.45)));
    const projectAfter = await getRevisionProject(store, revisionAfter!, percent => onProgress(45 + percent * 0.45));
    return { projectBefore, projectAfter };
}

/** The open project itself, or another state of it that was loaded to be looked at. */
async function getRevisionProject(store: ProjectStore, revision: Revision, onProgress: OnProgress): Promise<Project> {
    onProgress(0);
    if (revision.hash === MEMORY_HASH) return store.project!;
    const otherFile = getFilePathFromHash(revision.hash);
    const text = await readText(store.filePath, revision);
    onProgress(50);
    const loaded = ProjectStore.create({ type: 'revision' });
    const project = await inSlices(withProgress(load(loaded, text, revision), () => onProgress(75)));
    loaded.setProject(project, otherFile ?? store.filePath);
    if (otherFile !== undefined) await moveBeside(loaded, store);
    // What it names beside itself are files of today: its pages are drawn with them.
    await loaded.openProjectsManager.openWith(project, loaded.filePath ?? '');
    if (store.uiStateStore) loaded.uiStateStore = store.uiStateStore;
    onProgress(100);
    return project;
}

/** Lets another project name the same files as the open one does: what both name is no difference, and can be taken over. */
async function moveBeside(loaded: ProjectStore, { filePath }: ProjectStore): Promise<void> {
    if (!filePath) return;
    const left = await findFilesLeftBehind(loaded, getFolderName(filePath));
    left.follow();
    loaded.setProject(loaded.project!, filePath);
}

/** Of two revisions one may be damaged: the failure says which. */
function* load(store: ProjectStore, text: string, { hash }: Revision): ReturnType<typeof loadProjectInSteps> {
    try {
        return yield* loadProjectInSteps(store, text);
    } catch (error) {
        const reason = error instanceof SyntaxError ? 'Its file is damaged.' : messageOf(error);
        throw new Error(`"${getHashLabel(hash)}" can't be read: ${reason}`, { cause: error });
    }
}

async function readText(projectFilePath: string | undefined, revision: Revision): Promise<string> {
    const otherFile = getFilePathFromHash(revision.hash);
    if (otherFile !== undefined) return readProjectText(otherFile);
    if (!projectFilePath) throw new Error('The project has no file yet.');
    if (revision.hash === UNSTAGED_HASH) return readProjectText(projectFilePath);
    const query = new URLSearchParams({ file: projectFilePath, ...(isCommit(revision) && { hash: revision.hash, path: revision.path }) });
    const response = await mainProcess.fetch(`${REVISION_ADDRESS}?${query}`);
    if (!response.ok) throw new Error(`Git can't read ${getHashLabel(revision.hash)}: ${await response.text()}`);
    return toText(response.body!);
}

/** Whoever has lost interest is heard between two steps. */
function* withProgress<Result>(work: Generator<void, Result>, tell: () => void): Generator<void, Result> {
    for (let step = work.next(); ; step = work.next()) {
        if (step.done) return step.value;
        tell();
        yield;
    }
}
