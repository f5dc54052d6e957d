import {
    COMPONENT_TYPE_LABEL_OUT_ACTION,
    COMPONENT_TYPE_NOOP_ACTION,
    COMPONENT_TYPE_TEST_AND_SET_ACTION
} from '../../../flow/common/component-type-ids.ts';
import type { FlowState } from '../run/flow-state.ts';
import { registerComponent } from './registry.ts';

registerComponent(COMPONENT_TYPE_NOOP_ACTION, (engine, component) => state => engine.sendSequence(state, component));

/** The flow goes on at the "Label IN" of the same name. */
registerComponent(COMPONENT_TYPE_LABEL_OUT_ACTION, (engine, component) => {
    const labelIn = engine.getFlow(component.flowIndex)!.components[component.data.labelIn];
    return state => {
        if (!labelIn) throw new Error('There is no "Label IN" of this name');
        engine.sendSequence(state, labelIn);
    };
});

/** How often a flag is looked at that is taken, in milliseconds. */
const RETRY_INTERVAL = 5;

registerComponent(COMPONENT_TYPE_TEST_AND_SET_ACTION, (engine, component) => {
    const target = engine.decodeTarget(component, component.data.properties[0]!);
    const take = (state: FlowState) => {
        if (target.evaluate(state)) return engine.background.delay(state, component, RETRY_INTERVAL, () => take(state));
        target.assign(state, true);
        engine.sendSequence(state, component);
    };
    return take;
});
