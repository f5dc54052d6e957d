import { Component } from '../../../pages/common/components/component.ts';
import { Flow } from '../../../pages/common/flows/flow.ts';
import type { FlowFragment } from '../../../pages/common/flows/flow-fragment.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { ProjectStore } from '../../../project/common/store/project-store.ts';
import { Dialog } from '../../../ui/browser/dialog/dialog.tsx';
import { showDialog } from '../../../ui/browser/dialog/show-dialog.tsx';
import { Loader } from '../../../ui/browser/loader/loader.tsx';
import { findEditorSession, findSessionOf } from '../session/editor-session.ts';
import { showPasteConflicts } from './paste-conflicts.tsx';
import { ProjectPaste } from './project-paste.ts';
import { findTakenAlong } from './taken-along.ts';

/** A search that is over sooner shows no dialog. In milliseconds. */
const PATIENCE = 250;

/** The project that gets what is pasted. */
export interface PasteTarget {
    store: ProjectStore;
    /** Where pieces of flows go, and local variables. */
    flow: Flow | undefined;
    pasteFragment(fragment: FlowFragment): readonly QelObject[];
    /** What shows the project. */
    element?: HTMLElement | undefined;
    onPasted(pasted: readonly QelObject[]): void;
}

export const findActiveFlow = (store: ProjectStore): Flow | undefined => {
    const { object } = findEditorSession(store)!.editorsStore.activeEditor ?? {};
    return object instanceof Flow ? object : undefined;
};

/** One that the user edits: what is pasted is shown there. The text is that of the clipboard, if it comes from there. */
export function editedProject(store: ProjectStore, text?: string): PasteTarget {
    const session = findEditorSession(store)!;
    return {
        store,
        flow: findActiveFlow(store),
        element: session.element,
        pasteFragment: fragment => session.editorsStore.activeEditor?.state?.pasteFragment?.(fragment, text) ?? [],
        onPasted: pasted => {
            // The canvas has shown them already.
            if (!pasted.some(object => object instanceof Component)) session.navigationStore.showObjects(pasted.slice(0, 1));
        }
    };
}

/** The project as it is being edited here. If another window edits it, what that has saved counts. */
export async function openOrigin(filePath: string): Promise<ProjectStore> {
    const edited = findSessionOf(filePath)?.store;
    if (edited) return edited;
    const store = ProjectStore.create({ type: 'read-only' });
    await store.openFile(filePath);
    return store;
}

/** Pastes objects of another project with all that they need. If something is in the way, that is left to the user, who may also cancel. */
export async function pasteWithDependencies(
    openedOrigin: ProjectStore | Promise<ProjectStore>,
    findObjects: (origin: ProjectStore) => readonly QelObject[],
    { store, flow, pasteFragment, element, onPasted }: PasteTarget
): Promise<void> {
    const isFound = showProgress();
    let paste: ProjectPaste;
    try {
        const origin = await openedOrigin;
        const taken = await findTakenAlong(origin, findObjects(origin));
        paste = new ProjectPaste(origin, taken, store, flow, pasteFragment);
    } finally {
        isFound();
    }
    const run = () => onPasted(paste.run());
    if (paste.conflicts.length) showPasteConflicts(element, paste, run);
    else run();
}

/** Answers what ends it. */
function showProgress(): () => void {
    let element: HTMLElement | undefined;
    const timer = setTimeout(() => {
        [, element] = showDialog(
            <Dialog title="Searching for dependencies ..." size="small" cancelDisabled>
                <Loader centered />
            </Dialog>
        );
    }, PATIENCE);
    return () => {
        clearTimeout(timer);
        element?.remove();
    };
}
