import { evalConstantExpression, evalExpressionGetValueType, type Expression } from '../../../flow/common/expression/expression.ts';
import { getProperty } from '../../../project/common/model/property-path.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import type { FlowContext } from '../components/flow-context.ts';

/*
 * What the expressions in the properties of a drawn widget yield: in a running flow their current values, in the editor those of
 * constants, and of variables for which the page gives a value. A widget is drawn whatever happens, so a failure counts as no value.
 */

export interface TypedValue {
    value: unknown;
    valueType: string;
}

/** A property of the object, or the path of one in an object inside it. */
export type PropertyName<Owner> = (keyof Owner & string) | `${string}.${string}`;

export function evalPropertyWithType<Owner extends QelObject>(flowContext: FlowContext, object: Owner, propertyName: PropertyName<Owner>): TypedValue | undefined {
    const project = getProject(object);
    const expression = getProperty(object, propertyName);
    if (!expression) return undefined;
    try {
        if (flowContext.flowState) return flowContext.flowState.evalProperty(flowContext, object, propertyName);
        return evalWithOverrides(flowContext, object, expression) ?? evalConstantExpression(project, expression);
    } catch {
        return undefined;
    }
}

/** A widget may also be drawn where there are no variables. */
export const hasOverrides = ({ dataContext }: Partial<FlowContext>): boolean => dataContext?.hasOverrides === true;

/** A page can say what its variables shall be while it is edited. Nothing for what has to do with none of them. */
function evalWithOverrides(flowContext: FlowContext, object: QelObject, expression: Expression): TypedValue | undefined {
    if (!hasOverrides(flowContext)) return undefined;
    const { dataContext, projectStore } = flowContext;
    let isOverridden = false;
    const variables = {
        has: (name: string) => dataContext.has(name),
        get: (name: string) => {
            isOverridden ||= dataContext.isOverridden(name);
            return dataContext.get(name) as unknown;
        }
    };
    const { value, valueType = 'any' } = evalExpressionGetValueType({ dataContext: variables, projectStore }, object, expression);
    return isOverridden ? { value, valueType } : undefined;
}

export function evalProperty<Owner extends QelObject>(flowContext: FlowContext, object: Owner, propertyName: PropertyName<Owner>): unknown {
    return evalPropertyWithType(flowContext, object, propertyName)?.value;
}

/** Makes a function that reads values of one kind. The default value stands for an empty property, and for a value that isn't known yet. */
const getter =
    <Value>(convert: (value: unknown, defaultValue: Value) => Value) =>
    <Owner extends QelObject>(flowContext: FlowContext, object: Owner, propertyName: PropertyName<Owner>, defaultValue: Value): Value =>
        getProperty(object, propertyName) ? convert(evalProperty(flowContext, object, propertyName), defaultValue) : defaultValue;

export const getBooleanValue = getter<boolean>(Boolean);
export const getNumberValue = getter<number>((value, defaultValue) => (typeof value === 'number' ? value : defaultValue));
export const getStringValue = getter<string>((value, defaultValue) => (typeof value === 'string' ? value : defaultValue));
export const getAnyValue = getter<unknown>((value, defaultValue) => value ?? defaultValue);

/** A number for the user to read: the sample in the editor, unless the page says more, and nothing while a running flow hasn't given one. */
export function getShownNumber<Owner extends QelObject>(flowContext: FlowContext, object: Owner, propertyName: PropertyName<Owner>, sample: number): number | undefined {
    const isEdited = !flowContext.flowState;
    const value = isEdited && !hasOverrides(flowContext) ? sample : evalProperty(flowContext, object, propertyName);
    return typeof value === 'number' ? value : isEdited ? sample : undefined;
}

/** The text that a widget shows, or the expression that stands for it while no value is known. */
export type TextValue = string | { readonly expression: string };

const NO_TEXT = '<no text>';

/** In the editor the name given, if there is one, stands for the text. */
export function getTextValue<Owner extends QelObject>(
    flowContext: FlowContext,
    object: Owner,
    propertyName: PropertyName<Owner>,
    name?: string,
    staticText?: string
): TextValue {
    const { hasFlowSupport } = getProject(object).projectTypeTraits;
    const expression: string | undefined = getProperty(object, propertyName);
    if (!hasFlowSupport) {
        const value = () => expression && String(flowContext.dataContext.get(expression) ?? expression);
        return staticText || name || value() || NO_TEXT;
    }
    if (flowContext.flowState) {
        const value = evalProperty(flowContext, object, propertyName);
        return typeof value === 'string' || typeof value === 'number' ? String(value) : '';
    }
    if (!expression) return name || NO_TEXT;
    if (flowContext.isRuntimeActive) return '';
    if (name) return name;
    const value = evalProperty(flowContext, object, propertyName);
    if (typeof value === 'number' && hasOverrides(flowContext)) return String(value);
    return typeof value === 'string' ? value : { expression: `{${expression}}` };
}
