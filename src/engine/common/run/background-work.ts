import { Timers } from './clock.ts';
import type { Engine } from './engine.ts';
import type { FlowComponent } from './flow-component.ts';
import type { FlowState } from './flow-state.ts';

/** How often the expressions of watches are evaluated while nothing else happens, in milliseconds. */
const WATCH_INTERVAL = 10;

/** What components do beside their steps: they wait for a time, for a change, or for something outside. A call isn't over before it. */
export class BackgroundWork {
    private readonly timers: Timers;
    private readonly watches = new Set<{ state: FlowState; component: FlowComponent; poll(): void }>();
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
        this.watches.add({ state, component, poll: () => context.withIndexes(indexes, poll) });
        state.activity++;
    }

    /** A flow that is over waits for no further change. */
    endWatches(state: FlowState): void {
        for (const watch of this.watches) {
            if (watch.state !== state) continue;
            this.watches.delete(watch);
            state.activity--;
        }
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
    }
}
