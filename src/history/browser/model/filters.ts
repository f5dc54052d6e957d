import { action, makeObservable, observable } from 'mobx';
import { FILTER_GROUP_NAMES, FILTER_GROUPS, type FilterGroup, findFilterGroup, forEveryGroup, MEDIA_NOTE_TYPES } from '../../common/filter-groups.ts';
import type { HistoryConditions } from '../../common/history-conditions.ts';

/** Which kinds of items a history shows. As JSON it is the record of its switches; `new Filters(record)` reads it back. */
export interface Filters extends Record<FilterGroup, boolean> {}

export class Filters {
    constructor(stored: Partial<Record<string, unknown>> = {}) {
        Object.assign(this, forEveryGroup(true));
        // Switches of other versions stay in the record, for when these versions run again.
        for (const [name, value] of Object.entries(stored)) if (typeof value === 'boolean') Object.assign(this, { [name]: value });
        makeObservable(this, { ...forEveryGroup(observable), setAll: action, set: action });
    }

    set(name: FilterGroup, isOn: boolean): void {
        this[name] = isOn;
    }

    setAll(isOn: boolean): void {
        for (const name of FILTER_GROUP_NAMES) this[name] = isOn;
    }

    get allSelected(): boolean {
        return FILTER_GROUP_NAMES.every(name => this[name]);
    }

    get allDeselected(): boolean {
        return !FILTER_GROUP_NAMES.some(name => this[name]);
    }

    /** With all switches on every row passes, also one of a type that has no switch. */
    get conditions(): Pick<HistoryConditions, 'types' | 'mediaNoteTypes'> {
        if (this.allSelected) return { types: null, mediaNoteTypes: [] };
        const types = FILTER_GROUP_NAMES.flatMap(name => (this[name] ? FILTER_GROUPS[name].types : []));
        return { types, mediaNoteTypes: this.media ? MEDIA_NOTE_TYPES : [] };
    }

    /** Whether the row's type belongs to a switch that is on. */
    filterActivityLogEntry({ type }: { type: string }): boolean {
        const group = findFilterGroup(type);
        return group !== undefined && this[group];
    }
}
