/*
 * Lets a flow raise an error and react to one: the first component throws its property as text,
 * the second passes on the message it is given.
 */
import { COMPONENT_TYPE_CATCH_ERROR_ACTION, COMPONENT_TYPE_ERROR_ACTION } from '../../../flow/common/component-type-ids.ts';
import { toText } from '../../../flow/common/expression/dynamic-values.ts';
import { registerComponent } from './registry.ts';

const MESSAGE_OUTPUT = 1;

registerComponent(COMPONENT_TYPE_ERROR_ACTION, (engine, component) => {
    const evaluate = engine.decodeProperty(component, 0);
    return state => {
        throw new Error(toText(evaluate(state)));
    };
});

/** The engine hands it the message of an error. */
registerComponent(COMPONENT_TYPE_CATCH_ERROR_ACTION, (engine, component) => (state, message) => {
    // Sent before control goes on, so that the next step can already use the message.
    engine.send(state, component, MESSAGE_OUTPUT, message);
    engine.sendSequence(state, component);
});
