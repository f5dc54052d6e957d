/*
 * Runs a list of assignments one after the other in the order in which they are stored, and passes
 * the sequence on after the last.
 */
import { COMPONENT_TYPE_SET_VARIABLE_ACTION } from '../../../flow/common/component-type-ids.ts';
import { registerComponent } from './registry.ts';

registerComponent(COMPONENT_TYPE_SET_VARIABLE_ACTION, (engine, component) => {
    const assignments = component.data.specific.list(0).map(entry => engine.decodeAssignment(component, entry.reference(0)!, entry.reference(4)!));
    return state => {
        for (let i = 0; i < assignments.length; i++) assignments[i]!(state);
        engine.sendSequence(state, component);
    };
});
