/*
 * Makes the items of a run's log and the texts that they show. An item gets a fixed text or a
 * function that is called at each read of `label`; the makers at the end pass functions, so a text
 * costs nothing until somebody reads it and then uses the names that objects have by that time.
 * They also attach the flow state, component or connection line that the item is about.
 */
import { getInputDisplayName, getOutputDisplayName } from '../../../pages/common/components/connectors.ts';
import type { Component } from '../../../pages/common/components/component.ts';
import type { ConnectionLine } from '../../../pages/common/flows/connection-line.ts';
import { getLabel } from '../../../project/common/model/labels.ts';
import type { FlowState } from '../flow-state.ts';
import type { QueueTask } from '../queue-task.ts';

export type LogItemType = 'fatal' | 'error' | 'warning' | 'scpi' | 'info' | 'debug';

/** In the order in which engines number them. */
export const LOG_ITEM_TYPES: readonly LogItemType[] = ['fatal', 'error', 'warning', 'scpi', 'info', 'debug'];

/** What a log item is about. */
export interface LogSubject {
    flowState?: FlowState;
    component?: Component;
    connectionLine?: ConnectionLine;
}

let made = 0;

/** One line in the log of a run. */
export class LogItem implements LogSubject {
    readonly flowState?: FlowState;
    readonly component?: Component;
    readonly connectionLine?: ConnectionLine;
    /**
     * Writable, as the id is: `RuntimeLogs.loadDebugInfo` replaces both with those of a saved
     * record.
     */
    date = new Date();
    /** Tells it from all others of this window; a flow may write thousands a second. */
    id = `log-${++made}`;

    constructor(
        readonly type: LogItemType,
        /** Worked out each time it is read, where it speaks of objects that may get other names. */
        private readonly _label: string | (() => string),
        { flowState, component, connectionLine }: LogSubject = {}
    ) {
        this.flowState = flowState;
        this.component = component;
        this.connectionLine = connectionLine;
    }

    get label(): string {
        return typeof this._label === 'string' ? this._label : this._label();
    }
}

/** "Main (0)" */
export function getFlowStateLabel({ flow, flowStateIndex }: FlowState): string {
    // Compared with undefined because 0 is a valid number and has to be shown.
    return flowStateIndex === undefined ? getLabel(flow) : `${getLabel(flow)} (${flowStateIndex})`;
}

/** Of actions that call each other very often, the last calls. */
const MAX_CALLS = 10;

function getFullFlowStateLabel(flowState: FlowState): string {
    const labels: string[] = [];
    let outer: FlowState | undefined = flowState;
    // Goes outwards from the innermost flow and puts each label in front. With 12 nested flows it
    // stops after 10 and `outer` is still set, so "…" stands for the two outermost; with exactly
    // 10 `outer` has run out and there is no "…".
    for (; outer && labels.length < MAX_CALLS; outer = outer.parentFlowState) labels.unshift(getFlowStateLabel(outer));
    return (outer ? ['…', ...labels] : labels).join(' / ');
}

export function getQueueTaskLabel({ flowState, component, connectionLine: line }: QueueTask): string {
    // A line is named only when both its ends are there; otherwise the task goes by its component.
    const subject = line?.sourceComponent && line.targetComponent ? line : component;
    return `${getFullFlowStateLabel(flowState)} / ${getLabel(subject)}`;
}

const ofFlow = (flowState: FlowState) => () => getLabel(flowState.flow);

export const actionStartLogItem = (flowState: FlowState) =>
    new LogItem('debug', () => `Action start: ${ofFlow(flowState)()}`, { flowState });

export const actionEndLogItem = (flowState: FlowState) => new LogItem('debug', () => `Action end: ${ofFlow(flowState)()}`, { flowState });

/**
 * The task serves as the subject too: `LogItem` picks the three fields that it knows.
 */
export const executeComponentLogItem = (task: QueueTask) =>
    new LogItem('debug', () => `Execute component: ${getQueueTaskLabel(task)}`, task);

export const executeWidgetActionLogItem = (flowState: FlowState, component: Component) =>
    new LogItem('debug', () => `Execute widget action: ${getLabel(component)}`, { flowState, component });

export const executionErrorLogItem = (flowState: FlowState, component: Component, error: string) =>
    new LogItem('error', () => `Execution error in ${getLabel(component)}: ${error}`, { flowState, component });

/**
 * The value, too, becomes text only when the label is read, so an object that has changed in the
 * meantime shows its content of that moment.
 */
export const outputValueLogItem = (flowState: FlowState, line: ConnectionLine, value: unknown) =>
    new LogItem(
        'debug',
        () => {
            const from = getOutputDisplayName(line.sourceComponent, line.output);
            const target = line.targetComponent ? getLabel(line.targetComponent) : '';
            return `Output value from [${from}] to [${target}/${getInputDisplayName(line.targetComponent, line.input)}]: ${valueToText(value)}`;
        },
        { flowState, connectionLine: line }
    );

function valueToText(value: unknown): string {
    if (value === null || value === undefined) return 'null';
    // Keeps NaN readable, which JSON would turn into null, and shows an empty string as nothing.
    // Strings with content go through JSON and get quotes.
    if (!value) return String(value);
    try {
        return JSON.stringify(value);
    } catch {
        // Cycles and bigints make `JSON.stringify` throw; their plain text has to do.
        return String(value);
    }
}
