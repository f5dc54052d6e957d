/*
 * Collects what an expression may use, namely variables, enumerations, constants, operators,
 * functions and text resources, as nested lists of KnownName. The top of a list is mostly groups,
 * which have no text and so can't be inserted; the entries below them carry the text that goes
 * into the expression. Variables depend on the object, because its flow and component inputs
 * count, while the rest depends at most on the project. Parts that the user still has to fill in
 * are written as placeholder marks. Nothing is kept between calls, so a caller that draws often
 * should hold on to the result.
 */
import { humanize } from '../../../base/common/text.ts';
import { builtInFunctions } from '../../../flow/common/expression/built-in-functions.ts';
import type { TypedName } from '../../../flow/common/expression/expression-scope.ts';
import { getExpressionScope } from '../../../flow/common/expression/object-scope.ts';
import { binaryOperators, logicalOperators, type Operator, unaryOperators } from '../../../flow/common/expression/operators.ts';
import { getProjectScope, type LoadedProjectScope } from '../../../flow/common/expression/project-scope.ts';
import { getSystemEnums } from '../../../flow/common/types/system-enums.ts';
import { getArrayElementTypeFromType, isArrayType } from '../../../flow/common/types/value-type-names.ts';
import { getFlow } from '../../../pages/common/flows/get-flow.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import type { Project } from '../../../project/common/project/project.ts';
import { placeholder } from './placeholder.ts';

/* Everything that an expression can name, for the builder and for what is offered while one types. */

export interface KnownName {
    id: string;
    label: string;
    /** The type of a variable, or the sign of an operator. */
    detail?: string | undefined;
    help?: string | undefined;
    /** Absent for groups. */
    text?: string;
    /**
     * The text of a child is complete in itself, such as point.x below point, and isn't to be
     * joined to that of its parent.
     */
    children?: readonly KnownName[];
}

const byName = (a: { name: string }, b: { name: string }) => a.name.toLowerCase().localeCompare(b.name.toLowerCase());

/** Groups without entries are left out. */
const group = (id: string, label: string, children: readonly KnownName[]): KnownName[] => (children.length ? [{ id, label, children }] : []);

/** The variables that an expression in the object can read; as targets, those that it can write. */
export function getVariables(object: QelObject, isTarget: boolean): KnownName[] {
    const project = getProject(object);
    const scope = getProjectScope(project);
    const entries = (names: readonly TypedName[]) => names.map(variable => describeVariable(scope, variable));
    // Inputs can be read but not assigned to, so a target gets none. Names that start with @ are
    // left out for readers too.
    const inputs = isTarget ? [] : getExpressionScope(object).inputs.filter(({ name }) => !name.startsWith('@'));
    const flow = getFlow(object);
    const globals = project._assets.maps.name.getAllObjectsOfType('variables/globalVariables');
    // Variables of a flow are passed on with the type they carry; for global ones the scope is
    // asked.
    const globalVariables = globals.map(({ name, object }) => ({ name, type: scope.typeOf(object as TypedName) }));
    // Sorting works in place, so the lists of the flow are copied first; otherwise opening the
    // builder would reorder the project itself. The global variables are already a fresh array.
    // Inputs keep the order in which the scope gives them. Without a flow, its two groups are
    // empty and vanish.
    return [
        ...group('component-inputs', 'Component inputs', entries(inputs)),
        ...group('user-properties', 'User properties', entries([...(flow?.userProperties ?? [])].sort(byName))),
        ...group('local-variables', 'Local variables', entries([...(flow?.localVariables ?? [])].sort(byName))),
        ...group('global-variables', 'Global variables', entries(globalVariables.sort(byName)))
    ];
}

/**
 * The set of opened types starts empty for each variable, so two variables of the same structure
 * both show their fields.
 */
const describeVariable = (scope: LoadedProjectScope, { name, type }: TypedName): KnownName => ({
    id: name,
    label: name,
    detail: type,
    text: name,
    children: getMembers(scope, type, name, new Set())
});

/** The fields of a structure or an object. A type is opened once, or a list that holds its own kind would never end. */
function getMembers(scope: LoadedProjectScope, type: string, path: string, opened: Set<string>): KnownName[] {
    // A list adds [] to the path and goes on with its element type, so a list of lists ends in
    // [][]. The list type itself isn't marked as opened, only what it finally holds.
    if (isArrayType(type)) return getMembers(scope, getArrayElementTypeFromType(type), `${path}[]`, opened);
    if (opened.has(type)) return [];
    // The set is shared by the whole descent, siblings included: of two fields with the same
    // structure type, the first shows its fields and the second has no children.
    opened.add(type);
    // A type without fields, such as a number, gives an empty list here, which ends the descent.
    return [...(scope.findFields(type)?.values() ?? [])].map(field => {
        // For a list named points with a field x, the path is points[], the text points[].x and
        // the label [].x. One level deeper the path no longer ends in [], so the label is just a
        // dot and the name.
        const text = `${path}.${field.name}`;
        const fieldType = scope.typeOf(field);
        return {
            id: field.name,
            label: `${path.endsWith('[]') ? '[]' : ''}.${field.name}`,
            detail: fieldType,
            text,
            children: getMembers(scope, fieldType, text, opened)
        };
    });
}

export function getSystemNames(project: Project): KnownName[] {
    const variables = ['$index', '$indexes'].map(name => ({ id: name, label: name, text: name }));
    // An enumeration has no text of its own; its members are inserted with its name in front, as
    // in Color.Red. The project's own come before those of the system.
    const enums = [...(project.variables?.enums ?? []), ...getSystemEnums({ project })].map(({ name, membersMap }) => ({
        id: name,
        label: name,
        children: [...membersMap.keys()].map(member => ({ id: member, label: member, text: `${name}.${member}` }))
    }));
    // The symbol is for the eye only: what is inserted is the name.
    const constants = Object.entries(getProjectScope(project).constants).map(([name, { symbol, help }]) => ({
        id: name,
        label: symbol ? `${symbol} ${name}` : name,
        text: name,
        help
    }));
    return [
        ...group('system-variables', 'System variables', variables),
        ...group('enumerations', 'Enumerations', enums),
        ...group('built-in-constants', 'Built-in Constants', constants)
    ];
}

export function getOperations(): KnownName[] {
    const operand = placeholder('expr');
    const describe = (operators: Record<string, Operator>, write: (sign: string) => string) =>
        Object.entries(operators).map(([sign, { name, help }]) => ({ id: name, label: humanize(name), detail: sign, text: write(sign), help }));
    const between = (sign: string) => `${operand} ${sign} ${operand}`;
    const conditional = `${placeholder('condition')} ? ${placeholder('exprIfTrue')} : ${placeholder('exprIfFalse')}`;
    return [
        ...group('binary-operators', 'Binary operators', describe(binaryOperators, between)),
        ...group('logical-operators', 'Logical operators', describe(logicalOperators, between)),
        { id: 'conditional-operator', label: 'Conditional operator', detail: 'A ? B : C', text: conditional },
        ...group('unary-operators', 'Unary operators', describe(unaryOperators, sign => sign + operand))
    ];
}

export function getFunctions(project: Project): KnownName[] {
    // A function that has no enabled check is available in any project; one that has it is asked
    // with the traits of the project type.
    const available = Object.entries(builtInFunctions).filter(([, { enabled }]) => enabled?.(project.projectTypeTraits) ?? true);
    const functions = available.map(([name, { args, help, signature }]) => ({
        id: name,
        label: name,
        text: `${name}(${args.map(placeholder).join(', ')})`,
        help: `${signature}\n${help}`
    }));
    return group('built-in-functions', 'Built-in Functions', functions);
}

export function getTextResources(project: Project): KnownName[] {
    const texts = getProjectScope(project).textResources.map(({ resourceID }) => ({ id: resourceID, label: resourceID, text: `T"${resourceID}"` }));
    return group('text-resources', 'Text resources', texts);
}
