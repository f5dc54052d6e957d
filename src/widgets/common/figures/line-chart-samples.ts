import { makeObservable, observable, runInAction } from 'mobx';
import type { HostState } from '../../../pages/common/running/component-execution.ts';
import type { HistoryItemData } from './history-item-data.ts';

export interface Sample {
    xValue: unknown;
    /** One for each line of the chart. */
    lineValues: readonly unknown[];
}

/** Samples that come in one burst are drawn together; those of a long stream ten times a second. In milliseconds. */
const FIRST_DELAY = 16;
const DRAW_INTERVAL = 100;

const isAfter = (a: any, b: any): boolean => a > b;
const isSame = (a: any, b: any): boolean => !(a > b) && !(a < b);

/** What a line chart has recorded in one running flow. */
export class PlotlyLineChartExecutionState implements HostState {
    /** In the order of their places. */
    readonly values: Sample[] = [];
    /** The same as plain numbers, which long lines are drawn from: first the places, then the values of each line. */
    readonly numbers: number[][] = [];
    labels: readonly unknown[] = [];
    visible: readonly unknown[] = [];
    /** Counts the moments at which there was something new to draw. */
    updated = 0;
    /** Absent until the chart is shown. */
    getInstrumentItemData?: () => HistoryItemData;
    private timer: ReturnType<typeof setTimeout> | undefined;
    private lastUpdate = -Infinity;

    constructor() {
        makeObservable(this, { updated: observable });
    }

    /** Takes the place of a sample that stands at the same x, unless that is the last one. */
    add(sample: Sample, maxPoints: number | undefined): void {
        const { values } = this;
        const index = this.findPlace(sample.xValue);
        const there = values[index];
        const isReplaced = there !== undefined && index < values.length - 1 && isSame(there.xValue, sample.xValue);
        const isLast = !there || (!isReplaced && isSame(there.xValue, sample.xValue));
        this.put(sample, isLast ? values.length : index, isReplaced);
        if (maxPoints !== undefined) while (values.length > Math.max(maxPoints, 0)) [values, ...this.numbers].forEach(list => list.shift());
    }

    private put(sample: Sample, index: number, isReplaced: boolean): void {
        const row = [sample.xValue, ...sample.lineValues].map(value => (value === undefined || value === null ? NaN : Number(value)));
        if (!this.values.length) this.numbers.splice(0, Infinity, ...row.map(() => []));
        // Most come last, and nothing is as fast as that.
        const write = <T>(list: T[], value: T) => (index === list.length ? list.push(value) : list.splice(index, isReplaced ? 1 : 0, value));
        write(this.values, sample);
        for (const [position, list] of this.numbers.entries()) write(list, row[position] ?? NaN);
    }

    clear(): void {
        this.values.length = this.numbers.length = 0;
    }

    /** Views hear of it a little later. */
    noteChange(): void {
        const delay = Math.max(FIRST_DELAY, this.lastUpdate + DRAW_INTERVAL - performance.now());
        this.timer ??= setTimeout(() => {
            this.timer = undefined;
            this.lastUpdate = performance.now();
            runInAction(() => this.updated++);
        }, delay);
    }

    onDestroy(): void {
        clearTimeout(this.timer);
    }

    /** The first sample that doesn't stand before x. Mostly a new one comes last. */
    private findPlace(x: unknown): number {
        const { values } = this;
        if (!values.length || isAfter(x, values.at(-1)!.xValue)) return values.length;
        let [low, high] = [0, values.length - 1];
        while (low < high) {
            const middle = (low + high) >> 1;
            if (isAfter(x, values[middle]!.xValue)) low = middle + 1;
            else high = middle;
        }
        return low;
    }
}
