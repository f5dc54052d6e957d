import {
    COMPONENT_TYPE_INPUT_ACTION,
    COMPONENT_TYPE_LVGL_USER_WIDGET,
    COMPONENT_TYPE_START_ACTION,
    WIDGET_TYPE_USER_WIDGET
} from '../../../flow/common/component-type-ids.ts';
import type { Evaluate, Target } from '../expressions/expression-decoder.ts';
import type { Engine } from '../run/engine.ts';
import type { FlowComponent } from '../run/flow-component.ts';
import type { FlowState } from '../run/flow-state.ts';
import { readInput, ReferredPlace } from '../values/indirect-values.ts';
import type { Place } from '../values/places.ts';
import type { VariableList } from '../values/variable-list.ts';
import { type Prepare, registerComponent } from './registry.ts';

/*
 * An instance of a user widget: a page inside another one, whose flow runs for as long as the outer one. It has written for itself what a
 * call of an action writes: i16 the page's flow, u8 the place of its first data input among its inputs, u8 that of the first data output.
 */
const FIRST_INPUT = 2;

const instances = new WeakMap<FlowState, Map<FlowComponent, FlowState>>();

/** The flow of a user widget in a flow that runs. */
export const getUserWidgetState = (state: FlowState, component: FlowComponent): FlowState | undefined => instances.get(state)?.get(component);

/** Starts the flows of the user widgets in a flow that has just been started. */
export function startUserWidgets(engine: Engine, state: FlowState): void {
    for (const component of engine.getFlow(state.flowIndex)!.userWidgets) {
        const instance = startInnerPage(engine, state, component, component.data.specific.int16(0));
        if (!instance) continue;
        engine.guard(state, component, () => bindProperties(engine, state, component, instance));
        if (instance.isFinished) return;
        // What is connected outside waits for what comes from there.
        const waits = ({ data: { type } }: FlowComponent) =>
            type === COMPONENT_TYPE_INPUT_ACTION || (type === COMPONENT_TYPE_START_ACTION && component.sequenceInputs.length > 0);
        engine.flows.runStarters(instance, inner => !waits(inner));
    }
}

/** Starts the flow of a page that a widget shows; nothing for one that is shown inside itself. */
export function startInnerPage(engine: Engine, state: FlowState, component: FlowComponent, flowIndex: number): FlowState | undefined {
    if (!engine.getFlow(flowIndex) || isInside(state, flowIndex)) return undefined;
    const instance = engine.flows.start(flowIndex, { parent: state, caller: component, callArguments: [], isCall: false });
    let ofState = instances.get(state);
    if (!ofState) instances.set(state, (ofState = new Map()));
    ofState.set(component, instance);
    return instance;
}

function isInside(state: FlowState | undefined, flowIndex: number): boolean {
    return state !== undefined && (state.flowIndex === flowIndex || isInside(state.parent, flowIndex));
}

/** What reaches the widget goes on inside: values from its Inputs, and a sequence from its Start. */
const prepareUserWidget: Prepare = (engine, component) => {
    const { inputs, specific } = component.data;
    const dataInputs = inputs.slice(specific.uint8(FIRST_INPUT));
    return (state, _value, input) => {
        const instance = instances.get(state)?.get(component);
        if (!instance) return;
        for (const [position, dataInput] of dataInputs.entries()) instance.callArguments[position] = readInput(state.inputs, dataInput);
        const isSequence = component.sequenceInputs.includes(input);
        for (const inner of engine.getFlow(instance.flowIndex)!.entries)
            if (isSequence || inner.data.type === COMPONENT_TYPE_INPUT_ACTION) engine.push(instance, inner.start, undefined);
    };
};
for (const type of [WIDGET_TYPE_USER_WIDGET, COMPONENT_TYPE_LVGL_USER_WIDGET]) registerComponent(type, prepareUserWidget);

/** The properties that the page declares come last among those of the widget. They follow the flow around it. */
function bindProperties(engine: Engine, state: FlowState, component: FlowComponent, instance: FlowState): void {
    const { assignableProperties } = engine.getFlow(instance.flowIndex)!.data;
    const first = component.data.properties.length - assignableProperties.length;
    const surroundings = new Surroundings(engine, state, component);
    for (const [index, isAssignable] of assignableProperties.entries()) {
        const property = first + index;
        const place = isAssignable
            ? new OuterPlace(engine.decodeTarget(component, component.data.properties[property]!), surroundings)
            : new FollowingPlace(engine.decodeParameter(component, property), surroundings, instance.locals, index);
        instance.locals.set(index, new ReferredPlace(place));
    }
}

/** The flow around a user widget. In a list, it is asked for the item in which the widget lies at this moment. */
class Surroundings {
    private readonly listCount: number;

    constructor(
        private readonly engine: Engine,
        private readonly state: FlowState,
        component: FlowComponent
    ) {
        this.listCount = engine.countLists(state, component);
    }

    ask<T>(question: (state: FlowState) => T): T {
        const { context } = this.engine;
        const { indexes } = context;
        // What the widget repeats itself comes first. Outside of lists it is all that `$index` can mean.
        const isDeeper = this.listCount > 0 && indexes.length > this.listCount;
        return isDeeper ? context.withIndexes(indexes.slice(-this.listCount), () => question(this.state)) : question(this.state);
    }
}

/** Another name for the place that an expression outside names. */
class OuterPlace implements Place {
    constructor(
        private readonly target: Target,
        private readonly surroundings: Surroundings
    ) {}

    get(): unknown {
        return this.surroundings.ask(outer => this.target.evaluate(outer));
    }

    set(value: unknown): void {
        this.surroundings.ask(outer => this.target.refer(outer).set(value));
    }

    own(): unknown {
        return this.surroundings.ask(outer => this.target.locate(outer).own());
    }
}

/** Has the value of an expression outside, until something else is assigned. */
class FollowingPlace implements Place {
    constructor(
        private readonly evaluate: Evaluate,
        private readonly surroundings: Surroundings,
        private readonly locals: VariableList,
        private readonly index: number
    ) {}

    get(): unknown {
        return this.surroundings.ask(this.evaluate);
    }

    set(value: unknown): void {
        this.locals.values[this.index] = value;
    }

    own(): unknown {
        this.set(this.get());
        return this.locals.own(this.index);
    }
}
