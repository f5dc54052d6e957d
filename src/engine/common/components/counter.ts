/*
 * Keeps the number of passes left in the component's state, and evaluates the property only when
 * no number is stored there.
 */
import { COMPONENT_TYPE_COUNTER_ACTION } from '../../../flow/common/component-type-ids.ts';
import { toNumber } from '../../../flow/common/expression/dynamic-values.ts';
import { registerComponent } from './registry.ts';

const DONE_OUTPUT = 1;

/** Goes on so many times, then says that it is done, and begins again. */
registerComponent(COMPONENT_TYPE_COUNTER_ACTION, (engine, component) => {
    const evaluate = engine.decodeProperty(component, 0);
    return state => {
        const left = (state.componentStates.get(component) as number | undefined) ?? toNumber(evaluate(state));
        // With 2, two arrivals go on and store 1, then 0; the third finds 0 and clears the state.
        engine.setComponentState(state, component, left > 0 ? left - 1 : undefined);
        if (left > 0) engine.sendSequence(state, component);
        else engine.send(state, component, DONE_OUTPUT, null);
    };
});
