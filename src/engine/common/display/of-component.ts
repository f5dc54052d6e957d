import type { FlowComponent } from '../run/flow-component.ts';
import type { FlowState } from '../run/flow-state.ts';

/** Keeps something for each widget of each running flow, for what the flow sends to widgets: several on the display may show the same one. */
export function ofComponent<T extends object>(make: () => T): (state: FlowState, component: FlowComponent) => T {
    const known = new WeakMap<FlowState, Map<FlowComponent, T>>();
    return (state, component) => {
        let ofState = known.get(state);
        if (!ofState) known.set(state, (ofState = new Map()));
        let kept = ofState.get(component);
        if (!kept) ofState.set(component, (kept = make()));
        return kept;
    };
}
