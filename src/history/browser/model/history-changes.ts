import { runInAction } from 'mobx';
import { notifications } from '../../../platform/browser/database/connect.ts';
import { type PurgeNotice, purgedBy, PURGES } from '../../common/history-service.ts';
import { logGet } from './history-rows.ts';
import type { History } from './history.ts';
import { NOTICE_TIME } from './history-counts.ts';
import type { HistoryItem, HistoryRow } from './history-item.ts';

/** Rows that are shown as they come. Above this, the reader's side stays and the other side can be loaded again. */
const MAX_LIVE_ITEMS = 5000;

/** After a deletion, so many items should be there still, if there are as many. */
const FEW_ITEMS = 10;

const REFILL_DELAY = 100;

/** Without more news for so long, a page that was behind has caught up. */
const CATCH_UP_DELAY = 1000;

/** What the user does is answered within this time, in milliseconds. */
const OUTCOME_TIME = 10_000;

/** Lets a history follow what happens in its store, in this and in other windows. */
export class HistoryChanges {
    private readonly history: History;
    private holds = 0;
    private readonly waiting: (() => void)[] = [];
    private refilling: ReturnType<typeof setTimeout> | undefined;
    private checking: ReturnType<typeof setTimeout> | undefined;
    private catchingUp: ReturnType<typeof setTimeout> | undefined;
    private revealed: string | undefined;
    private outcomeUntil = 0;

    constructor(history: History) {
        this.history = history;
    }

    /** Answers the way to stop. */
    watch(): () => void {
        const { appStore, options, isDeletedItemsHistory, oid } = this.history;
        const { unwatch } = options.store.watch(
            {
                createObject: (row: HistoryRow, op) => this.apply(() => this.history.onCreateActivityLogEntry(row, op)),
                updateObject: changes => this.apply(() => this.history.onUpdateActivityLogEntry(changes)),
                deleteObject: (row, op) => this.apply(() => this.history.onDeleteActivityLogEntry(row, op)),
                readAnew: () => {
                    this.waiting.length = 0;
                    this.apply(() => this.readAnew());
                }
            },
            { ...(appStore.oids ? { oids: appStore.oids } : { oid }), skipInitialQuery: true, deletedOption: isDeletedItemsHistory ? 'only' : 'exclude' }
        );
        const purges = notifications.watch<PurgeNotice>(PURGES, null, notices =>
            notices.forEach(notice => {
                if (notice.storeName === options.store.storeName) this.apply(() => this.allLeft(purgedBy(notice)));
            })
        );
        return () => {
            unwatch();
            purges.unwatch();
            clearTimeout(this.refilling);
            clearTimeout(this.checking);
            clearTimeout(this.catchingUp);
        };
    }

    /**
     * While rows are read, changes wait: they may be newer than what the read brings. Answers the way to let them go.
     */
    hold(): () => void {
        this.holds++;
        return () => {
            if (--this.holds === 0) runInAction(() => this.waiting.splice(0).forEach(change => change()));
        };
    }

    /** Scrolls to a row as soon as it is there. */
    reveal(id: string): void {
        const item = this.history.loadedItems.find(id);
        if (item) return this.history.scrollTo(item);
        this.revealed = id;
        // The notice of a row beyond the loaded ones may have come already.
        setTimeout(() => this.revealed === id && void this.revealStored(id), NOTICE_TIME);
    }

    /**
     * The user has done something: its outcome is looked for at the end. After the clock was set back, newer rows don't come
     * last, and are scrolled to.
     */
    awaitOutcome(): void {
        this.outcomeUntil = performance.now() + OUTCOME_TIME;
    }

    /** A row was written, or came out of the trash (for the trash: into it). */
    entered(row: HistoryRow): void {
        const { history } = this;
        let item = history.loadedItems.find(row.id);
        // One that is loaded came with a read, and nobody knows whether the last count had it.
        if (item) history.counts.recountWhenQuiet();
        else {
            history.counts.change(row, 1);
            if (!history.filterActivityLogEntry(row)) return;
            if (this.belongsToLoaded(row)) item = history.addActivityLogEntry(row);
        }
        const last = history.items.at(-1);
        // Of a stream, the notices of older rows may come after newer ones were read.
        const isMissed = performance.now() < this.outcomeUntil && last !== undefined && last.date.getTime() > new Date(row.date ?? 0).getTime() && BigInt(row.id) > BigInt(last.id);
        if (row.id !== this.revealed && !isMissed) return;
        this.revealed = undefined;
        void (item ? history.scrollTo(item) : history.showAround(row));
    }

    /** A row went to the trash (for the trash: out of it), or for good; then only its id is known, or only its owner. */
    left(row: Partial<HistoryRow>): void {
        const { loadedItems, selection, counts } = this.history;
        const { id } = row;
        if (id === undefined) return this.allLeft(item => item.oid === row.oid);
        const loaded = loadedItems.find(id);
        const known = loaded ?? (row.type === undefined ? undefined : (row as HistoryRow));
        if (known) counts.change(known, -1);
        else counts.recount();
        selection.drop(id);
        if (!loaded) return this.checkEnds();
        loadedItems.remove(id);
        this.refill(loaded);
    }

    private async revealStored(id: string): Promise<void> {
        this.revealed = undefined;
        const row = await logGet(this.history.options.store, id);
        if (row && this.history.filterActivityLogEntry(row)) await this.history.showAround(row);
    }

    /** Rows came faster than the page could take them. Whoever follows them goes on with the newest; others keep their place. */
    private readAnew(): void {
        const { history } = this;
        const { navigator } = history;
        history.counts.recountWhenQuiet();
        if (!navigator.isShowing) return;
        // He may scroll away while the newest are read.
        const isFollowing = () => !navigator.hasNewer && history.view?.history?.isFollowing !== false;
        if (isFollowing()) void history.calendar.update(undefined, isFollowing);
        else navigator.hasNewer = true;
        clearTimeout(this.catchingUp);
        this.catchingUp = setTimeout(() => {
            const { itemAtReader } = history;
            if (navigator.hasNewer && itemAtReader) void history.showAround(itemAtReader);
            history.search.update();
        }, CATCH_UP_DELAY);
    }

    private apply(change: () => void): void {
        if (!this.holds) return change();
        this.waiting.push(change);
        // Rows may be counted before its turn comes.
        this.history.counts.recountWhenQuiet();
    }

    private allLeft(isGone: (item: HistoryItem) => boolean): void {
        const { history } = this;
        const last = history.items.at(-1);
        history.selection.dropAll(isGone);
        history.loadedItems.removeAll(isGone);
        history.recount();
        history.search.update();
        this.checkEnds();
        this.refill(last);
    }

    /** The loaded items have no gaps: a row beyond their ends, when there is more, comes with a later read. */
    private belongsToLoaded(row: HistoryRow): boolean {
        const { loadedItems, navigator } = this.history;
        if (!navigator.isShowing) return false;
        const place = loadedItems.placeOf({ id: row.id, date: new Date(row.date ?? 0) });
        if (place === 0 && navigator.hasOlder) return false;
        if (place === loadedItems.items.length && navigator.hasNewer) return false;
        return this.makeRoom();
    }

    private makeRoom(): boolean {
        const { loadedItems, navigator, view, capacity } = this.history;
        const { length } = loadedItems.items;
        if (length < Math.max(MAX_LIVE_ITEMS, capacity)) return true;
        if (view?.history?.isNearEnd === false) {
            navigator.hasNewer = true;
            return false;
        }
        loadedItems.cut(0, Math.floor(length / 2));
        navigator.hasOlder = true;
        return true;
    }

    /** It may have been the only one beyond those that are loaded. */
    private checkEnds(): void {
        this.checking ??= setTimeout(() => {
            this.checking = undefined;
            void this.history.navigator.checkEnds();
        }, REFILL_DELAY);
    }

    /** Without any items left, the reader stays where the last one was. */
    private refill(last: HistoryItem | undefined): void {
        clearTimeout(this.refilling);
        const { history } = this;
        const { items, navigator } = history;
        if (!navigator.isShowing) return;
        if (items.length === 0) return void (last && navigator.hasNewer ? history.showAround(last) : history.calendar.update());
        this.refilling = setTimeout(() => {
            if (items.length < FEW_ITEMS) void (navigator.hasOlder ? navigator.loadOlder() : navigator.loadNewer());
        }, REFILL_DELAY);
    }
}
