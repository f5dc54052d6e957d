import { reaction, when } from 'mobx';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';
import { readViewText, writeViewText } from '../../../ui/browser/view-state.ts';
import type { EditorSession } from '../session/editor-session.ts';
import * as toast from '../../../ui/browser/toast/toast.tsx';

/* A page that breaks takes with it what wasn't saved. A note that outlives it lets the next one say so. */

const keyOf = ({ filePath }: ProjectStore) => `unsavedChanges/${filePath ?? ''}`;

/** The note stays until it is read, or the project runs: there it could cover what the user wants to press. */
export function tellLostChanges({ store, runModes }: Pick<EditorSession, 'store' | 'runModes'>): void {
    const since = readViewText(keyOf(store));
    if (since === undefined) return;
    writeViewText(keyOf(store), undefined);
    const note = toast.warn(`The window ended unexpectedly: changes of "${store.title}" since ${new Date(Number(since)).toLocaleTimeString()} were not saved.`, { autoClose: false });
    void when(() => runModes.runtime !== undefined).then(() => toast.dismiss(note));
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
