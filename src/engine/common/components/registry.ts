import { FIRST_DASHBOARD_ACTION_COMPONENT_TYPE } from '../../../flow/common/component-type-ids.ts';
import type { Engine } from '../run/engine.ts';
import type { Execute, FlowComponent } from '../run/flow-component.ts';

/** Reads what a component needs from the image, once, and answers what it does when its turn comes. */
export type Prepare = (engine: Engine, component: FlowComponent) => Execute;

const preparations = new Map<number, Prepare>();

/** Called once by the module that holds a kind of component, while it loads. */
export function registerComponent(type: number, prepare: Prepare): void {
    preparations.set(type, prepare);
}

export function prepareComponent(engine: Engine, component: FlowComponent): Execute {
    const { type } = component.data;
    const prepare = preparations.get(type);
    if (prepare) return prepare(engine, component);
    if (type < FIRST_DASHBOARD_ACTION_COMPONENT_TYPE)
        return () => {
            throw new Error('The component can not run here');
        };
    return state => engine.host.executeComponent(state, component);
}
