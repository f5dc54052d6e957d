/*
 * Tests conditions in order, stops at the first that holds and sends its value, then passes the
 * sequence on in any case.
 */
import { COMPONENT_TYPE_SWITCH_ACTION } from '../../../flow/common/component-type-ids.ts';
import { registerComponent } from './registry.ts';

/** The first case whose condition is true sends its value. */
registerComponent(COMPONENT_TYPE_SWITCH_ACTION, (engine, component) => {
    const cases = component.data.specific.list(0).map(test => ({
        output: test.uint32(0),
        isTrue: engine.decode(test.reference(4)!),
        evaluate: engine.decode(test.reference(8)!)
    }));
    return state => {
        const found = cases.find(({ isTrue }) => isTrue(state));
        // The value isn't evaluated if nothing is connected to the output.
        if (found && component.lines[found.output]) engine.send(state, component, found.output, found.evaluate(state));
        engine.sendSequence(state, component);
    };
});
