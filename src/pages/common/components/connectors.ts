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

/** An output that may lead nowhere and starts nothing by itself. */
export const optionalOutput = (name: string, type: string): ComponentOutput => ({ name, type, isSequenceOutput: false, isOptionalOutput: true });

/** An output that must lead somewhere and starts nothing by itself. */
export const dataOutput = (name: string, type: string): ComponentOutput => ({ name, type, isSequenceOutput: false, isOptionalOutput: false });

export const isComponentInputOptional = (component: Component, input: ComponentInput): boolean =>
    typeof input.isOptionalInput === 'function' ? input.isOptionalInput(component, input) : input.isOptionalInput;

export const isComponentOutputOptional = (component: Component, output: ComponentOutput): boolean =>
    typeof output.isOptionalOutput === 'function' ? output.isOptionalOutput(component, output) : output.isOptionalOutput;

const SEQUENCE_NAMES = new Map([
    [SEQUENCE_INPUT, 'seqin'],
    [SEQUENCE_OUTPUT, 'seqout']
]);

/** What an input is called on the canvas; with its type, in tooltips. */
export function getInputDisplayName(component: Component | undefined, input: string | ComponentInput, withType = false): string {
    if (typeof input !== 'string') return describe(input, input.displayName, withType);
    const found = SEQUENCE_NAMES.has(input) ? undefined : component?.inputs.find(({ name }) => name === input);
    return found ? describe(found, found.displayName, withType) : (SEQUENCE_NAMES.get(input) ?? input);
}

export function getOutputDisplayName(component: Component | undefined, output: string | ComponentOutput, withType = false): string {
    if (typeof output !== 'string') {
        const { displayName } = output;
        return describe(output, typeof displayName === 'function' ? component && displayName(component, output) : displayName, withType);
    }
    const found = SEQUENCE_NAMES.has(output) ? undefined : component?.outputs.find(({ name }) => name === output);
    return found ? getOutputDisplayName(component, found, withType) : (SEQUENCE_NAMES.get(output) ?? output);
}

function describe({ name, type }: { name: string; type: string }, displayName: string | undefined, withType: boolean): string {
    const sequenceName = displayName ? undefined : SEQUENCE_NAMES.get(name);
    return sequenceName ?? (withType ? `${displayName || name} (${type})` : displayName || name);
}
