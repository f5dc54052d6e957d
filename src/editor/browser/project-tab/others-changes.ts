import { reaction } from 'mobx';
import { providedFunction } from '../../../base/common/provided.ts';
import { info } from '../../../project/common/dialogs/project-dialogs.ts';
import type { Disputed } from '../../../project/common/file/merge-projects.ts';
import { describeDisputed } from '../../../project/common/store/merge-files.ts';
import { readProjectText } from '../../../project/common/store/project-file.ts';
import { projectFiles } from '../../../project/common/store/project-files.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';

export interface MergedFile {
    text: string;
    disputed: readonly Disputed[];
}

/** Answers nothing for a file of which git has no merge that waits to be settled. */
export const [mergeFile, provideMergeFile] = providedFunction<(filePath: string) => Promise<MergedFile | undefined>>(async () => undefined);

/** Opens a project to be edited. Where git has left the lines of both sides of a merge in its file, these are joined, and wait to be saved. */
export async function openMerged(store: ProjectStore, filePath: string): Promise<void> {
    try {
        await store.openFile(filePath);
    } catch (error) {
        const merged = await mergeFile(filePath).catch(() => undefined);
        if (!merged) throw error;
        await store.openInPlaceOf(filePath, merged.text);
        const advice = 'Both are joined here. Save the project, and then tell git that the merge is settled.';
        void info(`"${store.title}" was changed on both sides of a merge.`, `${advice} ${describeDisputed(store, merged.disputed, 'those of HEAD')}`);
    }
}

/** Tells when another program, such as git, has written a project into the file, and nothing here would be lost if it were read again. */
export function watchOthers(store: ProjectStore, onChange: () => void): () => void {
    let stopWatching: (() => void) | undefined;
    const look = async () => {
        if (!store.runtime && (await store.isBehindFile()) && (await canOpen(store.filePath!)) && !store.runtime && !store.isModified) onChange();
    };
    const stops = [
        reaction(() => store.runtime, () => void look()),
        reaction(
            () => (store.isInScrapbook ? undefined : store.filePath),
            filePath => {
                stopWatching?.();
                stopWatching = filePath ? projectFiles().watch?.(filePath, () => void look()) : undefined;
                // Since it was read it may have been written again.
                if (filePath) void look();
            },
            { fireImmediately: true }
        )
    ];
    return () => {
        for (const stop of stops) stop();
        stopWatching?.();
    };
}

/** Somebody may be writing the file still, or have spoilt it: then what is here is worth more. */
async function canOpen(filePath: string): Promise<boolean> {
    try {
        JSON.parse(await readProjectText(filePath));
        return true;
    } catch {
        return (await mergeFile(filePath).catch(() => undefined)) !== undefined;
    }
}
