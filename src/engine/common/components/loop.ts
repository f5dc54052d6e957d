/*
 * Counts a variable or an output from one value to another. There is no loop inside: one arrival
 * computes one value, then either sends the sequence into the body or sends null through output 1,
 * so the body has to lead back here.
 */
import { COMPONENT_TYPE_LOOP_ACTION } from '../../../flow/common/component-type-ids.ts';
import { toNumber } from '../../../flow/common/expression/dynamic-values.ts';
import type { Evaluate } from '../expressions/expression-decoder.ts';
import { registerComponent } from './registry.ts';

const DONE_OUTPUT = 1;

/** "start" gives the variable its first value, "next" the one after. An output can take the place of the variable. */
registerComponent(COMPONENT_TYPE_LOOP_ACTION, (engine, component) => {
    const { properties, inputs } = component.data;
    const variable = engine.decodeTarget(component, properties[0]!);
    const [from, to, step] = [1, 2, 3].map(property => engine.decodeProperty(component, property)) as [Evaluate, Evaluate, Evaluate];
    const startInput = inputs[0]!;
    return (state, _value, input) => {
        const isStart = input === startInput || state.inputs[startInput] !== undefined;
        const current = variable.isOutput ? state.componentStates.get(component) : variable.evaluate(state);
        const increment = toNumber(step(state));
        const value = isStart ? toNumber(from(state)) : toNumber(current) + increment;
        const last = toNumber(to(state));
        // The last value is included: from 0 to 1 by step 1 gives 0 and 1, and 2 ends the loop. A
        // step of 0 is compared as if counting down.
        const goesOn = increment > 0 ? value <= last : value >= last;
        if (variable.isOutput) state.componentStates.set(component, value);
        // A variable also gets the value that ended the loop, an output doesn't.
        if (goesOn || !variable.isOutput) variable.assign(state, value);
        if (goesOn) engine.sendSequence(state, component);
        else engine.send(state, component, DONE_OUTPUT, null);
    };
});
