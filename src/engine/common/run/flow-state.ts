import type { ExpressionFrame } from '../expressions/expression-decoder.ts';
import type { VariableList } from '../values/variable-list.ts';
import type { FlowComponent } from './flow-component.ts';

/** How a flow came to run. */
export interface FlowOrigin {
    parent?: FlowState;
    /** The component of the parent that has started the flow. */
    caller?: FlowComponent;
    /** What was given to the inputs of an action, or a user widget. */
    callArguments?: unknown[];
    /** A call ends with the last of its activities; a page lives on without any. */
    isCall: boolean;
}

/** One running instance of a flow: a page that is shown, or one call of an action. */
export class FlowState implements ExpressionFrame {
    /** What has arrived at the inputs of the components; undefined: nothing. */
    readonly inputs: unknown[];
    readonly parent: FlowState | undefined;
    readonly caller: FlowComponent | undefined;
    readonly callArguments: unknown[];
    readonly isCall: boolean;
    readonly depth: number;
    /** Steps, timers, calls and asynchronous components that are still to come to an end. */
    activity = 0;
    isFinished = false;
    /** Seconds since the start of the page's timeline. */
    timelinePosition = 0;
    /** What components keep between their executions. */
    readonly componentStates = new Map<FlowComponent, unknown>();

    constructor(
        readonly index: number,
        readonly flowIndex: number,
        inputCount: number,
        readonly locals: VariableList,
        { parent, caller, callArguments = [], isCall }: FlowOrigin
    ) {
        this.inputs = new Array<unknown>(inputCount).fill(undefined);
        this.parent = parent;
        this.caller = caller;
        this.callArguments = callArguments;
        this.isCall = isCall;
        this.depth = parent ? parent.depth + 1 : 0;
    }

    /** The page or user widget around an action: what it shows has a timeline, an action has none. */
    get page(): FlowState {
        return this.isCall && this.parent ? this.parent.page : this;
    }
}
