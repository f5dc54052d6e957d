import { FIRST_DASHBOARD_ACTION_COMPONENT_TYPE } from '../../../flow/common/component-type-ids.ts';
import type { Converter } from '../../../flow/common/types/typed-values.ts';
import type { ComponentData } from '../image/flow-image.ts';
import type { FlowState } from './flow-state.ts';

/** What a component does when its turn comes. The value is what has arrived, at the input of this number in the flow. */
export type Execute = (state: FlowState, value: unknown, input: number) => void;

/** Leads from an output of a component to an input of another in the same flow. */
export interface Line {
    readonly source: FlowComponent | undefined;
    readonly output: number;
    readonly target: FlowComponent;
    /** The number of the input in the flow. */
    readonly input: number;
    readonly isSequence: boolean;
    /** What arrives lets the target run, whatever else there is. */
    isDirect: boolean;
    /** Brings a value into the form that the input declares, where expressions rely on it. */
    readonly convert: Converter | undefined;
}

/** One component of a flow, prepared when it is executed for the first time. */
export class FlowComponent {
    /** By the numbers of the outputs. */
    readonly lines: Line[][];
    readonly sequenceOutput: number;
    /** The line of the sequence output, where it is the only one and leads to a sequence input: mostly. */
    next: Line | undefined;
    /** Inputs at which one arrival is one execution. */
    sequenceInputs: readonly number[] = [];
    /** Whether it looks at its sequence inputs, beside the value that it is given. */
    readonly readsSequence: boolean;
    /** Inputs without whose values it can't be executed. */
    requiredInputs: readonly number[] = [];
    /** Stands for a line in steps that no line has caused. */
    readonly start: Line;
    hasBreakpoint: boolean;
    execute: Execute;

    constructor(
        readonly flowIndex: number,
        readonly index: number,
        readonly data: ComponentData,
        prepare: (component: FlowComponent) => Execute
    ) {
        this.lines = data.outputs.map(() => []);
        this.sequenceOutput = data.outputs.findIndex(({ isSequence }) => isSequence);
        this.hasBreakpoint = data.hasBreakpoint;
        this.readsSequence = data.type >= FIRST_DASHBOARD_ACTION_COMPONENT_TYPE;
        this.start = { source: undefined, output: -1, target: this, input: -1, isSequence: false, isDirect: true, convert: undefined };
        this.execute = (state, value, input) => {
            this.execute = prepare(this);
            this.execute(state, value, input);
        };
    }
}
