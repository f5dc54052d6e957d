/*
 * Collects the problems of one component in a message array that the caller passes in and that
 * every step appends to; nothing is returned. Connectors come first, then the properties,
 * descending into lists whose elements carry expressions. Each property is matched by its flow
 * kind to an entry of a small table, and checkPart turns what that entry throws or warns of into
 * messages. The component is handed down unchanged through the descent, because expressions are
 * checked against it even when they stand in an element of a list.
 */
import {
    checkAssignableExpression,
    checkExpression,
    checkTemplateLiteralExpression,
    evalConstantExpression,
    type OnWarning
} from '../../../flow/common/expression/expression.ts';
import { isValidType } from '../../../flow/common/types/project-value-types.ts';
import { Message, MessageType } from '../../../project/common/model/message.ts';
import { propertyMessage, propertyNotSetMessage } from '../../../project/common/messages/property-messages.ts';
import type { PropertyInfo } from '../../../project/common/model/class-info.ts';
import { getClassInfo } from '../../../project/common/model/object-tree.ts';
import { getFlowPropertyKind, isPropertyHidden, isPropertyOptional } from '../../../project/common/model/property-flags.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { valueOf } from '../../../project/common/model/visit-objects.ts';
import { findVariable } from '../../../project/common/project/assets.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import { checkPart } from './check-part.ts';
import type { Component } from './component.ts';
import { isComponentInputOptional, isComponentOutputOptional } from './connectors.ts';
import { CustomInput, CustomOutput } from './custom-connectors.ts';
import { getUsedInputs, getUsedOutputs } from './used-connectors.ts';

/** Finds connectors without lines, and expressions that don't work. */
export function checkComponent(component: Component, messages: Message[]): void {
    checkConnectors(component, messages);
    checkExpressions(component, messages, component);
}

/** Those of the component, or of an object inside it, and of the objects in its lists. */
function checkExpressions(component: Component, messages: Message[], object: QelObject): void {
    for (const propertyInfo of getClassInfo(object).properties) {
        // A list without the flag is treated like a plain property, while a hidden list is skipped
        // together with all its elements.
        if (propertyInfo.type !== PropertyType.Array || !propertyInfo.hasExpressionProperties) checkProperty(component, messages, object, propertyInfo);
        else if (!isPropertyHidden(object, propertyInfo))
            for (const element of valueOf(object, propertyInfo) as QelObject[]) checkExpressions(component, messages, element);
    }
}

function checkConnectors(component: Component, messages: Message[]): void {
    const project = getProject(component);
    const report = (text: string) => {
        const message = new Message(MessageType.ERROR, text, component);
        message.useGeneratedId = true;
        messages.push(message);
    };
    // Only custom connectors have their type checked, and the message goes to the connector
    // itself, not to the component. This runs before the test for lines, so one connector can
    // yield two messages.
    const checkType = (connector: object) => {
        const isCustom = connector instanceof CustomInput || connector instanceof CustomOutput;
        if (isCustom && !isValidType(project, connector.type)) messages.push(propertyMessage(connector, 'type', 'Invalid type'));
    };

    const entered = getUsedInputs(component);
    for (const input of component.inputs) {
        checkType(input);
        if (!entered.has(input.name) && !isComponentInputOptional(component, input))
            report(`No connection to input "${input.displayName ?? input.name}"`);
    }
    const left = getUsedOutputs(component);
    for (const output of component.outputs) {
        checkType(output);
        if (left.has(output.name) || isComponentOutputOptional(component, output)) continue;
        // The default applies only where displayName is undefined. An output's displayName may
        // also be a function, which has to be called to get the text.
        const { displayName = output.name } = output;
        report(`Output "${typeof displayName === 'function' ? displayName(component, output) : displayName}" is not connected`);
    }
}

type Check = (component: Component, text: string, onWarning: OnWarning, propertyInfo: PropertyInfo) => void;

const checks: { kind: 'input' | 'assignable' | 'template-literal'; what: string; check: Check }[] = [
    {
        kind: 'input',
        what: 'expression',
        // A constant expression is evaluated instead of checked, and its result is dropped: only a
        // throw counts, which checkPart reports as "Invalid expression: …". No warnings come from
        // this branch.
        check: (component, text, onWarning, { expressionIsConstant }) => {
            if (expressionIsConstant) evalConstantExpression(getProject(component), text);
            else checkExpression(component, text, onWarning);
        }
    },
    { kind: 'assignable', what: 'assignable expression', check: checkAssignableExpression },
    { kind: 'template-literal', what: 'template literal', check: checkTemplateLiteralExpression }
];

/** Whether the property may go without an expression: one of the component, or of an object inside it. */
export function mayBeEmpty(component: Component, object: QelObject, propertyInfo: PropertyInfo): boolean {
    // The component's own leave to lack expressions doesn't extend to objects inside it; their
    // properties must be optional themselves.
    return isPropertyOptional(object, propertyInfo) || (object === component && component.mayLackExpressions);
}

/** Checks the expression in one property of the component, or of an object inside it. */
export function checkProperty(component: Component, messages: Message[], object: QelObject, propertyInfo: PropertyInfo): void {
    const kindOfProperty = getFlowPropertyKind(object, propertyInfo);
    const found = checks.find(({ kind }) => kind === kindOfProperty);
    // Properties of any other kind end here without a message, so callers can pass every property.
    if (!found || isPropertyHidden(object, propertyInfo)) return;
    const { name } = propertyInfo;
    const text = valueOf(object, propertyInfo) as string;
    // Only these three count as empty; a text of blanks goes on to the check below.
    if (text === undefined || text === null || text === '') {
        if (mayBeEmpty(component, object, propertyInfo)) return;
        const isPart = object !== component;
        messages.push(isPart ? propertyMessage(object, name, `Invalid ${found.what}: Empty expression`) : propertyNotSetMessage(object, name));
        return;
    }
    const project = getProject(component);
    // Without flow support, the whole text of an input or assignable property is looked up as the
    // name of a variable; template literals are checked in either case. The callback ignores the
    // owner that checkPart passes and uses the component, while messages still land on the object.
    if (project.projectTypeTraits.hasFlowSupport || found.kind === 'template-literal')
        checkPart(object, name, found.what, (_, text, onWarning) => found.check(component, text, onWarning, propertyInfo), messages);
    else if (!findVariable(project, text)) messages.push(propertyMessage(object, name, `Variable "${text}" not found`));
}
