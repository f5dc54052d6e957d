import { COMPONENT_TYPE_END_ACTION } from '../../../flow/common/component-type-ids.ts';
import { registerComponent } from './registry.ts';

/** Lets the caller go on. What the action still does is brought to its end, except that it waits for no more changes. */
registerComponent(COMPONENT_TYPE_END_ACTION, engine => state => {
    engine.background.endWatches(state);
    if (state.parent && state.caller) engine.sendSequence(state.parent, state.caller);
});
