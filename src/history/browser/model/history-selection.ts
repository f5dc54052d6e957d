import { action, computed, createAtom, makeObservable, observableRef } from 'mobx';
import type { HistoryItem } from './history-item.ts';

/** The items that the user has selected in a history, in the order of selecting. */
export class HistorySelection {
    /** By their ids: there may be tens of thousands, and as many can leave one by one. */
    private readonly selected = new Map<string, HistoryItem>();
    private readonly atom = createAtom('Selection');
    private isPicking: () => boolean;
    /** The item up to which the user selects, while what lies between is read. */
    target: HistoryItem | undefined = undefined;

    /** While the owner asks to pick items for something else, none count as selected. */
    constructor(isPicking: () => boolean) {
        this.isPicking = isPicking;
        makeObservable(this, {
            target: observableRef,
            items: computed,
            selectItems: action,
            release: action,
            setTarget: action,
            canConvertToChart: computed,
            canStorePermanently: computed
        });
    }

    get items(): readonly HistoryItem[] {
        this.atom.reportObserved();
        return this.isPicking() ? [] : [...this.selected.values()];
    }

    /** The keys go on from here. */
    get current(): HistoryItem | undefined {
        return this.target ?? this.items.at(-1);
    }

    get canConvertToChart(): boolean {
        return this.items.some(({ type }) => type === 'instrument/answer');
    }

    get canStorePermanently(): boolean {
        return this.items.some(({ temporary }) => temporary);
    }

    get canDelete(): boolean {
        return this.items.length > 0;
    }

    selectItems(items: readonly HistoryItem[]): void {
        this.target = undefined;
        for (const item of this.selected.values()) item.selected = false;
        this.selected.clear();
        for (const item of items) this.put(item);
        this.atom.reportChanged();
    }

    /** All is done with these. What the user has selected meanwhile stays. */
    release(items: readonly HistoryItem[]): void {
        for (const { id } of items) this.drop(id);
        if (this.target && items.includes(this.target)) this.target = undefined;
    }

    setTarget(item: HistoryItem | undefined): void {
        this.target = item;
    }

    /** For the history, in an action: an item took the place of another one of the same row, or came back. */
    adopt(item: HistoryItem): void {
        if (!this.selected.has(item.id)) return;
        this.put(item);
        this.atom.reportChanged();
    }

    /** For the history, in an action: a row is gone. */
    drop(id: string): void {
        const item = this.selected.get(id);
        if (!item) return;
        item.selected = false;
        this.selected.delete(id);
        this.atom.reportChanged();
    }

    /** The same for many rows, also for those that aren't shown any more. */
    dropAll(isGone: (item: HistoryItem) => boolean): void {
        for (const item of [...this.selected.values()]) if (isGone(item)) this.drop(item.id);
    }

    private put(item: HistoryItem): void {
        item.selected = true;
        this.selected.set(item.id, item);
    }
}
