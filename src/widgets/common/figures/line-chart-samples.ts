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
    private readonly samples: Sample[] = [];
    private readonly columns: number[][] = [];
    /** So many at the start are too old to be shown. They go together: to remove one takes as long as all that come after it. */
    private outdated = 0;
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

    /** In the order of their places. */
    get values(): readonly Sample[] {
        this.dropOutdated();
        return this.samples;
    }

    /** The same as plain numbers, which long lines are drawn from: first the places, then the values of each line. */
    get numbers(): readonly (readonly number[])[] {
        this.dropOutdated();
        return this.columns;
    }

    private dropOutdated(): void {
        if (this.outdated) for (const list of [this.samples, ...this.columns]) list.splice(0, this.outdated);
        this.outdated = 0;
    }

    /** Takes the place of a sample that stands at the same x, unless that is the last one. */
    add(sample: Sample, maxPoints: number | undefined): void {
        const { samples } = this;
        const index = this.findPlace(sample.xValue);
        const there = samples[index];
        const isReplaced = there !== undefined && index < samples.length - 1 && isSame(there.xValue, sample.xValue);
        const isLast = !there || (!isReplaced && isSame(there.xValue, sample.xValue));
        this.put(sample, isLast ? samples.length : index, isReplaced);
        const surplus = maxPoints === undefined ? 0 : Math.ceil(samples.length - Math.max(maxPoints, 0));
        if (surplus > this.outdated) this.outdated = surplus;
        if (this.outdated > samples.length / 4) this.dropOutdated();
    }

    private put(sample: Sample, index: number, isReplaced: boolean): void {
        const row = [sample.xValue, ...sample.lineValues].map(value => (value === undefined || value === null ? NaN : Number(value)));
        if (!this.samples.length) this.columns.splice(0, Infinity, ...row.map(() => []));
        // Most come last, and nothing is as fast as that.
        const write = <T>(list: T[], value: T) => (index === list.length ? list.push(value) : list.splice(index, isReplaced ? 1 : 0, value));
        write(this.samples, sample);
        for (const [position, list] of this.columns.entries()) write(list, row[position] ?? NaN);
    }

    clear(): void {
        this.samples.length = this.columns.length = this.outdated = 0;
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
        const { samples } = this;
        if (!samples.length || isAfter(x, samples.at(-1)!.xValue)) return samples.length;
        let [low, high] = [this.outdated, samples.length - 1];
        while (low < high) {
            const middle = (low + high) >> 1;
            if (isAfter(x, samples[middle]!.xValue)) low = middle + 1;
            else high = middle;
        }
        return low;
    }
}
