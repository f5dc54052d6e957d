import { action, computed, makeObservable, observable, observableRef, reaction, runInAction } from 'mobx';
import { Priority, scheduleTask } from '../../../base/common/task-scheduler.ts';
import '../../../platform/browser/database/connect.ts';
import type { RowValues } from '../../../platform/common/database/row-format.ts';
import type { StoreOperation } from '../../../platform/common/database/store.ts';
import { transaction } from '../../../platform/common/database/transaction.ts';
import { type HistoryConditions, meetsConditions } from '../../common/history-conditions.ts';
import { SESSION_FREE_ID } from '../../common/history-sessions-store.ts';
import { describeTransfer } from './describe-transfer.ts';
import { FilterStats } from './filter-stats.ts';
import { HistoryCalendar } from './history-calendar.ts';
import { HistoryChanges } from './history-changes.ts';
import { HistoryCounts } from './history-counts.ts';
import type { HistoryItem, HistoryRow } from './history-item.ts';
import { createHistoryItem, getHistoryItemById, rowsToHistoryItems, updateHistoryItemClass } from './history-items.ts';
import { HistoryNavigator } from './history-navigator.ts';
import { DEFAULT_OPTIONS, type HistoryOptions, LOADED_BLOCKS } from './history-options.ts';
import { type HistoryAppStore, type MountedHistoryView, moveToBottomOfHistory, moveToTopOfHistory, showHistoryItem } from './history-owner.ts';
import { HistorySearch } from './history-search.ts';
import { HistorySelection } from './history-selection.ts';
import { historySessions } from './history-sessions.ts';
import { itemsBetween, LoadedItems } from './loaded-items.ts';

/*
 * For whoever builds the views
 *
 * - `new History(owner)` shows the owner's rows; the owner is a `HistoryAppStore` (history-owner.ts).
 * - `history.items` are the loaded items in order, as observable array. They are a window on a long table: load more with
 *   `navigator.loadOlder()` and `loadNewer()` while `navigator.hasOlder` and `hasNewer`. Rows that come live are added at
 *   their place. Key the drawn rows by `item.id`: items come and go at both ends, and an item can be replaced by one of
 *   another kind for the same row.
 * - A read brings a block of rows (the option `blockSize`); ten blocks stay loaded.
 * - The model moves the list only when the user has asked for it (jump to a day, a hit, the present, `reveal`), through
 *   `owner.navigationStore.mainHistoryView`. New rows move nothing: a list at its end follows them by itself.
 * - Bytes: read `item.data` in an observer, it is there when they have come; `await item.loadData()` in an action.
 * - A kind of item extends `HistoryItem` and calls `registerHistoryItem` (history-items.ts) when its module loads.
 */

/** Several conditions may change one after another. */
const RELOAD_DELAY = 10;

/** The live view of the rows that an owner has in a history store. */
export class History {
    readonly appStore: HistoryAppStore;
    readonly options: HistoryOptions;
    readonly calendar: HistoryCalendar;
    readonly search: HistorySearch;
    readonly navigator: HistoryNavigator;
    readonly selection: HistorySelection;
    readonly filterStats: FilterStats;
    readonly loadedItems = new LoadedItems();
    loaded = false;
    terminated = false;
    /** The list tells which item stands in its middle. */
    itemInTheCenterOfTheView: HistoryItem | undefined = undefined;
    readonly changes: HistoryChanges;
    readonly counts: HistoryCounts;
    private readonly releases: (() => void)[] = [];
    private reloading: ReturnType<typeof setTimeout> | undefined;

    constructor(appStore: HistoryAppStore, options: Partial<HistoryOptions> = {}) {
        this.appStore = appStore;
        this.options = { ...DEFAULT_OPTIONS, ...options };
        this.selection = new HistorySelection(() => appStore.selectHistoryItemsSpecification !== undefined);
        this.navigator = new HistoryNavigator(this);
        this.calendar = new HistoryCalendar(this);
        this.search = new HistorySearch(this);
        this.filterStats = new FilterStats(this);
        this.changes = new HistoryChanges(this);
        this.counts = new HistoryCounts(this);
        makeObservable(this, {
            loaded: observable,
            itemInTheCenterOfTheView: observableRef,
            conditions: computed,
            sendFileStatus: computed,
            setItemInTheCenterOfTheView: action,
            displayRows: action
        });
        scheduleTask('Watch activity log', this.priority(Priority.Middle), () => {
            if (!this.terminated) this.releases.push(this.changes.watch());
        });
        this.releases.push(reaction(() => JSON.stringify(this.conditions), () => this.reloadSoon()));
        if (this.options.loadAtStart) this.load();
    }

    get items(): readonly HistoryItem[] {
        return this.loadedItems.items;
    }

    get isDeletedItemsHistory(): boolean {
        return this.options.isDeletedItemsHistory;
    }

    get isSessionsSupported(): boolean {
        return this.options.isSessionsSupported && !this.isDeletedItemsHistory;
    }

    /** @contract */
    get isInstrumentHistory(): boolean {
        return this.appStore.oids === undefined;
    }

    /** New rows are written under this owner. */
    get oid(): string {
        return this.options.oid ?? this.appStore.instrument.id;
    }

    /** Which rows are shown; every read and every live row is held to them. */
    get conditions(): HistoryConditions {
        const { oids, filters, selectHistoryItemsSpecification } = this.appStore;
        const { id } = historySessions.selectedSession;
        return {
            storeName: this.options.store.storeName,
            oids: oids ?? [this.oid],
            sid: this.isSessionsSupported && id !== SESSION_FREE_ID ? id : null,
            deleted: false,
            ...filters.conditions,
            forChart: selectHistoryItemsSpecification?.historyItemType === 'chart'
        };
    }

    /** The view that jumps of this history scroll. */
    get view(): MountedHistoryView | undefined {
        return this.appStore.navigationStore.mainHistoryView;
    }

    /** The item in the middle of what can be seen, or the newest one where nobody tells. */
    get itemAtReader(): HistoryItem | undefined {
        const items = this.view?.history?.itemsInView ?? [];
        return items[items.length >> 1] ?? this.items.at(-1);
    }

    get blockSize(): number {
        return this.options.blockSize;
    }

    /** How many items paging keeps. */
    get capacity(): number {
        return LOADED_BLOCKS * this.blockSize;
    }

    /** Reads the newest rows, the first time that it's called. */
    load(): void {
        if (this.loaded) return;
        runInAction(() => (this.loaded = true));
        scheduleTask('Show most recent log items', this.priority(Priority.Middle), () => this.terminated || this.calendar.update());
        scheduleTask('Load calendar', this.priority(Priority.Low), () => this.terminated || this.calendar.load());
        this.filterStats.update();
    }

    onTerminate(): void {
        this.terminated = true;
        for (const release of this.releases.splice(0)) release();
        this.counts.stop();
        this.search.stopSearch();
        this.loadedItems.replace([]);
    }

    /** Counts days and types anew. */
    recount(): void {
        if (!this.loaded || this.terminated) return;
        void this.calendar.load();
        this.filterStats.update();
    }

    findHistoryItemById(id: string): { historyItem: HistoryItem; index: number } | undefined {
        const index = this.items.findIndex(item => item.id === id);
        return index < 0 ? undefined : { historyItem: this.items[index]!, index };
    }

    /** The loaded item or, for another row of the store, a new one that isn't loaded here. */
    async getHistoryItemById(id: string): Promise<HistoryItem | undefined> {
        return this.findHistoryItemById(id)?.historyItem ?? getHistoryItemById(this.options.store, id);
    }

    filterActivityLogEntry(row: HistoryRow): boolean {
        return meetsConditions(row, this.conditions);
    }

    rowsToHistoryItems(rows: RowValues[]): HistoryItem[] {
        return rowsToHistoryItems(this.options.store, rows);
    }

    /** Shows these rows in place of all others. */
    displayRows(rows: RowValues[]): void {
        this.itemInTheCenterOfTheView = undefined;
        this.loadedItems.replace(this.rowsToHistoryItems(rows));
        this.adoptSelected(this.items);
    }

    /** Answers whether newer items had to leave. */
    addRowsToStart(items: HistoryItem[]): boolean {
        this.adoptSelected(items);
        return this.loadedItems.addToStart(items, this.capacity);
    }

    /** Answers whether older items had to leave. */
    addRowsToEnd(items: HistoryItem[]): boolean {
        this.adoptSelected(items);
        return this.loadedItems.addToEnd(items, this.capacity);
    }

    /** A row that has come live takes its place among the loaded items. */
    addActivityLogEntry(row: HistoryRow): HistoryItem {
        const loaded = this.loadedItems.find(row.id);
        if (loaded) return loaded;
        const item = createHistoryItem(this.options.store, row);
        this.loadedItems.insert(item, this.loadedItems.placeOf(item));
        return item;
    }

    onCreateActivityLogEntry(row: HistoryRow, _operation: StoreOperation): void {
        this.changes.entered(row);
        this.search.entered(row);
    }

    onDeleteActivityLogEntry(row: Partial<HistoryRow>, _operation: StoreOperation): void {
        this.changes.left(row);
        if (row.id !== undefined) this.search.left(row.id);
    }

    onUpdateActivityLogEntry(changes: Partial<HistoryRow> & { id: string }): void {
        const item = this.loadedItems.find(changes.id);
        if (!item) return;
        if (changes.temporary !== undefined) item.temporary = changes.temporary;
        if ('data' in changes) item.setData();
        if (changes.message === undefined || changes.message === item.message) return;
        item.message = changes.message;
        const other = updateHistoryItemClass(item);
        if (other === item) return;
        this.loadedItems.exchange(item, other);
        this.adoptSelected([other]);
    }

    /** Shows the rows from this one on. */
    async showItem({ date, id }: { date: Date; id: string }): Promise<void> {
        const isShown = await this.navigator.show({ date: date.getTime(), id }, 0, this.blockSize);
        if (!isShown) return;
        moveToTopOfHistory(this.view);
        // Near the end of the history it doesn't come to the top, and could be any of the rows.
        const item = this.loadedItems.find(id);
        if (item) this.selection.selectItems([item]);
    }

    /**
     * Shows a row among its neighbours, or these alone when it is gone. Answers its item, or nothing when the row is gone or
     * something else is shown.
     */
    async showAround({ date, id }: { date: Date | null; id: string }): Promise<HistoryItem | undefined> {
        const half = Math.round(this.blockSize / 2);
        const place = { date: date ?? new Date(0), id };
        if (!(await this.navigator.show({ date: place.date.getTime(), id }, half, half))) return undefined;
        const item = this.loadedItems.find(id);
        const shown = item ?? this.items[this.loadedItems.placeOf(place)] ?? this.items.at(-1);
        if (shown) this.scrollTo(shown);
        return item;
    }

    scrollTo(item: HistoryItem): void {
        showHistoryItem(this.view, item);
    }

    /** Goes to the newest rows: the user does something whose outcome will stand there. */
    showPresent(): void {
        // It won't stand in a deleted session that he is looking at.
        historySessions.setShowDeleted(false);
        this.changes.awaitOutcome();
        if (this.navigator.hasNewer) void this.calendar.showRecent();
        else moveToBottomOfHistory(this.view);
    }

    /** Scrolls to a row that the user has just made, as soon as it's there. */
    reveal(id: string): void {
        this.changes.reveal(id);
    }

    setItemInTheCenterOfTheView(id: string | undefined): void {
        this.itemInTheCenterOfTheView = id === undefined ? undefined : this.findHistoryItemById(id)?.historyItem;
    }

    /** The loaded items from one to the other, in this direction; none when one of them isn't loaded. */
    getAllItemsBetween(first: HistoryItem, last: HistoryItem): HistoryItem[] {
        return itemsBetween(this.items, first, last);
    }

    /** Moves the selected items to the trash. */
    async deleteSelectedHistoryItems(): Promise<void> {
        const { items } = this.selection;
        if (!items.length) return;
        await transaction('Delete history items', writer => writer.deleteAll(this.options.store, items.map(({ id }) => id)));
        this.selection.release(items);
    }

    /** What can't be seen any more mustn't be deleted with the rest of the selection. */
    dropHidden(): void {
        const shown = { ...this.conditions, forChart: false };
        this.selection.dropAll(item => !meetsConditions(item, shown));
    }

    async storeSelectedHistoryItemsPermanently(): Promise<void> {
        const selected = this.selection.items;
        const items = selected.filter(({ temporary }) => temporary);
        if (items.length)
            await transaction('Store history items permanently', writer =>
                items.forEach(({ id, oid }) => writer.update(this.options.store, { id, oid, temporary: false }))
            );
        this.selection.release(selected);
    }

    /** How far the file is that is just being transferred. */
    get sendFileStatus(): string | undefined {
        const item = this.items.at(-1);
        return item && describeTransfer(item);
    }

    /** Also when the conditions are soon what they were: something may have been read meanwhile. */
    private reloadSoon(): void {
        clearTimeout(this.reloading);
        this.reloading = setTimeout(() => runInAction(() => this.reload()), RELOAD_DELAY);
    }

    private reload(): void {
        if (!this.loaded || this.terminated) return;
        this.dropHidden();
        this.recount();
        void this.calendar.update();
        this.search.update();
    }

    private adoptSelected(items: readonly HistoryItem[]): void {
        for (const item of items) this.selection.adopt(item);
    }

    protected priority(usual: Priority): Priority {
        return this.isDeletedItemsHistory ? Priority.Lowest : usual;
    }
}
