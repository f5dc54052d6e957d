import { COMPONENT_TYPE_OUTPUT_ACTION } from '../../../flow/common/component-type-ids.ts';
import { registerComponent } from './registry.ts';

/** Gives a result of the action out of the component that has called it. */
registerComponent(COMPONENT_TYPE_OUTPUT_ACTION, (engine, component) => {
    const position = component.data.specific.uint8(0);
    return ({ parent, caller }, value) => {
        if (!parent || !caller) return;
        const firstOutput = caller.data.specific.uint8(3);
        engine.send(parent, caller, firstOutput + position, value);
    };
});
