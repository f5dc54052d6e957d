/*
 * Keeps an ordered list of history items as saved view state and lets it follow the rows it was
 * made from. Constructing the store fetches the rows of the saved ids and turns them into items;
 * after that a reaction saves the list when it changes, and a watcher on the activity log hands
 * changed and deleted rows to `update` and `remove`. These two mend the list and the selection in
 * one action, so that observers don't see them disagree. Adding waits for `ready`, because the
 * saved items must be in the list before a place in it means anything.
 */
import { action, computed, makeObservable, observable, observableRef, reaction, runInAction } from 'mobx';
import { isRecord } from '../../../base/common/is-record.ts';
import { notifications } from '../../../platform/browser/database/connect.ts';
import { isFlag, isNumber, isText, keyOfRecords, readViewState, ViewState, writeViewState } from '../../../ui/browser/view-state.ts';
import { activityLogStore } from '../../common/activity-log-store.ts';
import { type PurgeNotice, purgedBy, PURGES } from '../../common/history-service.ts';
import { logGet } from './history-rows.ts';
import type { HistoryItem, HistoryRow } from './history-item.ts';
import { createHistoryItem, updateHistoryItemClass } from './history-items.ts';
import type { HistoryAppStore } from './history-owner.ts';

/** An item as it is kept. After a backup has taken the place of the database, another row may have its id. */
interface KeptItem {
    id: string;
    /** In milliseconds since 1970. */
    date: number;
}

/** At first the ids alone were kept. */
const areKeptItems = (value: unknown): value is (KeptItem | string | number)[] =>
    Array.isArray(value) && value.every(item => typeof item === 'string' || typeof item === 'number' || (isRecord(item) && isText(item.id) && isNumber(item.date)));

/**
 * A kept date must equal the row's date, or the id now belongs to a different row and the item is
 * dropped. For a missing row `Number(undefined)` is NaN, which equals nothing. A bare id has no
 * date to compare, so its row is taken as it is found.
 */
async function findRow(item: KeptItem | string | number): Promise<HistoryRow | undefined> {
    if (typeof item !== 'object') return logGet(activityLogStore, String(item));
    const row: HistoryRow | undefined = await logGet(activityLogStore, item.id);
    return Number(row?.date) === item.date ? row : undefined;
}

class ItemSelection {
    items: readonly HistoryItem[] = [];

    constructor() {
        makeObservable(this, { items: observableRef, selectItems: action });
    }

    selectItems(items: readonly HistoryItem[]): void {
        // The old ones are cleared before the new ones are set: going from [A, B] to [B, C], B is
        // cleared and set again. The other way round it would end up unselected.
        for (const item of this.items) item.selected = false;
        for (const item of items) item.selected = true;
        this.items = items;
    }
}

/** History items that the user keeps at hand, in an order of their own. The rows themselves are never touched. */
export class ScrapbookStore {
    /** The length of a thumbnail's edge, in pixels. */
    readonly thumbnailSize = new ViewState('instrument/scrapbook/thumbnail-size', isNumber, 240);
    /** In an instrument's tab, items of other instruments too. */
    readonly showAll = new ViewState('instrument/scrapbook/show-all', isFlag, true);
    /** Completes when the kept items are there. */
    readonly ready: Promise<void>;
    private readonly kept = observable.array<HistoryItem>([], { deep: false });
    readonly selection = new ItemSelection();

    constructor() {
        makeObservable<this, 'oids'>(this, { oids: computed });
        // The failure is caught here, so `ready` is fulfilled even then. When the rows can't be
        // read, `load` stops before its reaction exists, and the saved list stays as it was.
        this.ready = this.load().catch(error => console.error("The scrapbook's items can't be read:", error));
    }

    /** What the scrapbook shows beside an owner's history. */
    items({ instrument }: HistoryAppStore): HistoryItem[] {
        const isOfAll = this.showAll.value || instrument.id === '0';
        return this.kept.filter(({ oid }) => isOfAll || oid === instrument.id);
    }

    /** Keeps a row's item before another one or, without that, at the end. One that is kept already moves there. */
    async insertBeforeItem(next: HistoryItem | undefined, id: string): Promise<void> {
        await this.ready;
        const known = this.kept.find(item => item.id === id);
        const row = known ? undefined : await logGet(activityLogStore, id);
        const item = known ?? (row && createHistoryItem(activityLogStore, row));
        // Without the second test, an item put before itself would be removed, then not be found
        // as `next`, and land at the end.
        if (!item || item === next) return;
        runInAction(() => {
            // Removed before the place is looked up, because that shifts what follows. To put A
            // before C in [A, B, C], the list becomes [B, C], C is at 1, and the result is [B, A,
            // C]. A `next` that has gone gives -1, which means the end.
            this.kept.remove(item);
            const place = next ? this.kept.indexOf(next) : -1;
            this.kept.splice(place < 0 ? this.kept.length : place, 0, item);
        });
    }

    deleteSelectedHistoryItems(): void {
        const { items } = this.selection;
        this.remove(item => items.includes(item));
    }

    private async load(): Promise<void> {
        const key = keyOfRecords('instrument/scrapbook/items');
        const rows = await Promise.all(readViewState(key, areKeptItems, []).map(findRow));
        runInAction(() => this.kept.unshift(...rows.flatMap(row => (row && !row.deleted ? createHistoryItem(activityLogStore, row) : []))));
        // Set up after the saved items are in, so that loading alone writes nothing. With the
        // first change, bare ids get their dates, and entries without a usable row leave the
        // storage.
        reaction(
            () => this.kept.map(({ id, date }): KeptItem => ({ id, date: date.getTime() })),
            items => writeViewState(key, items)
        );
        this.followRows();
    }

    /** The instruments whose rows are kept. */
    private get oids(): string {
        // A sorted string stays equal when items merely change their order, so the rows aren't
        // watched anew for that. An array would be a new value each time.
        return [...new Set(this.kept.map(({ oid }) => oid))].sort().join();
    }

    private followRows(): void {
        let unwatch = () => {};
        const follow = (oids: string) => {
            unwatch();
            // Splitting an empty string would give one empty oid, so an empty scrapbook watches
            // nothing.
            if (!oids) return void (unwatch = () => {});
            const watcher = {
                createObject() {},
                updateObject: (changes: Partial<HistoryRow> & { id: string }) => this.update(changes),
                deleteObject: ({ id, oid }: { id?: string; oid?: string }) => this.remove(item => (id === undefined ? item.oid === oid : item.id === id)),
                readAnew: () => void this.readAnew()
            };
            ({ unwatch } = activityLogStore.watch(watcher, { oids: oids.split(','), skipInitialQuery: true }));
        };
        reaction(() => this.oids, follow, { fireImmediately: true });
        notifications.watch<PurgeNotice>(PURGES, null, notices => {
            for (const notice of notices) if (notice.storeName === activityLogStore.storeName) this.remove(purgedBy(notice));
        });
    }

    private async readAnew(): Promise<void> {
        // Goes through a copy, since `remove` and `update` change the list between the awaits.
        for (const item of [...this.kept]) {
            const row: HistoryRow | undefined = await logGet(activityLogStore, item.id);
            if (!row || row.deleted) this.remove(({ id }) => id === item.id);
            else if (row.message !== item.message) {
                item.setData();
                this.update({ id: item.id, message: row.message });
            }
        }
    }

    private update(changes: Partial<HistoryRow> & { id: string }): void {
        const place = this.kept.findIndex(({ id }) => id === changes.id);
        const item = this.kept[place];
        if (!item) return;
        runInAction(() => {
            if ('data' in changes) item.setData();
            if (changes.message !== undefined) item.message = changes.message;
            const other = updateHistoryItemClass(item);
            if (other === item) return;
            // The new item takes the old one's place in the list and in the selection before the
            // old one is disposed of.
            this.kept[place] = other;
            this.selection.selectItems(this.selection.items.map(selected => (selected === item ? other : selected)));
            item.dispose();
        });
    }

    private remove(isGone: (item: HistoryItem) => boolean): void {
        const gone = this.kept.filter(isGone);
        if (!gone.length) return;
        runInAction(() => {
            this.selection.selectItems(this.selection.items.filter(item => !gone.includes(item)));
            this.kept.replace(this.kept.filter(item => !gone.includes(item)));
        });
        for (const item of gone) item.dispose();
    }
}

let store: ScrapbookStore | undefined;

/** The window's scrapbook, made when it's first needed. */
export const getScrapbookStore = (): ScrapbookStore => (store ??= new ScrapbookStore());
