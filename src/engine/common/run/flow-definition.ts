/*
 * Turns the data of one flow into linked components and works out once, in the constructor, what
 * each run of the flow needs. The steps there build on each other: components first, then their
 * run conditions, then the lines, and last the shortcuts `isDirect` and `next`, which read both
 * conditions and lines. The steps that handle errors are worked out only when an error first asks
 * for its catcher.
 */
import {
    COMPONENT_TYPE_CATCH_ERROR_ACTION,
    COMPONENT_TYPE_INPUT_ACTION,
    COMPONENT_TYPE_LVGL_USER_WIDGET,
    COMPONENT_TYPE_ON_EVENT_ACTION,
    COMPONENT_TYPE_START_ACTION,
    WIDGET_TYPE_USER_WIDGET
} from '../../../flow/common/component-type-ids.ts';
import { findHandlingSteps, findRunConditions, type RunConditions } from '../../../flow/common/run-conditions.ts';
import type { Converter } from '../../../flow/common/types/typed-values.ts';
import type { FlowData } from '../image/flow-image.ts';
import { type Execute, FlowComponent } from './flow-component.ts';

/** The components of a flow, joined by its lines. */
export class FlowDefinition {
    /**
     * A component stands at the position that is its own `index`; lines, conditions and handling
     * steps refer to it by that number.
     */
    readonly components: readonly FlowComponent[];
    readonly inputCount: number;
    /** Those that wait for nothing: they run when the flow starts. */
    readonly starters: readonly FlowComponent[];
    /** Through them comes what reaches a user widget: its Inputs, then its Start. */
    readonly entries: readonly FlowComponent[];
    /** They hear of what happens to the page. */
    readonly listeners: readonly FlowComponent[];
    /** They have flows of their own. */
    readonly userWidgets: readonly FlowComponent[];
    /** Takes the errors that components don't give out themselves. */
    private readonly errorCatcher: FlowComponent | undefined;
    private readonly conditions: readonly RunConditions[];
    /**
     * Stays undefined until the first search for a catcher, and is then kept, as the flow's data
     * doesn't change.
     */
    private handlingSteps: ReadonlySet<number> | undefined;

    constructor(
        readonly index: number,
        readonly data: FlowData,
        prepare: (component: FlowComponent) => Execute,
        getInputConverter: (input: number) => Converter | undefined
    ) {
        this.inputCount = data.inputs.length;
        // `prepare` is only stored here and runs at a component's first execution, so it may rely
        // on lines that don't exist yet.
        this.components = data.components.map((component, position) => new FlowComponent(index, position, component, prepare));
        this.errorCatcher = this.components.find(({ data }) => data.type === COMPONENT_TYPE_CATCH_ERROR_ACTION);
        this.listeners = this.components.filter(({ data }) => data.type === COMPONENT_TYPE_ON_EVENT_ACTION);
        this.userWidgets = this.components.filter(({ data }) => data.type === WIDGET_TYPE_USER_WIDGET || data.type === COMPONENT_TYPE_LVGL_USER_WIDGET);
        this.conditions = findRunConditions(data.components, data.inputs);
        for (const [position, { sequenceInputs, requiredInputs }] of this.conditions.entries()) Object.assign(this.components[position]!, { sequenceInputs, requiredInputs });
        // `index` is here the component's own number, not that of the flow.
        this.starters = putInputsFirst(this.components.filter(({ index }) => this.conditions[index]!.isStarter));
        this.entries = putInputsFirst(this.components.filter(component => isInput(component) || component.data.type === COMPONENT_TYPE_START_ACTION));
        this.connect(getInputConverter);
        // Has to follow both the conditions and `connect`: a sequence line into a target with one
        // required input isn't direct, nor is one with a converter.
        for (const line of this.components.flatMap(({ lines }) => lines.flat()))
            line.isDirect = line.isSequence && !line.convert && line.target.requiredInputs.length === 0;
        for (const component of this.components) {
            // Without a sequence output the number is -1, `lines[-1]` is undefined, and the empty
            // list leaves `next` unset.
            const [line, ...others] = component.lines[component.sequenceOutput] ?? [];
            if (line?.isSequence && !line.convert && others.length === 0) component.next = line;
        }
    }

    /** The CatchError that takes an error of this component. */
    findErrorCatcher(failed: FlowComponent | undefined): FlowComponent | undefined {
        if (!this.errorCatcher) return undefined;
        this.handlingSteps ??= findHandlingSteps(this.data.components, this.data.inputs, this.conditions, this.errorCatcher.index);
        // A component among the handling steps gets no catcher, so its error isn't given to the
        // one it belongs to.
        return failed && this.handlingSteps.has(failed.index) ? undefined : this.errorCatcher;
    }

    private connect(getInputConverter: (input: number) => Converter | undefined): void {
        for (const source of this.components)
            for (const [output, { lines }] of source.data.outputs.entries())
                for (const { component, input } of lines) {
                    const { isSequence } = this.data.inputs[input]!;
                    const convert = getInputConverter(input);
                    // `isDirect` is false only until the constructor has seen all lines.
                    source.lines[output]!.push({ source, output, target: this.components[component]!, input, isSequence, isDirect: false, convert });
                }
    }
}

/**
 * Splits a list in two without changing the order within each part: Start, Input A, Input B
 * becomes Input A, Input B, Start.
 */
const isInput = ({ data }: FlowComponent) => data.type === COMPONENT_TYPE_INPUT_ACTION;

/** What a flow was given comes before all that it does, whichever component was inserted first. */
const putInputsFirst = (components: readonly FlowComponent[]): FlowComponent[] => [...components.filter(isInput), ...components.filter(component => !isInput(component))];
