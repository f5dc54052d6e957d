import { Timers } from './clock.ts';
import type { Engine } from './engine.ts';
import type { FlowComponent } from './flow-component.ts';
import type { FlowState } from './flow-state.ts';

/** How often the expressions of watches are evaluated while nothing else happens, in milliseconds. */
const WATCH_INTERVAL = 10;

interface Watch {
    state: FlowState;
    component: FlowComponent;
    poll(): void;
}

/** What components do beside their steps: they wait for a time, for a change, or for something outside. A call isn't over before it. */
export class BackgroundWork {
    private readonly timers: Timers;
    private readonly watches = new Set<Watch>();
    /** The same by their flows: the end of a call must cost nothing for the watches of others. */
    private readonly watchesOfFlows = new Map<FlowState, Watch[]>();
    private readonly asyncCounts = new Map<FlowState, Map<FlowComponent, number>>();

    constructor(private readonly engine: Engine) {
        this.timers = new Timers(engine.clock);
    }

    runDue(): void {
        this.timers.runDue();
        for (const { state, component, poll } of this.watches) this.engine.guard(state, component, poll);
    }

    /** For how long there will be nothing to do. */
    get remaining(): number {
        return Math.min(this.timers.remaining, this.watches.size > 0 ? WATCH_INTERVAL : Infinity);
    }

    /** Runs something later for a component, which counts as busy until then. */
    delay(state: FlowState, component: FlowComponent, milliseconds: number, run: () => void): void {
        const { context } = this.engine;
        const { indexes } = context;
        this.start(state, component);
        this.timers.add(milliseconds, () => {
            if (state.isFinished) return;
            context.withIndexes(indexes, () => this.engine.guard(state, component, run));
            this.end(state, component);
        });
    }

    /** Calls a function again and again for as long as the flow runs. */
    watch(state: FlowState, component: FlowComponent, poll: () => void): void {
        const { context } = this.engine;
        const { indexes } = context;
        const watch: Watch = { state, component, poll: () => context.withIndexes(indexes, poll) };
        this.watches.add(watch);
        const ofFlow = this.watchesOfFlows.get(state);
        if (ofFlow) ofFlow.push(watch);
        else this.watchesOfFlows.set(state, [watch]);
        state.activity++;
    }

    /** A flow that is over waits for no further change. */
    endWatches(state: FlowState): void {
        const watches = this.watchesOfFlows.get(state);
        if (!watches) return;
        this.watchesOfFlows.delete(state);
        for (const watch of watches) this.watches.delete(watch);
        state.activity -= watches.length;
    }

    /** The component is busy until `end` has been called as often. */
    start(state: FlowState, component: FlowComponent): void {
        let counts = this.asyncCounts.get(state);
        if (!counts) this.asyncCounts.set(state, (counts = new Map()));
        const count = counts.get(component) ?? 0;
        counts.set(component, count + 1);
        state.activity++;
        if (count === 0) this.engine.observer?.onAsyncChanged(state, component, true);
    }

    end(state: FlowState, component: FlowComponent): void {
        const counts = this.asyncCounts.get(state);
        const count = counts?.get(component);
        if (!count) return;
        counts!.set(component, count - 1);
        if (count === 1) this.engine.observer?.onAsyncChanged(state, component, false);
        this.engine.flows.release(state);
    }

    forget(state: FlowState): void {
        this.endWatches(state);
        this.asyncCounts.delete(state);
    }

    clear(): void {
        this.timers.clear();
        this.watches.clear();
        this.watchesOfFlows.clear();
    }
}
