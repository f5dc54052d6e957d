/*
 * Merges the installed extensions with the usable catalog entries in one computed builder, and
 * derives the lists, counts and nodes of the user interface from it. Section, filter, search text
 * and selection are the observable state, and a change to one of them makes the dependent lists
 * recompute. Changes of section and selections by id end in keepSelection, which reads the freshly
 * derived nodes, so the other fields must be set before it runs. Writing a filter or a search text
 * does not touch the selection.
 */
import { action, computed, makeObservable, observable, observableRef } from 'mobx';
import { brivonVersion } from '../../base/common/brivon-version.ts';
import { stringCompare } from '../../base/common/text.ts';
import { compareVersions } from '../../base/common/versions.ts';
import { extensions } from '../../platform/browser/extensions/extensions.ts';
import {
    type ExtensionDescriptor,
    getExtensionTitle,
    INSTRUMENT_EXTENSION_TYPE,
    MEASUREMENT_FUNCTIONS,
    PROJECT_EXTENSION
} from '../../platform/common/extensions/extension-descriptor.ts';
import type { CatalogEntry } from '../common/catalog.ts';
import { ExtensionsVersionsCatalogBuilder, type ExtensionVersions, ViewFilter } from '../common/extensions-versions.ts';
import { extensionsCatalog } from './extensions-catalog.ts';

export interface ExtensionNode {
    id: string;
    data: ExtensionDescriptor;
    selected: boolean;
}

/**
 * An entry without a minVersion fits any application; otherwise the running version must be equal
 * or higher.
 */
const isUsable = ({ brivon: { minVersion } }: CatalogEntry): boolean => !minVersion || compareVersions(brivonVersion, minVersion) >= 0;

/** What a list of extensions shows: a section of them, filtered and searched, and the selected one. */
export class ExtensionsManagerStore {
    section: string = INSTRUMENT_EXTENSION_TYPE;
    selectedExtension: ExtensionDescriptor | undefined = undefined;
    /** Only what the user chose; otherwise the store decides. */
    chosenFilter: ViewFilter | undefined = undefined;
    searchText = '';
    /** Names of extensions that the list leaves out. */
    excludeExtensions: readonly string[] | undefined = undefined;

    constructor() {
        // viewFilter is not annotated: its getter runs at each read, and observers still follow it
        // through the observables and computed values that it reads.
        makeObservable(this, {
            section: observable,
            selectedExtension: observableRef,
            chosenFilter: observable,
            searchText: observable,
            excludeExtensions: observableRef,
            extensionsVersionsCatalogBuilder: computed,
            all: computed,
            installed: computed,
            notInstalled: computed,
            newVersions: computed,
            newVersionsInAllSections: computed,
            extensionNodes: computed,
            selectedExtensionVersions: computed,
            switchToSection: action,
            select: action,
            setSearchText: action,
            selectExtensionById: action
        });
    }

    /**
     * Preinstalled extensions are skipped among the installed ones only; a catalog entry with the
     * same id would still be added. The result is computed, so the lists below share one builder
     * while something observes it.
     */
    get extensionsVersionsCatalogBuilder(): ExtensionsVersionsCatalogBuilder {
        const builder = new ExtensionsVersionsCatalogBuilder();
        for (const extension of extensions.values()) if (!extension.preInstalled) builder.addExtension(extension);
        for (const entry of extensionsCatalog.catalog) if (isUsable(entry)) builder.addExtension(entry);
        return builder;
    }

    get all(): ExtensionVersions[] {
        return this.getOfSection(ViewFilter.ALL);
    }

    get installed(): ExtensionVersions[] {
        return this.getOfSection(ViewFilter.INSTALLED);
    }

    get notInstalled(): ExtensionVersions[] {
        return this.getOfSection(ViewFilter.NOT_INSTALLED);
    }

    get newVersions(): ExtensionVersions[] {
        return this.getOfSection(ViewFilter.NEW_VERSIONS);
    }

    /**
     * Neither the section nor the search text narrows this list, unlike newVersions.
     */
    get newVersionsInAllSections(): ExtensionVersions[] {
        return this.extensionsVersionsCatalogBuilder.get(undefined, ViewFilter.NEW_VERSIONS);
    }

    get extensionNodes(): ExtensionNode[] {
        // Only this list leaves out excludeExtensions; the lists made by getOfSection still
        // contain them. The first map makes a new array, so the sort in place does not reorder
        // what the builder returned.
        return this.extensionsVersionsCatalogBuilder
            .get(this.section, this.viewFilter, this.searchText, this.excludeExtensions)
            .map(({ versionInFocus }) => versionInFocus)
            .sort((a, b) => stringCompare(getExtensionTitle(a), getExtensionTitle(b)))
            .map(data => ({ id: data.id, data, selected: data.id === this.selectedExtension?.id }));
    }

    /** The new versions as long as there are any, until the user picks a filter. */
    get viewFilter(): ViewFilter {
        // newVersions depends on section and search text, so without a chosen filter the answer
        // can change with either. With one new version listed it is NEW_VERSIONS, and once that is
        // installed it becomes ALL.
        return this.chosenFilter ?? (this.newVersions.length > 0 ? ViewFilter.NEW_VERSIONS : ViewFilter.ALL);
    }

    set viewFilter(filter: ViewFilter) {
        this.select({ chosenFilter: filter });
    }

    get selectedExtensionVersions(): ExtensionVersions | undefined {
        // Looked up by id, so the result is current even if selectedExtension still holds an older
        // descriptor.
        return this.selectedExtension && this.getExtensionVersionsById(this.selectedExtension.id);
    }

    getExtensionVersionsById(id: string): ExtensionVersions | undefined {
        return this.extensionsVersionsCatalogBuilder.getById(id);
    }

    getSelectedExtensionByVersion(version: string): ExtensionDescriptor | undefined {
        return this.selectedExtensionVersions?.allVersions.find(extension => extension.version === version);
    }

    /**
     * Arrow functions keep their this, so they can be passed directly as click handlers.
     */
    switchToInstrumentExtensions = (): void => this.switchToSection(INSTRUMENT_EXTENSION_TYPE);
    switchToProjectExtensions = (): void => this.switchToSection(PROJECT_EXTENSION);
    switchToMeasurementExtensions = (): void => this.switchToSection(MEASUREMENT_FUNCTIONS);

    switchToSection(section: string): void {
        // The section comes first because the check of the filter and the nodes both read it. The
        // filter comes before keepSelection, since it decides which nodes are listed.
        this.section = section;
        if (this.chosenFilter !== undefined && this.getOfSection(this.chosenFilter).length === 0) this.chosenFilter = ViewFilter.ALL;
        this.keepSelection();
    }

    select(changes: Partial<Pick<ExtensionsManagerStore, 'selectedExtension' | 'chosenFilter' | 'excludeExtensions'>>): void {
        // Runs as one action, so several fields change together before observers react. A key
        // given as undefined is written too, which clears that field.
        Object.assign(this, changes);
    }

    onSearchChange = (event: { target: { value: string } }): void => {
        this.setSearchText(event.target.value);
        // Typing shows matches under ALL, even if another filter was chosen. Calling setSearchText
        // alone leaves the filter as it is.
        this.viewFilter = ViewFilter.ALL;
    };

    setSearchText(text: string): void {
        this.searchText = text;
    }

    selectExtensionById(id: string): void {
        // Searches only the listed nodes: an extension hidden by filter, search or exclusion is
        // not found, and the first listed one is selected instead.
        this.selectedExtension = this.extensionNodes.find(node => node.id === id)?.data;
        this.keepSelection();
    }

    /** Something listed is selected, if anything is listed. */
    private keepSelection(): void {
        const nodes = this.extensionNodes;
        // Compared by id through node.selected, so a selection that is still listed is left alone.
        // With an empty list the selection becomes undefined.
        if (!nodes.some(node => node.selected)) this.selectedExtension = nodes[0]?.data;
    }

    private getOfSection(filter: ViewFilter): ExtensionVersions[] {
        return this.extensionsVersionsCatalogBuilder.get(this.section, filter, this.searchText);
    }
}

/** The one of the extensions page and of the dialog in which a project chooses its extensions. */
export const extensionsManagerStore = new ExtensionsManagerStore();
