import { action, makeObservable, observable } from 'mobx';
import type { HistoryItem } from './history-item.ts';

export interface Place {
    date: Date;
    id: string;
}

/** The order of history rows: by date and, within a millisecond, by id. */
function compare(a: Place, b: Place): number {
    return a.date.getTime() - b.date.getTime() || Number(a.id) - Number(b.id);
}

/** How many of the rows, which are in order, stand before this place. */
export function findPlace(rows: ArrayLike<Place>, place: Place): number {
    let [low, high] = [0, rows.length];
    // Most rows that come are the newest.
    if (high && compare(rows[high - 1]!, place) < 0) return high;
    while (low < high) {
        const middle = (low + high) >> 1;
        if (compare(rows[middle]!, place) < 0) low = middle + 1;
        else high = middle;
    }
    return low;
}

/** From one to the other, in this direction; none when one of them isn't there. */
export function itemsBetween(items: readonly HistoryItem[], first: HistoryItem, last: HistoryItem): HistoryItem[] {
    const [from, to] = [items.indexOf(first), items.indexOf(last)];
    if (from < 0 || to < 0) return [];
    return from <= to ? items.slice(from, to + 1) : items.slice(to, from + 1).reverse();
}

/** The items of a stretch of a history, in order and each row once. What leaves is disposed. */
export class LoadedItems {
    readonly items = observable.array<HistoryItem>([], { deep: false });
    private readonly byId = new Map<string, HistoryItem>();

    constructor() {
        makeObservable(this, { replace: action, addToStart: action, addToEnd: action, insert: action, exchange: action, remove: action, removeAll: action });
    }

    find(id: string): HistoryItem | undefined {
        return this.byId.get(id);
    }

    replace(items: HistoryItem[]): void {
        for (const item of this.items) item.dispose();
        this.byId.clear();
        this.items.replace(this.withoutKnown(items));
    }

    /** Answers whether items had to leave at the end. */
    addToStart(items: HistoryItem[], capacity: number): boolean {
        this.items.unshift(...this.withoutKnown(items));
        return this.cut(capacity, this.items.length);
    }

    /** Answers whether items had to leave at the start. */
    addToEnd(items: HistoryItem[], capacity: number): boolean {
        this.items.push(...this.withoutKnown(items));
        return this.cut(0, this.items.length - capacity);
    }

    /** Where a row that isn't loaded belongs. */
    placeOf(row: Place): number {
        return findPlace(this.items, row);
    }

    insert(item: HistoryItem, place: number): void {
        this.byId.set(item.id, item);
        this.items.splice(place, 0, item);
    }

    /** Another item stands for the same row. */
    exchange(old: HistoryItem, item: HistoryItem): void {
        this.byId.set(item.id, item);
        this.items[this.placeOf(old)] = item;
        old.dispose();
    }

    remove(id: string): void {
        const item = this.byId.get(id);
        if (!item) return;
        this.items.splice(this.placeOf(item), 1);
        this.forget(item);
    }

    removeAll(isGone: (item: HistoryItem) => boolean): void {
        const gone = this.items.filter(isGone);
        if (!gone.length) return;
        this.items.replace(this.items.filter(item => !isGone(item)));
        for (const item of gone) this.forget(item);
    }

    /** Removes the items of a range of places, if it holds any. */
    cut(start: number, end: number): boolean {
        if (start >= end) return false;
        for (const item of this.items.splice(start, end - start)) this.forget(item);
        return true;
    }

    private withoutKnown(items: HistoryItem[]): HistoryItem[] {
        return items.filter(item => {
            if (this.byId.has(item.id)) {
                item.dispose();
                return false;
            }
            this.byId.set(item.id, item);
            return true;
        });
    }

    private forget(item: HistoryItem): void {
        this.byId.delete(item.id);
        item.dispose();
    }
}
