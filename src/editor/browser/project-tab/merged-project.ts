import { providedFunction } from '../../../base/common/provided.ts';
import { info } from '../../../project/common/dialogs/project-dialogs.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';

export interface MergedFile {
    text: string;
    /** The places that both sides have changed. */
    disputed: readonly string[];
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
        const disputed = merged.disputed.length ? ` Both have changed these values, of which those of HEAD were taken: ${merged.disputed.join('; ')}.` : '';
        void info(`"${store.title}" was changed on both sides of a merge.`, `Both are joined here. Save the project, and then tell git that the merge is settled.${disputed}`);
    }
}
