import { FIRST_DASHBOARD_WIDGET_COMPONENT_TYPE } from '../../../flow/common/component-type-ids.ts';
import { startUserWidgets } from '../components/user-widget.ts';
import { VariableList } from '../values/variable-list.ts';
import type { Engine } from './engine.ts';
import type { FlowComponent } from './flow-component.ts';
import { FatalFlowError } from './flow-errors.ts';
import { type FlowOrigin, FlowState } from './flow-state.ts';

/** Deeper calls of actions are taken for endless ones. */
const MAX_DEPTH = 10_000;

/** The flows that run: how they start, and how they end with all that they have started. */
export class RunningFlows {
    /** By their numbers, which are never used again. */
    readonly states = new Map<number, FlowState>();
    /** Those that ran when the engine stopped. Views still show how they ended. */
    lastStates: ReadonlyMap<number, FlowState> = new Map();
    private count = 0;

    constructor(private readonly engine: Engine) {}

    /** Starts a page or an action. */
    start(flowIndex: number, origin: FlowOrigin): FlowState {
        const { engine } = this;
        const flow = engine.getFlow(flowIndex);
        if (!flow) throw new Error(`There is no flow ${flowIndex} in the project`);
        const locals = new VariableList([...flow.data.localVariables]);
        const state = new FlowState(this.count++, flowIndex, flow.inputCount, locals, origin);
        if (state.depth > MAX_DEPTH) throw new FatalFlowError(`The action has called itself ${MAX_DEPTH.toLocaleString('en')} times without an end`);
        this.states.set(state.index, state);
        if (state.parent && state.isCall) state.parent.activity++;
        locals.listener = engine.tracer;
        engine.observer?.onFlowStarted(state);
        return state;
    }

    /** Lets the components run that wait for nothing. */
    runStarters(state: FlowState, isWanted: (component: FlowComponent) => boolean = () => true): void {
        const { engine } = this;
        state.activity++;
        for (const component of engine.getFlow(state.flowIndex)!.starters) {
            if (!isWanted(component)) continue;
            // What widgets do by themselves is no step of the flow.
            if (component.data.type >= FIRST_DASHBOARD_WIDGET_COMPONENT_TYPE) engine.guard(state, component, () => component.execute(state, undefined, -1));
            else engine.push(state, component.start, undefined);
        }
        startUserWidgets(engine, state);
        this.release(state);
    }

    /** Notes that something in the flow has come to an end; a call ends with the last. */
    release(state: FlowState): void {
        if (--state.activity === 0 && state.isCall) this.endCalls(state);
    }

    /** Ends a call in which nothing is left to do, and its callers if they have waited for nothing else. */
    endCalls(state: FlowState): void {
        for (let flow: FlowState | undefined = state; flow && !flow.isFinished; ) {
            this.finish(flow);
            flow = flow.parent;
            if (!flow || --flow.activity > 0 || !flow.isCall) return;
        }
    }

    /** Ends a call before its time. */
    abandon(state: FlowState): void {
        this.finish(state);
        if (state.parent) this.release(state.parent);
    }

    /** Forgets a flow with all that it has started. */
    finish(state: FlowState, isFromOutside = state.activity > 0): void {
        if (state.isFinished) return;
        const ended = new Set([state]);
        // A flow that ends by itself has nothing left that it has started. Whatever was started stands behind its starter.
        if (isFromOutside) for (const other of this.states.values()) if (other.parent && ended.has(other.parent)) ended.add(other);
        for (const flow of [...ended].reverse()) if (!flow.isFinished) this.forget(flow);
    }

    private forget(state: FlowState): void {
        const { background, host, observer } = this.engine;
        state.isFinished = true;
        for (const kept of state.componentStates.values()) host.releaseComponentState(kept);
        background.forget(state);
        this.states.delete(state.index);
        observer?.onFlowFinished(state);
    }

    finishAll(): void {
        this.lastStates = new Map(this.states);
        // All of them end: none has to look for those that it has started.
        for (const state of [...this.states.values()].reverse()) this.finish(state, false);
    }
}
