import type { Engine } from '../run/engine.ts';
import type { FlowComponent } from '../run/flow-component.ts';
import type { FlowState } from '../run/flow-state.ts';

/** An event of a widget leaves by an output, or calls the action that handles it. */
type EventWay = { readonly output: number } | { readonly actionFlow: number };

export interface FlowEvent {
    value: unknown;
    valueType: string;
    /** Of the list and grid items in which it happened: what it starts knows them. */
    indexes: readonly number[];
}

export function passOnEvent(engine: Engine, state: FlowState, component: FlowComponent, way: EventWay, { value, valueType, indexes }: FlowEvent): void {
    const taken = engine.hostObjects.take(value, valueType);
    const pass = () => {
        if ('output' in way) engine.send(state, component, way.output, taken);
        else engine.flows.runStarters(engine.flows.start(way.actionFlow, { parent: state, callArguments: [taken], isCall: true }));
    };
    engine.context.withIndexes(indexes, () => engine.guard(state, component, pass));
}
