/*
 * Shows an owner's history as a list, alone or with a side dock that holds search results,
 * calendar, sessions, filters and scrapbook. `HistoryView` waits for the history, and
 * `MountedView` then holds the refs to list and dock and registers them with the navigation store,
 * through which other code reaches them. The dock asks `renderPanel` for the content of each tab
 * by its component name. The search box, the jump button, the panels and two of the hooks are
 * exported, and the view of deleted items uses them too.
 */
import type { TabNode } from 'flexlayout-react';
import { type IObservableValue, observable, runInAction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { type KeyboardEvent, type ReactNode, useEffect, useRef, useState, useSyncExternalStore } from 'react';
import { Icon } from '../../../ui/browser/icon/icon.tsx';
import { SearchInput } from '../../../ui/browser/property/search-input.tsx';
import { layoutModels } from '../../../ui/browser/side-dock/layout-models.ts';
import { HISTORY_VIEW_SEARCH_RESULTS } from '../../../ui/browser/side-dock/side-dock-layouts.ts';
import { SideDock2, type SideDockComponent2 } from '../../../ui/browser/side-dock/side-dock.tsx';
import type { History } from '../model/history.ts';
import type { HistoryAppStore, MountedHistoryView } from '../model/history-owner.ts';
import { Calendar } from './calendar/calendar.tsx';
import { FiltersComponent } from './filters-panel.tsx';
import { HistoryListComponent, type MountedHistoryList } from './list/history-list.tsx';
import { Scrapbook } from './scrapbook/scrapbook.tsx';
import { SearchResults } from './search/search-results.tsx';
import { SelectionRequest } from './selection-request.tsx';
import { SessionList } from './sessions/session-list.tsx';
import { useFindKey } from './search/use-find-key.ts';
import './history-view.css';

export interface HistoryViewProps {
    appStore: HistoryAppStore;
    /** Begins the names under which the side dock keeps its state. */
    persistId: string;
    /** The list alone, and not the one that others scroll. */
    simple?: boolean | undefined;
    /** Search, calendar and the like beside the list. Where there is little room, they wait until the user opens them. */
    showSideBar?: boolean | 'on-demand' | undefined;
}

/** The history of an owner. It shows nothing until the owner has one. */
export const HistoryView = observer(function HistoryView(props: HistoryViewProps) {
    const { history } = props.appStore;
    return history ? <MountedView {...props} history={history} /> : null;
});

const MountedView = observer(function MountedView({ appStore, history, persistId, simple, showSideBar }: HistoryViewProps & { history: History }) {
    const [jumpToPresentCondition] = useState(() => observable.box(false));
    const list = useRef<MountedHistoryList>(null);
    const dock = useRef<SideDockComponent2>(null);
    const body = useRef<HTMLDivElement>(null);
    // The hooks run before the early return below, as React needs them in the same order each
    // time. In a view without a dock its ref stays null, which they have to allow for.
    useMainHistoryView(appStore, list, dock, !simple);
    useFindKey(body, dock);
    // A window 1000 pixels wide gives 380; one of 1200 gives 420, because 456 is over the limit.
    // The narrow dock takes half of that.
    const dockWidth = useDockWidth();
    const { searchActive } = history.search;
    useHitsInFront(history, dock);
    const items = <HistoryListComponent ref={list} appStore={appStore} history={history} jumpToPresentCondition={jumpToPresentCondition} />;
    if (simple || !showSideBar) return items;
    // The narrow dock has a `persistId` of its own, so what the user does to it isn't mixed up
    // with the state of the wide one.
    const isNarrow = showSideBar === 'on-demand';
    return (
        <SideDock2
            ref={dock}
            persistId={`${persistId}/${isNarrow ? 'narrow-' : ''}side-dock-1`}
            width={isNarrow ? dockWidth / 2 : dockWidth}
            startsClosed={isNarrow}
            layoutModel={layoutModels.getHistoryViewModel(searchActive, history.isSessionsSupported)}
            factory={node => renderPanel(node, appStore, history)}
            header={<HistorySearchBox history={history} />}
        >
            <SelectionRequest appStore={appStore} />
            <div ref={body} className="history-view-body">
                {items}
                <JumpToPresent history={history} condition={jumpToPresentCondition} />
            </div>
        </SideDock2>
    );
});

/** Whoever searches for another text wants to see what is found. */
export function useHitsInFront({ search: { searchedText } }: History, dock: { readonly current: SideDockComponent2 | null }): void {
    // Runs when the searched text changes, and once on mounting if there already is one. An
    // emptied search leaves the chosen tab as it is.
    useEffect(() => {
        if (searchedText && dock.current) layoutModels.selectTab(dock.current.layoutModel, HISTORY_VIEW_SEARCH_RESULTS.id!);
    }, [searchedText, dock]);
}

/** While it is mounted, this is the view that the owner's calendar and search scroll. */
function useMainHistoryView(
    { navigationStore }: HistoryAppStore,
    list: { readonly current: MountedHistoryList | null },
    dock: { readonly current: SideDockComponent2 | null },
    isMain: boolean
): void {
    useEffect(() => {
        if (!isMain) return;
        // Getters, because the refs are filled and emptied as list and dock come and go; a copy
        // made here would go stale.
        const view: MountedHistoryView = {
            get history() {
                return list.current;
            },
            get sideDock() {
                return dock.current;
            }
        };
        runInAction(() => (navigationStore.mainHistoryView = view));
        return () => {
            // Another view may have registered itself in the meantime. Only the view's own entry
            // is removed, or the newer one would be lost.
            if (navigationStore.mainHistoryView === view) runInAction(() => (navigationStore.mainHistoryView = undefined));
        };
    }, [navigationStore, list, dock, isMain]);
}

/**
 * Outside the hook, so that it's the same function at each render; otherwise React would subscribe
 * anew each time.
 */
const onResize = (tell: () => void) => {
    addEventListener('resize', tell);
    return () => removeEventListener('resize', tell);
};

/** In a small window, most of the room is the history's. */
export const useDockWidth = (): number => useSyncExternalStore(onResize, () => Math.round(Math.min(420, 0.38 * innerWidth)));

/**
 * The keys are the component names in the dock's layouts. Search results and calendar show the
 * history passed in, which may be the trash; the others take what they need from the owner.
 */
const PANELS: Record<string, (appStore: HistoryAppStore, history: History) => ReactNode> = {
    SearchResults: (_, history) => <SearchResults history={history} />,
    Calendar: (_, history) => <Calendar history={history} />,
    Sessions: appStore => <SessionList appStore={appStore} />,
    Filters: appStore => <FiltersComponent appStore={appStore} />,
    Scrapbook: appStore => <Scrapbook appStore={appStore} />
};

/**
 * A tab with an unknown name or none stays empty.
 */
export const renderPanel = (node: TabNode, appStore: HistoryAppStore, history: History): ReactNode => PANELS[node.getComponent() ?? '']?.(appStore, history);

/** The history searches when there is a pause in typing. Up, Down and Enter go through what was found. */
export const HistorySearchBox = observer(function HistorySearchBox({ history: { search } }: { history: History }) {
    const onKeyDown = (event: KeyboardEvent) => {
        // Enter goes forward and Shift+Enter back. Any other key gives undefined and is left to
        // the input; for these three, the default is prevented, so the arrows don't move the
        // caret.
        const step = { ArrowDown: 1, ArrowUp: -1, Enter: event.shiftKey ? -1 : 1 }[event.key];
        if (!step) return;
        event.preventDefault();
        void search.selectNeighbour(step);
    };
    return (
        <SearchInput
            searchText={search.text}
            onChange={event => search.search(event.target.value)}
            onKeyDown={onKeyDown}
            onClear={() => search.search('')}
        />
    );
});

export const JumpToPresent = observer(function JumpToPresent({ history, condition }: { history: History; condition: IObservableValue<boolean> }) {
    // Either reason is enough to show the button: the navigator has newer items, or the shared box
    // is set.
    if (!history.navigator.hasNewer && !condition.get()) return null;
    return (
        <button type="button" className="button button-primary history-view-jump" onClick={() => void history.calendar.showRecent()}>
            <Icon icon="material:arrow_downward" size={16} /> Jump To Present
        </button>
    );
});
