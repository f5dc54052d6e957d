import type { Component } from '../../pages/common/components/component.ts';
import type { ConnectionLine } from '../../pages/common/flows/connection-line.ts';
import type { FlowState } from './flow-state.ts';

/** One step of a flow that waits for its turn. */
export interface QueueTask {
    /** Unique within the run. */
    id: number;
    flowState: FlowState;
    component: Component;
    /** The line on which the value travels that has caused the step. */
    connectionLine?: ConnectionLine;
}
