import {
    COMPONENT_TYPE_LABEL_OUT_ACTION,
    COMPONENT_TYPE_START_ACTION,
    FIRST_DASHBOARD_WIDGET_COMPONENT_TYPE
} from '../../../flow/common/component-type-ids.ts';
import type { FlowComponent } from './flow-component.ts';

/**
 * The steps of a flow that nothing but its CatchError leads to. It doesn't take their errors too, or it would be busy with itself for ever.
 * Steps that the rest of the flow leads to as well are its work, which a CatchError may try again.
 */
export function findHandlingSteps(components: readonly FlowComponent[], errorCatcher: FlowComponent): ReadonlySet<FlowComponent> {
    const next = new Map(components.map(component => [component, findNext(components, component)]));
    const reached = new Set([...next.values()].flat());
    const isWidget = ({ data: { type } }: FlowComponent) => type < COMPONENT_TYPE_START_ACTION || type >= FIRST_DASHBOARD_WIDGET_COMPONENT_TYPE;
    // Users work with widgets whatever else happens.
    const begins = components.filter(component => component !== errorCatcher && (isWidget(component) || !reached.has(component)));
    const work = follow(begins, next);
    return new Set([...follow([errorCatcher], next)].filter(component => !work.has(component)));
}

/** The components that one lets run. */
function findNext(components: readonly FlowComponent[], { data, lines }: FlowComponent): FlowComponent[] {
    if (data.type === COMPONENT_TYPE_LABEL_OUT_ACTION) return components.filter(({ index }) => index === data.specific.int16(0));
    return lines.flat().flatMap(({ isSequence, target }) => (isSequence || target.sequenceInputs.length === 0 ? [target] : []));
}

function follow(begins: readonly FlowComponent[], next: ReadonlyMap<FlowComponent, readonly FlowComponent[]>): Set<FlowComponent> {
    const found = new Set(begins);
    // What is added while this goes on is followed too.
    for (const component of found) for (const target of next.get(component)!) found.add(target);
    return found;
}
