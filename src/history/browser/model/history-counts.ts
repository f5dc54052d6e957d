import { type HistoryConditions, meetsConditions, withoutFilter } from '../../common/history-conditions.ts';
import type { HistoryRow } from './history-item.ts';

/** By then a page has heard of a row that was written: while rows stream, it hears of them every 100 ms. */
export const NOTICE_TIME = 150;

const RECOUNT_DELAY = 1000;

/** The history and its counts. */
interface CountingHistory {
    readonly conditions: HistoryConditions;
    readonly calendar: { changeCounter(day: Date, number: number): void };
    readonly filterStats: { add(type: string, number: number): void };
    recount(): void;
}

/** Keeps the counts of a history, by day and by type, in step with rows that come and go. */
export class HistoryCounts {
    private readonly history: CountingHistory;
    private going = 0;
    private recounting: ReturnType<typeof setTimeout> | undefined;
    private recountingWhenQuiet: ReturnType<typeof setTimeout> | undefined;

    constructor(history: CountingHistory) {
        this.history = history;
    }

    /** Changes that come while rows are counted may be in that count or not. Answers the way to tell that it has ended. */
    begin(): () => void {
        this.going++;
        return () => void setTimeout(() => this.going--, NOTICE_TIME);
    }

    /** Counts are by day for what is shown, and by type for all that the switches could show. */
    change(row: HistoryRow, number: 1 | -1): void {
        const { conditions, calendar, filterStats } = this.history;
        const { oid, sid, type, message } = row;
        const counted = { oid, sid, type, message, deleted: conditions.deleted };
        if (meetsConditions(counted, withoutFilter(conditions))) filterStats.add(row.type, number);
        if (meetsConditions(counted, conditions)) calendar.changeCounter(new Date(row.date ?? 0), number);
        if (this.going || this.recountingWhenQuiet !== undefined) this.recountWhenQuiet();
    }

    /** The counts can't follow what isn't known; they are asked for anew, now and then only. */
    recount(): void {
        this.recounting ??= setTimeout(() => {
            this.recounting = undefined;
            this.history.recount();
        }, RECOUNT_DELAY);
    }

    /** Nobody knows whether the last count had what has just changed. */
    recountWhenQuiet(): void {
        clearTimeout(this.recountingWhenQuiet);
        this.recountingWhenQuiet = setTimeout(() => {
            this.recountingWhenQuiet = undefined;
            this.history.recount();
        }, RECOUNT_DELAY);
    }

    stop(): void {
        clearTimeout(this.recounting);
        clearTimeout(this.recountingWhenQuiet);
    }
}
