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
    const before = selection.items;
    const [first = last] = before;
    const loaded = history.getAllItemsBetween(first, last);
    if (loaded.length) return selection.selectItems(loaded);
    const isForward = findPlace([first], last) > 0;
    const isWanted = () => selection.items === before && !history.terminated;
    // What is deleted meanwhile leaves the selection after that.
    const release = changes.hold();
    try {
        const found = await readItems(history, isForward ? [first, last] : [last, first], isWanted);
        if (!isWanted()) return;
        const items = found.map(item => loadedItems.find(item.id) ?? item);
        selection.selectItems(isForward ? items : items.reverse());
    } finally {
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
        if (place < items.length) return items.slice(0, place + 1);
        if (!hasNewer || rows.length === 0) break;
        if (items.length > MOST) throw new Error(`There are more than ${MOST.toLocaleString('en')} items between these two. Select fewer.`);
    }
    return items;
}
