/*
 * Turns the metadata of properties, inputs and outputs into the short names and labels that are
 * shown for them.
 */
import type { ComponentInput, ComponentOutput } from '../../pages/common/components/connectors.ts';
import { TYPE_NAMES } from '../../project/common/model/property-type.ts';
import type { Documented, DocumentedProperty } from './documented-class.ts';

/** "Default style" stands in the group "Style", so it is called "Default". */
export const getPropertyName = ({ name }: DocumentedProperty): string => (name === 'Use style' ? name : name.replace(/ style$/, ''));

/** What a property takes: "EXPRESSION (integer)", or the kind of its value. */
export function getPropertyDescription({ metaInfo: { type, expressionType, flowProperty } }: DocumentedProperty): string {
    // Either field is enough to make the property an expression. Only without both does the plain
    // type name appear.
    if (!expressionType && !flowProperty) return TYPE_NAMES[type];
    const inBrackets = expressionType ? ` (${expressionType})` : '';
    if (flowProperty === 'assignable') return `ASSIGNABLE EXPRESSION${inBrackets}`;
    // The brackets around the choice are needed, as `+` binds more tightly than `?:`. A
    // "template-literal" with the type "string" gives "TEMPLATE LITERAL (string)".
    return (flowProperty === 'template-literal' || flowProperty === 'scpi-template-literal' ? 'TEMPLATE LITERAL' : 'EXPRESSION') + inBrackets;
}

/**
 * The type of a sequence connector is left out: "SEQ | MANDATORY", but "DATA(integer) | OPTIONAL".
 * An undefined `isOptional` counts as mandatory.
 */
const describeConnector = (isSequence: boolean, type: string, isOptional: unknown) =>
    `${isSequence ? 'SEQ' : `DATA(${type})`} | ${isOptional ? 'OPTIONAL' : 'MANDATORY'}`;

export const getInputDescription = ({ metaInfo: { isSequenceInput, type, isOptionalInput } }: Documented<ComponentInput>): string =>
    describeConnector(isSequenceInput, type, isOptionalInput);

export const getOutputDescription = ({ metaInfo: { isSequenceOutput, type, isOptionalOutput } }: Documented<ComponentOutput>): string =>
    describeConnector(isSequenceOutput, type, isOptionalOutput);
