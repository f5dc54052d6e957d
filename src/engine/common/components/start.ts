/*
 * Does no work of its own: the sequence simply goes on from here.
 */
import { COMPONENT_TYPE_START_ACTION } from '../../../flow/common/component-type-ids.ts';
import { registerComponent } from './registry.ts';

registerComponent(COMPONENT_TYPE_START_ACTION, (engine, component) => state => engine.sendSequence(state, component));
