import { action, computed, makeObservable, observableRef } from 'mobx';
import type { HistoryItem } from './history-item.ts';

/** The items that the user has selected in a history, in the order of selecting. */
export class HistorySelection {
    private selected: readonly HistoryItem[] = [];
    private isPicking: () => boolean;

    /** While the owner asks to pick items for something else, none count as selected. */
    constructor(isPicking: () => boolean) {
        this.isPicking = isPicking;
        makeObservable<this, 'selected'>(this, {
            selected: observableRef,
            items: computed,
            selectItems: action,
            canConvertToChart: computed,
            canStorePermanently: computed
        });
    }

    get items(): readonly HistoryItem[] {
        return this.isPicking() ? [] : this.selected;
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
        for (const item of this.selected) item.selected = false;
        this.selected = items;
        for (const item of items) item.selected = true;
    }

    /** For the history, in an action: an item took the place of another one of the same row, or came back. */
    adopt(item: HistoryItem): void {
        const index = this.selected.findIndex(({ id }) => id === item.id);
        if (index < 0 || this.selected[index] === item) return;
        item.selected = true;
        this.selected = this.selected.with(index, item);
    }

    /** For the history, in an action: rows are gone, or shown no more. */
    drop(isGone: (item: HistoryItem) => boolean): void {
        const gone = this.selected.filter(isGone);
        if (!gone.length) return;
        for (const item of gone) item.selected = false;
        this.selected = this.selected.filter(item => !isGone(item));
    }
}
