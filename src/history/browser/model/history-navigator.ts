import { makeObservable, observable, runInAction } from 'mobx';
import { type HistoryBlock, type HistoryPosition, readHistory } from '../../common/history-queries.ts';
import type { History } from './history.ts';
import type { HistoryItem } from './history-item.ts';

/** Reads the rows of a history block by block, and knows whether there are more on either side of the loaded ones. */
export class HistoryNavigator {
    hasOlder = false;
    hasNewer = false;
    /** Something was read, if only that there is nothing. */
    isShowing = false;
    private readonly history: History;
    /** Another stretch of the history is shown with each; what was read for an earlier one is dropped. */
    private stretch = 0;
    /** The blocks that are on their way to this stretch. */
    private reading: { older?: Promise<void>; newer?: Promise<void> } = {};

    constructor(history: History) {
        this.history = history;
        makeObservable(this, { hasOlder: observable, hasNewer: observable, isShowing: observable });
    }

    get firstHistoryItem() {
        return this.history.items[0];
    }

    get lastHistoryItem() {
        return this.history.items.at(-1);
    }

    /**
     * Shows so many rows before a position and so many from it on, in place of what is loaded. Without a position, or where
     * there are only older ones: the newest. Answers false when something else was asked for meanwhile, when that isn't wanted any
     * more, or when reading failed.
     */
    async show(from: HistoryPosition | null, before: number, after: number, isWanted = () => true): Promise<boolean> {
        const stretch = ++this.stretch;
        this.reading = {};
        let isBeyondEnd = false;
        let isLeft = false;
        const isShown = await this.read(from, before, after, ({ rows, hasOlder, hasNewer }) => {
            isLeft = !isWanted();
            if (isLeft) return void (this.hasNewer = true);
            isBeyondEnd = rows.length === 0 && hasOlder;
            if (isBeyondEnd) return;
            this.isShowing = true;
            this.history.displayRows(rows);
            Object.assign(this, { hasOlder, hasNewer });
        });
        if (!isBeyondEnd) return isShown && !isLeft;
        return stretch === this.stretch && this.show(null, this.history.blockSize, 0);
    }

    /** Adds the block before the first loaded item, unless that has left meanwhile; newer items leave when there are too many. */
    loadOlder(): Promise<void> {
        const { reading } = this;
        return (reading.older ??= this.addOlder().finally(() => delete reading.older));
    }

    /** Adds the block after the last loaded item, unless that has left meanwhile; older items leave when there are too many. */
    loadNewer(): Promise<void> {
        const { reading } = this;
        return (reading.newer ??= this.addNewer().finally(() => delete reading.newer));
    }

    /** Rows have gone that weren't loaded: there may be no more. */
    async checkEnds(): Promise<void> {
        const { firstHistoryItem: first, lastHistoryItem: last } = this;
        if (first && this.hasOlder)
            await this.read(positionOf(first), 0, 0, ({ hasOlder }) => {
                if (this.firstHistoryItem === first) this.hasOlder = hasOlder;
            });
        if (last && this.hasNewer)
            await this.read(positionAfter(last), 0, 0, ({ hasNewer }) => {
                if (this.lastHistoryItem === last) this.hasNewer = hasNewer;
            });
    }

    private async addOlder(): Promise<void> {
        const first = this.firstHistoryItem;
        if (!first || !this.hasOlder) return;
        const { history } = this;
        await this.read(positionOf(first), history.blockSize, 0, ({ rows, hasOlder }) => {
            if (this.firstHistoryItem !== first) return;
            // Whoever follows a stream would lose what he reads.
            if (history.items.length + rows.length > history.capacity && !this.hasNewer && history.view?.history?.isNearEnd) return;
            history.calendar.showFirstHistoryItemAsSelectedDay = true;
            this.hasOlder = hasOlder;
            if (history.addRowsToStart(history.rowsToHistoryItems(rows))) this.hasNewer = true;
        });
    }

    private async addNewer(): Promise<void> {
        const last = this.lastHistoryItem;
        if (!last || !this.hasNewer) return;
        const { history } = this;
        await this.read(positionAfter(last), 0, history.blockSize, ({ rows, hasNewer }) => {
            if (this.lastHistoryItem !== last) return;
            history.calendar.showFirstHistoryItemAsSelectedDay = false;
            this.hasNewer = hasNewer;
            if (history.addRowsToEnd(history.rowsToHistoryItems(rows))) this.hasOlder = true;
        });
    }

    private async read(from: HistoryPosition | null, before: number, after: number, apply: (block: HistoryBlock) => void): Promise<boolean> {
        const { history, stretch } = this;
        const release = history.changes.hold();
        try {
            const block = await readHistory({ conditions: history.conditions, from, before, after });
            if (stretch !== this.stretch || history.terminated) return false;
            runInAction(() => {
                apply(block);
                const request = history.appStore.selectHistoryItemsSpecification;
                if (request) request.loading = false;
            });
            return true;
        } catch (error) {
            console.error('Reading the history failed:', error);
            return false;
        } finally {
            release();
        }
    }
}

export const positionOf = ({ date, id }: HistoryItem): HistoryPosition => ({ date: date.getTime(), id });

export const positionAfter = ({ date, id }: HistoryItem): HistoryPosition => ({ date: date.getTime(), id: String(BigInt(id) + 1n) });
