import { action, computed, makeObservable, observable, observableRef, runInAction } from 'mobx';
import { getFileName, getFolderName, getValidFileNameFromFileName } from '../../../base/common/file-names.ts';
import { choose, chooseFileToSave, settle } from '../dialogs/project-dialogs.ts';
import { OutputSections, type OutputUIState, type ProjectView } from '../messages/output-sections.ts';
import { getObjectFromPath, getObjectFromStringPath } from '../model/object-path.ts';
import type { QelNode } from '../model/object-tree.ts';
import type { QelObjectClass } from '../model/qel-object.ts';
import { loadProject } from './project-text.ts';
import { getProject } from '../project/project-helpers.ts';
import type { ProjectSurroundings } from '../project/project-surroundings.ts';
import type { ProjectTypeTraits } from '../project/project-types.ts';
import type { Project } from '../project/project.ts';
import { PROJECT_FILE_FILTERS } from '../project/settings/file-checks.ts';
import { CurrentSearch } from '../search/current-search.ts';
import type { ChangedStore } from '../undo/changed-store.ts';
import { type Revision, UndoManager } from '../undo/undo-manager.ts';
import {
    addAllToProject,
    addToProject,
    deleteFromProject,
    deleteOneFromProject,
    insertAfterInProject,
    insertBeforeInProject,
    insertIntoProject,
    updateInProject,
    updateWithoutUndo
} from '../undo/edits.ts';
import { FileFacts } from './file-facts.ts';
import { isInScrapbook, isValidUrl, relativePath, resolvePath } from './file-paths.ts';
import { type FileVersion, KnownVersion } from './file-version.ts';
import { OpenProjectsManager } from './open-projects-manager.ts';
import { findFilesLeftBehind } from './follow-files.ts';
import { followOwnChange } from './own-projects.ts';
import { getProjectTitle, save } from './project-file.ts';
import { projectFiles } from './project-files.ts';
import type { UIState } from './ui-state.ts';

/** What a store is for. Only a project editor can change its project. */
export type ProjectStoreContext =
    | { type: 'project-editor' | 'run-tab' | 'read-only' | 'revision' }
    | { type: 'instrument-dashboard'; instrument: unknown; settings?: InstrumentSettings | undefined }
    /** The path is the place in the run around. */
    | { type: 'run-embedded'; parentProjectStore: ProjectStore; dashboardPath: string };

/** Where an instrument keeps what its dashboards go on with. */
export interface InstrumentSettings {
    path: string;
    /** The name of this one among them. */
    dashboard: string;
    /** The same for each instrument that has this dashboard. */
    findPathsOfAll(): Promise<string[]>;
}

/** The views that show objects of the project. */
export interface ProjectNavigation {
    /** Opens the editors of the objects and selects them. */
    showObjects(objects: QelNode[]): void;
    navigateTo(object: QelNode): void;
}

/** What runs the project; its own area knows more of it. */
export interface ProjectRuntime {
    /** The user looks into the run; otherwise the project shows only itself. */
    readonly isDebuggerActive: boolean;
    /** The theme that a flow has chosen. */
    readonly theme?: Project['themes'][number] | undefined;
}

/** The owner of one open project document. */
export class ProjectStore implements ProjectSurroundings, ProjectView, ChangedStore {
    project: Project | undefined = undefined;
    filePath: string | undefined = undefined;
    backgroundCheckEnabled = true;
    /** Absent while the project is being edited. */
    runtime: ProjectRuntime | undefined = undefined;

    /** What the user has chosen in the editor. */
    selectedTheme: Project['themes'][number] | undefined = undefined;

    /** The current state of the document, the saved one, and the one after the last complete change. */
    lastRevision: Revision | undefined;
    savedRevision: Revision | undefined;
    lastRevisionStable: Revision | undefined;
    /** The state that was built last without errors. */
    lastSuccessfulBuildRevision: Revision | undefined;
    /** No undo step leads back behind these changes. */
    private changesWithoutUndo = 0;
    private savedChangesWithoutUndo = 0;

    readonly outputSectionsStore = new OutputSections(this);
    readonly openProjectsManager = new OpenProjectsManager(this);
    readonly currentSearch = new CurrentSearch(this);
    readonly fileFacts = new FileFacts();

    /** Set by the page that shows the project. */
    navigation?: ProjectNavigation;
    outputUIState?: OutputUIState;
    uiStateStore?: UIState;

    /** Objects by the short ids that views hold. */
    readonly objects = new Map<string, QelNode>();
    /** The action components that the project's extensions bring. */
    readonly importedActionComponentClasses = new Map<string, QelObjectClass>();

    /** What the project's file held when it was read or written here. */
    readonly fileVersion = new KnownVersion();
    private readonly ownUndoManager: UndoManager | undefined;
    private lastChildId = 0;
    private lastSave: Promise<unknown> = Promise.resolve();

    static create(context: ProjectStoreContext): ProjectStore {
        return new ProjectStore(context);
    }

    private constructor(readonly context: ProjectStoreContext) {
        if (context.type === 'project-editor') {
            this.lastRevision = this.savedRevision = this.lastRevisionStable = {};
            this.ownUndoManager = new UndoManager(this);
        }
        makeObservable<this, 'changesWithoutUndo' | 'savedChangesWithoutUndo'>(this, {
            project: observableRef,
            filePath: observable,
            backgroundCheckEnabled: observable,
            runtime: observableRef,
            selectedTheme: observableRef,
            lastRevision: observableRef,
            savedRevision: observableRef,
            lastRevisionStable: observableRef,
            lastSuccessfulBuildRevision: observableRef,
            changesWithoutUndo: observable,
            savedChangesWithoutUndo: observable,
            title: computed,
            setModified: action,
            changedWithoutUndo: action,
            updateLastRevisionStable: action,
            setProject: action
        });
    }

    get canEdit(): boolean {
        return this.ownUndoManager !== undefined;
    }

    /** The file that the user has opened, when he is asked what may be done for it. */
    get openedPath(): string {
        return this.context.type === 'run-embedded' ? this.context.parentProjectStore.openedPath : (this.filePath ?? '');
    }

    /** Nobody edits or looks into the project: it is opened to run. */
    get isOnlyRun(): boolean {
        return this.context.type === 'run-tab' || this.context.type === 'run-embedded' || this.context.type === 'instrument-dashboard';
    }

    /** No file would get changes of a project that this one only uses. */
    undoManagerFor(place: QelNode): UndoManager {
        const project = getProject(place);
        if (project._isReadOnly) throw new Error(`"${project.projectName}" is only used by this project. Open it to change it.`);
        return this.undoManager;
    }

    get undoManager(): UndoManager {
        if (!this.ownUndoManager) throw new Error('This project is open for reading only.');
        return this.ownUndoManager;
    }

    /** What the project is shown in; absent: the first one. */
    get currentTheme(): Project['themes'][number] | undefined {
        return this.runtime ? this.runtime.theme : this.selectedTheme;
    }

    get isModified(): boolean {
        return this.lastRevision !== this.savedRevision || this.changesWithoutUndo !== this.savedChangesWithoutUndo;
    }

    get projectTypeTraits(): ProjectTypeTraits {
        return this.project!.projectTypeTraits;
    }

    get masterProjectEnabled(): boolean {
        return Boolean(this.project?.settings.general.masterProject);
    }

    get masterProject(): Project | undefined {
        return this.project?.masterProject;
    }

    get isScpiInstrument(): boolean {
        return this.project?.settings.general.commandsProtocol === 'SCPI';
    }

    get title(): string {
        return getProjectTitle(this.filePath ?? '');
    }

    // Opening

    /** Reads a project with all that it imports. A file that can't be read leaves the store without a project. */
    async openFile(filePath: string): Promise<void> {
        const open = () => this.openProjectsManager.openMainProject(filePath);
        const before = this.filePath;
        // What is read asks for the project's folder.
        runInAction(() => (this.filePath = filePath));
        try {
            this.setProject(await (this.canEdit ? this.fileVersion.whileReading(filePath, open) : open()), filePath);
        } catch (error) {
            runInAction(() => (this.filePath = before));
            throw error;
        }
    }

    /** Puts a text in the place of the project that was opened, as changes that aren't saved. The version is that of the file on which it stands. */
    async restore(text: string, version: FileVersion | undefined): Promise<void> {
        const { filePath, project: opened } = this;
        const project = loadProject(this, text);
        project._fileDigest = opened?._fileDigest;
        project._isDashboardBuild = opened?._isDashboardBuild ?? false;
        await this.openProjectsManager.openWith(project, filePath!);
        this.setProject(project, filePath);
        this.fileVersion.set(version);
        this.changedWithoutUndo();
    }

    newProject(): void {
        this.setProject(this.getNewProject(), undefined);
    }

    /** A project with the content of a new one, not set in the store. */
    getNewProject(): Project {
        return loadProject(this, { settings: { general: {}, build: {} } });
    }

    setProject(project: Project, filePath: string | undefined): void {
        this.project = project;
        this.filePath = filePath;
        project._store = this;
        this.ownUndoManager?.clear();
    }

    /** To be called when the project is there and stays: it then follows the other projects that it uses. */
    mount(): void {
        this.openProjectsManager.mount();
    }

    /** Ends what the store still does. */
    unmount(): void {
        this.openProjectsManager.unmount();
        this.currentSearch.finishSearch();
    }

    // Changing

    setModified(revision: Revision): Revision {
        const previous = this.lastRevision!;
        this.lastRevision = revision;
        // A change outside groups is complete at once.
        if (!this.ownUndoManager?.isGroupOpen) this.updateLastRevisionStable();
        return previous;
    }

    /** For changes of the document that no undo step holds. */
    changedWithoutUndo(): void {
        this.changesWithoutUndo++;
        this.setModified({});
    }

    updateLastRevisionStable(): void {
        this.lastRevisionStable = this.lastRevision;
    }

    readonly addObject = addToProject;
    readonly addObjects = addAllToProject;
    readonly insertObject = insertIntoProject;
    readonly insertObjectBefore = insertBeforeInProject;
    readonly insertObjectAfter = insertAfterInProject;
    readonly updateObject = updateInProject;
    readonly updateWithoutUndo = updateWithoutUndo;
    readonly deleteObject = deleteOneFromProject;
    readonly deleteObjects = deleteFromProject;

    // Saving

    /** Answers false when the user has cancelled. */
    save(): Promise<boolean> {
        return this.saveToFile(false);
    }

    saveAs(): Promise<boolean> {
        return this.saveToFile(true);
    }

    /** Completes when nothing is being written any more, whether that went well or not. */
    async saved(): Promise<void> {
        await this.lastSave.catch(() => {});
    }

    /** One after the other: the newest text is written last, and to the file that the document then has. */
    private saveToFile(saveAs: boolean): Promise<boolean> {
        const save = () => this.saveNow(saveAs);
        const saving = this.lastSave.then(save, save);
        this.lastSave = saving;
        return saving;
    }

    private async saveNow(saveAs: boolean): Promise<boolean> {
        if (!this.project) return true;
        const defaultPath = this.isInScrapbook ? getValidFileNameFromFileName(this.title) : this.filePath;
        const options = { defaultPath, filters: PROJECT_FILE_FILTERS, extension: 'qel-project' };
        const filePath = this.filePath && !saveAs ? this.filePath : await chooseFileToSave(options);
        if (!filePath) return false;
        if (filePath !== this.filePath && (await projectFiles().isEdited?.(filePath)))
            throw new Error(`"${getFileName(filePath)}" is open in another tab. Close it first, or choose another name.`);
        if (filePath === this.filePath && !saveAs && (await this.fileVersion.isOutdated(filePath))) {
            const answer = await this.askAboutOthersChanges(filePath);
            if (answer !== 'Replace It') return answer === 'Save As...' && this.saveNow(true);
        }
        const before = this.fileVersion.get();
        let { lastRevision, changesWithoutUndo } = this;
        const left = await findFilesLeftBehind(this, getFolderName(filePath));
        await save(this, filePath, copy => {
            ({ lastRevision, changesWithoutUndo } = this);
            left.followInCopy(copy);
        });
        this.fileVersion.follow(filePath);
        const [old, written] = [before, this.fileVersion.get()].map(version => version.then(found => found?.digest));
        followOwnChange(old, written).catch(() => {});
        // In a scrapbook it was known by its address.
        if (this.isInScrapbook && filePath !== this.filePath) followOwnChange(this.filePath, written).catch(() => {});
        for (const path of new Set([this.filePath, filePath])) if (path) settle(path);
        runInAction(() => {
            this.filePath = filePath;
            // What was changed while the file was written isn't saved.
            this.savedRevision = lastRevision;
            this.savedChangesWithoutUndo = changesWithoutUndo;
            left.follow();
        });
        return true;
    }

    private askAboutOthersChanges(filePath: string): Promise<'Replace It' | 'Save As...' | 'Cancel'> {
        if (this.isInScrapbook) {
            const advice = 'Saving would replace what it has now. Save this project as a file, or reload it and make your changes again.';
            return choose(`"${this.title}" was changed elsewhere.`, advice, ['Save As...', 'Cancel']);
        }
        const message = `"${getFileName(filePath)}" was changed by another program.`;
        return choose(message, 'Saving would replace what that program has written.', ['Replace It', 'Save As...', 'Cancel']);
    }

    // Finding

    getChildId(): string {
        return String(++this.lastChildId);
    }

    getObjectFromObjectId(id: string): QelNode | undefined {
        return this.objects.get(id);
    }

    getObjectFromStringPath(path: string): QelNode | undefined {
        return this.project && getObjectFromStringPath(this.project, path);
    }

    getObjectFromPath(path: readonly (string | number)[]): QelNode | undefined {
        return this.project && getObjectFromPath(this.project, path);
    }

    // Files

    get isInScrapbook(): boolean {
        return isInScrapbook(this.filePath ?? '');
    }

    /** The folder of the project file. */
    getAbsoluteProjectFolderPath(): string {
        return this.filePath ? getFolderName(this.filePath) : '';
    }

    /** What an imported project names lies in its own folder. */
    getAbsoluteFilePath(path: string, folder = this.getAbsoluteProjectFolderPath()): string {
        return isValidUrl(path) ? path : resolvePath(folder, path);
    }

    /** From a project that has no folder a path leads to its file only as it is. */
    getFilePathRelativeToProjectPath(path: string, folder = this.isInScrapbook ? '' : this.getAbsoluteProjectFolderPath()): string {
        return isValidUrl(path) || !folder ? path : relativePath(folder, path);
    }

    getFolderPathRelativeToProjectPath(path: string): string {
        return this.getFilePathRelativeToProjectPath(path) || '.';
    }

    fileExists(path: string): boolean {
        return this.fileFacts.exists(path);
    }
}
