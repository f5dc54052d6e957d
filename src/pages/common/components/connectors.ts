import type { Component } from './component.ts';

/*
 * Connection lines leave a component at its outputs and enter another at its inputs. Lines name connectors, so the names are
 * stored and never change by themselves.
 */

export const SEQUENCE_INPUT = '@seqin';
export const SEQUENCE_OUTPUT = '@seqout';
export const ERROR_OUTPUT = '@error';
export const WIDGET_OUTPUT = '@widget';

export interface ComponentInput {
    readonly name: string;
    readonly displayName?: string;
    /** A value type, such as "array:integer". */
    readonly type: string;
    readonly isSequenceInput: boolean;
    /** Whether the component works without a line to this input. */
    readonly isOptionalInput: boolean | ((component: Component, input: ComponentInput) => boolean);
}

export interface ComponentOutput {
    readonly name: string;
    readonly displayName?: string | ((component: Component, output: ComponentOutput) => string);
    readonly type: string;
    readonly isSequenceOutput: boolean;
    readonly isOptionalOutput: boolean | ((component: Component, output: ComponentOutput) => boolean);
}

/** An output as the engine numbers it: "property" stands for an event that starts a user action in place of a line. */
export interface BuildOutput {
    readonly name: string;
    readonly type: 'output' | 'property';
    readonly valueType: string;
}

/** What most actions begin with. */
export const sequenceInput: ComponentInput = { name: SEQUENCE_INPUT, type: 'any', isSequenceInput: true, isOptionalInput: true };
export const sequenceOutput: ComponentOutput = { name: SEQUENCE_OUTPUT, type: 'null', isSequenceOutput: true, isOptionalOutput: true };

/** An output that must lead somewhere and starts nothing by itself. */
export const dataOutput = (name: string, type: string): ComponentOutput => ({ name, type, isSequenceOutput: false, isOptionalOutput: false });

export const isComponentInputOptional = (component: Component, input: ComponentInput): boolean =>
    typeof input.isOptionalInput === 'function' ? input.isOptionalInput(component, input) : input.isOptionalInput;

export const isComponentOutputOptional = (component: Component, output: ComponentOutput): boolean =>
    typeof output.isOptionalOutput === 'function' ? output.isOptionalOutput(component, output) : output.isOptionalOutput;
