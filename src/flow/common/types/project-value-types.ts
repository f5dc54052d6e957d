import type { Project } from '../../../project/common/project/project.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import { IMPORT_AS_PREFIX } from '../../../project/common/project/assets.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import type { ProjectVariables } from '../variables/project-variables.ts';
import type { Variable } from '../variables/variable.ts';
import { objectVariableTypes, type ObjectVariableType } from './object-variable-types.ts';
import { findOwner } from './types-of-imports.ts';
import {
    BASIC_TYPE_NAMES,
    FIRMWARE_BASIC_TYPE_NAMES,
    getArrayElementTypeFromType,
    getEnumTypeNameFromType,
    getObjectType,
    getStructTypeNameFromType,
    isArrayType,
    isEnumType,
    isObjectType,
    isStructType,
    LVGL_BASIC_TYPE_NAMES,
    LVGL_FLOW_BASIC_TYPE_NAMES
} from './value-type-names.ts';

/** The object variable types of a project: the built-in ones, then those of its extensions. */
export function getObjectVariableTypes(store: ProjectStore | undefined): ReadonlyMap<string, ObjectVariableType> {
    return store?.objectVariableTypes ?? objectVariableTypes;
}

declare module '../../../project/common/store/project-store.ts' {
    interface ProjectStore {
        /** Set when the project's extensions bring types of their own. */
        objectVariableTypes?: ReadonlyMap<string, ObjectVariableType>;
    }
}

export function getObjectVariableTypeFromType(store: ProjectStore | undefined, type: string): ObjectVariableType | undefined {
    return isObjectType(type) ? getObjectVariableTypes(store).get(getObjectType(type)) : undefined;
}

/** The types of its fields are named as in the project that has it. */
export const getStructureFromType = (project: Project, type: string) =>
    isStructType(type) ? findNamed(project, getStructTypeNameFromType(type), ({ structsMap }, name) => structsMap.get(name)) : undefined;

export const getEnumFromType = (project: Project, type: string) =>
    isEnumType(type) ? findNamed(project, getEnumTypeNameFromType(type), ({ enumsMap }, name) => enumsMap.get(name)) : undefined;

function findNamed<T>(project: Project, name: string, find: (variables: ProjectVariables, name: string) => T | undefined): T | undefined {
    const own = project.variables && find(project.variables, name);
    if (own || !name.includes(IMPORT_AS_PREFIX)) return own;
    const found = findOwner(project, name);
    return found?.owner.variables && find(found.owner.variables, found.name);
}

/** The basic types that the type picker offers in a project. */
export function getBasicTypeNames({ projectTypeTraits: { isLVGL, isDashboard, hasFlowSupport } }: Project): readonly string[] {
    if (isLVGL) return hasFlowSupport ? LVGL_FLOW_BASIC_TYPE_NAMES : LVGL_BASIC_TYPE_NAMES;
    return isDashboard ? BASIC_TYPE_NAMES : FIRMWARE_BASIC_TYPE_NAMES;
}

/** "array" without an element type is the list type of projects without flows. */
const VALID_BASIC_TYPES = new Set([...BASIC_TYPE_NAMES, ...LVGL_FLOW_BASIC_TYPE_NAMES, 'null', 'array']);

/** Whether a text names a value type that the project has. */
export function isValidType(project: Project, type: string): boolean {
    if (isArrayType(type)) return isValidType(project, getArrayElementTypeFromType(type));
    // Variables can have only types of their own project.
    if (isStructType(type)) return project.variables?.structsMap.has(getStructTypeNameFromType(type)) ?? false;
    if (isEnumType(type)) return project.variables?.enumsMap.has(getEnumTypeNameFromType(type)) ?? false;
    if (isObjectType(type)) return getObjectVariableTypeFromType(getProjectStore(project), type) !== undefined;
    return VALID_BASIC_TYPES.has(type);
}

/** @contract */
export const isEnumVariable = ({ type }: Variable): boolean => isEnumType(type);
/** @contract */
export const isIntegerVariable = ({ type }: Variable): boolean => type === 'integer';
/** @contract */
export const getEnumTypeNameFromVariable = ({ type }: Variable): string => getEnumTypeNameFromType(type);

/** The names of an enumeration type's members, in their order. */
export function getEnumMemberNames(project: Project, type: string): string[] {
    return [...(getEnumFromType(project, type)?.membersMap.keys() ?? [])];
}

/** @contract */
export const getEnumValues = (variable: Variable): string[] => getEnumMemberNames(getProject(variable), variable.type);

/** What a value of the type is while nothing has set it. */
export function getDefaultValueForType(project: Project, type: string): unknown {
    if (['integer', 'float', 'double', 'date'].includes(type)) return 0;
    if (type === 'boolean') return false;
    if (type === 'string') return '';
    if (isEnumType(type)) return getEnumFromType(project, type)?.membersMap.values().next().value?.value ?? 0;
    return null;
}

/** The same as the text of an expression, such as a new variable begins with. */
export function getDefaultExpression(project: Project, type: string): string {
    if (isArrayType(type)) return '[]';
    const firstMember = isEnumType(type) && getEnumMemberNames(project, type)[0];
    if (firstMember) return `${getEnumTypeNameFromType(type)}.${firstMember}`;
    const structure = isStructType(type) ? getStructureFromType(project, type) : undefined;
    if (structure) {
        // One that holds itself would have no end.
        const write = (fieldType: string) => (isStructType(fieldType) ? 'null' : getDefaultExpression(project, fieldType));
        return `{${Array.from(structure.fieldsMap.values(), ({ name, type: fieldType }) => `${name}: ${write(fieldType)}`).join(', ')}}`;
    }
    return JSON.stringify(getDefaultValueForType(project, type));
}
