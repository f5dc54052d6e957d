/*
 * Sends control down one of two outputs by the truth of an expression. Both component types share
 * branch and differ only in where the expression is decoded from.
 */
import { COMPONENT_TYPE_COMPARE_ACTION, COMPONENT_TYPE_IS_TRUE_ACTION } from '../../../flow/common/component-type-ids.ts';
import type { Evaluate } from '../expressions/expression-decoder.ts';
import type { Engine } from '../run/engine.ts';
import type { Execute, FlowComponent } from '../run/flow-component.ts';
import { registerComponent } from './registry.ts';

const TRUE_OUTPUT = 1;
const FALSE_OUTPUT = 2;

function branch(engine: Engine, component: FlowComponent, test: Evaluate): Execute {
    return state => {
        // Plain JavaScript truth decides: 0, an empty text, null and NaN count as false, while the
        // text "false" counts as true.
        const isTrue = Boolean(test(state));
        engine.send(state, component, isTrue ? TRUE_OUTPUT : FALSE_OUTPUT, isTrue);
        engine.sendSequence(state, component);
    };
}

registerComponent(COMPONENT_TYPE_IS_TRUE_ACTION, (engine, component) => branch(engine, component, engine.decodeProperty(component, 0)));

/** The build has made one expression of the operands and the operator. */
registerComponent(COMPONENT_TYPE_COMPARE_ACTION, (engine, component) => branch(engine, component, engine.decode(component.data.specific)));
