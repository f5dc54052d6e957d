/*
 * Evaluates one expression on each run, sends the result through output 1 and only then passes the
 * sequence on, so what follows finds it.
 */
import { COMPONENT_TYPE_EVAL_EXPR_ACTION } from '../../../flow/common/component-type-ids.ts';
import { registerComponent } from './registry.ts';

const RESULT_OUTPUT = 1;

registerComponent(COMPONENT_TYPE_EVAL_EXPR_ACTION, (engine, component) => {
    const evaluate = engine.decodePassed(component.data.properties[0]!);
    return state => {
        engine.send(state, component, RESULT_OUTPUT, evaluate(state));
        engine.sendSequence(state, component);
    };
});
