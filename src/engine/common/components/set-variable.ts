import { COMPONENT_TYPE_SET_VARIABLE_ACTION } from '../../../flow/common/component-type-ids.ts';
import { registerComponent } from './registry.ts';

registerComponent(COMPONENT_TYPE_SET_VARIABLE_ACTION, (engine, component) => {
    const entries = component.data.specific.list(0).map(entry => ({
        target: engine.decodeTarget(component, entry.reference(0)!),
        evaluate: engine.decode(entry.reference(4)!)
    }));
    return state => {
        for (let i = 0; i < entries.length; i++) entries[i]!.target.assign(state, entries[i]!.evaluate(state));
        engine.sendSequence(state, component);
    };
});
