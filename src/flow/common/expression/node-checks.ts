/*
 * Checks expression trees whose nodes already carry the value types and identifier types of the
 * type pass. checkNode walks an expression that is read, checkTarget one that names a place to
 * store into; a target hands its conditions and computed keys back to checkNode. Both stop at the
 * first error by throwing, mostly through failAt, which is given the node at fault. findWarnings
 * is separate: it yields its findings instead of throwing, so a caller gets them all.
 */
import { getEnumTypeNameFromType, isArrayType, isEnumType } from '../types/value-type-names.ts';
import { ExpressionError } from './expression-error.ts';
import { type CallExpression, chainOf, type ExpressionNode, type Identifier, type MemberExpression, visitExpressionNodes } from './expression-node.ts';
import { findByName, type ExpressionScope } from './expression-scope.ts';
import { unaryOperators } from './operators.ts';
import { checkArity, failAt, findFunction, findImport, findOperator, SYSTEM_VARIABLE_TYPES } from './value-type-pass.ts';

/** Checks an ordinary expression after the type pass. Throws at the first thing that is wrong. */
export function checkNode(scope: ExpressionScope, node: ExpressionNode): void {
    // Returning without a result means that the node passed. A new node type needs a case here, or
    // it ends in the error at the bottom.
    switch (node.type) {
        case 'Literal':
            return;
        case 'TextResource':
            if (!scope.project.hasTextResource(node.value)) failAt(node, `text resource ID '${node.value}' not found`);
            return;
        case 'JSONLiteral':
            if (!scope.project.traits.isDashboard) failAt(node, 'JSON literal not supported');
            // Parsed only so that malformed JSON throws; the result is dropped.
            JSON.parse(node.value);
            return;
        case 'Identifier':
            return checkIdentifier(scope, node);
        case 'BinaryExpression':
        case 'LogicalExpression': {
            // A row of operators is checked in a loop instead of by recursion into the left side,
            // so its length adds no call depth. For a + b + c, the first link's left is a, and the
            // right sides are b and c.
            const chain = chainOf(node);
            checkNode(scope, chain[0]!.left);
            for (const link of chain) {
                // The operator found is not used here; the call stands for its check, made before
                // the operand to the right is looked at.
                findOperator(link);
                checkNode(scope, link.right);
            }
            return;
        }
        case 'UnaryExpression':
            if (!unaryOperators[node.operator]) failAt(node, `Unknown unary operator '${node.operator}'`);
            return checkNode(scope, node.argument);
        case 'ConditionalExpression':
            checkNode(scope, node.test);
            checkNode(scope, node.consequent);
            return checkNode(scope, node.alternate);
        case 'CallExpression':
            return checkCall(scope, node);
        case 'MemberExpression':
            return checkMember(scope, node);
        case 'ArrayExpression':
            for (const element of node.elements) checkNode(scope, element);
            return;
        case 'ObjectExpression':
            for (const { value } of node.properties) checkNode(scope, value);
            return;
        default:
            failAt(node, `Unknown expression node "${(node as ExpressionNode).type}"`);
    }
}

function checkIdentifier({ project, inputs, localVariables }: ExpressionScope, node: Identifier): void {
    const { name } = node;
    // One match in any of these places is enough. Outputs are not among them, so an expression
    // that is read can't name one, while checkTarget accepts them.
    const isKnown =
        findByName(inputs, name) ??
        localVariables.find(name) ??
        project.findGlobalVariable(name) ??
        SYSTEM_VARIABLE_TYPES.get(name);
    if (!isKnown) failAt(node, `identifier '${name}' is neither input or local or global variable`);
}

function checkCall(scope: ExpressionScope, node: CallExpression): void {
    const { name } = findFunction(scope, node);
    // Has to come before the arguments are used: the code below takes the first and second as
    // present.
    checkArity(name, node);
    const [first] = node.arguments;
    // This check adds to the general one: the loop below still visits the arguments, and with them
    // the expressions inside the object's fields.
    if (name === 'Flow.makeValue') checkStructureValue(scope, node);
    if (name === 'Flow.translate') {
        // The id must be a literal, since it is looked up now and not when the expression runs.
        // Nothing remains to check in it afterwards, hence the early return.
        if (first!.type !== 'Literal' || typeof first.value !== 'string') failAt(first!, 'invalid text resource ID');
        if (!scope.project.hasTextResource(first.value)) failAt(first, `text resource ID '${first.value}' not found`);
        return;
    }
    for (const argument of node.arguments) checkNode(scope, argument);
}

/** The second argument of `Flow.makeValue` must give fields that the structure has, of their types. */
function checkStructureValue(scope: ExpressionScope, node: CallExpression): void {
    // The type pass has set the call's value type to that of the structure to make, which is how
    // its fields are found.
    const type = node.valueType!;
    const value = node.arguments[1]!;
    const fields = scope.project.findFields(type);
    if (!fields) failAt(node, `Invalid type '${type}'`);
    if (value.type !== 'ObjectExpression') failAt(value, 'Invalid value: invalid value parameter of Flow.MakeValue');
    // Goes through the fields that are given; one that the structure has but the value leaves out
    // is not reported.
    for (const { key, value: fieldValue } of value.properties) {
        if (key.type !== 'Identifier') failAt(key, 'Invalid value: field name is not a literal');
        const field = fields.get(key.name);
        if (!field) failAt(key, `Invalid value: unknown field '${key.name}'`);
        const valueType = fieldValue.valueType!;
        const type = scope.project.typeOf(field);
        const openType = isArrayType(type) ? 'array:any' : 'any';
        // Types must be equal unless one side is open; numbers are not widened. For a field of
        // type array:integer, a value of type array:any passes and array:string fails. An integer
        // for a double field fails as well.
        if (valueType !== type && valueType !== openType && type !== openType)
            failAt(fieldValue, `Invalid value: ${valueType} => field '${key.name}' should be of type '${type}'`);
    }
}

function checkMember(scope: ExpressionScope, { object, property, computed }: MemberExpression): void {
    if (property.type === 'Identifier') {
        // These three cases come before checkNode(scope, object), because the object here can be a
        // name that stands for no value, such as an enumeration or an import. checkIdentifier
        // would reject it as unknown.
        if (isEnumType(object.valueType)) return checkEnumMember(scope, object, property);
        if (property.identifierType === 'builtin-constant-member') return;
        if (object.valueType === 'importedProject') return checkImported(scope, object, property);
    }
    checkNode(scope, object);
    // Only a key in brackets is an expression of its own. A name after a dot is not looked up as a
    // variable.
    if (computed) checkNode(scope, property);
}

/** Only the enumeration itself has members, no value of its type. */
function checkEnumMember({ project }: ExpressionScope, object: ExpressionNode, property: Identifier): void {
    // Only a plain name can refer to the enumeration, so any other object of an enum type leaves
    // this undefined and fails.
    const namedEnum = object.type === 'Identifier' ? project.findEnum(object.name) : undefined;
    if (!namedEnum) failAt(object, `Unknown enumeration type ${object.valueType}`);
    if (!namedEnum.membersMap.has(property.name)) failMissingMember(property, property.name, getEnumTypeNameFromType(object.valueType!));
}

export function failMissingMember(node: ExpressionNode, member: string, enumName: string): never {
    failAt(node, `Member '${member}' does not exist in enum '${enumName}'`);
}

function checkImported(scope: ExpressionScope, object: ExpressionNode, property: Identifier): void {
    // The type pass marks a variable that it found in the import, so everything after this line
    // ends in an error. The steps below only pick the message that fits: no such import, an import
    // without variables, or an unknown variable.
    if (property.identifierType === 'global-variable') return;
    // The import's name is cut from the source, so messages show it just as it was written.
    const name = object.location.source.slice(object.location.start.offset, object.location.end.offset);
    const project = findImport(scope, object)?.project;
    if (!project) failAt(object, `Unknown import '${name}'`);
    if (!project.globalVariables) failAt(object, `Import '${name}' does not have any variables`);
    failAt(property, `Unknown variable '${property.name}' in import '${name}'`);
}

/** What a typed expression may hold, but what never gives a value. */
export function* findWarnings(root: ExpressionNode): Generator<ExpressionError> {
    for (const node of visitExpressionNodes(root)) {
        if (node.type === 'Literal' && typeof node.value === 'string' && node.value.includes('\0'))
            yield new ExpressionError(
                'A text ends at its first character 0: put such texts together with String.fromCodePoint(0)',
                node.location.start.offset,
                node.location.end.offset
            );
        if (node.type === 'ObjectExpression')
            for (const { key } of node.properties)
                if (key.type === 'Identifier' && key.identifierType === 'unknown')
                    yield new ExpressionError(`The structure has no field "${key.name}"`, key.location.start.offset, key.location.end.offset);
        // Skips everything but a dotted name on an array. Warnings for other nodes must stand
        // before this line, or the continue passes them by.
        if (node.type !== 'MemberExpression' || node.computed || !isArrayType(node.object.valueType)) continue;
        const { source, start, end } = node.object.location;
        const array = source.slice(start.offset, end.offset);
        const name = (node.property as Identifier).name;
        // The advice is built from the source text of the array: points.length leads to
        // Array.length(points), and points.x to points[0].x.
        const advice = name === 'length' ? `Array.length(${array})` : `${array}[0].${name}`;
        yield new ExpressionError(`An array has no ".${name}": write ${advice}`, node.property.location.start.offset, node.property.location.end.offset);
    }
}

/** Checks an expression that names a place to store a value in. */
export function checkTarget(scope: ExpressionScope, node: ExpressionNode): void {
    switch (node.type) {
        case 'Literal':
            return;
        case 'Identifier': {
            const { inputs, outputs, localVariables, project } = scope;
            const { name } = node;
            // Unlike checkIdentifier, this takes outputs and leaves out the system variables, so
            // those can't be assigned to.
            const isKnown =
                findByName(inputs, name) ??
                findByName(outputs, name) ??
                localVariables.find(name) ??
                project.findGlobalVariable(name);
            if (!isKnown) failAt(node, `identifier '${name}' is neither output or local or global variable`);
            return;
        }
        case 'ConditionalExpression':
            // The condition is only read, so it follows the rules of ordinary expressions. Both
            // branches must be targets, as either can be the place that is stored into.
            checkNode(scope, node.test);
            checkTarget(scope, node.consequent);
            return checkTarget(scope, node.alternate);
        case 'MemberExpression':
            // Comes before the recursion, which would look for the import's name among the
            // variables and fail.
            if (node.object.valueType === 'importedProject' && node.property.type === 'Identifier')
                return checkImported(scope, node.object, node.property);
            // Follows the object down to the name at its root. For list[i].name, the recursion
            // reaches list as a target, while i is checked as an ordinary expression.
            checkTarget(scope, node.object);
            if (isEnumType(node.object.valueType)) failAt(node.object, `Unknown enumeration type ${node.object.valueType}`);
            if (node.computed) checkNode(scope, node.property);
            return;
        default:
            failAt(node, `Invalid expression node "${node.type}"`);
    }
}
