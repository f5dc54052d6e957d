/*
 * Turns a run into plain data and that data into a zip archive and back. Recording walks the tree
 * of flow states from the top and replaces references to live objects by paths or ids, which makes
 * the result fit for JSON. Packing and unpacking only change the form of that data; finding the
 * objects again is left to whoever replays it.
 */
import { unzipSync, zipSync } from 'fflate';
import { getObjectPathAsString } from '../../../project/common/model/object-path.ts';
import type { QelNode } from '../../../project/common/model/object-tree.ts';
import type { FlowState } from '../flow-state.ts';
import type { LogRecord } from '../logs/runtime-logs.ts';
import type { RuntimeBase } from '../runtime-base.ts';

/** Objects of the project are named by their paths, flow states by their ids. */
export interface RecordedFlowState {
    id: string;
    flow: string;
    flowStateIndex?: number;
    /**
     * Path of the component that the flow state belongs to, absent where it has none.
     */
    component?: string;
    isFinished: boolean;
    error?: string;
    timelinePosition: number;
    variables: { runtimeValues: Record<string, unknown> };
    /**
     * Lists only components that hold at least one input value.
     */
    inputs: { component: string; values: Record<string, unknown> }[];
    flowStates: RecordedFlowState[];
}

/** How a run stood at one moment, as plain data. */
export interface DebugInfo {
    error?: string;
    totalMemory: number;
    freeMemory: number;
    selectedPage?: string;
    selectedFlowState?: string;
    variables: { runtimeValues: Record<string, unknown> };
    flowStates: RecordedFlowState[];
    /**
     * In the order of the runtime's queue, so the first entry is the next step.
     */
    queue: { flowState: string; component: string; connectionLine?: string }[];
    logs: LogRecord[];
}

/** Calls that lie deeper are left out: they stand inside each other, which JSON can't do without an end. */
const MAX_DEPTH = 1000;

/**
 * Passes undefined through, so that an absent selection or connection line stays absent.
 */
const pathOf = (object: QelNode | undefined) => object && getObjectPathAsString(object);

/**
 * Top flow states count as depth 1, from which recordFlowState counts on.
 */
export function recordDebugInfo(runtime: RuntimeBase): DebugInfo {
    const { error, totalMemory, freeMemory, selectedPage, selectedFlowState, dataContext, flowStates, queue, logs } = runtime;
    return {
        error,
        totalMemory,
        freeMemory,
        selectedPage: pathOf(selectedPage),
        selectedFlowState: selectedFlowState?.id,
        variables: dataContext.debugInfo,
        flowStates: flowStates.map(flowState => recordFlowState(flowState, 1)),
        queue: queue.map(task => ({ flowState: task.flowState.id, component: pathOf(task.component)!, connectionLine: pathOf(task.connectionLine) })),
        logs: logs.debugInfo
    };
}

/**
 * Records a flow state and, through itself, those it has started. A state at depth 1000 is still
 * recorded, but with an empty list of children, so at most 1000 levels are kept.
 */
function recordFlowState(flowState: FlowState, depth: number): RecordedFlowState {
    const { id, flow, flowStateIndex, component, isFinished, error, timelinePosition, dataContext, flowStates } = flowState;
    return {
        id,
        flow: pathOf(flow)!,
        flowStateIndex,
        component: pathOf(component),
        isFinished,
        error,
        timelinePosition,
        variables: dataContext.debugInfo,
        inputs: flowState.usedComponentStates
            .map(state => ({ component: pathOf(state.component)!, values: state.inputValues }))
            .filter(({ values }) => Object.keys(values).length > 0),
        flowStates: depth < MAX_DEPTH ? flowStates.map(started => recordFlowState(started, depth + 1)) : []
    };
}

/** A zip archive with the document as its only entry. */
export function packDebugInfo(debugInfo: DebugInfo): Uint8Array {
    // JSON leaves out keys whose value is undefined, so optional fields that are not set are
    // simply missing after unpacking.
    return zipSync({ 'debug-info.json': new TextEncoder().encode(JSON.stringify(debugInfo)) });
}

/**
 * Reads the first entry whatever its name is. An archive without entries throws here, while data
 * that is no zip or no JSON throws in the call that reads it.
 */
export function unpackDebugInfo(data: Uint8Array): DebugInfo {
    const [document] = Object.values(unzipSync(data));
    if (!document) throw new Error('The archive is empty.');
    return JSON.parse(new TextDecoder().decode(document)) as DebugInfo;
}
