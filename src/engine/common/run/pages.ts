import { FLOW_EVENT_CLOSE_PAGE, FLOW_EVENT_OPEN_PAGE } from '../../../flow/common/flow-events.ts';
import type { Engine } from './engine.ts';
import type { FlowState } from './flow-state.ts';

/** The pages that have been shown. Each keeps running when another one is shown, and is the same when it comes back. */
export class Pages {
    /** The page that the user sees. */
    shown: FlowState | undefined;
    private readonly states = new Map<number, FlowState>();

    constructor(private readonly engine: Engine) {}

    show(flowIndex: number): FlowState {
        const { flows, observer } = this.engine;
        let state = this.states.get(flowIndex);
        if (state && state === this.shown) return state;
        if (this.shown) this.sendEvent(this.shown, FLOW_EVENT_CLOSE_PAGE, null);
        if (!state) {
            state = flows.start(flowIndex, { isCall: false });
            this.states.set(flowIndex, state);
            flows.runStarters(state);
        }
        this.shown = state;
        this.sendEvent(state, FLOW_EVENT_OPEN_PAGE, null);
        observer?.onPageShown(flowIndex);
        return state;
    }

    /** The flow of a page; nothing before the page is first shown. */
    getState(flowIndex: number): FlowState | undefined {
        return this.states.get(flowIndex);
    }

    /** Ends the flow of a page that isn't there any more: when it is shown again, it begins anew. */
    end(flowIndex: number): void {
        const state = this.states.get(flowIndex);
        if (!state || state === this.shown) return;
        this.states.delete(flowIndex);
        this.engine.flows.finish(state, true);
    }

    /** Tells the flow of something that happens to its page. */
    sendEvent(state: FlowState, event: number, value: unknown): void {
        for (const component of this.engine.getFlow(state.flowIndex)!.listeners)
            if (component.data.specific.uint8(0) === event) this.engine.push(state, component.start, value);
    }
}
