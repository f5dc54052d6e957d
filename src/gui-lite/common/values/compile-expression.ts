/*
 * Turns the text of an expression into typed code. The parser makes a tree, the value type pass
 * goes over it, and the compiler then builds the code from the leaves up, so that an operator can
 * choose its type from those of its operands. On the way it puts in the conversions that C needs
 * and turns texts joined with + into one format. What the device has no form for ends in an
 * ExpressionError, so a caller gets either complete code or none.
 */
import { ExpressionError } from '../../../flow/common/expression/expression-error.ts';
import { type CallExpression, chainOf, type ExpressionNode, type Identifier, type Literal, type MemberExpression, type Operation } from '../../../flow/common/expression/expression-node.ts';
import { expressionParser } from '../../../flow/common/expression/expression-parser.ts';
import type { ExpressionScope } from '../../../flow/common/expression/expression-scope.ts';
import { findFunction, findValueTypeInExpressionNode } from '../../../flow/common/expression/value-type-pass.ts';
import { Enum } from '../../../flow/common/variables/enum.ts';
import { type Code, isFraction, isWhole, type LiteVariable, widerType } from './code.ts';
import { joinTexts, toCondition, toNumber, toText } from './convert-code.ts';
import { formatValues } from './read-format.ts';

/** Knows the variables of a project by the objects that declare them. */
export type FindVariable = (declaration: object) => LiteVariable | undefined;

/**
 * The largest whole number that 32 bits with a sign can hold.
 */
const MAX_INTEGER = 0x7fffffff;

/**
 * Typed as `never`, so that `return fail(...)` fits where code is expected.
 */
const fail = (message: string): never => {
    throw new ExpressionError(message);
};

/** The code of an expression. Throws an error that says what the device has no form for. */
export function compileExpression(scope: ExpressionScope, findVariable: FindVariable, text: string): Code {
    if (!text.trim()) fail('Empty expression');
    const root = expressionParser.parse(text);
    // Nothing arrives at components here: the names of their inputs are those of other things, if any.
    const liteScope: ExpressionScope = { project: scope.project, localVariables: scope.localVariables, inputs: [], outputs: [] };
    // Has to come before the compiler, which reads `declaration` and `valueType` from the nodes.
    // Both get the same scope, so that they agree on what a name means.
    findValueTypeInExpressionNode(liteScope, root);
    return new Compiler(liteScope, findVariable).compile(root);
}

class Compiler {
    constructor(
        private readonly scope: ExpressionScope,
        private readonly findVariable: FindVariable
    ) {}

    compile(node: ExpressionNode): Code {
        switch (node.type) {
            case 'Literal':
                return compileLiteral(node);
            case 'Identifier':
                return this.compileName(node);
            case 'BinaryExpression':
            case 'LogicalExpression':
                return this.compileChain(node);
            case 'UnaryExpression':
                return compileUnary(node.operator, this.compile(node.argument));
            case 'ConditionalExpression':
                return compileConditional(this.compile(node.test), this.compile(node.consequent), this.compile(node.alternate));
            case 'CallExpression':
                return this.compileCall(node);
            case 'MemberExpression':
                return this.compileMember(node);
            default:
                return noForm(node);
        }
    }

    /**
     * Goes through a chain of operators in a loop instead of by recursion into the left sides, so
     * a long sum doesn't nest calls. For a - b - c the links are a - b and then - c; each takes
     * the code made so far as its left side, which gives (a - b) - c.
     */
    private compileChain(node: Operation): Code {
        const [first, ...others] = chainOf(node);
        const compileLink = (left: Code, link: Operation) => compileBinary(link.operator, left, this.compile(link.right));
        return others.reduce(compileLink, compileLink(this.compile(first!.left), first!));
    }

    /**
     * Looks for the object that declares the variable, not for its name, so variables of the same
     * name in two flows are kept apart. The name serves the message only.
     */
    private compileName({ name, declaration }: Identifier): Code {
        const variable = declaration && this.findVariable(declaration);
        if (!variable) return fail(`identifier '${name}' is neither local or global variable`);
        return { kind: 'variable', type: variable.type, variable };
    }

    private compileCall(node: CallExpression): Code {
        const { name } = findFunction(this.scope, node);
        // Compiled before the function's name is checked, so an error inside an argument is
        // reported first.
        const values = node.arguments.map(argument => this.compile(argument));
        if (name !== 'String.format') return fail(`The device has no function ${name}`);
        const [format, ...others] = values;
        // The format has to be known while compiling. Literals joined with + pass too, because
        // joinTexts has already made one literal of them.
        if (format?.kind !== 'literal' || typeof format.value !== 'string') return fail('The first value of String.format must be a text in quotes');
        return formatValues(format.value, others);
    }

    private compileMember(node: MemberExpression): Code {
        const { object, property, computed } = node;
        if (object.type !== 'Identifier' || property.type !== 'Identifier' || computed) return noForm(node);
        const namedEnum = this.scope.project.findEnum(object.name);
        const member = namedEnum?.membersMap.get(property.name);
        // A member `RED` of `Color` gets the type `enum:Color` and the name `Color_RED`. Members
        // of enumerations that are no Enum become plain integers below.
        if (member && namedEnum instanceof Enum) return { kind: 'member', type: `enum:${object.name}`, name: `${object.name}_${member.name}`, value: member.value };
        if (member) return { kind: 'literal', type: 'integer', value: member.value };
        // Constants are looked up by their full name with the dot, and only if no member of an
        // enumeration has been found.
        const constant = this.scope.project.constants[`${object.name}.${property.name}`];
        if (!constant || constant.isOfHost || constant.value === Infinity) return noForm(node);
        // A number is a double here, while a literal with a fraction is a float: calculating with
        // a constant makes the result a double.
        return { kind: 'literal', type: typeof constant.value === 'string' ? 'string' : 'double', value: constant.value };
    }
}

/**
 * Cuts the node's own piece out of the whole source, so the message shows just the part that can't
 * be compiled.
 */
const noForm = ({ location: { source, start, end } }: ExpressionNode): never => fail(`The device has no form for ${source.slice(start.offset, end.offset)}`);

function compileLiteral({ value, valueType }: Literal): Code {
    if (value === null) return fail('The device has no form for null');
    if (typeof value !== 'number') return { kind: 'literal', type: typeof value as 'string' | 'boolean', value };
    if (valueType === 'integer' && value > MAX_INTEGER) fail(`${value} is too large for a whole number`);
    // The value type decides, not the value: a 2.0 that isn't marked as an integer stays a float,
    // and dividing it keeps the fraction.
    return { kind: 'literal', type: valueType === 'integer' ? 'integer' : 'float', value };
}

/**
 * Only "!" accepts a text, as a condition. The result of the others is an integer for any whole
 * type, as in C: -true is -1.
 */
function compileUnary(operator: string, operand: Code): Code {
    if (operator === '!') return { kind: 'unary', type: 'boolean', operator, operand: toCondition(operand) };
    if (operand.type === 'string' || (operator === '~' && isFraction(operand.type))) return fail(`"${operator}" needs a number`);
    return { kind: 'unary', type: isWhole(operand.type) ? 'integer' : operand.type, operator, operand: toNumber(operand) };
}

/** What an operator makes of two values. */
export function compileBinary(operator: string, left: Code, right: Code): Code {
    // Comes before the checks for texts, since both sides may be texts here: one counts as true if
    // it isn't empty.
    if (operator === '&&' || operator === '||') return { kind: 'binary', type: 'boolean', operator, left: toCondition(left), right: toCondition(right) };
    const texts = [left, right].filter(({ type }) => type === 'string').length;
    // One sign with or without "=", so the shifts "<<" and ">>" don't count as comparisons.
    const isComparison = /^[<>=!]=?$/.test(operator);
    // One text is enough: a whole variable n + " V" becomes the format "%d V" with n as its value.
    if (texts > 0 && operator === '+') return joinTexts(left, right);
    if (texts === 2 && isComparison) return { kind: 'compare-texts', type: 'boolean', operator, left, right };
    if (texts > 0) return fail(`"${operator}" needs two numbers${isComparison ? ' or two texts' : ''}`);
    // Two values of the same type can be tested for equality as they are. For "<" and the like, a
    // variable of an enumeration must become an integer first, as it has no sign in C.
    const isSameKind = left.type === right.type && /^[!=]=$/.test(operator);
    const [a, b] = isSameKind ? [left, right] : [toNumber(left), toNumber(right)];
    if (isComparison) return { kind: 'binary', type: 'boolean', operator, left: a, right: b };
    const type = widerType(left.type, right.type);
    // One fraction makes the whole calculation one, so "%", shifts and bit operators need whole
    // numbers on both sides.
    if (isFraction(type) && !/^[-+*/]$/.test(operator)) return fail(`"${operator}" needs whole numbers`);
    return { kind: 'binary', type, operator, left: a, right: b };
}

/**
 * Both branches must end with one type. A text on either side makes both texts, equal types stay,
 * so an enumeration is kept, and otherwise the wider one wins: 1 and 2.5 give a float.
 */
function compileConditional(test: Code, yes: Code, no: Code): Code {
    const condition = toCondition(test);
    if (yes.type === 'string' || no.type === 'string') return { kind: 'conditional', type: 'string', test: condition, yes: toText(yes), no: toText(no) };
    if (yes.type === no.type) return { kind: 'conditional', type: yes.type, test: condition, yes, no };
    return { kind: 'conditional', type: widerType(yes.type, no.type), test: condition, yes: toNumber(yes), no: toNumber(no) };
}
