import type { CopyOfFile } from '../../../platform/common/files/unsaved-copies-service.ts';
import { formatDateTimeLong } from '../../../base/common/dates.ts';
import { getDigest } from '../../../base/common/digest.ts';
import { getFileName } from '../../../base/common/file-names.ts';
import { choose } from '../../../project/common/dialogs/project-dialogs.ts';
import { encodeInSlices } from '../../../project/common/store/project-text.ts';
import type { FileVersion } from '../../../project/common/store/file-version.ts';
import { projectFiles } from '../../../project/common/store/project-files.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';
import { tellFailure } from '../../../ui/browser/toast/tell-failure.ts';
import { findUnsavedCopy, unsavedCopies, UnsavedCopy } from '../../../ui/browser/unsaved-copy/unsaved-copy.ts';

/** Stands before the project's text, in a line of its own. */
interface Head extends CopyOfFile {
    /** When the project was as the copy has it. */
    time: number;
    /** What the project's file held then. */
    version?: FileVersion | undefined;
}

/** What was about to be written into the project's file, and when the project was like that. */
interface Saving {
    time: number;
    digest: string;
}

export function keepUnsavedCopy(store: ProjectStore): UnsavedCopy {
    return new UnsavedCopy({
        get name() {
            return store.filePath;
        },
        get title() {
            return store.title;
        },
        get unsaved() {
            return store.isModified && store.lastRevision;
        },
        async getContent() {
            const head: Head = { time: 0, path: store.filePath, version: await store.fileVersion.get() };
            const content = await encodeInSlices(store, 2, () => (head.time = Date.now()));
            return [`${JSON.stringify(head)}\n`, ...content];
        },
        makeFile: async () => new File((await encodeInSlices(store)) as BlobPart[], getFileName(store.filePath ?? `${store.title}.qel-project`))
    });
}

/** A copy that can't be told from unsaved changes is offered once too often: that is no reason not to save. */
export async function noteSaving(path: string, content: Uint8Array, time: number): Promise<void> {
    try {
        if (await unsavedCopies.find(path)) await unsavedCopies.noteSaving(path, JSON.stringify({ time, digest: await getDigest(content) } satisfies Saving));
    } catch (error) {
        console.warn('The copy of unsaved changes:', error);
    }
}

async function findSaving(path: string): Promise<Saving | undefined> {
    try {
        return JSON.parse((await unsavedCopies.findSaving(path)) ?? '') as Saving;
    } catch {
        return undefined;
    }
}

/** Nothing when it is that of another project, which lay in this place before. */
async function readCopy(copy: string | undefined, { project, filePath }: ProjectStore): Promise<(Head & { content: string }) | undefined> {
    if (!copy) return undefined;
    const text = new TextDecoder().decode(await projectFiles().read(copy));
    const end = text.indexOf('\n');
    const [head, content] = [JSON.parse(text.slice(0, end)) as Head, text.slice(end + 1)];
    const { pages } = project!;
    // Whatever was changed since, some page is still the same.
    if (!head.path || pages.length === 0 || pages.some(({ objID }) => content.includes(objID))) return { ...head, content };
    await unsavedCopies.setAside(filePath!);
    return undefined;
}

async function findOfRenamed(path: string): Promise<string | undefined> {
    const version = await projectFiles().findVersion?.(path, false);
    return version && unsavedCopies.findOfRenamed(path, version.stamp);
}

/** Where the copy of what was not saved in this file is. To be asked while the file itself is still being read. */
export const findUnsavedChanges = async (path: string): Promise<string | undefined> => (await findUnsavedCopy(path)) ?? findOfRenamed(path);

/** Offers what was not saved when a window ended unexpectedly. The project is there already, and no view of it. */
export async function offerUnsavedChanges(store: ProjectStore, found: Promise<string | undefined>): Promise<void> {
    const path = store.filePath!;
    await tellFailure(async () => {
        const place = await found;
        if (!place) return;
        const copy = (await readCopy(place, store)) ?? (await readCopy(await findOfRenamed(path), store));
        if (!copy) return;
        const { time, version, content } = copy;
        const [current, saving] = await Promise.all([projectFiles().findVersion?.(path, true), findSaving(path)]);
        // All of it was saved after all, right before the end.
        if (saving && saving.digest === current?.digest && saving.time >= time) return unsavedCopies.drop(path);
        const isOther = version !== undefined && current?.digest !== version.digest;
        const answer = await choose(
            `"${store.title}" has changes that were not saved.`,
            `They are from ${formatDateTimeLong(new Date(time))}, when the window ended unexpectedly.${isOther ? ' Since then another program has changed the file: what it has written is not among them.' : ''}`,
            ['Discard Them', 'Restore Them']
        );
        if (answer === 'Restore Them') await store.restore(content, version);
        else await unsavedCopies.drop(path);
    });
}
