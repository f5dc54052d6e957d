import { action, makeObservable, observable, observableRef, runInAction } from 'mobx';
import type { RowValues } from '../../../platform/common/database/row-format.ts';
import { searchHistory } from '../../common/history-queries.ts';
import type { History } from './history.ts';
import type { HistoryRow } from './history-item.ts';

/** A search begins so long after the last change of its text. */
const CONF_START_SEARCH_TIMEOUT = 250;

/** The first hits are shown as soon as there are some; later ones come in larger steps. */
const FIRST_HITS = 20;
const MORE_HITS = 500;

/** A row that contains the searched text. */
export class SearchResult {
    private readonly search: HistorySearch;
    private readonly values: RowValues;
    private row: HistoryRow | undefined;

    constructor(search: HistorySearch, values: RowValues) {
        this.search = search;
        this.values = values;
    }

    get id(): string {
        return this.values[0];
    }

    /** Made when it's first shown: there may be a million hits. */
    get logEntry(): HistoryRow {
        return (this.row ??= this.search.history.options.store.format.fromValues(this.values) as HistoryRow);
    }

    get selected(): boolean {
        return this.search.selectedSearchResult === this;
    }
}

/** Looks for a text in the messages of a history, step by step, so that the first hits are there at once. */
export class HistorySearch {
    /** There is a search, going on or finished. */
    searchActive = false;
    /** Oldest first. */
    readonly searchResults = observable.array<SearchResult>([], { deep: false });
    searchInProgress = false;
    selectedSearchResult: SearchResult | undefined = undefined;
    /** As the user has typed it. */
    text = '';
    readonly history: History;
    private pendingStart: ReturnType<typeof setTimeout> | undefined;
    /** Steps of earlier searches are dropped. */
    private run = 0;

    constructor(history: History) {
        this.history = history;
        makeObservable(this, {
            text: observable,
            searchActive: observable,
            searchInProgress: observable,
            selectedSearchResult: observableRef,
            search: action,
            stopSearch: action,
            clearSearch: action
        });
    }

    /** Searches once no other text has come for a moment. The empty text ends the search. */
    search(text: string): void {
        this.stopSearch();
        clearTimeout(this.pendingStart);
        this.text = text;
        this.pendingStart = setTimeout(() => void this.doSearch(), CONF_START_SEARCH_TIMEOUT);
    }

    /** Searches anew, among other rows. */
    update(): void {
        if (this.text || this.searchActive) this.search(this.text);
    }

    /** Ends searching; the hits stay. */
    stopSearch(): void {
        this.run++;
        clearTimeout(this.pendingStart);
        this.searchInProgress = false;
    }

    clearSearch(): void {
        this.stopSearch();
        this.searchActive = false;
        this.searchResults.clear();
        void this.selectSearchResult(undefined);
    }

    /** Shows the hit so many places after the chosen one; after the last comes the first. */
    selectNeighbour(step: number): void {
        const { searchResults, selectedSearchResult } = this;
        const index = selectedSearchResult ? searchResults.indexOf(selectedSearchResult) + step : Math.min(0, step);
        void this.selectSearchResult(searchResults.at(index) ?? searchResults[0]);
    }

    /** Shows the hit among the rows around it. */
    async selectSearchResult(result: SearchResult | undefined): Promise<void> {
        const { loadedItems } = this.history;
        const mark = (id: string | undefined, isMarked: boolean) => {
            const item = id === undefined ? undefined : loadedItems.find(id);
            if (item) item.selected = isMarked || this.history.selection.items.includes(item);
        };
        runInAction(() => {
            mark(this.selectedSearchResult?.id, false);
            this.selectedSearchResult = result;
        });
        if (!result) return;
        const item = await this.history.showAround(result.logEntry);
        if (this.selectedSearchResult !== result) return;
        if (item) runInAction(() => mark(item.id, true));
        else console.warn('History item not found');
    }

    private async doSearch(): Promise<void> {
        this.clearSearch();
        if (!this.text || this.history.terminated) return;
        const { run, text } = this;
        runInAction(() => (this.searchActive = this.searchInProgress = true));
        try {
            for (let from: string | null = null, limit = FIRST_HITS; ; limit = MORE_HITS) {
                const step = await searchHistory({ conditions: this.history.conditions, text, from, limit });
                if (run !== this.run) return;
                runInAction(() => this.searchResults.push(...step.rows.map(row => new SearchResult(this, row))));
                if (step.next === null) return;
                from = step.next;
            }
        } catch (error) {
            console.error('Searching the history failed:', error);
        } finally {
            if (run === this.run) runInAction(() => (this.searchInProgress = false));
        }
    }
}
