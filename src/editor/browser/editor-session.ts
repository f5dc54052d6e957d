/*
 * Builds and joins what an open project needs around its document: layouts, two sets of editors,
 * navigation, run modes and UI state. Some parts are also put on the store, where code that knows
 * only the store can reach them. The constructor's order matters, since later parts use earlier
 * ones, and `unmount` takes everything down again. Components reach the session through the React
 * context, other code through `findEditorSession`.
 */
import { reaction } from 'mobx';
import { createContext, useContext } from 'react';
import { startBackgroundCheck } from '../../project/common/checks/background-check.ts';
import type { ProjectStore } from '../../project/common/store/project-store.ts';
import { RunModes } from '../../runtime/common/run-modes.ts';
import { RuntimeSettings } from '../../runtime/common/runtime-settings.ts';
import { EditorsStore } from './editors/editors-store.ts';
import { LayoutModels } from './layout/layout-models.ts';
import { NavigationStore } from './navigation/navigation-store.ts';
import { UIStateStore } from './ui-state-store.ts';

/** All that belongs to a project which is open for editing, beside the document itself. It only joins its parts. */
export class EditorSession {
    readonly layoutModels: LayoutModels;
    readonly uiState: UIStateStore;
    readonly navigationStore: NavigationStore;
    readonly runModes: RunModes;

    private readonly editorModeEditorsStore: EditorsStore;
    /** What is open in the debugger. It leaves the tabs of the editor as they are. */
    private readonly runtimeModeEditorsStore: EditorsStore;

    private readonly stopFollowing: () => void;
    private readonly stopChecking: () => void;

    constructor(readonly store: ProjectStore) {
        const layouts = (this.layoutModels = new LayoutModels(store));
        // The layout is passed as a function, so the root is looked up when it is needed, not
        // fixed now.
        this.editorModeEditorsStore = new EditorsStore(store, () => layouts.rootEditor, LayoutModels.EDITOR_MODE_EDITORS_TABSET_ID);
        this.runtimeModeEditorsStore = new EditorsStore(store, () => layouts.rootRuntime, LayoutModels.RUNTIME_MODE_EDITORS_TABSET_ID);
        // Gets the session while it is half built: `runModes` and `uiState` aren't set yet, so its
        // constructor can't use them.
        this.navigationStore = new NavigationStore(this);
        store.navigation = this.navigationStore;
        this.runModes = new RunModes(store, {
            showDebugger: () => layouts.selectTab(layouts.root, LayoutModels.DEBUGGER_TAB_ID),
            showOutput: () => layouts.selectTab(layouts.root, LayoutModels.OUTPUT_TAB_ID),
            showProperties: () => layouts.selectTab(layouts.root, LayoutModels.PROPERTIES_TAB_ID)
        });
        store.runtimeSettings = new RuntimeSettings(store);
        // Passed as a function because the runtime comes and goes while the UI state stays.
        store.uiStateStore = this.uiState = new UIStateStore(() => this.runModes.runtime);
        // The debugger follows the page that the project shows.
        this.stopFollowing = reaction(
            () => (this.runModes.mode === 'debugger' ? this.runModes.runtime!.selectedPage : undefined),
            page => page && this.navigationStore.navigateTo(page)
        );
        // Entered only now, so that a session found through the store has its parts.
        sessions.set(store, this);
        this.stopChecking = startBackgroundCheck(store);
    }

    get editorsStore(): EditorsStore {
        // Chosen anew at each access by whether there is a runtime. A reference kept over the
        // start or end of a run would be to the wrong set of tabs.
        return this.store.runtime ? this.runtimeModeEditorsStore : this.editorModeEditorsStore;
    }

    unmount(): void {
        // The reaction and the checks stop first, so that they don't act on parts that are being
        // taken down. The store goes last, as the others are built on it. The end of the run isn't
        // awaited.
        this.stopFollowing();
        this.stopChecking();
        void this.runModes.unmount();
        this.editorModeEditorsStore.unmount();
        this.runtimeModeEditorsStore.unmount();
        this.store.unmount();
    }
}

/**
 * Weak keys, so an entry doesn't keep a closed project in memory, even though the session refers
 * to its store.
 */
const sessions = new WeakMap<ProjectStore, EditorSession>();

export const findEditorSession = (store: ProjectStore): EditorSession | undefined => sessions.get(store);

/**
 * There is no real default: outside a provider, `useEditorSession` returns undefined in spite of
 * its type.
 */
export const EditorSessionContext = createContext<EditorSession>(undefined as never);

/** For the panels and editors of a project. */
export const useEditorSession = (): EditorSession => useContext(EditorSessionContext);
