import type { VariableListener } from '../values/variable-list.ts';
import type { FlowComponent, Line } from './flow-component.ts';
import type { FlowState } from './flow-state.ts';

/** As the debugger's protocol numbers them. */
export enum LogType {
    FATAL,
    ERROR,
    WARNING,
    SCPI,
    INFO,
    DEBUG
}

/** Hears what happens in an engine. It is called from the middle of things, and changes nothing. */
export interface EngineObserver {
    onFlowStarted(state: FlowState): void;
    onFlowFinished(state: FlowState): void;
    onFlowError(state: FlowState, component: FlowComponent, message: string): void;
    onLog(type: LogType, state: FlowState, component: FlowComponent, getMessage: () => string): void;
    onAsyncChanged(state: FlowState, component: FlowComponent, isAsync: boolean): void;
    onComponentStateChanged(state: FlowState, component: FlowComponent): void;
    onPageShown(flowIndex: number): void;
    onTimelineMoved(state: FlowState): void;
    onStopped(): void;
}

/** Hears of every single step and value, millions in a second: only while somebody looks. */
export interface EngineTracer extends VariableListener {
    onStepAdded(state: FlowState, line: Line): void;
    onStepRemoved(): void;
    onInputChanged(state: FlowState, input: number): void;
}
