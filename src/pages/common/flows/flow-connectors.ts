import { translateType } from '../../../flow/common/types/types-of-imports.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import type { Component } from '../components/component.ts';
import type { ComponentInput, ComponentOutput } from '../components/connectors.ts';
import type { Flow } from './flow.ts';

/* Whoever calls an action or shows a user widget has its parameters as connectors, by the ids of the components that declare them. */

/** Stands for a parameter without a name. */
export const NOT_NAMED_LABEL = '<not named>';

/** The fields of the components that declare parameters: their classes belong to an area above. */
type Parameter = Component & { name?: string; inputType: string; outputType: string };

export const getParameterInputs = (flow: Flow, caller: QelObject): ComponentInput[] =>
    (flow.inputComponents as Parameter[]).map(({ objID, name, inputType }) => ({
        name: objID,
        displayName: name || NOT_NAMED_LABEL,
        type: translateType(inputType, getProject(flow), getProject(caller)),
        isSequenceInput: false,
        isOptionalInput: false
    }));

export const getResultOutputs = (flow: Flow, caller: QelObject, isOptionalOutput: boolean): ComponentOutput[] =>
    (flow.outputComponents as Parameter[]).map(({ objID, name, outputType }) => ({
        name: objID,
        displayName: name || NOT_NAMED_LABEL,
        type: translateType(outputType, getProject(flow), getProject(caller)),
        isSequenceOutput: false,
        isOptionalOutput
    }));
