import { reaction } from 'mobx';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';
import { readViewText, writeViewText } from '../../../ui/browser/view-state.ts';
import * as toast from '../../../ui/browser/toast/toast.tsx';

/* A page that breaks takes with it what wasn't saved. A note that outlives it lets the next one say so. */

const keyOf = ({ filePath }: ProjectStore) => `unsavedChanges/${filePath ?? ''}`;

export function tellLostChanges(store: ProjectStore): void {
    const since = readViewText(keyOf(store));
    if (since === undefined) return;
    writeViewText(keyOf(store), undefined);
    toast.warn(`The window ended unexpectedly: changes of "${store.title}" since ${new Date(Number(since)).toLocaleTimeString()} were not saved.`, { autoClose: false });
}

/** Notes since when the project holds what isn't saved. The note goes when the project is closed in order. */
export function followUnsavedChanges(store: ProjectStore): () => void {
    const write = (since?: number) => writeViewText(keyOf(store), since?.toString());
    const stop = reaction(
        () => store.isModified,
        isModified => write(isModified ? Date.now() : undefined)
    );
    return () => {
        stop();
        write();
    };
}
