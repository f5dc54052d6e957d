import { makeObservable, observable, override, runInAction } from 'mobx';
import { Priority, scheduleTask } from '../../../base/common/task-scheduler.ts';
import { mainProcess } from '../../../platform/browser/messages/main-process.ts';
import { transaction } from '../../../platform/common/database/transaction.ts';
import { confirmForGood } from '../../../ui/browser/dialog/message-box.tsx';
import { type HistoryConditions, withoutFilter } from '../../common/history-conditions.ts';
import { countHistoryTypes } from '../../common/history-queries.ts';
import { historyService } from '../../common/history-service.ts';
import { History } from './history.ts';
import type { HistoryRow } from './history-item.ts';
import type { HistoryOptions } from './history-options.ts';
import type { HistoryAppStore, MountedHistoryView } from './history-owner.ts';
import type { StoreOperation } from '../../../platform/common/database/store.ts';

/** Several changes of one moment are counted together; those of a longer time when the trash is so large that counting takes long. */
const MIN_COUNT_DELAY = 20;
const MAX_COUNT_DELAY = 1000;

const describeCount = (count: number) => (count === 1 ? 'One item' : `${count.toLocaleString('en')} items`);

/** The trash of a history: what was deleted can be restored from it, or removed for good. */
export class DeletedItemsHistory extends History {
    /** All deleted rows of the owner, loaded or not. */
    deletedCount = 0;
    /** The trash has a view of its own, which sets this while it is mounted. */
    mountedView: MountedHistoryView | undefined;
    private counting: ReturnType<typeof setTimeout> | undefined;
    private countDelay = MIN_COUNT_DELAY;
    private lastCount = 0;

    constructor(appStore: HistoryAppStore, options: Partial<HistoryOptions> = {}) {
        super(appStore, { ...options, isDeletedItemsHistory: true });
        makeObservable(this, { deletedCount: observable, conditions: override });
        scheduleTask('Get deleted history items count', Priority.Lowest, () => this.refreshDeletedCount());
    }

    override get view(): MountedHistoryView | undefined {
        return this.mountedView;
    }

    /** The owner's filters don't concern the trash. */
    override get conditions(): HistoryConditions {
        return { ...withoutFilter(super.conditions), sid: null, deleted: true };
    }

    async refreshDeletedCount(): Promise<void> {
        if (this.terminated) return;
        const count = ++this.lastCount;
        const types = await countHistoryTypes(this.conditions);
        if (count === this.lastCount) runInAction(() => (this.deletedCount = types.reduce((sum, [, number]) => sum + number, 0)));
    }

    override onCreateActivityLogEntry(row: HistoryRow, operation: StoreOperation): void {
        super.onCreateActivityLogEntry(row, operation);
        this.countSoon();
    }

    override onDeleteActivityLogEntry(row: Partial<HistoryRow>, operation: StoreOperation): void {
        super.onDeleteActivityLogEntry(row, operation);
        this.countSoon();
    }

    override recount(): void {
        super.recount();
        this.countSoon();
    }

    async restoreSelectedHistoryItems(): Promise<void> {
        const { items } = this.selection;
        if (!items.length) return;
        await transaction('Restore history items', writer => writer.undeleteAll(this.options.store, items.map(({ id }) => id)));
        this.selection.release(items);
    }

    /** Removes the selected items for good, if the user confirms. */
    override async deleteSelectedHistoryItems(): Promise<void> {
        if (!this.selection.items.length) return;
        if (!(await confirmForGood(describeCount(this.selection.items.length), 'This will permanently delete selected history items.'))) return;
        const { items } = this.selection;
        if (!items.length) return;
        await mainProcess.client(historyService).removeRows({ storeName: this.options.store.storeName, ids: items.map(({ id }) => id) });
        this.selection.release(items);
    }

    /** Removes all that the owner has in the trash for good, if the user confirms. */
    async emptyTrash(): Promise<void> {
        if (!(await confirmForGood(describeCount(this.deletedCount), 'This will permanently delete all history items from trash.'))) return;
        this.selection.selectItems([]);
        await mainProcess.client(historyService).emptyTrash(this.conditions);
    }

    private countSoon(): void {
        this.counting ??= setTimeout(async () => {
            this.counting = undefined;
            const start = performance.now();
            try {
                await this.refreshDeletedCount();
            } catch (error) {
                console.error('Counting the deleted history items failed:', error);
            }
            this.countDelay = Math.min(Math.max(MIN_COUNT_DELAY, 10 * (performance.now() - start)), MAX_COUNT_DELAY);
        }, this.countDelay);
    }
}
