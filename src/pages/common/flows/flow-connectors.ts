import type { Component } from '../components/component.ts';
import type { ComponentInput, ComponentOutput } from '../components/connectors.ts';
import type { Flow } from './flow.ts';

/* Whoever calls an action or shows a user widget has its parameters as connectors, by the ids of the components that declare them. */

/** Stands for a parameter without a name. */
export const NOT_NAMED_LABEL = '<not named>';

/** The fields of the components that declare parameters: their classes belong to an area above. */
type Parameter = Component & { name?: string; inputType: string; outputType: string };

export const getParameterInputs = ({ inputComponents }: Flow): ComponentInput[] =>
    (inputComponents as Parameter[]).map(({ objID, name, inputType }) => ({
        name: objID,
        displayName: name || NOT_NAMED_LABEL,
        type: inputType,
        isSequenceInput: false,
        isOptionalInput: false
    }));

export const getResultOutputs = ({ outputComponents }: Flow, isOptionalOutput: boolean): ComponentOutput[] =>
    (outputComponents as Parameter[]).map(({ objID, name, outputType }) => ({
        name: objID,
        displayName: name || NOT_NAMED_LABEL,
        type: outputType,
        isSequenceOutput: false,
        isOptionalOutput
    }));
