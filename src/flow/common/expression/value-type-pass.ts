/*
 * Walks an expression tree from the leaves up, giving each visited node a value type and tying
 * names to their declarations. `findValueTypeInExpressionNode` is the way in and also the step
 * that the helpers call for inner nodes, so results are stored in the tree as the recursion
 * returns. A name is first resolved alone; a member access around it may then declare it anew as
 * an enumeration or a namespace of constants. Keys of records wait until the type they are written
 * for is known. Errors leave through `failAt`, with the offsets of the node at fault.
 */
import { getArrayElementTypeFromType, getEnumTypeNameFromType, isArrayType, isEnumType, isStructType } from '../types/value-type-names.ts';
import { builtInFunctions } from './built-in-functions.ts';
import { ExpressionError } from './expression-error.ts';
import {
    type CallExpression,
    chainOf,
    type ExpressionNode,
    type Identifier,
    type IdentifierType,
    type Literal,
    type MemberExpression,
    type Operation
} from './expression-node.ts';
import { findByName, type ExpressionScope, type NamedImport, type TypedName } from './expression-scope.ts';
import type { BuiltInFunction } from './functions/define-functions.ts';
import { toStructureType } from './functions/flow-functions.ts';
import { findBinaryOperator, logicalOperators, type Operator, unaryOperators } from './operators.ts';

/** Where list and grid widgets find the indexes of the items being drawn. */
export const FLOW_ITERATOR_INDEX_VARIABLE = '$index';
export const FLOW_ITERATOR_INDEXES_VARIABLE = '$indexes';

/**
 * These names have no declaration in a project: `resolveIdentifier` leaves them `unknown` but
 * still takes their type from here.
 */
export const SYSTEM_VARIABLE_TYPES = new Map([
    [FLOW_ITERATOR_INDEX_VARIABLE, 'integer'],
    [FLOW_ITERATOR_INDEXES_VARIABLE, 'array:integer']
]);

/**
 * The return type `never` lets TypeScript narrow after a check, so callers go on without a
 * `return` or a cast.
 */
export function failAt(node: ExpressionNode, message: string): never {
    throw new ExpressionError(message, node.location.start.offset, node.location.end.offset);
}

/**
 * Finds out what every name of the tree stands for and the value type of every node, and writes both into the tree. Answers the
 * type of the root. Names that nothing declares are no error here. `assignable`: the expression names a place to store a value in.
 */
export function findValueTypeInExpressionNode(scope: ExpressionScope, node: ExpressionNode, assignable = false): string {
    return (node.valueType = findType(scope, node, assignable));
}

/**
 * Nodes below the current one are typed even where their type does not matter for the answer,
 * because their names need declarations too.
 */
function findType(scope: ExpressionScope, node: ExpressionNode, assignable: boolean): string {
    switch (node.type) {
        case 'Literal':
            return typeOfLiteral(node);
        case 'TextResource':
            return 'string';
        case 'JSONLiteral':
            return 'json';
        case 'Identifier':
            return resolveIdentifier(scope, node, assignable);
        case 'BinaryExpression':
        case 'LogicalExpression': {
            const chain = chainOf(node);
            // Only the leftmost operand is typed by itself; the loop then carries the type from
            // link to link. In `a + b + c` the type of `a + b` is the left type for `+ c`, without
            // a deeper call for each operator. The links do not pass through the entry function
            // here, so the loop has to store their types.
            let type = findValueTypeInExpressionNode(scope, chain[0]!.left, assignable);
            for (const link of chain)
                type = link.valueType = findOperator(link).getValueType(type, findValueTypeInExpressionNode(scope, link.right, assignable));
            return type;
        }
        case 'UnaryExpression': {
            const operator = unaryOperators[node.operator];
            if (!operator) failAt(node, `Unknown unary operator '${node.operator}'`);
            return operator.getValueType(findValueTypeInExpressionNode(scope, node.argument, assignable));
        }
        case 'ConditionalExpression':
            // The test and the alternative are typed for their names alone; the answer is the type
            // of the consequent, so `isOn ? 1 : "a"` is an integer.
            return findTypes(scope, [node.test, node.consequent, node.alternate], assignable)[1]!;
        case 'CallExpression':
            return typeOfCall(scope, node, assignable);
        case 'MemberExpression':
            return typeOfMember(scope, node, assignable);
        case 'ArrayExpression':
            // The first element decides: `[1, 2.5]` is `array:integer`, and an empty list is
            // `array:any`.
            return `array:${findTypes(scope, node.elements, assignable)[0] ?? 'any'}`;
        case 'ObjectExpression':
            // Only the values are visited. What the keys mean depends on where the record is used,
            // which `declareFields` settles later.
            for (const { value } of node.properties) findValueTypeInExpressionNode(scope, value, assignable);
            return 'struct:any';
        default:
            return failAt(node, `Unknown expression node "${(node as ExpressionNode).type}"`);
    }
}

/** The operator of a node. Throws when the language has none of that sign. */
export function findOperator(node: Operation): Operator {
    const isLogical = node.type === 'LogicalExpression';
    const operator = isLogical ? logicalOperators[node.operator] : findBinaryOperator(node.operator);
    return operator ?? failAt(node, `Unknown ${isLogical ? 'logical' : 'binary'} operator '${node.operator}'`);
}

function findTypes(scope: ExpressionScope, nodes: readonly ExpressionNode[], assignable: boolean): string[] {
    return nodes.map(node => findValueTypeInExpressionNode(scope, node, assignable));
}

function typeOfLiteral({ value, location: { source, start, end } }: Literal): string {
    // The number alone cannot tell `2.0` from `2`, so the source text is searched for a dot: `2.0`
    // is a float, while `2` and `1e3` are integers.
    if (typeof value === 'number')
        return Number.isInteger(value) && !source.slice(start.offset, end.offset).includes('.') ? 'integer' : 'float';
    if (value === null) return 'null';
    return typeof value === 'boolean' || typeof value === 'string' ? typeof value : 'undefined';
}

/**
 * Overwrites what an earlier call wrote, which the member rules rely on when they read a name
 * differently. An undefined `valueType` becomes `any` through the default.
 */
function declare(node: Identifier, identifierType: IdentifierType, declaration: object | undefined, valueType = 'any'): string {
    node.identifierType = identifierType;
    node.declaration = declaration;
    return (node.valueType = valueType);
}

/**
 * The first match wins, so the order of these lookups is the rule for which name hides which:
 * inputs, outputs, local variables, global variables, enumerations, imports. Outputs count only
 * where a value is stored; elsewhere the name of an output goes on to the later lookups.
 */
function resolveIdentifier({ project, inputs, outputs, localVariables }: ExpressionScope, node: Identifier, assignable: boolean): string {
    const { name } = node;
    let found: TypedName | undefined;
    if ((found = findByName(inputs, name))) return declare(node, 'input', found, found.type);
    if (assignable && (found = findByName(outputs, name))) return declare(node, 'output', found, found.type);
    if ((found = localVariables.find(name))) return declare(node, 'local-variable', found, found.type);
    if ((found = project.findGlobalVariable(name))) return declare(node, 'global-variable', found, project.typeOf(found));
    const namedEnum = project.findEnum(name);
    if (namedEnum) return declare(node, 'enum', namedEnum, `enum:${name}`);
    const namedImport = project.findImport(name);
    if (namedImport) return declare(node, 'imported-project', namedImport.declaration, 'importedProject');
    // For a name that is not in the map, `get` gives undefined and the type becomes `any`;
    // `$index` gets `integer`.
    return declare(node, 'unknown', undefined, SYSTEM_VARIABLE_TYPES.get(name));
}

/** The function that the node calls. Throws when there is none in this project. */
export function findFunction(scope: ExpressionScope, { callee }: CallExpression): { name: string; builtInFunction: BuiltInFunction } {
    // A function is called by two plain names, as in `Array.append`. The callee itself is never
    // typed by this pass, so its identifiers get no declaration.
    if (callee.type !== 'MemberExpression' || callee.object.type !== 'Identifier' || callee.property.type !== 'Identifier')
        failAt(callee, 'Invalid call expression');
    const name = `${callee.object.name}.${callee.property.name}`;
    const builtInFunction = builtInFunctions[name];
    if (!builtInFunction) failAt(callee, `Unknown function '${name}'`);
    // Compared with false on purpose of the optional call: a function without `enabled` gives
    // undefined here and is allowed.
    if (builtInFunction.enabled?.(scope.project.traits) === false) failAt(callee, `Function '${name}' not supported`);
    return { name, builtInFunction };
}

/** Throws when a call of the function has the wrong number of arguments. */
export function checkArity(functionName: string, node: ExpressionNode): void {
    if (node.type !== 'CallExpression') failAt(node, 'not an CallExpression node');
    const { arity } = builtInFunctions[functionName]!;
    const count = node.arguments.length;
    // A plain number is both limits at once; a missing `max` means no upper limit. The message
    // follows the same cases: `{ min: 1, max: 3 }` reads "1 to 3", `{ min: 2 }` reads "at least
    // 2".
    const { min, max } = typeof arity === 'number' ? { min: arity, max: arity } : arity;
    if (count >= min && count <= (max ?? Infinity)) return;
    const expected = min === max ? min : max === undefined ? `at least ${min}` : `${min} to ${max}`;
    failAt(node, `In function '${functionName}' call expected ${expected} arguments, but got ${count}`);
}

/** Whether the function makes a value of a type that its first argument writes out. */
export const namesType = (functionName: string, first: ExpressionNode | undefined): first is Literal =>
    (functionName === 'Flow.makeValue' || functionName === 'Flow.makeArrayValue') && first?.type === 'Literal';

function typeOfCall(scope: ExpressionScope, node: CallExpression, assignable: boolean): string {
    const { name, builtInFunction } = findFunction(scope, node);
    checkArity(name, node);
    // Has to come before `declareFields`, which only adds the meaning of the record keys to
    // arguments whose values are typed already.
    const types = findTypes(scope, node.arguments, assignable);
    const [first, second] = node.arguments;
    if (namesType(name, first)) {
        const typeName = String(first.value);
        // `Flow.makeArrayValue` is given a type as it stands, `Flow.makeValue` the name of a
        // structure, which has to be turned into a type first.
        const type = name === 'Flow.makeArrayValue' ? typeName : toStructureType(typeName);
        declareFields(scope, type, second!);
        return type;
    }
    // With `points` of type `array:struct:Point`, the key in `Array.append(points, {x: 1})` is
    // declared as the field `x` of `Point`. The record is taken from the end because
    // `Array.insert` has a position before it.
    if (TAKE_ELEMENTS.includes(name) && isArrayType(types[0])) declareFields(scope, getArrayElementTypeFromType(types[0]), node.arguments.at(-1)!);
    return builtInFunction.getValueType(...types);
}

/** Their last argument becomes an element of the first one. */
const TAKE_ELEMENTS = ['Array.append', 'Array.insert'];

/** The keys of records, where a value of a structure type is written, name the fields of that structure. */
export function declareFields(scope: ExpressionScope, type: string, value: ExpressionNode): void {
    // Either branch may become the value, so both are read against the same type.
    if (value.type === 'ConditionalExpression') {
        declareFields(scope, type, value.consequent);
        declareFields(scope, type, value.alternate);
    } else if (value.type === 'ArrayExpression' && isArrayType(type)) {
        // Type and value go down together: each level of brackets takes one `array:` off the type.
        for (const element of value.elements) declareFields(scope, getArrayElementTypeFromType(type), element);
    } else if (value.type === 'ObjectExpression') {
        const fields = scope.project.findFields(type);
        for (const { key, value: fieldValue } of value.properties) {
            // Without known fields, as for `any`, the keys keep no declaration, and records inside
            // them are not entered either.
            if (!fields || key.type !== 'Identifier') continue;
            const field = fields.get(key.name);
            // The key is declared first, and the type this gives is the one for the value below
            // it: in `{start: {x: 1}}` for a path, `start` has the type `struct:Point`, so `x` is
            // looked up in `Point`.
            if (field) declareFields(scope, declare(key, 'member', field, scope.project.typeOf(field)), fieldValue);
            else if (isStructType(type)) declare(key, 'unknown', undefined);
        }
    }
}

/**
 * The order of the checks matters: imports and enumerations have types of their own and must be
 * handled before the general rules for indexes and fields.
 */
function typeOfMember(scope: ExpressionScope, node: MemberExpression, assignable: boolean): string {
    const { object, property, computed } = node;
    const objectType = findValueTypeInExpressionNode(scope, object, assignable);
    // The index is typed for the names in it; its type is not checked.
    if (computed) findValueTypeInExpressionNode(scope, property, assignable);
    if (objectType === 'importedProject' && !computed) return typeOfImported(scope, object, property);
    if (isEnumType(objectType)) {
        if (property.type !== 'Identifier') failAt(property, `Invalid enum field type: '${property.type}'`);
        const enumName = getEnumTypeNameFromType(objectType);
        const member = scope.project.findEnum(enumName)?.membersMap.get(property.name);
        if (!member) failAt(property, `Enum member '${property.name}' not found in enum '${enumName}'`);
        return declare(property, 'enum-member', member, objectType);
    }
    if (computed) {
        // An element of `any` is `any` again, whereas `corners[0]` of type `array:struct:Point`
        // becomes `struct:Point`.
        if (objectType === 'any') return 'any';
        if (!isArrayType(objectType)) failAt(object, `Array type expected but found '${objectType}'`);
        return getArrayElementTypeFromType(objectType);
    }
    if (property.type !== 'Identifier') failAt(property, `Invalid field type: '${property.type}'`);
    // Only a plain name can be a namespace. Undefined from the first lookup means that it is none,
    // and the property is then read as a field.
    return (object.type === 'Identifier' && typeOfNamespaceMember(scope, object, property)) || typeOfField(scope, objectType, property);
}

/** A member of an enumeration or a constant: these come before the fields of a variable that has the name of their namespace. */
function typeOfNamespaceMember({ project }: ExpressionScope, object: Identifier, property: Identifier): string | undefined {
    const namedEnum = project.findEnum(object.name);
    const member = namedEnum?.membersMap.get(property.name);
    if (member) {
        declare(object, 'enum', namedEnum, `enum:${object.name}`);
        return declare(property, 'enum-member', member, 'integer');
    }
    // The whole dotted name is the key. An enumeration of the same name rules constants out, even
    // when it has no such member.
    const constant = namedEnum ? undefined : project.constants[`${object.name}.${property.name}`];
    if (!constant) return undefined;
    // Replaces what `resolveIdentifier` wrote for the name when it was looked up alone.
    declare(object, 'builtin-constant-namespace', undefined);
    return declare(property, 'builtin-constant-member', undefined, constant.valueType);
}

/** What is inside a value of type "any" shows only when the flow runs. */
function typeOfField({ project }: ExpressionScope, objectType: string, property: Identifier): string {
    // No declaration is attached, so a search by declaration cannot tie `data.speed` to a variable
    // or field called `speed`.
    if (objectType === 'any') return declare(property, 'member', undefined);
    if (isArrayType(objectType)) return declare(property, 'member', undefined, getArrayElementTypeFromType(objectType));
    const field = project.findFields(objectType)?.get(property.name);
    const hint = objectType === 'json' ? `: JSON.get(…, "${property.name}") reads it` : '';
    if (!field) failAt(property, `Member access ".${property.name}" is not allowed${hint}`);
    return declare(property, 'member', field, project.typeOf(field));
}

/** The import that `lib` or `lib.inner` names. */
export function findImport(scope: ExpressionScope, node: ExpressionNode): NamedImport | undefined {
    if (node.type === 'Identifier') return scope.project.findImport(node.name);
    if (node.type !== 'MemberExpression' || node.computed || node.property.type !== 'Identifier') return undefined;
    // Goes from the left: for `lib.inner` it finds `lib`, then asks that project for `inner`. An
    // import whose project is not there ends the search with undefined.
    return findImport(scope, node.object)?.project?.findImport(node.property.name);
}

function typeOfImported(scope: ExpressionScope, object: ExpressionNode, property: ExpressionNode): string {
    if (property.type !== 'Identifier') return 'any';
    // Without a loaded project both lookups below give undefined, and the property ends as
    // `unknown` with type `any` instead of an error.
    const project = findImport(scope, object)?.project;
    const variable = project?.globalVariables?.get(property.name);
    // The type is asked of the project that holds the expression, not of the imported one.
    if (variable) return declare(property, 'global-variable', variable, scope.project.typeOf(variable));
    const inner = project?.findImport(property.name);
    if (inner) return declare(property, 'imported-project', inner.declaration, 'importedProject');
    return declare(property, 'unknown', undefined);
}
