/*
 * Keeps the log of a run within bounds, and turns it into plain records and back. Single items and
 * loaded records all go through `addLogItems`, which counts them by type and drops the oldest of a
 * type that has grown past its limit. Records name objects by their path in the project and flow
 * states by id, so both must exist again before records are loaded if the items are to find them.
 */
import { action, makeObservable, observableRef, observableShallow } from 'mobx';
import { getObjectFromStringPath, getObjectPathAsString } from '../../../project/common/model/object-path.ts';
import type { Project } from '../../../project/common/project/project.ts';
import type { Component } from '../../../pages/common/components/component.ts';
import type { ConnectionLine } from '../../../pages/common/flows/connection-line.ts';
import type { FlowState } from '../flow-state.ts';
import { LogItem, type LogItemType } from './log-items.ts';

/** Of each type but "error". */
export const MAX_LOGS_ITEMS = 1000;

/** A log item in the record of a run. */
export interface LogRecord {
    id: string;
    date: number;
    type: LogItemType;
    label: string;
    flowState?: string;
    component?: string;
    connectionLine?: string;
}

/** What happened in a run, the oldest first. Errors are kept; of everything else the last thousand. */
export class RuntimeLogs {
    logs: LogItem[] = [];
    selectedLogItem: LogItem | undefined = undefined;
    /**
     * Has to agree with `logs` at all times. It saves counting the whole list at each new item.
     */
    private readonly counts = new Map<LogItemType, number>();

    constructor() {
        makeObservable(this, {
            logs: observableShallow,
            selectedLogItem: observableRef,
            addLogItems: action,
            clear: action,
            loadDebugInfo: action
        });
    }

    addLogItem(item: LogItem): void {
        this.addLogItems([item]);
    }

    /** Many at once cost the views as much as one. */
    addLogItems(items: readonly LogItem[]): void {
        this.logs.push(...items);
        for (const { type } of items) this.counts.set(type, (this.counts.get(type) ?? 0) + 1);
        // With 1000 "info" items in the list and 3 more added, the surplus of "info" is 1003 -
        // 1000 = 3. Errors get no entry, which the filter below reads as no surplus.
        const surplus = new Map([...this.counts].filter(([type]) => type !== 'error').map(([type, count]) => [type, count - MAX_LOGS_ITEMS]));
        // As long as no type is over its limit the list isn't copied.
        if (![...surplus.values()].some(count => count > 0)) return;
        // Runs from the oldest item on and uses up the surplus as it goes, so the first ones of a
        // type are those that leave.
        this.logs = this.logs.filter(({ type }) => {
            const count = surplus.get(type) ?? 0;
            if (count <= 0) return true;
            surplus.set(type, count - 1);
            this.counts.set(type, this.counts.get(type)! - 1);
            return false;
        });
    }

    /**
     * An arrow function, so that it can be handed on as a callback without losing `this`.
     */
    readonly clear = (): void => {
        this.logs = [];
        this.counts.clear();
    };

    get debugInfo(): LogRecord[] {
        const pathOf = (object: Component | ConnectionLine | undefined) => object && getObjectPathAsString(object);
        // Reading `label` here fixes the text: a loaded item no longer follows later changes of
        // names.
        return this.logs.map(({ id, date, type, label, flowState, component, connectionLine }) => ({
            id,
            date: date.getTime(),
            type,
            label,
            flowState: flowState?.id,
            component: pathOf(component),
            connectionLine: pathOf(connectionLine)
        }));
    }

    loadDebugInfo(project: Project, findFlowState: (id: string) => FlowState | undefined, records: readonly LogRecord[]): void {
        this.clear();
        this.addLogItems(
            records.map(({ id, date, type, label, flowState, component, connectionLine }) => {
                // A record without a path gives an item without that object.
                const find = (path: string | undefined) => (path ? getObjectFromStringPath(project, path) : undefined) as never;
                const item = new LogItem(type, label, {
                    flowState: flowState ? findFlowState(flowState) : undefined,
                    component: find(component),
                    connectionLine: find(connectionLine)
                });
                // Overwrites the new id and the present time that the constructor has given the
                // item.
                return Object.assign(item, { id, date: new Date(date) });
            })
        );
    }
}
