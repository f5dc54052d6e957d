import { COMPONENT_TYPE_CALL_ACTION_ACTION } from '../../../flow/common/component-type-ids.ts';
import type { Engine } from '../run/engine.ts';
import type { FlowComponent } from '../run/flow-component.ts';
import type { FlowState } from '../run/flow-state.ts';
import { readInput, ReferredPlace } from '../values/indirect-values.ts';
import { registerComponent } from './registry.ts';

/*
 * What every component that calls an action has written for itself: i16 the action's flow, u8 the place of its first argument among the
 * inputs, u8 that of the first result among the outputs.
 */
const FIRST_INPUT = 2;

registerComponent(COMPONENT_TYPE_CALL_ACTION_ACTION, (engine, component) => {
    const flowIndex = component.data.specific.int16(0);
    // The action lives in the code of a device.
    if (flowIndex < 0 || !engine.getFlow(flowIndex)) return state => engine.sendSequence(state, component);
    const setProperties = prepareProperties(engine, component, flowIndex);
    return state => callAction(engine, state, component, flowIndex, setProperties);
});

/** Starts an action as from the component, with what has arrived at its inputs. */
export function callAction(
    engine: Engine,
    state: FlowState,
    component: FlowComponent,
    flowIndex: number,
    setProperties?: (caller: FlowState, action: FlowState) => void
): void {
    const { inputs, specific } = component.data;
    const callArguments = inputs.slice(specific.uint8(FIRST_INPUT)).map(input => readInput(state.inputs, input));
    const action = engine.flows.start(flowIndex, { parent: state, caller: component, callArguments, isCall: true });
    setProperties?.(state, action);
    if (engine.getFlow(flowIndex)!.components.length === 0) engine.sendSequence(state, component);
    engine.flows.runStarters(action);
}

/** The action's first variables are its properties. What is assigned to an assignable one is assigned to the place that the caller names. */
function prepareProperties(engine: Engine, component: FlowComponent, flowIndex: number) {
    const { assignableProperties } = engine.getFlow(flowIndex)!.data;
    const setters = assignableProperties.map((isAssignable, index) => {
        if (!isAssignable) {
            const evaluate = engine.decodeParameter(component, index);
            return (caller: FlowState, action: FlowState) => action.locals.set(index, evaluate(caller));
        }
        const target = engine.decodeTarget(component, component.data.properties[index]!);
        return (caller: FlowState, action: FlowState) => action.locals.set(index, new ReferredPlace(target.refer(caller)));
    });
    return setters.length === 0
        ? undefined
        : (caller: FlowState, action: FlowState) => {
              for (const set of setters) set(caller, action);
          };
}
