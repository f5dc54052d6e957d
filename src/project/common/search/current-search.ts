import type { QelObject } from '../model/qel-object.ts';
import type { QelValueObject } from '../model/value-object.ts';
import type { ImportDirective } from '../project/settings/directives.ts';
import { workInSlices } from '../work-in-slices.ts';
import { type PatternParameters, searchForPattern } from './pattern-search.ts';
import { searchForAllReferences, searchForReference } from './reference-search.ts';

export type SearchEvent = { type: 'clear' | 'start' | 'finish' } | { type: 'value'; valueObject: QelValueObject };

/** Receives what a search finds; answering false to a value ends the search. */
export type SearchCallback = (event: SearchEvent) => boolean | void;

export type SearchParameters = { searchCallback: SearchCallback } & (
    | ({ type: 'pattern' } & PatternParameters)
    | { type: 'object'; object: QelObject; includeAdditionObjects?: QelObject[] }
    | { type: 'references' }
);

/** The one search that runs in a project; a new one ends it. */
export class CurrentSearch {
    private stop: (() => void) | undefined;
    private searchCallback: SearchCallback | undefined;

    constructor(private readonly store: { readonly project: QelObject | undefined }) {}

    startNewSearch(parameters: SearchParameters): void {
        const { searchCallback } = parameters;
        searchCallback({ type: 'clear' });
        this.finishSearch();
        this.searchCallback = searchCallback;
        const { project } = this.store;
        if (!project || (parameters.type === 'pattern' && !parameters.pattern)) return;
        searchCallback({ type: 'start' });
        this.stop = workInSlices(this.report(startWalk(project, parameters), searchCallback), () => this.finishSearch());
    }

    /** Also tells the callback of a search that has found nothing to do. */
    finishSearch(): void {
        const { searchCallback } = this;
        this.stop?.();
        this.stop = undefined;
        this.searchCallback = undefined;
        searchCallback?.({ type: 'finish' });
    }

    private *report(hits: Iterable<QelValueObject | undefined>, callback: SearchCallback): Generator<void> {
        try {
            for (const valueObject of hits) {
                if (valueObject && callback({ type: 'value', valueObject }) === false) return;
                yield;
            }
        } catch (error) {
            // What was found stays, and the search still finishes.
            console.error(error);
        }
    }
}

function startWalk(project: QelObject, parameters: SearchParameters): Iterable<QelValueObject | undefined> {
    if (parameters.type === 'pattern') return searchForPattern(project, parameters);
    if (parameters.type === 'object') return searchForReference(project, parameters.object, parameters.includeAdditionObjects);
    return searchForAllReferences(project);
}

/** The store in which the project is open has one search. */
interface SearchedStore {
    readonly currentSearch: CurrentSearch;
}

export function startNewSearch(projectStore: SearchedStore, parameters: SearchParameters): void {
    projectStore.currentSearch.startNewSearch(parameters);
}

/** Finds what is used of imported projects. @contract */
export function importDirectiveUsage(projectStore: SearchedStore, searchCallback: SearchCallback): void {
    startNewSearch(projectStore, { type: 'references', searchCallback });
}

/** @contract */
export function importDirectiveUsageWithImportAs(
    projectStore: SearchedStore,
    object: ImportDirective,
    searchCallback: SearchCallback
): void {
    startNewSearch(projectStore, { type: 'object', object, searchCallback });
}
