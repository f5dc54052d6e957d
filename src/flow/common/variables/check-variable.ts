/*
 * Checks one variable and appends what it finds to the message list it is given. The type is
 * looked at before the default value, and a problem with one doesn't stop the check of the other.
 * Which checks apply depends on the traits of the project and on whether the variable lies in a
 * flow. With flow support, a default value is judged by evaluating it as a constant expression and
 * comparing the result with the declared type.
 */
import { Message, MessageType } from '../../../project/common/model/message.ts';
import { propertyMessage, propertyNotSetMessage } from '../../../project/common/messages/property-messages.ts';
import { checkAssetId } from '../../../project/common/project/asset-checks.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { evalConstantExpression } from '../expression/expression.ts';
import { getFlow } from '../flow-of-object.ts';
import { isValidType } from '../types/project-value-types.ts';
import { getArrayElementTypeFromType, isArrayType, isEnumType } from '../types/value-type-names.ts';
import { findOverflow, isValueTypeOf } from '../types/value-checks.ts';
import { C_TYPES } from './native-variable-code.ts';
import type { Variable } from './variable.ts';

export function checkVariable(variable: Variable, messages: Message[]): void {
    const project = getProject(variable);
    const { isQelGuiLite, isLVGL, hasFlowSupport } = project.projectTypeTraits;
    const { type, defaultValue, native } = variable;
    // Only global variables have their id checked, against the collection of global variables.
    if (!getFlow(variable)) checkAssetId(getProjectStore(variable), 'variables/globalVariables', variable, messages);
    if (!type) messages.push(propertyNotSetMessage(variable, 'type'));
    else {
        if (isQelGuiLite) checkSize(variable, messages);
        if (!isValidType(project, type)) messages.push(new Message(MessageType.ERROR, 'Invalid type', variable));
        else if (isLVGL && (native || !hasFlowSupport) && !getFlow(variable) && !isEnumType(type) && !C_TYPES[type])
            messages.push(propertyMessage(variable, 'type', `C code has no form for the type '${type}', so the variable can't be native`));
    }
    // Without flow support a default value that is present isn't evaluated. A missing one is
    // reported except in LVGL projects without flow support.
    if (hasValue(defaultValue)) {
        if (hasFlowSupport) checkDefaultValue(variable, messages);
    } else if (!isLVGL || hasFlowSupport) messages.push(propertyNotSetMessage(variable, 'defaultValue'));
}

/**
 * The numbers 0 and NaN and the value false count as values here, which a plain test for truth
 * would miss.
 */
const hasValue = (value: unknown): boolean => value !== undefined && value !== null && value !== '';

function checkDefaultValue(variable: Variable, messages: Message[]): void {
    const project = getProject(variable);
    const { type, defaultValue } = variable;
    const report = (text: string, messageType?: MessageType) => messages.push(propertyMessage(variable, 'defaultValue', text, messageType));
    try {
        const { value, valueType } = evalConstantExpression(project, defaultValue);
        // Whatever can be written there is a document: [] as well as json`[]`.
        const problem = type && type !== 'json' ? isValueTypeOf(project, value, valueType, type) : null;
        // Only integers are tested for overflow, and a type problem takes precedence, so at most
        // one of the two messages appears.
        const overflow = type === 'integer' ? findOverflow(value) : undefined;
        if (problem) report(problem);
        else if (overflow) report(overflow.text, MessageType.WARNING);
    } catch (error) {
        // An expression that can't be evaluated lands here, and the text of the error becomes the
        // message.
        report((error as Error).message);
    }
}

function checkSize(variable: Variable, messages: Message[]): void {
    const { type, size } = variable;
    // An absent size, NaN, 0, -1 and 2.5 all fail this test.
    const isSizeValid = Number.isInteger(size) && size! > 0;
    if (type === 'string' && !isSizeValid)
        messages.push(propertyMessage(variable, 'size', 'String length must be an integer greater than zero'));
    if (!isArrayType(type)) return;
    // For 'array:array:integer' the element type is 'array:integer', itself an array, so the
    // nesting is reported. A bad size is then reported in addition.
    if (isArrayType(getArrayElementTypeFromType(type))) messages.push(propertyMessage(variable, 'type', `Type '${type}' not supported`));
    if (!isSizeValid) messages.push(propertyMessage(variable, 'size', 'Array size must be an integer greater than zero'));
}
