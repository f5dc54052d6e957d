import type { VariableListener } from '../values/places.ts';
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

/** Hears what happens in an engine, while somebody looks. It is called from the middle of things, and changes nothing. */
export interface EngineObserver extends VariableListener {
    onFlowStarted(state: FlowState): void;
    onFlowFinished(state: FlowState): void;
    onFlowError(state: FlowState, component: FlowComponent, message: string): void;
    onLog(type: LogType, state: FlowState, component: FlowComponent, message: string): void;
    onStepAdded(state: FlowState, line: Line): void;
    onStepRemoved(): void;
    onInputChanged(state: FlowState, input: number): void;
    onAsyncChanged(state: FlowState, component: FlowComponent, isAsync: boolean): void;
    onComponentStateChanged(state: FlowState, component: FlowComponent): void;
    onStopped(): void;
}
