import {
    COMPONENT_TYPE_CATCH_ERROR_ACTION,
    COMPONENT_TYPE_LABEL_IN_ACTION,
    COMPONENT_TYPE_ON_EVENT_ACTION,
    COMPONENT_TYPE_START_ACTION,
    FIRST_DASHBOARD_ACTION_COMPONENT_TYPE,
    FIRST_DASHBOARD_WIDGET_COMPONENT_TYPE
} from '../../../flow/common/component-type-ids.ts';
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

/** They run when something comes to them in another way than along a line. */
const ANSWERING_TYPES = [COMPONENT_TYPE_CATCH_ERROR_ACTION, COMPONENT_TYPE_ON_EVENT_ACTION, COMPONENT_TYPE_LABEL_IN_ACTION];

/** Widgets only answer to what reaches them; but those whose outputs are used may have to tell who they are. */
export function runsAtStart({ data: { type }, lines }: FlowComponent): boolean {
    if (type >= FIRST_DASHBOARD_WIDGET_COMPONENT_TYPE) return lines.some(({ length }) => length > 0);
    return type >= COMPONENT_TYPE_START_ACTION && !ANSWERING_TYPES.includes(type);
}
