import { action, makeObservable, observable, reaction, runInAction } from 'mobx';
import { mainProcess, mirror } from '../../platform/browser/messages/main-process.ts';
import { applicationInfo } from '../../platform/common/application-info.ts';
import { filesService } from '../../platform/common/files/files-service.ts';
import { newProjectsService } from '../common/new-projects-service.ts';
import { PROJECT_EXTENSION } from '../common/sources.ts';
import { createProject, type DialogHolder } from './create-project.ts';
import { toTemplateEntry } from './entries.ts';
import { examplesCatalog } from './examples-catalog.ts';
import { NEW_EXAMPLES } from './folders.ts';
import { ProjectTypesStore } from './project-types-store.ts';
import { FIRST_OPTIONS, OPTION_NAMES, pickOptions, readSavedOptions, SaveOptionsFlags, type Section, type WizardOptions, writeSavedOptions } from './saved-options.ts';

const service = mainProcess.client(newProjectsService);
const files = mainProcess.client(filesService);
const info = mirror(applicationInfo);

const REQUIRED = 'This field is required.';

const joinPath = (...steps: string[]) => steps.join(info.pathSeparator);

/** What is typed without a beginning, or with "~", is meant from the user's own folder. */
function wholePath(path: string): string {
    if (/^([\\/]|[a-z]:)/i.test(path)) return path;
    const steps = path.replace(/^~(?=[\\/]|$)[\\/]*/, '');
    return steps ? joinPath(info.homeFolder, steps) : info.homeFolder;
}

/** Each option is a field of the model. */
export interface WizardModel extends WizardOptions {}

/** The New Project wizard: what can be chosen, the user's choices, and what is wrong with them. It lives as long as the window. */
export class WizardModel extends ProjectTypesStore {
    nameError: string | undefined = undefined;
    locationError: string | undefined = undefined;
    zarboProjectFileError: string | undefined = undefined;
    zarboProjectFileDownloadError: string | undefined = undefined;
    projectCreationError: string | undefined = undefined;
    /** Why, in the words of whatever failed. */
    projectCreationReason: string | undefined = undefined;
    isGitMissing = false;
    progress = '';
    createProjectInProgress = false;

    lastOptions: WizardOptions;
    /** Searches can lead to the other one. */
    readonly ownSection: Section;
    /** Something was selected since the view came. */
    #hasChosen = false;
    /** One for each view: the dialog can stand over the page. */
    #watchers: (() => void)[] = [];

    constructor(section: Section) {
        super(section);
        this.ownSection = section;
        const location = joinPath(info.homeFolder, 'qel-projects', ...(section === 'templates' ? [] : ['examples']));
        Object.assign(this, FIRST_OPTIONS, { location }, readSavedOptions(section));
        makeObservable(this, {
            ...Object.fromEntries(OPTION_NAMES.map(name => [name, observable])),
            nameError: observable,
            locationError: observable,
            zarboProjectFileError: observable,
            zarboProjectFileDownloadError: observable,
            projectCreationError: observable,
            projectCreationReason: observable,
            isGitMissing: observable,
            progress: observable,
            createProjectInProgress: observable,
            set: action,
            clearCreationError: action
        });
        this.lastOptions = pickOptions(this);
        if (section === 'examples') examplesCatalog.onNewCatalog = () => this.#showNewExamples();
    }

    /** Changes fields for the view. */
    set(fields: Partial<WizardOptions & Pick<WizardModel, 'name' | 'searchText'>>): void {
        Object.assign(this, fields);
    }

    /** The project is a copy of a whole repository, which always gets a folder of its own. */
    get isCloned(): boolean {
        return this.selectedTemplateProject !== undefined || (this.isSelectedExampleWithGitRepository && this.gitClone);
    }

    get projectFolderPath(): string | undefined {
        const { projectName } = this;
        const location = this.location?.trim();
        if (!location || !projectName) return undefined;
        const path = wholePath(location);
        return this.isCloned || this.createDirectory ? joinPath(path.replace(/[\\/]$/, ''), projectName) : path;
    }

    /** The firmware project that the user has chosen for an applet or script. */
    get zarboProjectPath(): string | undefined {
        const path = this.zarboProjectFile?.trim();
        return path && wholePath(path);
    }

    get projectFilePath(): string | undefined {
        return this.projectFolderPath && joinPath(this.projectFolderPath, this.projectName + PROJECT_EXTENSION);
    }

    validateName(): boolean {
        const name = this.projectName.trim();
        const isValid = /[a-z_-]/i.test(name) && !/[\\/\0]/.test(name);
        return this.#report('nameError', name ? (isValid ? undefined : 'Invalid project name') : REQUIRED);
    }

    async validateLocation(): Promise<boolean> {
        return this.#report('locationError', await this.#findLocationError());
    }

    async validateZarboProjectFile(): Promise<boolean> {
        this.#report('zarboProjectFileDownloadError', undefined);
        const path = this.zarboProjectPath;
        if (this.zarboProjectOption === 'download') return this.#report('zarboProjectFileError', undefined);
        if (!path) return this.#report('zarboProjectFileError', REQUIRED);
        return this.#report('zarboProjectFileError', (await files.exists(path)) ? undefined : 'File does not exist.');
    }

    async #findLocationError(): Promise<string | undefined> {
        if (!this.location?.trim()) return REQUIRED;
        const { projectFolderPath: folder, projectFilePath: file } = this;
        if (this.section !== 'templates' || !folder || !file) return undefined;
        if (this.selectedTemplateProject || this.createDirectory) return (await files.exists(folder)) ? `Folder "${folder}" already exists.` : undefined;
        return (await files.exists(file)) ? 'Project with the same name already exists at this location.' : undefined;
    }

    #report(field: 'nameError' | 'locationError' | 'zarboProjectFileError' | 'zarboProjectFileDownloadError', text: string | undefined): boolean {
        runInAction(() => (this[field] = text));
        return text === undefined;
    }

    mount(): void {
        runInAction(() => {
            this.name = this.nameError = this.locationError = undefined;
            this.zarboProjectFileDownloadError = this.zarboProjectFileError = undefined;
            this.clearCreationError();
            if (!this.createProjectInProgress) this.progress = '';
        });
        this.showOwnSection();
        if (this.section === 'examples') examplesCatalog.load();
        else {
            void this.fetchTemplateProjects().then(() => this.leaveMissingFolder());
            // Searches find examples too.
            if (!examplesCatalog.catalogAtStart) void examplesCatalog.readCatalog();
        }
        const watchers = [
            reaction(
                () => examplesCatalog.catalog,
                () => this.section === 'examples' && this.leaveMissingFolder()
            ),
            reaction(() => [this.projectName, this.location, this.createDirectory, this.type, this.zarboProjectFile, this.zarboProjectOption], () => this.#checkAgain()),
            reaction(
                () => [this.section, this.folder, this.type],
                (_, before) => {
                    this.#hasChosen = before !== undefined;
                    // It was about what was selected before.
                    this.clearCreationError();
                    this.saveOptions(SaveOptionsFlags.View);
                },
                { fireImmediately: true }
            )
        ];
        this.#watchers.push(() => watchers.forEach(stop => stop()));
    }

    /** Without a search, one is back where it began. */
    override onSearchChange(text: string): void {
        if (text) super.onSearchChange(text);
        else this.showOwnSection();
    }

    /** Ends a search that went to the other section. */
    showOwnSection(): void {
        runInAction(() => (this.searchText = ''));
        this.showSection(this.ownSection);
    }

    unmount(): void {
        this.#watchers.pop()?.();
    }

    /** Makes the project and opens it, unless told otherwise. True when it was made. */
    createProject(holder: DialogHolder, runMode = false, open = true): Promise<boolean> {
        return createProject(this, holder, runMode, open);
    }

    clearCreationError(): void {
        this.projectCreationError = this.projectCreationReason = undefined;
        this.isGitMissing = false;
    }

    /** A shown error goes as soon as its field is right. */
    #checkAgain(): void {
        if (this.nameError) this.validateName();
        if (this.locationError) void this.validateLocation();
        if (this.zarboProjectFileError) void this.validateZarboProjectFile();
    }

    /** Entries show at once, and what their projects say about themselves as it arrives. */
    async fetchTemplateProjects(): Promise<void> {
        try {
            const repositories = await service.findTemplateRepositories();
            runInAction(() => (this.templateProjects = repositories.map(repository => toTemplateEntry(repository))));
            for (const repository of repositories) {
                const details = await service.describeTemplateRepository(repository.html_url).catch(error => console.error(`The template "${repository.name}" can't be read:`, error));
                if (!details) continue;
                const described = toTemplateEntry(repository, details);
                runInAction(() => (this.templateProjects = this.templateProjects.map(entry => (entry.id === described.id ? described : entry))));
            }
        } catch (error) {
            console.error("The template server can't be asked:", error);
        }
    }

    saveOptions(kind: SaveOptionsFlags): void {
        if (kind === SaveOptionsFlags.All) this.lastOptions = pickOptions(this);
        // A search that went to the other section must not cost that one its options.
        else if (this.section !== this.ownSection) return;
        writeSavedOptions(this, this.lastOptions);
    }

    /** Not while the user is about to make a project of another one. */
    #showNewExamples(): void {
        if (this.section === 'examples' && !this.#hasChosen && this.exampleProjectTypes.get(NEW_EXAMPLES)?.length) this.changeFolder(NEW_EXAMPLES);
    }
}

export const makeTemplatesWizardModel = (): WizardModel => new WizardModel('templates');
export const makeExamplesWizardModel = (): WizardModel => new WizardModel('examples');

export const wizardModelTemplates = makeTemplatesWizardModel();
export const wizardModelExamples = makeExamplesWizardModel();
