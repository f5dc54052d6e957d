import { runInAction } from 'mobx';
import { readHistory } from '../../common/history-queries.ts';
import type { History } from './history.ts';
import type { HistoryItem } from './history-item.ts';
import { positionAfter, positionOf } from './history-navigator.ts';
import { findPlace } from './loaded-items.ts';

/** So many items are read at once, and so many have room in a page. */
const [BLOCK, MOST] = [1000, 50_000];

/** Selects all from the first selected item to this one. Those that have left the list meanwhile are read again. */
export async function selectUpTo(history: History, last: HistoryItem): Promise<void> {
    const { selection, loadedItems, changes } = history;
    const [first = last] = selection.items;
    const loaded = history.getAllItemsBetween(first, last);
    if (loaded.length) return selection.selectItems(loaded);
    const isForward = findPlace([first], last) > 0;
    selection.setTarget(last);
    const isWanted = () => selection.target === last && !history.terminated;
    // What is deleted meanwhile leaves the selection after that.
    const release = changes.hold();
    try {
        const found = await readItems(history, isForward ? [first, last] : [last, first], isWanted);
        if (!isWanted()) return;
        const items = found.map(item => loadedItems.find(item.id) ?? item);
        runInAction(() => {
            selection.selectItems(isForward ? items : items.reverse());
            // The filters may have changed meanwhile.
            history.dropHidden();
        });
    } finally {
        if (selection.target === last) selection.setTarget(undefined);
        release();
    }
}

async function readItems(history: History, [start, end]: readonly [HistoryItem, HistoryItem], isWanted: () => boolean): Promise<HistoryItem[]> {
    const { conditions } = history;
    const items: HistoryItem[] = [];
    for (let from = positionOf(start); isWanted(); from = positionAfter(items.at(-1)!)) {
        const { rows, hasNewer } = await readHistory({ conditions, from, before: 0, after: BLOCK });
        items.push(...history.rowsToHistoryItems(rows));
        const place = findPlace(items, end);
        // The last one may have gone.
        if (place < items.length) return items.slice(0, items[place]!.id === end.id ? place + 1 : place);
        if (!hasNewer || rows.length === 0) break;
        if (items.length > MOST) throw new Error(`There are more than ${MOST.toLocaleString('en')} items between these two. Select fewer.`);
    }
    return items;
}
