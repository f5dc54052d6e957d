import { type ImmediateValidator, validators } from '../../../base/common/validators.ts';
import type { PropertyInfo } from '../../../project/common/model/class-info.ts';
import { getKey, getParentNotObservable } from '../../../project/common/model/object-tree.ts';
import { QelObject } from '../../../project/common/model/qel-object.ts';
import { findOtherMeaning } from '../../../project/common/search/rename.ts';
import { getFlow } from '../flow-of-object.ts';

declare module '../../../project/common/model/class-info.ts' {
    interface PropertyInfo<T> {
        /** Makes the check of a new name, where being unique in the list isn't the whole rule. */
        uniqueValidator?: (object: object, parent: QelObject[], propertyInfo?: PropertyInfo<T>) => ImmediateValidator;
    }
}

/**
 * The rule for names of variables and user properties: outside flows they differ within their list, and all those of one flow
 * differ from each other. For a new object pass `{}`.
 */
export function uniqueForVariableAndUserProperty(object: object, parent: QelObject[], propertyInfo?: PropertyInfo): ImmediateValidator {
    const flow = getFlow(parent);
    if (!flow) return validators.unique(object, parent);
    return (values, fieldName) => {
        const name = values[fieldName];
        if (propertyInfo && (object as Record<string, unknown>)[propertyInfo.name] === name) return null;
        const holder = flow.userPropertiesAndLocalVariables.find(candidate => candidate !== object && candidate.name === name);
        if (!holder) return null;
        return `${isLocalVariable(holder) ? 'Local variable' : 'User property'} with this name already exists`;
    };
}

/** The same for a new one. What its flow shows of a global variable would be that of the new one, without a word. */
export function newVariableOrUserPropertyName(list: QelObject[]): ImmediateValidator {
    const flow = getFlow(list);
    const isUnique = uniqueForVariableAndUserProperty({}, list);
    if (!flow) return isUnique;
    return (values, fieldName) => {
        const name = values[fieldName];
        const isGlobal = (named: unknown) => named instanceof QelObject && !getFlow(named) && (named as { fullName?: string }).fullName === name;
        return isUnique(values, fieldName) ?? (name ? findOtherMeaning(flow, name, isGlobal) : undefined) ?? null;
    };
}

/** The objects among which it holds, for Checks. */
export const amongVariablesAndUserProperties = (list: readonly QelObject[]): readonly QelObject[] => getFlow(list as QelObject[])?.userPropertiesAndLocalVariables ?? list;

function isLocalVariable(object: QelObject): boolean {
    const list = getParentNotObservable(object);
    return list !== undefined && getKey(list) === 'localVariables';
}
