import { action, computed, makeObservable, observableRef, reaction, runInAction } from 'mobx';
import type { ReactNode } from 'react';
import { mainProcess } from '../../../platform/browser/messages/main-process.ts';
import { settingsService } from '../../../platform/common/settings/settings-service.ts';
import { partsOf } from '../../../project/common/project/project-parts.ts';
import { initProjectEditor } from '../../../project/common/project-editor.ts';
import { isInScrapbook } from '../../../project/common/store/file-paths.ts';
import { ownChangesFollowed } from '../../../project/common/store/own-projects.ts';
import { getProjectTitle } from '../../../project/common/store/project-file.ts';
import { projectFilesService } from '../../../project/common/store/project-files-service.ts';
import { ProjectStore } from '../../../project/common/store/project-store.ts';
import type { RunningProject } from '../../../runtime/common/running-project.ts';
import { StateMark } from '../../../ui/browser/badge/badge.tsx';
import { confirmSave } from '../../../ui/browser/dialog/message-box.tsx';
import { getProjectIcon } from '../../../ui/browser/icon/project-icons.tsx';
import { settingsController } from '../../../ui/browser/settings/settings-controller.ts';
import { ClosableTab } from '../../../ui/browser/tabs/base-tab.ts';
import { getTabs } from '../../../ui/browser/tabs/window-tabs.ts';
import { tellFailure } from '../../../ui/browser/toast/tell-failure.ts';
import * as toast from '../../../ui/browser/toast/toast.tsx';
import type { UnsavedCopy } from '../../../ui/browser/unsaved-copy/unsaved-copy.ts';
import type { EditorSession } from '../session/editor-session.ts';
import { finishPendingEdits } from '../session/pending-edits.ts';
import { showWhereOpen } from './show-where-open.ts';
import { TabContent } from './tab-content.tsx';
import { findUnsavedChanges, keepUnsavedCopy, offerUnsavedChanges } from './unsaved-changes.ts';

export const EDIT_PREFIX = 'PROJECT_TAB_';
export const RUN_PREFIX = 'RUN_PROJECT_TAB_';

type Parts = typeof import('./opened-project.ts');

/** Loads the code behind projects, once. Whoever expects that one will be opened calls it ahead: the first is then there as fast as others. */
export async function loadProjectParts(): Promise<Parts> {
    const [parts] = await Promise.all([import('./opened-project.ts'), initProjectEditor()]);
    return parts;
}

const files = mainProcess.client(projectFilesService);
const settings = mainProcess.client(settingsService);

/** Saves also what the user changes while the file is being written. Answers false when he has cancelled. */
async function saveAll(store: ProjectStore): Promise<boolean> {
    do {
        if (!(await store.save())) return false;
        finishPendingEdits();
    } while (store.isModified);
    return true;
}

/** What is in a tab. What is unknown has not run here as it is now, and waits for the user: a dashboard that was built can also be looked at. */
type Shown =
    | { kind: 'loading' }
    | { kind: 'edited' | 'unknown dashboard'; session: EditorSession }
    | { kind: 'running' | 'unknown project'; running: RunningProject }
    /** The file is being edited in another window. */
    | { kind: 'elsewhere' }
    | { kind: 'failed'; reason: string };

/** A project file in a tab of its own: edited, or only running. It is read when the tab is first shown. */
export class ProjectEditorTab extends ClosableTab {
    shown: Shown = { kind: 'loading' };
    /** Absent until the first project is shown. */
    parts: Parts | undefined = undefined;
    /** The user has just asked for the run: the tab wasn't there from the last start. */
    #isWanted = false;
    #isClosed = false;
    #loading: Promise<void> | undefined;
    /** Whether the file may be edited here. Each loading asks for it. */
    #isOurs: Promise<boolean> | undefined;
    #stops: (() => void)[] = [];
    #unsavedCopy: UnsavedCopy | undefined;

    constructor(
        /** Where the file is while no project is loaded. */
        private path: string,
        readonly runMode: boolean
    ) {
        super();
        makeObservable(this, {
            shown: observableRef,
            parts: observableRef,
            show: action,
            filePath: computed,
            modified: computed,
            terminate: action
        });
    }

    get session(): EditorSession | undefined {
        return 'session' in this.shown ? this.shown.session : undefined;
    }

    get running(): RunningProject | undefined {
        return this.shown.kind === 'running' ? this.shown.running : undefined;
    }

    show(shown: Shown): void {
        this.shown = shown;
    }

    get projectStore(): ProjectStore | undefined {
        return this.session?.store ?? this.running?.store;
    }

    get filePath(): string {
        return this.projectStore?.filePath ?? this.path;
    }

    get id(): string {
        return (this.runMode ? RUN_PREFIX : EDIT_PREFIX) + this.filePath;
    }

    override get titleStr(): string {
        return getProjectTitle(this.filePath);
    }

    get title(): ReactNode {
        const title = this.modified ? `* ${this.titleStr}` : this.titleStr;
        const { runtime } = (this.session ?? this.running)?.runModes ?? {};
        if (!runtime || runtime.isStopped || runtime.isRecorded) return title;
        return (
            <span className="tab-title">
                <StateMark color="green" label="Running" />
                {title}
            </span>
        );
    }

    get tooltipTitle(): string {
        return isInScrapbook(this.filePath) ? this.titleStr : this.filePath;
    }

    override get icon() {
        const { project } = this.projectStore ?? {};
        // A project that isn't read yet was opened before.
        const recent = settingsController.mru.find(({ filePath }) => filePath === this.path);
        const type = project?.settings.general.projectType ?? recent?.projectType;
        return getProjectIcon(this.filePath, type, 16, project?.projectTypeTraits.hasFlowSupport ?? recent?.hasFlowSupport);
    }

    /** The header shows that its simulator is being built, whatever the user does meanwhile. */
    get loading(): boolean {
        return this.session?.runModes.isFullSimulatorBuilding ?? false;
    }

    get modified(): boolean {
        return this.session?.store.isModified ?? false;
    }

    render() {
        return <TabContent tab={this} />;
    }

    async beforeAppClose(): Promise<boolean> {
        const { session } = this;
        if (!session) return true;
        finishPendingEdits();
        // Whoever has just saved needn't be asked.
        await session.store.saved();
        if (session.store.isModified && !(await this.#askToSave(session.store))) return false;
        await session.saveSideFiles();
        // Otherwise what the user has agreed to for the project is asked again.
        await ownChangesFollowed();
        await this.#unsavedCopy?.settle();
        return true;
    }

    terminate(): void {
        this.#isClosed = true;
        this.active = false;
        // What is still on its way lets go of its file now: when it comes, the next tab may have it.
        if (this.shown.kind === 'loading') void this.#isOurs?.then(() => files.release(this.path));
        this.#unload();
    }

    /** Nothing is saved here any more. */
    releaseFile(): void {
        if (!this.runMode) void files.release(this.filePath);
    }

    copyProjectPath(): void {
        if (this.filePath) void navigator.clipboard.writeText(this.filePath);
    }

    /** Reads the file again, unless the user keeps what isn't saved. */
    async reloadProject(): Promise<void> {
        await this.#loading;
        const { shown } = this;
        if (shown.kind === 'loading' || !(await getTabs().mayClose(this))) return;
        // Meanwhile the tab may have been closed, or another request has begun to read the file.
        if (this.shown !== shown) return;
        runInAction(() => this.#unload());
        this.#loading = this.#load({ isAgain: true });
        await this.#loading;
        if (this.projectStore) toast.info('Project reloaded');
    }

    protected override activate(): () => void {
        this.load();
        let release: (() => void) | undefined;
        const stop = reaction(
            () => this.parts,
            parts => (release = parts?.bindProjectCommands(this)),
            { fireImmediately: true }
        );
        return () => {
            stop();
            release?.();
        };
    }

    load(): void {
        this.#loading ??= this.#load();
    }

    showWhereOpen(): void {
        void tellFailure(() => showWhereOpen(this.path));
    }

    /** The user asks for the project. What kept it from being opened may be gone: a file comes back, another window closes. */
    tryAgain(): void {
        this.#isWanted = true;
        if (this.shown.kind !== 'failed' && this.shown.kind !== 'elsewhere') return;
        this.show({ kind: 'loading' });
        this.#loading = this.#load();
    }

    #askToSave(store: ProjectStore): Promise<boolean> {
        this.makeActive();
        return new Promise((resolve, reject) =>
            void confirmSave({
                description: `"${store.title}" is not saved. `,
                saveCallback: () => saveAll(store).then(resolve, reject),
                dontSaveCallback: () => {
                    this.#unsavedCopy?.giveUp();
                    resolve(true);
                },
                cancelCallback: () => resolve(false)
            })
        );
    }

    #unload(): void {
        // It may have been saved under another name.
        this.path = this.filePath;
        for (const stop of this.#stops.splice(0)) stop();
        if ('session' in this.shown) this.shown.session.unmount();
        if ('running' in this.shown) this.shown.running.unmount();
        this.show({ kind: 'loading' });
    }

    async #load({ isAgain = false } = {}): Promise<void> {
        try {
            if (!this.runMode) this.#isOurs = files.claim(this.path);
            const parts = await loadProjectParts();
            if (isAgain) await parts.reloadLinkedExtensions();
            runInAction(() => (this.parts = parts));
            if (this.runMode) await this.#loadToRun(parts);
            else if (await this.#isOurs) await this.#loadToEdit(parts);
            else this.show({ kind: 'elsewhere' });
        } catch (error) {
            if (!this.runMode && !this.#isClosed) void files.release(this.path);
            console.error(error);
            this.show({ kind: 'failed', reason: `Failed to load file! ${(error as Error).message}` });
        }
    }

    async #loadToRun({ RunningProject, letRunUnasked, mayRunUnasked }: Parts): Promise<void> {
        const opened = await RunningProject.load(this.path, { type: 'run-tab' });
        if (this.#isWanted) await letRunUnasked(opened.store);
        const mayRun = await mayRunUnasked(opened.store);
        if (this.#isClosed) return opened.unmount();
        if (mayRun) this.#run(opened);
        else this.show({ kind: 'unknown project', running: opened });
    }

    #run(running: RunningProject): void {
        running.start();
        this.show({ kind: 'running', running });
        this.#followFile(running.store);
    }

    async #loadToEdit(parts: Parts): Promise<void> {
        const store = ProjectStore.create({ type: 'project-editor' });
        // The file is on its way while all around it is made.
        const opened = store.openFile(this.path);
        const unsaved = findUnsavedChanges(this.path);
        // Whoever waits for it tells that, unless the file can't be read either.
        unsaved.catch(() => {});
        const session = new parts.EditorSession(store, () => this.reloadProject());
        let mayRun: boolean;
        try {
            session.readAhead(this.path);
            await opened;
            await offerUnsavedChanges(store, unsaved);
            await session.start();
            mayRun = await parts.mayRunUnasked(store);
        } catch (error) {
            session.unmount();
            throw error;
        }
        if (this.#isClosed) return session.unmount();
        const { _isDashboardBuild: isPackage } = store.project!;
        this.show({ kind: isPackage && !mayRun ? 'unknown dashboard' : 'edited', session });
        const unsavedCopy = keepUnsavedCopy(store);
        this.#unsavedCopy = unsavedCopy;
        this.#stops.push(() => unsavedCopy.end());
        this.#followFile(store);
        if (isPackage && mayRun) session.runModes.onSetRuntimeMode();
    }

    /** The user has agreed to what it does. */
    async runUnknown(): Promise<void> {
        const { shown } = this;
        if (shown.kind !== 'unknown dashboard' && shown.kind !== 'unknown project') return;
        await this.parts!.letRunUnasked(('session' in shown ? shown.session : shown.running).store);
        // Meanwhile the tab may have been closed.
        if (this.shown !== shown) return;
        if ('running' in shown) return this.#run(shown.running);
        this.show({ kind: 'edited', session: shown.session });
        shown.session.runModes.onSetRuntimeMode();
    }

    /** The file of a project is another one after "Save As". */
    #followFile(store: ProjectStore): void {
        const isEdited = !this.runMode;
        this.#stops.push(
            reaction(
                () => store.filePath,
                (filePath, before) => {
                    if (isEdited && before) void files.release(before);
                    if (!filePath) return;
                    if (isEdited) void files.claim(filePath);
                    if (store.isInScrapbook) return;
                    const { projectType } = store.project!.settings.general;
                    void settings.setMruFilePath({ filePath, projectType, hasFlowSupport: store.projectTypeTraits.hasFlowSupport });
                },
                { fireImmediately: true }
            ),
            () => isEdited && store.filePath && void files.release(store.filePath)
        );
    }

    get hasExtensionDefinitions(): boolean {
        const { project } = this.projectStore ?? {};
        return project !== undefined && (partsOf(project).extensionDefinitions?.length ?? 0) > 0;
    }
}
