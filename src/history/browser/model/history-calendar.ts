import { action, computed, makeObservable, observable, observableRef, runInAction } from 'mobx';
import { formatDate } from '../../../base/common/dates.ts';
import { NewestAnswers } from '../../../base/common/newest-answers.ts';
import { countHistoryDays } from '../../common/history-queries.ts';
import type { History } from './history.ts';
import { CONF_ITEMS_BLOCK_SIZE } from './history-options.ts';
import { moveToBottomOfHistory, moveToTopOfHistory } from './history-owner.ts';

/** The day's name in `counters`. */
const dayKey = (day: Date | number): string => formatDate(day, 'YYYY-MM-DD');

/** How many rows a history has on each day, and the jump to a day. */
export class HistoryCalendar {
    /** Midnight of the first day that has rows. */
    minDate = new Date();
    maxDate = new Date();
    /** By local day, as "2024-05-31". */
    readonly counters = observable.map<string, number>();
    /** Without anything better, the first loaded item tells the selected day, not the last one. */
    showFirstHistoryItemAsSelectedDay = false;
    private lastSelectedDay: Date | undefined = undefined;
    private readonly history: History;
    private readonly answers = new NewestAnswers();
    /** Rows come in the thousands, most of them on the same day. */
    private lastDay = { start: 0, end: 0, key: '' };

    constructor(history: History) {
        this.history = history;
        makeObservable<this, 'lastSelectedDay'>(this, {
            minDate: observableRef,
            maxDate: observableRef,
            showFirstHistoryItemAsSelectedDay: observable,
            lastSelectedDay: observableRef,
            selectedDay: computed,
            changeCounter: action
        });
    }

    /** Counts the days anew. */
    async load(): Promise<void> {
        const isNewer = this.answers.ask();
        const end = this.history.counts.begin();
        try {
            const { timeZone } = Intl.DateTimeFormat().resolvedOptions();
            const days = await countHistoryDays({ conditions: this.history.conditions, timeZone });
            if (!isNewer()) return;
            runInAction(() => {
                this.maxDate = new Date();
                this.minDate = new Date(days[0]?.[0] ?? this.maxDate);
                this.counters.replace(days.map(([midnight, count]) => [dayKey(midnight), count]));
            });
        } catch (error) {
            console.error('Counting the days of the history failed:', error);
        } finally {
            end();
        }
    }

    getActivityCount(day: Date): number {
        return this.counters.get(dayKey(day)) ?? 0;
    }

    /** For live rows. */
    changeCounter(date: Date, number: number): void {
        const key = this.keyOf(date.getTime());
        this.counters.set(key, Math.max(0, (this.counters.get(key) ?? 0) + number));
        if (number < 0) return;
        if (date < this.minDate) this.minDate = new Date(this.lastDay.start);
        if (this.lastDay.start > this.maxDate.getTime()) this.maxDate = date;
    }

    /** Shows the rows from this day on or, without a day, the newest rows; nothing when that isn't wanted any more. */
    async update(day?: Date, isWanted?: () => boolean): Promise<void> {
        const { history } = this;
        const { navigator, blockSize } = history;
        runInAction(() => {
            this.lastSelectedDay = day ?? new Date();
            this.showFirstHistoryItemAsSelectedDay = false;
        });
        const isShown = await (day ? navigator.show({ date: day.getTime(), id: '0' }, 0, blockSize) : navigator.show(null, blockSize, 0, isWanted));
        if (!isShown) return;
        const last = history.items.at(-1);
        if (day && last && last.date >= day) moveToTopOfHistory(history.view);
        else moveToBottomOfHistory(history.view);
    }

    /** The day that the reader is at. */
    get selectedDay(): Date | undefined {
        const { items, selection, itemInTheCenterOfTheView } = this.history;
        if (selection.items.length) return selection.items[0]!.date;
        const [first, last] = [items[0]?.date, items.at(-1)?.date];
        const day = this.lastSelectedDay;
        if (day) {
            if (!first || !last) return day;
            if (new Date(first).setHours(0, 0, 0, 0) <= day.getTime() && day <= last) return day;
            // Until a view tells its centre: the newest items are shown from their end, and many more may be loaded.
            const shown = day > last ? items.slice(-CONF_ITEMS_BLOCK_SIZE) : items;
            return (itemInTheCenterOfTheView ?? shown[Math.floor(shown.length / 2)]!).date;
        }
        return this.showFirstHistoryItemAsSelectedDay ? first : last;
    }

    isSelectedDay(day: Date): boolean {
        return this.isSelectedMonth(day) && this.selectedDay!.getDate() === day.getDate();
    }

    /** No day is marked while a search hit is shown. */
    isSelectedMonth(month: Date): boolean {
        const { selectedDay } = this;
        if (this.history.search.selectedSearchResult || !selectedDay) return false;
        return selectedDay.getFullYear() === month.getFullYear() && selectedDay.getMonth() === month.getMonth();
    }

    /** Leaves a search hit and shows the newest rows. */
    async showRecent(): Promise<void> {
        await this.history.search.selectSearchResult(undefined);
        await this.update();
    }

    async selectDay(day: Date): Promise<void> {
        if (day > this.maxDate) runInAction(() => (this.maxDate = day));
        await this.history.search.selectSearchResult(undefined);
        await this.update(day);
    }

    private keyOf(time: number): string {
        if (time < this.lastDay.start || time >= this.lastDay.end) {
            const day = new Date(time);
            this.lastDay = { start: day.setHours(0, 0, 0, 0), end: day.setHours(24, 0, 0, 0), key: dayKey(time) };
        }
        return this.lastDay.key;
    }
}
