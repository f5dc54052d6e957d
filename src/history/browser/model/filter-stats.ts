import { makeObservable, observable, runInAction } from 'mobx';
import { NewestAnswers } from '../../../base/common/newest-answers.ts';
import { Priority, scheduleTask } from '../../../base/common/task-scheduler.ts';
import { type FilterGroup, findFilterGroup, forEveryGroup } from '../../common/filter-groups.ts';
import { type HistoryConditions, withoutFilter } from '../../common/history-conditions.ts';
import { countHistoryTypes } from '../../common/history-queries.ts';

/** The history whose rows are counted. */
interface CountedHistory {
    readonly conditions: HistoryConditions;
    readonly terminated: boolean;
    readonly counts: { begin(): () => void };
}

/** How many rows of a history each filter switch stands for, whether or not it is on. */
export interface FilterStats extends Record<FilterGroup, number> {}

export class FilterStats {
    private history: CountedHistory;
    private readonly answers = new NewestAnswers();
    private isDue = false;

    constructor(history: CountedHistory) {
        this.history = history;
        Object.assign(this, forEveryGroup(0));
        makeObservable(this, forEveryGroup(observable));
    }

    /** Counts anew. What has changed since the last count was asked for is in the next one. */
    update(): void {
        if (this.isDue) return;
        this.isDue = true;
        scheduleTask('Get filter stats', Priority.Lowest, async () => {
            this.isDue = false;
            if (this.history.terminated) return;
            const isNewer = this.answers.ask();
            const end = this.history.counts.begin();
            const counts = await countHistoryTypes(withoutFilter(this.history.conditions)).finally(end);
            if (!isNewer()) return;
            runInAction(() => {
                Object.assign(this, forEveryGroup(0));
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
