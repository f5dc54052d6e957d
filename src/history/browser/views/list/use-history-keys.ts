import { type KeyboardEvent, type MouseEvent, useId, useLayoutEffect, useRef } from 'react';
import { rowForKey } from '../../../../ui/browser/list/row-keys.ts';
import { tellFailure } from '../../../../ui/browser/toast/tell-failure.ts';
import type { History } from '../../model/history.ts';
import type { HistoryItem } from '../../model/history-item.ts';
import { selectUpTo } from '../../model/select-up-to.ts';
import type { HistoryListScroll } from './history-list-scroll.ts';

/**
 * Arrows, Page Up, Page Down, Home and End go through the items, with Shift they extend the selection. End leads to the
 * newest item of all; Escape clears the selection. After a deletion they go on where it was.
 */
export function useHistoryKeys(history: History, scroll: HistoryListScroll) {
    const prefix = useId();
    const { selection, appStore } = history;
    const { current } = selection;
    /** The selection as it was last, among its neighbours. */
    const last = useRef<Place>(undefined);
    useLayoutEffect(() => {
        if (current && scroll.items.includes(current)) last.current = { items: scroll.items, item: current };
    });
    const idOf = ({ id }: HistoryItem) => `${prefix}${id}`;

    const move = (event: KeyboardEvent): boolean => {
        const { items } = scroll;
        const start = current ? items.indexOf(current) : -1;
        if (event.key === 'End' && history.navigator.hasNewer) {
            void history.calendar.showRecent();
            return true;
        }
        // Without a selection the keys begin at what can be seen.
        const index = start < 0 ? (goOnAt(last.current, event.key, scroll) ?? startInView(event.key, scroll)) : rowForKey(event.key, start, items.length, scroll.page);
        const item = index === undefined ? undefined : items[index];
        if (!item) return false;
        if (event.shiftKey) void tellFailure(() => selectUpTo(history, item));
        else selection.selectItems([item]);
        scroll.bringIntoView(index!);
        return true;
    };
    const onKeyDown = (event: KeyboardEvent) => {
        if (event.target !== event.currentTarget || event.ctrlKey || event.altKey || event.metaKey) return;
        if (appStore.selectHistoryItemsSpecification) return;
        if (event.key === 'Escape' && current) selection.selectItems([]);
        else if (!move(event)) return;
        event.preventDefault();
        event.stopPropagation();
    };
    /** The menu key is pressed on the list; the menu is the item's. */
    const onContextMenu = (event: MouseEvent) => {
        const frame = current && event.button !== 2 && event.target === event.currentTarget && document.getElementById(idOf(current));
        if (!frame) return;
        event.preventDefault();
        event.stopPropagation();
        const { left, bottom } = frame.getBoundingClientRect();
        frame.dispatchEvent(new globalThis.MouseEvent('contextmenu', { bubbles: true, cancelable: true, clientX: left + 20, clientY: bottom }));
    };
    return { onKeyDown, onContextMenu, current, idOf };
}

interface Place {
    items: readonly HistoryItem[];
    item: HistoryItem;
}

/** What has taken the place of deleted items, if that can still be seen; for the way up, what stands above them. */
function goOnAt(place: Place | undefined, key: string, { items, itemsInView }: HistoryListScroll): number | undefined {
    if (!place || items.includes(place.item) || !['ArrowUp', 'ArrowDown'].includes(key)) return undefined;
    const index = place.items.indexOf(place.item);
    const isLeft = (item: HistoryItem) => items.includes(item);
    const item = key === 'ArrowDown' ? place.items.slice(index).find(isLeft) : place.items.slice(0, index).findLast(isLeft);
    return item && itemsInView.includes(item) ? items.indexOf(item) : undefined;
}

function startInView(key: string, { items, itemsInView }: HistoryListScroll): number | undefined {
    if (key === 'Home') return 0;
    if (key === 'End') return items.length - 1;
    if (key === 'ArrowUp' || key === 'PageUp') return items.indexOf(itemsInView.at(-1)!);
    return key === 'ArrowDown' || key === 'PageDown' ? items.indexOf(itemsInView[0]!) : undefined;
}
