/*
 * Draws the loaded items of one history as a grid in which only some rows are in the page. A
 * per-frame copy of the items feeds the row window, which asks for each row by index, and the row
 * becomes a HistoryItemFrame. One HistoryListScroll is shared by the parent's ref, the scroll
 * listener, the keys and the check after each drawing, so it must hold the drawn items before any
 * of these use it. Clicks and menus on a frame go through an owner object to the selection of the
 * history.
 */
import type { IObservableValue } from 'mobx';
import { observer } from 'mobx-react-lite';
import { type MouseEvent, type Ref, useEffect, useImperativeHandle, useLayoutEffect, useMemo, useRef } from 'react';
import { EmptyState } from '../../../../ui/browser/empty-state/empty-state.tsx';
import { Icon } from '../../../../ui/browser/icon/icon.tsx';
import { drawRows } from '../../../../ui/browser/list/draw-rows.tsx';
import { useVirtualRows } from '../../../../ui/browser/list/use-virtual-rows.ts';
import { tellFailure } from '../../../../ui/browser/toast/tell-failure.ts';
import { info } from '../../../../ui/browser/toast/toast.tsx';
import { DeletedItemsHistory } from '../../model/deleted-items-history.ts';
import type { History } from '../../model/history.ts';
import type { HistoryAppStore, MountedHistoryView } from '../../model/history-owner.ts';
import { historySessions } from '../../model/history-sessions.ts';
import { selectUpTo } from '../../model/select-up-to.ts';
import { HistoryItemFrame, type HistoryItemsOwner } from './history-item-frame.tsx';
import { HistoryListScroll } from './history-list-scroll.ts';
import { useHistoryKeys } from './use-history-keys.ts';
import { useItemsPerFrame } from './use-items-per-frame.ts';
import { useListCommands } from './use-list-commands.ts';
import './history-list.css';

/**
 * HistoryListScroll implements this and imports it as a type only, so the two modules don't depend
 * on each other in a circle when they run.
 */
export type MountedHistoryList = NonNullable<MountedHistoryView['history']>;

interface HistoryListProps {
    /**
     * Receives the HistoryListScroll, not the element of the grid.
     */
    ref?: Ref<MountedHistoryList> | undefined;
    appStore: HistoryAppStore;
    history: History;
    /** Set while the newest loaded items are more than a view away. */
    jumpToPresentCondition: IObservableValue<boolean>;
}

/**
 * The items of a history, the newest at the bottom. It draws those that can be seen, reads more before the reader comes to
 * an end, and keeps his place whatever happens elsewhere.
 */
export const HistoryListComponent = observer(function HistoryListComponent({ ref, appStore, history, jumpToPresentCondition }: HistoryListProps) {
    // This copy can lag behind history.items while rows stream in. Count, keys and rows must all
    // come from it, or an index could point at another item than the one drawn.
    const { items, hasNewer } = useItemsPerFrame(history);
    const { rows, holder } = useVirtualRows({ count: items.length, keyAt: index => items[index]!.id, rowHeight: 48, anchor: 'end', hasMore: hasNewer });
    const scroller = useRef<HTMLDivElement>(null);
    // A new owner would be a changed prop for every frame and draw them all again, so it is
    // rebuilt only for another store or history.
    const owner = useMemo(() => ownerOf(appStore, history), [appStore, history]);
    const scroll = useMemo(() => new HistoryListScroll({ history, rows, scroller, jumpToPresentCondition }), [history, rows, jumpToPresentCondition]);
    // Runs after each drawing, without dependencies. As a layout effect placed before
    // useHistoryKeys, it has set the items when the layout effect there and look() below read
    // them. The void keeps React from taking the array for a cleanup function.
    useLayoutEffect(() => void (scroll.items = items));
    useImperativeHandle(ref, () => scroll, [scroll]);
    // The function that follow() returns is the cleanup: it removes the listener and stops the
    // timer when the list goes or scroll is replaced.
    useEffect(() => scroll.follow(), [scroll]);
    // Needed besides the scroll listener, as new rows may bring an awaited item or leave the
    // reader near an end without any scrolling. In a view 600 pixels high, older items are asked
    // for while scrollTop is below 1200.
    useEffect(() => scroll.look());
    // While the user is picking items for a request, the commands do nothing. The request is
    // looked up when the command comes, not when the list is drawn.
    const whenFree = (act: () => void) => () => appStore.selectHistoryItemsSpecification ?? act();
    useListCommands(scroller, {
        isMain: true,
        deleteItems: whenFree(() => void tellFailure(() => history.deleteSelectedHistoryItems())),
        selectAll: whenFree(() => selectLoaded(history))
    });
    // What remains in keys are the event handlers, spread on the grid below; current and idOf are
    // no attributes and are taken out first.
    const { current, idOf, ...keys } = useHistoryKeys(history, scroll);

    // Clicks on an item bubble up to here too; they are left to the frame, which has already
    // changed the selection.
    const clearSelection = ({ target }: MouseEvent) => {
        if (!(target as Element).closest('[data-history-item]')) history.selection.selectItems([]);
    };
    return (
        <div
            ref={scroller}
            role="grid"
            aria-label={history.isDeletedItemsHistory ? 'Deleted history items' : 'History'}
            aria-multiselectable
            aria-activedescendant={current && idOf(current)}
            tabIndex={0}
            className="history-list"
            onClick={clearSelection}
            {...keys}
        >
            <More history={history} side="older" />
            <div ref={holder} role="rowgroup" className="history-items">
                {drawRows(rows, index => {
                    const item = items[index]!;
                    // The key is the id, since the index moves: when 50 older items are loaded,
                    // row 3 becomes row 53 but keeps its frame. The id must come from idOf, by
                    // which aria-activedescendant and the menu key find the frame.
                    return <HistoryItemFrame key={item.id} id={idOf(item)} item={item} owner={owner} index={index} isCurrent={item === current} />;
                })}
            </div>
            <More history={history} side="newer" />
            <div hidden className="history-players" />
            {items.length === 0 && <EmptyHistory appStore={appStore} history={history} />}
        </div>
    );
});

/** Whoever takes "all" somewhere else, or deletes it, has to know that there is more. */
function selectLoaded({ items, navigator, selection }: History): void {
    // A copy, so that the selection doesn't grow with the list. It is taken from the history
    // itself and may hold items that are not drawn yet.
    selection.selectItems(items.slice());
    if (navigator.hasOlder || navigator.hasNewer) info(`The ${items.length} items that are loaded are selected. There are more.`);
}

/** Says why there is nothing to see. */
const EmptyHistory = observer(function EmptyHistory({ appStore, history }: { appStore: HistoryAppStore; history: History }) {
    const { navigator, conditions } = history;
    // With more to load on either side, a More button stands there instead, and an empty list
    // proves nothing.
    if (!navigator.isShowing || navigator.hasOlder || navigator.hasNewer) return null;
    // The first reason that applies wins: with both a filter on types and a session set, the
    // filter is named.
    const reason = history.isDeletedItemsHistory
        ? 'There are no deleted items.'
        : appStore.selectHistoryItemsSpecification
          ? appStore.selectHistoryItemsSpecification.emptyMessage
          : conditions.types
            ? 'The filters leave nothing to show.'
            : conditions.sid
              ? `Nothing was recorded in the session "${historySessions.selectedSession.name}" yet.`
              : history.options.emptyText;
    return <EmptyState text={reason} />;
});

/** More comes by itself when the list is scrolled; this tells that there is more, and gets it in any case. */
const More = observer(function More({ history: { navigator }, side }: { history: History; side: 'older' | 'newer' }) {
    const isOlder = side === 'older';
    // Read in an observer of its own, so the button comes and goes without drawing the list again.
    if (isOlder ? !navigator.hasOlder : !navigator.hasNewer) return null;
    return (
        <button type="button" className="history-more" onClick={() => void (isOlder ? navigator.loadOlder() : navigator.loadNewer())}>
            <Icon icon={isOlder ? 'material:expand_less' : 'material:expand_more'} size={18} /> More
        </button>
    );
});

function ownerOf(appStore: HistoryAppStore, history: History): HistoryItemsOwner {
    const deleteItems = () => void tellFailure(() => history.deleteSelectedHistoryItems());
    // One fixed menu serves all items, because its entries act on whatever is selected when they
    // are clicked.
    const menu =
        history instanceof DeletedItemsHistory
            ? [
                  { text: 'Restore', onClick: () => void tellFailure(() => history.restoreSelectedHistoryItems()) },
                  { text: 'Purge', onClick: deleteItems }
              ]
            : [{ text: 'Delete', onClick: deleteItems }];
    return {
        appStore,
        selection: history.selection,
        viewType: 'chat',
        // The keys call the same function, so Shift with a click and Shift with an arrow extend
        // the selection alike.
        selectUpTo: item => void tellFailure(() => selectUpTo(history, item)),
        // The item can be ignored: the frame has selected it before asking for the menu, unless it
        // was already part of the selection.
        menuFor: () => menu
    };
}
