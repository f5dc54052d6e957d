import type { Engine } from './engine.ts';
import type { FlowComponent } from './flow-component.ts';
import type { FlowState } from './flow-state.ts';

/** A flow in this state can't be saved by handling its errors. */
export class FatalFlowError extends Error {}

/**
 * An error goes out of the component's own output for errors. Without one the flow's CatchError receives it, or else it is an error of the
 * component that has called the flow, whose call then ends. So is an error in the handling of another. Answers false when nobody takes it.
 */
export function handOverError(engine: Engine, state: FlowState, component: FlowComponent, message: string): boolean {
    const failedCalls: FlowState[] = [];
    for (let flow: FlowState | undefined = state, failed: FlowComponent | undefined = component; flow; ) {
        const errorOutput = failed?.data.errorOutput ?? -1;
        const errorCatcher = engine.getFlow(flow.flowIndex)!.findErrorCatcher(failed);
        if (errorOutput >= 0 || errorCatcher) {
            if (errorOutput >= 0) engine.send(flow, failed!, errorOutput, message);
            else engine.push(flow, errorCatcher!.start, message);
            for (const call of failedCalls) engine.flows.abandon(call);
            return true;
        }
        if (flow.isCall) failedCalls.push(flow);
        [flow, failed] = [flow.parent, flow.caller];
    }
    return false;
}
