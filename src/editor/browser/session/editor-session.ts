import { makeObservable, observable, reaction } from 'mobx';
import { createContext, useContext } from 'react';
import { runWindowCommand } from '../../../platform/browser/windows/window-commands.ts';
import { startBackgroundCheck } from '../../../project/common/checks/background-check.ts';
import { FontsCacheStore } from '../../../assets/common/fonts/lvgl/fonts-cache.ts';
import { Flow } from '../../../pages/common/flows/flow.ts';
import type { QelNode } from '../../../project/common/model/object-tree.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import { partsOf } from '../../../project/common/project/project-parts.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';
import { RunModes } from '../../../runtime/common/run-modes.ts';
import { RuntimeSettings } from '../../../runtime/common/settings/runtime-settings.ts';
import { getAncestorWithEditorComponent } from './editors/editor-registry.ts';
import { EditorsStore } from './editors/editors-store.ts';
import { finishPendingEdits } from './pending-edits.ts';
import { followProperties } from './layout/follow-properties.ts';
import { LayoutModels } from './layout/layout-models.ts';
import { EDITORS, RUNTIME_EDITORS, TABS } from './layout/tabs.ts';
import { NavigationStore } from './navigation/navigation-store.ts';
import { startSearch } from './searches.ts';
import { followSelectedTheme } from './follow-theme.ts';
import { UIStateFile } from './ui-state/ui-state-file.ts';
import { UIStateStore } from './ui-state/ui-state-store.ts';

/** The user sees the editor first, and what is wrong in the project then. In milliseconds. */
const CHECK_DELAY = 300;

/** All that belongs to a project which is open for editing, beside the document itself. It only joins its parts. */
export class EditorSession {
    readonly layoutModels: LayoutModels;
    readonly uiState: UIStateStore;
    readonly navigationStore: NavigationStore;
    readonly runModes: RunModes;

    private readonly editorModeEditorsStore: EditorsStore;
    /** What is open in the debugger. It leaves the tabs of the editor as they are. */
    private readonly runtimeModeEditorsStore: EditorsStore;
    private readonly uiStateFile: UIStateFile;
    private readonly stops: (() => void)[] = [];

    /** What shows the project in its tab, while it does. */
    element: HTMLElement | undefined;
    /** The user edits the project although it lacks extensions. */
    missingExtensionsResolved = false;

    constructor(
        readonly store: ProjectStore,
        /** Reads the project again, unless the user wants to keep what isn't saved. */
        readonly reloadProject: () => Promise<void>
    ) {
        makeObservable(this, { missingExtensionsResolved: observable });
        const layouts = (this.layoutModels = new LayoutModels(store, () => this.runModes.mode === 'full-simulator'));
        this.editorModeEditorsStore = new EditorsStore(store, () => (layouts.isZIDI ? layouts.rootEditorForZIDI : layouts.rootEditor), EDITORS);
        this.runtimeModeEditorsStore = new EditorsStore(store, () => layouts.rootRuntime, RUNTIME_EDITORS);
        this.navigationStore = new NavigationStore(this);
        store.navigation = this.navigationStore;
        this.runModes = new RunModes(store, {
            finishEdits: finishPendingEdits,
            showDebugger: () => layouts.selectTab(layouts.root, TABS.DEBUGGER),
            showOutput: () => layouts.selectTab(layouts.root, TABS.OUTPUT),
            showProperties: () => layouts.selectTab(layouts.root, TABS.PROPERTIES)
        });
        store.runtimeSettings = new RuntimeSettings(store);
        store.fontsCacheStore = new FontsCacheStore(store);
        store.uiStateStore = store.outputUIState = this.uiState = new UIStateStore(store, () => this.runModes.runtime);
        this.uiStateFile = new UIStateFile(this);
        sessions.set(store, this);
    }

    get editorsStore(): EditorsStore {
        return this.store.runtime ? this.runtimeModeEditorsStore : this.editorModeEditorsStore;
    }

    private get watchedFlow(): Flow | undefined {
        const { object } = this.editorsStore.activeEditor ?? {};
        const isWatched = this.runModes.mode === 'debugger' && object instanceof Flow && this.runModes.runtime!.getFlowState(object);
        return isWatched ? object : undefined;
    }

    /** Reads what is kept beside the project, which itself is still on its way. */
    readAhead(filePath: string): void {
        this.uiStateFile.readAhead(filePath);
        this.store.runtimeSettings!.readAhead();
    }

    /** To be called once, when the store has its project: it then stands there as the user has left it. */
    async start(): Promise<void> {
        this.store.mount();
        openSessions.add(this);
        // What stands there by position is that of the project as it was read.
        const settings = this.store.runtimeSettings!.load().catch(error => console.warn('Values of the last run are missing:', error));
        const isKnown = await this.uiStateFile.load();
        await settings;
        this.editorModeEditorsStore.refresh();
        const [definition] = (this.layoutModels.isZIDI && partsOf(this.store.project!).extensionDefinitions) || [];
        if (!isKnown && definition) this.navigationStore.selectObject(definition as QelObject);
        else if (!isKnown) this.editorModeEditorsStore.openInitialEditor();
        this.showWanted();
        this.stops.push(
            // The lists follow the editor that is in front, and so does the property grid.
            reaction(
                () => this.editorsStore.activeEditor,
                editor => {
                    const { editorState, selectedPlace } = this.navigationStore.selectedPanel ?? {};
                    // A message counts no longer when the user leaves the editor to which it has led.
                    const isLeft = editorState ? editorState !== editor?.state : selectedPlace && editor && getAncestorWithEditorComponent(selectedPlace)?.object !== editor.object;
                    if (isLeft) this.navigationStore.setSelectedPanel(undefined);
                    if (editor) this.navigationStore.selectObject(editor.subObject ?? editor.object);
                },
                { fireImmediately: true }
            ),
            // The debugger follows the page that the project shows.
            reaction(
                () => (this.runModes.mode === 'debugger' ? this.runModes.runtime!.selectedPage : undefined),
                page => page && this.navigationStore.showObjects([page])
            ),
            // And its values are those of the flow that is in front, as soon as that runs.
            reaction(
                () => this.watchedFlow,
                flow => flow && this.runModes.runtime!.selectFlowStateForFlow(flow)
            ),
            reaction(
                () => this.layoutModels.isDockerSimulatorMode,
                isShown => isShown && this.layoutModels.fitSimulatorLayout()
            ),
            followSelectedTheme(this),
            followProperties(this)
        );
        const timer = setTimeout(() => {
            this.stops.push(startBackgroundCheck(this.store));
            if (this.uiState.searchPattern) startSearch(this);
        }, CHECK_DELAY);
        this.stops.push(() => clearTimeout(timer));
    }

    /** What stands in an imported project is edited there. */
    showInOwnTab(object: QelNode): void {
        const owner = getProject(object);
        const filePath = this.store.openProjectsManager.openProjects.find(({ project }) => project === owner)?.filePath;
        if (filePath) runWindowCommand({ window: 'open-project', args: [filePath, false, (object as QelObject).objID] });
    }

    showWanted(): void {
        if (!wanted || wanted.filePath !== this.store.filePath) return;
        const object = this.store.project!._objectsMap.get(wanted.objID);
        wanted = undefined;
        if (object) this.navigationStore.showObjects([object]);
    }

    /** The panels go back to their first places; what is open stays open. */
    resetLayout(): void {
        const { editorsStore } = this;
        const { activeEditor } = editorsStore;
        const open = editorsStore.editors.filter(editor => editor !== activeEditor).reverse();
        this.layoutModels.reset();
        for (const editor of activeEditor ? [...open, activeEditor] : open)
            editorsStore.openEditor(editor.object, editor.subObject, editor.params, editor.permanent);
    }

    /** Brings what is stored of the open editors up to date: objects may stand elsewhere by now. */
    saveEditors(): void {
        this.editorModeEditorsStore.saveState();
        this.runtimeModeEditorsStore.saveState();
    }

    /** Completes when everything is on the disk that is kept beside the project. */
    async saveSideFiles(): Promise<void> {
        await Promise.all([this.uiStateFile.save(), this.store.runtimeSettings?.save(), this.store.fontsCacheStore?.save()]);
    }

    unmount(): void {
        openSessions.delete(this);
        for (const stop of this.stops) stop();
        this.uiStateFile.unmount();
        void this.runModes.unmount();
        this.editorModeEditorsStore.unmount();
        this.runtimeModeEditorsStore.unmount();
        this.layoutModels.unmount();
        this.store.unmount();
    }
}

let wanted: { filePath: string; objID: string } | undefined;

const sessions = new WeakMap<ProjectStore, EditorSession>();
const openSessions = new Set<EditorSession>();

export const findEditorSession = (store: ProjectStore): EditorSession | undefined => sessions.get(store);

/** The session in which this window edits the file. */
export const findSessionOf = (filePath: string): EditorSession | undefined => [...openSessions].find(({ store }) => store.filePath === filePath);

/** Shows an object of the project that this window edits, or is about to open, as soon as the project is there. */
export function showObjectOf(filePath: string, objID: string): void {
    wanted = { filePath, objID };
    findSessionOf(filePath)?.showWanted();
}

export const EditorSessionContext = createContext<EditorSession>(undefined as never);

/** For the panels and editors of a project. */
export const useEditorSession = (): EditorSession => useContext(EditorSessionContext);
