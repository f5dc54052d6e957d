import { action, makeObservable, observable, observableRef, runInAction, when } from 'mobx';
import type { RowValues } from '../../../platform/common/database/row-format.ts';
import type { Store } from '../../../platform/common/database/store.ts';
import type { HistoryConditions } from '../../common/history-conditions.ts';
import { searchHistory } from '../../common/history-queries.ts';
import { findText, getSearchText } from '../../common/search-text.ts';
import type { HistoryItem, HistoryRow } from './history-item.ts';
import { findPlace, type Place } from './loaded-items.ts';

/** A search begins so long after the last change of its text. */
const CONF_START_SEARCH_TIMEOUT = 250;

/** The first hits are shown as soon as there are some; later ones come in larger steps. */
const FIRST_HITS = 20;
const MORE_HITS = 500;

/** What a search needs of the history in whose rows it looks. */
export interface SearchedHistory {
    readonly options: { readonly store: Store };
    readonly conditions: HistoryConditions;
    readonly terminated: boolean;
    readonly loadedItems: { find(id: string): HistoryItem | undefined };
    readonly selection: { readonly items: readonly HistoryItem[] };
    /** Where the reader is: the search goes on from there. */
    readonly itemAtReader: Place | undefined;
    filterActivityLogEntry(row: HistoryRow): boolean;
    showAround(row: HistoryRow): Promise<HistoryItem | undefined>;
}

/** A row that contains the searched text. */
export class SearchResult {
    readonly id: string;
    private readonly search: HistorySearch;
    private row: HistoryRow | RowValues;

    constructor(search: HistorySearch, row: HistoryRow | RowValues) {
        this.id = Array.isArray(row) ? row[0] : row.id;
        this.search = search;
        this.row = row;
    }

    /** Made when it's first shown: there may be a million hits. */
    get logEntry(): HistoryRow {
        if (Array.isArray(this.row)) this.row = this.search.history.options.store.format.fromValues(this.row) as HistoryRow;
        return this.row;
    }

    get date(): Date {
        return this.logEntry.date ?? new Date(0);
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
    /** What the present hits were searched for; empty without a search. */
    searchedText = '';
    readonly history: SearchedHistory;
    private pendingStart: ReturnType<typeof setTimeout> | undefined;
    /** Steps of earlier searches are dropped. */
    private run = 0;
    private readonly gone = new Set<string>();

    constructor(history: SearchedHistory) {
        this.history = history;
        makeObservable(this, {
            text: observable,
            searchedText: observable,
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
        this.searchedText = '';
        this.searchResults.clear();
        void this.selectSearchResult(undefined);
    }

    /** Shows the hit so many places after the chosen one; after the last comes the first. Without one, the hit that is nearest to the reader. */
    async selectNeighbour(step: number): Promise<void> {
        // Whoever types a word and presses Enter means that word.
        if (this.text !== this.searchedText) {
            clearTimeout(this.pendingStart);
            void this.doSearch();
        }
        const { searchResults, selectedSearchResult, run } = this;
        if (selectedSearchResult) return this.selectSearchResult(searchResults.at(searchResults.indexOf(selectedSearchResult) + step) ?? searchResults[0]);
        const { itemAtReader } = this.history;
        if (!itemAtReader) return this.selectSearchResult(searchResults[0]);
        // The search comes from the oldest row: until it has reached the reader, nobody knows.
        await when(() => !this.searchInProgress || (searchResults.at(-1)?.date ?? 0) >= itemAtReader.date);
        if (run !== this.run || this.selectedSearchResult) return;
        const next = findPlace(searchResults, itemAtReader);
        const distance = (result: SearchResult | undefined) => (result ? Math.abs(Number(result.date) - Number(itemAtReader.date)) : Infinity);
        const [before, after] = [searchResults[next - 1], searchResults[next]];
        await this.selectSearchResult(distance(before) < distance(after) ? before : after);
    }

    /** A row was written or restored. One that the search hasn't reached yet comes with a later step. */
    entered(row: HistoryRow): void {
        if (!this.searchActive || !this.history.filterActivityLogEntry(row)) return;
        if (!findText(getSearchText(row.type, row.message), this.searchedText, 1).length) return;
        this.gone.delete(row.id);
        const { searchResults } = this;
        const place = findPlace(searchResults, { id: row.id, date: row.date ?? new Date(0) });
        const isAhead = this.searchInProgress && place === searchResults.length;
        if (!isAhead && searchResults[place]?.id !== row.id) searchResults.splice(place, 0, new SearchResult(this, row));
    }

    /** A row has gone, or has left the trash; its hit goes too. */
    left(id: string): void {
        if (!this.searchActive) return;
        // Many can leave at once.
        if (!this.gone.size) setTimeout(() => this.dropGone());
        this.gone.add(id);
    }

    /** Shows the hit among the rows around it. */
    async selectSearchResult(result: SearchResult | undefined): Promise<void> {
        const { loadedItems } = this.history;
        const mark = (id: string | undefined, isMarked: boolean) => {
            const item = id === undefined ? undefined : loadedItems.find(id);
            if (!item) return;
            item.selected = isMarked || this.history.selection.items.includes(item);
            item.foundText = isMarked ? this.searchedText : '';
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

    private dropGone(): void {
        const gone = new Set(this.gone);
        this.gone.clear();
        if (gone.has(this.selectedSearchResult?.id ?? '')) void this.selectSearchResult(undefined);
        runInAction(() => this.searchResults.replace(this.searchResults.filter(({ id }) => !gone.has(id))));
    }

    private async doSearch(): Promise<void> {
        this.clearSearch();
        if (!this.text || this.history.terminated) return;
        const { run, text } = this;
        runInAction(() => {
            this.searchActive = this.searchInProgress = true;
            this.searchedText = text;
        });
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
