import { type ImmediateValidator, validators } from '../../../base/common/validators.ts';
import type { PropertyInfo } from '../../../project/common/model/class-info.ts';
import { getKey, getParentNotObservable } from '../../../project/common/model/object-tree.ts';
import { QelObject } from '../../../project/common/model/qel-object.ts';
import { TakenValues } from '../../../project/common/model/taken-values.ts';
import { searchForNamedObjects } from '../../../project/common/search/reference-search.ts';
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

/** The same for a new one. */
export function newVariableOrUserPropertyName(list: QelObject[]): ImmediateValidator {
    const isUnique = uniqueForVariableAndUserProperty({}, list);
    return (values, fieldName) => isUnique(values, fieldName) ?? findGlobalMeaning(list, values[fieldName]) ?? null;
}

/** For those that are pasted: they get the next names that are free in this sense. */
export function leaveGlobalMeaning(objects: readonly QelObject[], list: QelObject[]): void {
    const flow = getFlow(list);
    if (!flow) return;
    const names = Array.from(searchForNamedObjects(flow), named => (isGlobal(named) ? named.fullName : undefined));
    const shown = new TakenValues(names);
    for (const object of objects as (QelObject & { name: string })[]) object.name = shown.findFree(object.name) as string;
}

/** What a flow shows of a global variable would be that of a new one of its name, without a word. */
function findGlobalMeaning(list: QelObject[], name: string): string | undefined {
    const flow = getFlow(list);
    return flow && name ? findOtherMeaning(flow, name, named => isGlobal(named) && named.fullName === name) : undefined;
}

const isGlobal = (named: unknown): named is QelObject & { fullName?: string } => named instanceof QelObject && !getFlow(named);

/** The objects among which it holds, for Checks. */
export const amongVariablesAndUserProperties = (list: readonly QelObject[]): readonly QelObject[] => getFlow(list as QelObject[])?.userPropertiesAndLocalVariables ?? list;

function isLocalVariable(object: QelObject): boolean {
    const list = getParentNotObservable(object);
    return list !== undefined && getKey(list) === 'localVariables';
}
