import { COMPONENT_TYPE_INPUT_ACTION } from '../../../flow/common/component-type-ids.ts';
import { registerComponent } from './registry.ts';

/** Gives out what the caller gave to the input of the action. Only a caller that knows which action it calls has brought it into its type. */
registerComponent(COMPONENT_TYPE_INPUT_ACTION, (engine, component) => {
    const position = component.data.specific.uint8(0);
    const convert = engine.getOutputConverter(component, component.sequenceOutput) ?? (value => value);
    return state => engine.send(state, component, component.sequenceOutput, convert(state.callArguments[position]));
});
