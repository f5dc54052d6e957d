import { observer } from 'mobx-react-lite';
import { type KeyboardEvent, type ReactNode, useEffect, useMemo, useRef } from 'react';
import { formatDateTimeLong } from '../../../../base/common/dates.ts';
import { TextAction } from '../../../../ui/browser/action/actions.tsx';
import { rowForKey } from '../../../../ui/browser/list/row-keys.ts';
import { drawRows } from '../../../../ui/browser/list/draw-rows.tsx';
import { useVirtualRows } from '../../../../ui/browser/list/use-virtual-rows.ts';
import { Loader } from '../../../../ui/browser/loader/loader.tsx';
import { readRecord } from '../../../common/history-conditions.ts';
import { findText, getSearchText } from '../../../common/search-text.ts';
import { HistoryItemInstrumentInfo } from '../../items/item-head.tsx';
import type { History } from '../../model/history.ts';
import type { HistoryRow } from '../../model/history-item.ts';
import { createHistoryItem } from '../../model/history-items.ts';
import type { SearchResult } from '../../model/history-search.ts';
import { useFoundMarks } from './use-found-marks.ts';
import './search-results.css';

/** The hits of a search, oldest first. Choosing one shows it in the history, by a click or with the arrow keys. */
export const SearchResults = observer(function SearchResults({ history }: { history: History }) {
    const { search } = history;
    const { selectedSearchResult } = search;
    // There may be very many, and each of an observable list takes its time.
    const searchResults = search.searchResults.slice();
    const count = searchResults.length;
    const { rows, holder } = useVirtualRows({ count, keyAt: index => searchResults[index]!.id, rowHeight: 46, anchor: 'row' });
    useEffect(() => {
        if (selectedSearchResult) rows.scrollTo(searchResults.indexOf(selectedSearchResult));
    }, [selectedSearchResult]);
    const list = useRef<HTMLDivElement>(null);
    useFoundMarks(list, search.searchedText);
    const onKeyDown = (event: KeyboardEvent) => {
        if (event.ctrlKey || event.altKey || event.metaKey) return;
        const current = selectedSearchResult ? searchResults.indexOf(selectedSearchResult) : -1;
        const index = rowForKey(event.key, current, count, rows.page);
        if (index === undefined) return;
        event.preventDefault();
        event.stopPropagation();
        void search.selectSearchResult(searchResults[index]);
    };
    return (
        <div className="vertical-layout">
            <SearchStatus history={history} />
            <div ref={list} role="listbox" aria-label="Search results" tabIndex={0} className="search-results" onKeyDown={onKeyDown}>
                <div ref={holder} role="presentation">
                    {drawRows(rows, index => (
                        <SearchResultComponent key={searchResults[index]!.id} history={history} searchResult={searchResults[index]!} index={index} />
                    ))}
                </div>
            </div>
        </div>
    );
});

const SearchStatus = observer(function SearchStatus({ history: { search } }: { history: History }) {
    const { searchInProgress, searchResults } = search;
    const count = searchResults.length;
    return (
        <div role="status" className="search-status">
            {count > 0 && `${count} log items found`}
            {count === 0 && !searchInProgress && 'No log item found.'}
            {searchInProgress && (
                <>
                    <Loader size={24} />
                    <TextAction text="Stop" title="Stop search" onClick={() => search.stopSearch()} />
                </>
            )}
        </div>
    );
});

/** Characters of a hit that can be seen, and those of them before what was searched, when that isn't near the beginning. */
const SEEN_CHARACTERS = 100;
const BEFORE = 40;
const OMISSION = '\u2026';

interface SearchResultProps {
    history: History;
    searchResult: SearchResult;
    index: number;
}

export const SearchResultComponent = observer(function SearchResultComponent({ history, searchResult, index }: SearchResultProps) {
    const { logEntry, selected } = searchResult;
    const { searchedText } = history.search;
    const info = useMemo(() => describe(history, logEntry, searchedText), [history, logEntry, searchedText]);
    return (
        <div role="option" data-row={index} aria-selected={selected} className="search-result" onClick={() => void history.search.selectSearchResult(searchResult)}>
            <div className="search-result-date">
                <HistoryItemInstrumentInfo appStore={history.appStore} historyItem={logEntry} /> <bdi>{formatDateTimeLong(logEntry.date ?? 0)}</bdi>
            </div>
            <div className="search-result-content">{info}</div>
        </div>
    );
});

/** Where the beginning of an item doesn't show what was searched, the place around it does, or the field that holds it. */
function describe(history: History, logEntry: HistoryRow, searchedText: string): ReactNode {
    const { type, message } = logEntry;
    const item = createHistoryItem(history.options.store, logEntry);
    const info = item.info ?? `${type}: ${message.slice(0, 100)}`;
    item.dispose();
    const { note, mediaNote, ...fields } = readRecord(message);
    const field = typeof info === 'string' ? undefined : findField(fields, searchedText);
    if (field !== undefined) return <>{info}<div>{cutAround(field, searchedText)}</div></>;
    const text = getSearchText(type, message);
    const cut = cutAround(text, searchedText);
    if (cut !== text) return `${type.slice(type.indexOf('/') + 1)}: ${cut}`;
    // More can't be seen, but would take long to lay out.
    return typeof info === 'string' ? info.slice(0, 1000) : info;
}

/** The text, from shortly before the first place that was found if that isn't near the beginning. */
function cutAround(text: string, searchedText: string): string {
    const [found] = findText(text, searchedText, 1);
    return !found || found.end <= SEEN_CHARACTERS ? text : `${OMISSION}${text.slice(Math.max(0, found.start - BEFORE), found.start + SEEN_CHARACTERS)}`;
}

/** The first text in a record that holds what was searched. */
function findField(value: unknown, searchedText: string): string | undefined {
    if (typeof value === 'string') return findText(value, searchedText, 1).length ? value : undefined;
    if (typeof value !== 'object' || value === null) return undefined;
    for (const field of Object.values(value)) {
        const found = findField(field, searchedText);
        if (found !== undefined) return found;
    }
    return undefined;
}
