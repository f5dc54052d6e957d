import { formatDateTimeLong } from '../../../base/common/dates.ts';
import { choose } from '../../../project/common/dialogs/project-dialogs.ts';
import { encodeInSlices } from '../../../project/common/project/project-text.ts';
import type { FileVersion } from '../../../project/common/store/file-version.ts';
import { toText } from '../../../project/common/store/project-file.ts';
import { projectFiles } from '../../../project/common/store/project-files.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';
import { tellFailure } from '../../../ui/browser/toast/tell-failure.ts';
import { unsavedCopies, UnsavedCopy } from '../../../ui/browser/unsaved-copy/unsaved-copy.ts';

/** Stands before the project's text, in a line of its own. */
interface Head {
    /** When the copy was written. */
    time: number;
    /** What the project's file held then. */
    version?: FileVersion | undefined;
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
            const head: Head = { time: Date.now(), version: await store.fileVersion.get() };
            return [`${JSON.stringify(head)}\n`, ...(await encodeInSlices(store))];
        }
    });
}

/** Offers what was not saved when a window ended unexpectedly. The project is there already, and no view of it. */
export async function offerUnsavedChanges(store: ProjectStore): Promise<void> {
    const path = store.filePath!;
    const copy = await unsavedCopies.find(path);
    if (!copy) return;
    await tellFailure(async () => {
        const text = new TextDecoder().decode(await projectFiles().read(copy));
        const end = text.indexOf('\n');
        const { time, version } = JSON.parse(text.slice(0, end)) as Head;
        const content = text.slice(end + 1);
        // It was saved after all, right before the end.
        if (content === (await toText(await encodeInSlices(store)))) return unsavedCopies.drop(path);
        const isOther = version !== undefined && (await projectFiles().findVersion?.(path, true))?.digest !== version.digest;
        const answer = await choose(
            `"${store.title}" has changes that were not saved.`,
            `They are from ${formatDateTimeLong(new Date(time))}, when the window ended unexpectedly.${isOther ? ' Since then another program has changed the file: what it has written is not among them.' : ''}`,
            ['Discard Them', 'Restore Them']
        );
        if (answer === 'Restore Them') await store.restore(content, version);
        else await unsavedCopies.drop(path);
    });
}
