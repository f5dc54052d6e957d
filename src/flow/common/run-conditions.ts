import {
    COMPONENT_TYPE_CATCH_ERROR_ACTION,
    COMPONENT_TYPE_LABEL_IN_ACTION,
    COMPONENT_TYPE_ON_EVENT_ACTION,
    COMPONENT_TYPE_START_ACTION,
    FIRST_DASHBOARD_WIDGET_COMPONENT_TYPE
} from './component-type-ids.ts';

/* When the components of a flow run. The engine works it out when it loads a flow; devices find the answers in their image, where the build writes them. */

/** A component as a build numbers it, with what its lines connect. */
export interface NumberedComponent {
    readonly type: number;
    /** By their numbers in the flow. */
    readonly inputs: readonly number[];
    readonly outputs: readonly { readonly lines: readonly { readonly component: number; readonly input: number }[] }[];
    /** The component at which the flow goes on behind a "Label OUT"; -1 when there is none. */
    readonly labelIn: number;
}

export interface NumberedInput {
    readonly isSequence: boolean;
    readonly isOptional: boolean;
}

export interface RunConditions {
    /** Inputs at which one arrival is one execution. */
    readonly sequenceInputs: readonly number[];
    /** Inputs without whose values it can't be executed. */
    readonly requiredInputs: readonly number[];
    /** It waits for nothing: it runs when the flow starts. */
    readonly isStarter: boolean;
}

/** Optional inputs to which no line leads don't exist. */
export function findRunConditions(components: readonly NumberedComponent[], inputs: readonly NumberedInput[]): RunConditions[] {
    const connected = new Set<number>();
    for (const { outputs } of components) for (const { lines } of outputs) for (const { input } of lines) connected.add(input);
    return components.map(component => {
        const used = component.inputs.filter(input => connected.has(input) || !inputs[input]!.isOptional);
        return {
            sequenceInputs: used.filter(input => inputs[input]!.isSequence),
            requiredInputs: used.filter(input => !inputs[input]!.isSequence && !inputs[input]!.isOptional),
            isStarter: used.length === 0 && runsAtStart(component)
        };
    });
}

/** They run when something comes to them in another way than along a line. */
const ANSWERING_TYPES = [COMPONENT_TYPE_CATCH_ERROR_ACTION, COMPONENT_TYPE_ON_EVENT_ACTION, COMPONENT_TYPE_LABEL_IN_ACTION];

/** Widgets only answer to what reaches them; but those whose outputs are used may have to tell who they are. */
function runsAtStart({ type, outputs }: NumberedComponent): boolean {
    if (type >= FIRST_DASHBOARD_WIDGET_COMPONENT_TYPE) return outputs.some(({ lines }) => lines.length > 0);
    return type >= COMPONENT_TYPE_START_ACTION && !ANSWERING_TYPES.includes(type);
}

/**
 * The steps of a flow that nothing but its CatchError leads to. It doesn't take their errors too, or it would be busy with itself for ever.
 * Steps that the rest of the flow leads to as well are its work, which a CatchError may try again.
 */
export function findHandlingSteps(
    components: readonly NumberedComponent[],
    inputs: readonly NumberedInput[],
    conditions: readonly RunConditions[],
    errorCatcher: number
): ReadonlySet<number> {
    const letsRun = (component: number, input: number) => inputs[input]!.isSequence || conditions[component]!.sequenceInputs.length === 0;
    const next = components.map(({ labelIn, outputs }) => {
        const targets = outputs.flatMap(({ lines }) => lines.filter(({ component, input }) => letsRun(component, input)).map(({ component }) => component));
        return labelIn < 0 ? targets : [labelIn];
    });
    const reached = new Set(next.flat());
    const isWidget = ({ type }: NumberedComponent) => type < COMPONENT_TYPE_START_ACTION || type >= FIRST_DASHBOARD_WIDGET_COMPONENT_TYPE;
    // Users work with widgets whatever else happens.
    const begins = [...components.keys()].filter(index => index !== errorCatcher && (isWidget(components[index]!) || !reached.has(index)));
    const work = follow(begins, next);
    return new Set([...follow([errorCatcher], next)].filter(index => !work.has(index)));
}

function follow(begins: readonly number[], next: readonly (readonly number[])[]): Set<number> {
    const found = new Set(begins);
    // What is added while this goes on is followed too.
    for (const component of found) for (const target of next[component]!) found.add(target);
    return found;
}
