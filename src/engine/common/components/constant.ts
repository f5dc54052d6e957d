/*
 * Sends one constant of the engine's image, then passes control on. The constant is looked up
 * once, when the component is prepared.
 */
import { COMPONENT_TYPE_CONSTANT_ACTION } from '../../../flow/common/component-type-ids.ts';
import { registerComponent } from './registry.ts';

const VALUE_OUTPUT = 1;

registerComponent(COMPONENT_TYPE_CONSTANT_ACTION, (engine, component) => {
    const value = engine.image.constants[component.data.specific.uint16(0)];
    return state => {
        engine.send(state, component, VALUE_OUTPUT, value);
        engine.sendSequence(state, component);
    };
});
