/*
 * Holds control back for a time that is evaluated on arrival, then passes it on through the
 * engine's background work.
 */
import { COMPONENT_TYPE_DELAY_ACTION } from '../../../flow/common/component-type-ids.ts';
import { toNumber } from '../../../flow/common/expression/dynamic-values.ts';
import { registerComponent } from './registry.ts';

/** Each arrival has a delay of its own. */
registerComponent(COMPONENT_TYPE_DELAY_ACTION, (engine, component) => {
    const evaluate = engine.decodeProperty(component, 0);
    return state => {
        const milliseconds = toNumber(evaluate(state));
        // Stops with an error before a delay is set up for a time that isn't a number.
        if (Number.isNaN(milliseconds)) throw new Error('The number of milliseconds is not a number');
        engine.background.delay(state, component, milliseconds, () => engine.sendSequence(state, component));
    };
});
