import { COMPONENT_TYPE_WATCH_VARIABLE_ACTION } from '../../../flow/common/component-type-ids.ts';
import { areAlike } from '../values/containers.ts';
import { registerComponent } from './registry.ts';

const CHANGED_OUTPUT = 1;

/** Goes on whenever the value of its expression is another than before, for the first time at once. */
registerComponent(COMPONENT_TYPE_WATCH_VARIABLE_ACTION, (engine, component) => {
    const evaluate = engine.decodeProperty(component, 0);
    return state => {
        if (state.componentStates.has(component)) return;
        state.componentStates.set(component, true);
        const tell = (value: unknown) => {
            if (component.lines[CHANGED_OUTPUT]) engine.send(state, component, CHANGED_OUTPUT, value);
            engine.sendSequence(state, component);
        };
        let last = evaluate(state);
        engine.background.watch(state, component, () => {
            const value = evaluate(state);
            if (areAlike(value, last)) return;
            last = value;
            tell(value);
        });
        // Whoever can't take the first value hears of the next ones all the same.
        tell(last);
    };
});
