import { createContext, useContext } from 'react';
import type { ProjectStore } from '../../project/common/store/project-store.ts';
import { RunModes } from '../../runtime/common/run-modes.ts';
import { EditorsStore } from './editors/editors-store.ts';
import { LayoutModels } from './layout/layout-models.ts';
import { NavigationStore } from './navigation/navigation-store.ts';

/** All that belongs to a project which is open for editing, beside the document itself. It only joins its parts. */
export class EditorSession {
    readonly layoutModels: LayoutModels;
    readonly editorsStore: EditorsStore;
    readonly navigationStore: NavigationStore;
    readonly runModes: RunModes;

    constructor(readonly store: ProjectStore) {
        this.layoutModels = new LayoutModels(store);
        this.editorsStore = new EditorsStore(store, () => this.layoutModels.rootEditor, LayoutModels.EDITOR_MODE_EDITORS_TABSET_ID);
        this.navigationStore = new NavigationStore(this);
        store.navigation = this.navigationStore;
        this.runModes = new RunModes(store, { showPage: page => this.navigationStore.navigateTo(page) });
        sessions.set(store, this);
    }

    unmount(): void {
        void this.runModes.unmount();
        this.editorsStore.unmount();
        this.store.unmount();
    }
}

const sessions = new WeakMap<ProjectStore, EditorSession>();

export const findEditorSession = (store: ProjectStore): EditorSession | undefined => sessions.get(store);

export const EditorSessionContext = createContext<EditorSession>(undefined as never);

/** For the panels and editors of a project. */
export const useEditorSession = (): EditorSession => useContext(EditorSessionContext);
