import { makeObservable, observable, runInAction } from 'mobx';
import { Priority, scheduleTask } from '../../../base/common/task-scheduler.ts';
import { FILTER_GROUP_NAMES, type FilterGroup, findFilterGroup } from '../../common/filter-groups.ts';
import { withoutFilter } from '../../common/history-conditions.ts';
import { countHistoryTypes } from '../../common/history-queries.ts';
import type { History } from './history.ts';

export interface FilterStats extends Record<FilterGroup, number> {}

/** How many rows of a history each filter switch stands for, whether or not it is on. */
export class FilterStats {
    private history: History;
    private lastCount = 0;

    constructor(history: History) {
        this.history = history;
        for (const name of FILTER_GROUP_NAMES) this[name] = 0;
        const counters = Object.fromEntries(FILTER_GROUP_NAMES.map(name => [name, observable])) as Record<FilterGroup, typeof observable>;
        makeObservable(this, counters);
    }

    /** Counts anew. What has changed since the last count was asked for is in the next one. */
    update(): void {
        const count = ++this.lastCount;
        scheduleTask('Get filter stats', Priority.Lowest, async () => {
            if (count !== this.lastCount || this.history.terminated) return;
            const end = this.history.counts.begin();
            const counts = await countHistoryTypes(withoutFilter(this.history.conditions)).finally(end);
            if (count !== this.lastCount) return;
            runInAction(() => {
                for (const name of FILTER_GROUP_NAMES) this[name] = 0;
                for (const [type, number] of counts) this.add(type, number);
            });
        });
    }

    /** Call it in an action. A type without a switch changes nothing. */
    add(type: string, number: number): void {
        const group = findFilterGroup(type);
        if (group) this[group] += number;
    }
}
