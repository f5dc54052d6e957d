import { COMPONENT_TYPE_INPUT_ACTION } from '../../../flow/common/component-type-ids.ts';
import { registerComponent } from './registry.ts';

/** Gives out what the caller gave to the input of the action. */
registerComponent(COMPONENT_TYPE_INPUT_ACTION, (engine, component) => {
    const position = component.data.specific.uint8(0);
    return state => engine.send(state, component, component.sequenceOutput, state.callArguments[position]);
});
