/*
 * Keeps section, folder, selected type, typed name and search text, and derives the lists, the
 * folder tree and the selected entry from them. Nothing derived is stored, so a new search text or
 * a newly read catalog shows in all of them at the next read. Changing the folder also selects its
 * first entry, and changing the section or the search goes through the same step.
 */
import { action, computed, makeObservable, observable, observableRef } from 'mobx';
import { mirror } from '../../platform/browser/messages/main-process.ts';
import { settingsMirror } from '../../platform/common/settings/settings-service.ts';
import { standardProjectTypes, zarboProjectTypes } from './built-in-types.ts';
import { isGitProject, searchFilter, toExampleEntries } from './entries.ts';
import { examplesCatalog } from './examples-catalog.ts';
import { ALL_EXAMPLES, ALL_TEMPLATES, exampleFolders, type FolderLists, type FolderNode, hasFolder, listExamples, STANDARD, templateFolders, TEMPLATES, ZARBO } from './folders.ts';
import type { ProjectTypeEntry } from './project-type-entry.ts';
import type { Section } from './saved-options.ts';

const settings = mirror(settingsMirror);

/** What new projects can begin with, in folders, searched, and the one that is selected. */
export class ProjectTypesStore {
    folder: string;
    /** The id of the selected entry. */
    type: string | undefined;
    /** Only what the user has typed; `projectName` is what counts. */
    name: string | undefined = undefined;
    searchText = '';
    /** What the template server offers. */
    templateProjects: readonly ProjectTypeEntry[] = [];

    constructor(public section: Section) {
        this.folder = allFolderOf(section);
        this.type = section === 'templates' ? 'dashboard' : undefined;
        // Getters that are not named here, such as `standard` and `projectTypes`, are not cached,
        // but what they read is still tracked. `templateProjects` is observed by reference: assign
        // a new array, as changing the old one in place would go unnoticed.
        makeObservable(this, {
            section: observable,
            folder: observable,
            type: observable,
            name: observable,
            searchText: observable,
            templateProjects: observableRef,
            allTemplateProjectTypes: computed,
            exampleProjectTypes: computed,
            folders: computed,
            changeFolder: action,
            changeType: action,
            onSearchChange: action,
            showSection: action
        });
    }

    get standard(): ProjectTypeEntry[] {
        return standardProjectTypes.filter(searchFilter(this.searchText));
    }

    get zarbo(): ProjectTypeEntry[] {
        return zarboProjectTypes.filter(searchFilter(this.searchText));
    }

    get templates(): ProjectTypeEntry[] {
        return this.templateProjects.filter(searchFilter(this.searchText));
    }

    get allTemplateProjectTypes(): ProjectTypeEntry[] {
        return [...this.standard, ...this.zarbo, ...this.templates];
    }

    /** The examples by their folders, as far as the search finds them. */
    get exampleProjectTypes(): FolderLists {
        // Until a first catalog is kept, the current one stands in for it, so nothing counts as
        // new. Later, with a and b at the start and a, b and c now, only c is new.
        const { catalog, catalogAtStart = catalog } = examplesCatalog;
        const known = new Set(toExampleEntries(catalogAtStart).map(({ id }) => id));
        return listExamples(toExampleEntries(catalog).filter(searchFilter(this.searchText)), ({ id }) => !known.has(id));
    }

    /**
     * An example folder that does not exist gives an empty list. Among the templates, any id other
     * than the three listed gives those from the server.
     */
    get projectTypes(): readonly ProjectTypeEntry[] {
        if (this.section === 'examples') return this.exampleProjectTypes.get(this.folder) ?? [];
        const lists: Record<string, ProjectTypeEntry[]> = { [ALL_TEMPLATES]: this.allTemplateProjectTypes, [STANDARD]: this.standard, [ZARBO]: this.zarbo };
        return lists[this.folder] ?? this.templates;
    }

    /**
     * Folders that the search leaves empty drop out of the tree. The label of the server's folder
     * is its address without the scheme and a final slash.
     */
    get folders(): FolderNode {
        if (this.section === 'examples') return exampleFolders(this.exampleProjectTypes);
        return templateFolders([
            [ALL_TEMPLATES, 'All Templates', this.allTemplateProjectTypes],
            [STANDARD, 'Builtin Templates', this.standard],
            [ZARBO, 'Zarbo Script Templates', this.zarbo],
            [TEMPLATES, `From ${settings.templateServer.replace(/^https?:\/\/|\/$/g, '')}`, this.templates]
        ]);
    }

    hasFolder(id: string): boolean {
        return hasFolder(this.folders, id);
    }

    /**
     * Looks only at the list on show: an entry hidden by the search gives undefined, though `type`
     * still holds its id.
     */
    get selectedProjectType(): ProjectTypeEntry | undefined {
        return this.projectTypes.find(({ id }) => id === this.type);
    }

    /**
     * Unlike `selectedProjectType`, this looks through all that the server offers, whatever the
     * folder or search. Built-in types are not among them and give undefined.
     */
    get selectedTemplateProject(): ProjectTypeEntry | undefined {
        return this.section === 'templates' ? this.templateProjects.find(({ id }) => id === this.type) : undefined;
    }

    get isSelectedExampleWithGitRepository(): boolean {
        return this.section === 'examples' && this.selectedProjectType !== undefined && isGitProject(this.selectedProjectType);
    }

    get gitCloneUrl(): string | undefined {
        return (this.selectedTemplateProject ?? this.selectedProjectType)?.repository;
    }

    /**
     * An emptied name is kept as '', because `??` falls back to the proposed one only while
     * nothing has been typed.
     */
    get projectName(): string {
        return this.name ?? this.selectedProjectType?.defaultProjectName ?? '';
    }

    changeFolder(id: string): void {
        if (id === this.folder) return;
        this.folder = id;
        // The folder must be set before this, since `projectTypes` reads it. An empty folder
        // leaves nothing selected.
        this.type = this.projectTypes[0]?.id;
        if (this.section === 'examples') this.name = undefined;
    }

    /**
     * A typed name is dropped among examples, so that the next one proposes its own; among
     * templates it outlasts the change.
     */
    changeType(id: string): void {
        this.type = id;
        if (this.section === 'examples') this.name = undefined;
    }

    /** A search that finds nothing here but something in the other section goes there. */
    onSearchChange(text: string): void {
        // Set first, because `changeFolder` picks the first entry from lists that are already
        // filtered by it.
        this.searchText = text;
        const isTemplates = this.section === 'templates';
        // If this folder is open already, nothing happens, and the type stays even if the search
        // now hides it.
        this.changeFolder(allFolderOf(this.section));
        const templates = this.allTemplateProjectTypes;
        // `listExamples` puts this key into its map even when nothing is found, which is what the
        // `!` relies on.
        const examples = this.exampleProjectTypes.get(ALL_EXAMPLES)!;
        const [here, there] = isTemplates ? [templates, examples] : [examples, templates];
        if (here.length === 0 && there.length > 0) this.showSection(isTemplates ? 'examples' : 'templates');
    }

    /** What was selected before may be gone: new examples are new only once. */
    leaveMissingFolder(): void {
        // A folder without entries is missing from the tree as well, so this also leaves one that
        // has become empty.
        if (!this.hasFolder(this.folder)) this.changeFolder(allFolderOf(this.section));
    }

    showSection(section: Section): void {
        if (section === this.section) return;
        // Must change before the folder does, as `projectTypes` chooses its source by the section;
        // the entry selected next would otherwise come from the old one.
        this.section = section;
        this.changeFolder(allFolderOf(section));
    }
}

/**
 * Stands below the class that calls it, so a store can be made only once this module has been
 * evaluated.
 */
const allFolderOf = (section: Section) => (section === 'templates' ? ALL_TEMPLATES : ALL_EXAMPLES);
