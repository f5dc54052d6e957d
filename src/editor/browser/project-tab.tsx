/*
 * Shows one project in a tab and ties the window's commands and menu to it while the tab is
 * active. The first activation starts a load that runs once; until it ends, the tab has no
 * session, and the view shows a loader or, after a failure, the error. Once the session is set,
 * title, modified mark, menu state and commands all read from it. Closing unmounts the session, or
 * leaves a flag for a load that is still running.
 */
import { action, computed, makeObservable, observable, observableRef, reaction, runInAction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { getFileName } from '../../base/common/file-names.ts';
import { windowSetState } from '../../platform/browser/windows/current-window.ts';
import { onWindowCommand } from '../../platform/browser/windows/window-commands.ts';
import { initProjectEditor } from '../../project/common/project-editor.ts';
import { ProjectStore } from '../../project/common/store/project-store.ts';
import { bindRunKeys } from '../../runtime/browser/bind-run-keys.ts';
import { confirmSave } from '../../ui/browser/dialog/message-box.tsx';
import { Loader } from '../../ui/browser/loader/loader.tsx';
import { ClosableTab } from '../../ui/browser/tabs/base-tab.ts';
import { registerTabKind } from '../../ui/browser/tabs/tab-registry.ts';
import { tellFailure } from '../../ui/browser/toast/tell-failure.ts';
import { EditorSession } from './editor-session.ts';
import { ProjectEditorView } from './frame/project-editor-view.tsx';

const PREFIX = 'PROJECT_TAB_';

/** A project file in a tab of its own. It is read when the tab is first shown. */
export class ProjectEditorTab extends ClosableTab {
    session: EditorSession | undefined = undefined;
    error: string | undefined = undefined;
    /**
     * Tells a load that ends after closing that nobody will take its session.
     */
    #isClosed = false;
    /**
     * Kept after it has settled, so showing the tab again neither reads the file a second time nor
     * repeats a failed load.
     */
    #loading: Promise<void> | undefined;

    constructor(private readonly path: string) {
        super();
        makeObservable(this, { session: observableRef, error: observable, filePath: computed, modified: computed, terminate: action });
    }

    /**
     * The store's path wins as soon as it has one, so the id, the tooltip and the title follow a
     * project that gets another path.
     */
    get filePath(): string {
        return this.session?.store.filePath ?? this.path;
    }

    /**
     * The registration at the end cuts the prefix off again: PROJECT_TAB_/a/b.qel-project leads
     * back to the path /a/b.qel-project.
     */
    get id(): string {
        return PREFIX + this.filePath;
    }

    override get titleStr(): string {
        if (this.session) return this.session.store.title;
        return this.path ? getFileName(this.path).replace(/\.qel-project$/i, '') : 'Untitled project';
    }

    get title(): string {
        return this.modified ? `* ${this.titleStr}` : this.titleStr;
    }

    get tooltipTitle(): string {
        return this.filePath;
    }

    override get icon(): string {
        return 'material:developer_board';
    }

    get modified(): boolean {
        return this.session?.store.isModified ?? false;
    }

    render() {
        return <TabContent tab={this} />;
    }

    /**
     * Resolves to true when closing may go on and to false when the user cancels. After saving,
     * the result of the save is the answer, and a save that throws rejects the promise.
     */
    async beforeAppClose(): Promise<boolean> {
        const store = this.session?.store;
        if (!store?.isModified) return true;
        // Brings the project to the front before the question about it appears.
        this.makeActive();
        return new Promise((resolve, reject) =>
            void confirmSave({
                description: `Do you want to save the changes of "${store.title}"?`,
                saveCallback: () => store.save().then(resolve, reject),
                dontSaveCallback: () => resolve(true),
                cancelCallback: () => resolve(false)
            })
        );
    }

    /**
     * The flag covers the time in which there is no session yet to unmount.
     */
    terminate(): void {
        this.#isClosed = true;
        this.active = false;
        this.session?.unmount();
        this.session = undefined;
    }

    protected override activate(): () => void {
        void (this.#loading ??= this.#load());
        // The session is looked up when the command arrives, not when it is bound: before loading
        // ends the command does nothing, and afterwards a failure goes to the user.
        const ifLoaded = (run: (store: ProjectStore) => unknown) => () => this.session && void tellFailure(async () => void (await run(this.session!.store)));
        const bindings = [
            onWindowCommand('save', ifLoaded(store => store.isModified && store.save())),
            onWindowCommand('saveAs', ifLoaded(store => store.saveAs())),
            onWindowCommand('undo', ifLoaded(({ undoManager }) => undoManager.undo())),
            onWindowCommand('redo', ifLoaded(({ undoManager }) => undoManager.redo())),
            onWindowCommand('cut', () => this.#panel?.canCut?.() && this.#panel.cutSelection?.()),
            onWindowCommand('copy', () => this.#panel?.canCopy?.() && this.#panel.copySelection?.()),
            onWindowCommand('paste', () => this.#panel?.canPaste?.() && this.#panel.pasteSelection?.()),
            onWindowCommand('delete', () => this.#panel?.canDelete?.() && this.#panel.deleteSelection?.()),
            onWindowCommand('select-all', () => this.#panel?.selectAll?.()),
            onWindowCommand('resetLayoutModels', () => this.session?.layoutModels.reset()),
            onWindowCommand('save-debug-info', () => void tellFailure(async () => this.session?.runModes.saveDebugInfo())),
            onWindowCommand('load-debug-info', path => void tellFailure(async () => this.session?.runModes.loadDebugInfo(path))),
            bindRunKeys(() => this.session?.runModes),
            reaction(() => this.#menuState, windowSetState, { fireImmediately: true })
        ];
        // Other tabs share the same window commands and menu, so the bindings go when this one is
        // left, and the empty state clears what it had reported.
        return () => {
            for (const release of bindings) release();
            windowSetState({});
        };
    }

    /** Whatever the user works in: it knows what is selected there. */
    get #panel() {
        return this.session?.navigationStore.selectedPanel;
    }

    /**
     * The reaction in activate tracks what is read here. Each run builds a new object, so a change
     * in any of these values reaches the window. For undo and redo, false means nothing to do, a
     * text names the step, and true stands for a step without a description.
     */
    get #menuState() {
        const { undoManager } = this.session?.store ?? {};
        return {
            modified: this.modified,
            isDebuggerActive: this.session?.runModes.mode === 'debugger',
            undo: undoManager?.canUndo ? (undoManager.undoDescription ?? true) : false,
            redo: undoManager?.canRedo ? (undoManager.redoDescription ?? true) : false
        };
    }

    async #load(): Promise<void> {
        try {
            await initProjectEditor();
            const store = ProjectStore.create({ type: 'project-editor' });
            const session = new EditorSession(store);
            // The session stays local until the file is open, so neither the view nor a command
            // meets a half-read project. An empty path starts a new one.
            if (this.path) await store.openFile(this.path);
            else store.newProject();
            // Code after an await is outside any MobX action, hence the explicit one.
            runInAction(() => {
                if (this.#isClosed) session.unmount();
                else this.session = session;
            });
        } catch (error) {
            console.error(error);
            runInAction(() => (this.error = `Failed to load file! ${(error as Error).message}`));
        }
    }
}

/**
 * As an observer it renders again when session or error changes, which is how the loader gives
 * way.
 */
const TabContent = observer(function TabContent({ tab }: { tab: ProjectEditorTab }) {
    if (tab.session) return <ProjectEditorView session={tab.session} />;
    return tab.error ? <p role="alert">{tab.error}</p> : <Loader size={60} />;
});

// Runs when the module is imported. An id without the prefix gives undefined, which leaves it to
// other kinds of tabs.
registerTabKind({ create: id => (id.startsWith(PREFIX) ? new ProjectEditorTab(id.slice(PREFIX.length)) : undefined) });
