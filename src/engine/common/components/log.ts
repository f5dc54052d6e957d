/*
 * Evaluates one expression, logs it at INFO level and passes the sequence on. The value is taken
 * right away; its text is made only if the log calls the function.
 */
import { COMPONENT_TYPE_LOG_ACTION } from '../../../flow/common/component-type-ids.ts';
import { toText } from '../../../flow/common/expression/dynamic-values.ts';
import { LogType } from '../run/engine-observer.ts';
import { registerComponent } from './registry.ts';

registerComponent(COMPONENT_TYPE_LOG_ACTION, (engine, component) => {
    const evaluate = engine.decodeProperty(component, 0);
    return state => {
        const value = evaluate(state);
        engine.log(LogType.INFO, state, component, () => toText(value));
        engine.sendSequence(state, component);
    };
});
