import type { QelObject } from '../../../project/common/model/qel-object.ts';
import type { Project } from '../../../project/common/project/project.ts';
import { evaluateTarget, nowhere } from './assignable-value.ts';
import { buildExpressionNode, buildTargetNode, fitsInteger } from './compiler.ts';
import { Evaluation, type FlowValues, type VariableValues } from './evaluator.ts';
import { ExpressionError, ExpressionSyntaxError } from './expression-error.ts';
import type { ExpressionNode } from './expression-node.ts';
import { expressionParser } from './expression-parser.ts';
import type { ExpressionScope } from './expression-scope.ts';
import { type ExpressionAssets, makeEndInstruction, makeEndInstructionWithType, makePushConstantInstruction } from './instructions.ts';
import { checkNode, checkTarget, findWarnings } from './node-checks.ts';
import { getExpressionScope } from './object-scope.ts';
import { prepareExpression } from './prepared-expression.ts';
import { templateLiteralToExpression, templateLiteralToExpressions } from './template-literal.ts';
import { declareFields, findValueTypeInExpressionNode } from './value-type-pass.ts';

/*
 * The expression language as the rest of the editor uses it. Every operation throws an error whose message is meant for the user;
 * callers tie it to the property concerned. A component is the object that holds the expression: a component of a flow, or
 * something inside one.
 */

/** An expression as properties hold it: mostly a text. Files may also hold a plain number or `true`. */
export type Expression = string | number | boolean | null | undefined;

/** Where a running flow finds its values. */
export interface ExpressionContext {
    dataContext: VariableValues;
    flowState?: FlowValues;
    projectStore: { project?: Project };
}

const isAbsent = (expression: Expression): boolean =>
    expression === undefined || expression === null || (typeof expression === 'string' && expression.trim() === '');

function withSyntaxMessage<T>(read: () => T): T {
    try {
        return read();
    } catch (error) {
        if (!(error instanceof ExpressionSyntaxError)) throw error;
        throw new ExpressionError(`Expression error: ${error.message}`, error.start, error.end);
    }
}

/** The tree of a text in a property of the component, with the types that its nodes have there. */
const parseAt = (component: QelObject, expression: Expression, assignable = false) =>
    parseIn(getExpressionScope(component), expression, assignable);

function parseIn(scope: ExpressionScope, expression: Expression, assignable: boolean) {
    const root = withSyntaxMessage(() => expressionParser.parse(String(expression ?? '')));
    return { root, scope, valueType: findValueTypeInExpressionNode(scope, root, assignable) };
}

/** Hears of what is allowed, but surely not meant. */
export type OnWarning = (warning: ExpressionError) => void;

/** With the type that the value will have, if that is declared. */
export function checkExpression(component: QelObject, expression: Expression, onWarning?: OnWarning, type?: string): void {
    if (typeof expression === 'number') return;
    if (isAbsent(expression)) throw new ExpressionError('Empty expression');
    const { root, scope } = parseAt(component, expression);
    if (type) declareFields(scope, type, root);
    checkNode(scope, root);
    if (onWarning) for (const warning of findWarnings(root)) onWarning(warning);
}

export function checkAssignableExpression(component: QelObject, expression: Expression, onWarning?: OnWarning): void {
    if (typeof expression === 'number') return;
    if (isAbsent(expression)) throw new ExpressionError('empty expression');
    const { root, scope } = parseAt(component, expression, true);
    checkTarget(scope, root);
    if (onWarning) for (const warning of findWarnings(root)) onWarning(warning);
}

export function checkTemplateLiteralExpression(component: QelObject, text: string | null | undefined, onWarning?: OnWarning): void {
    if (isAbsent(text)) return;
    const template = text!;
    const scope = getExpressionScope(component);
    withSyntaxMessage(() => {
        // One by one, so that an error names the place in the text as the user sees it.
        for (const { start, end } of templateLiteralToExpressions(template)) checkTemplatePart(scope, template, start + 1, end - 1, onWarning);
        // Hundreds of parts, each right by itself, can be too much for one expression.
        expressionParser.parse(templateLiteralToExpression(template));
    });
}

function checkTemplatePart(scope: ExpressionScope, template: string, start: number, end: number, onWarning?: OnWarning): void {
    try {
        const root = expressionParser.parse(template.slice(start, end));
        findValueTypeInExpressionNode(scope, root, true);
        checkNode(scope, root);
        if (onWarning) for (const warning of findWarnings(root)) onWarning(warning.within(template, start));
    } catch (error) {
        throw error instanceof ExpressionError ? error.within(template, start) : error;
    }
}

interface WordWriter {
    writeUint16NonAligned(word: number): void;
}

/** Compiles to the words of the flow engine, writes them if there is a writer, and answers them. */
export function buildExpression(
    assets: ExpressionAssets,
    writer: WordWriter | undefined,
    component: QelObject,
    expression: Expression
): number[] {
    return write(writer, compileExpression(assets, getExpressionScope(component), expression));
}

/** The words of an expression. A build that compiles many for one component gives them the same scope. */
export function compileExpression(assets: ExpressionAssets, scope: ExpressionScope, expression: Expression): number[] {
    if (typeof expression === 'number')
        return [makePushConstantInstruction(assets, expression, fitsInteger(expression) ? 'integer' : 'double'), makeEndInstruction()];
    if (isAbsent(expression)) return [makePushConstantInstruction(assets, undefined, 'undefined'), makeEndInstruction()];
    const { root } = parseIn(scope, expression, false);
    const words = buildExpressionNode(assets, scope, root);
    words.push(makeEndInstruction());
    return words;
}

/** @contract */
export function buildAssignableExpression(
    assets: ExpressionAssets,
    writer: WordWriter | undefined,
    component: QelObject,
    expression: string
): number[] {
    return write(writer, compileTarget(assets, getExpressionScope(component), expression));
}

/** The words of a place to assign to. */
export function compileTarget(assets: ExpressionAssets, scope: ExpressionScope, expression: Expression): number[] {
    const { root, valueType } = parseIn(scope, expression, true);
    if (!isAssignable(root)) throw new ExpressionError('Expression is not assignable');
    return [...buildTargetNode(assets, scope, root), ...makeEndInstructionWithType(assets, scope.project.toMainType(valueType))];
}

/** The declared type of the place that an expression names; nothing for one that is computed. */
export function findPlaceType(scope: ExpressionScope, expression: Expression, isTarget: boolean): string | undefined {
    if (typeof expression !== 'string' || isAbsent(expression)) return undefined;
    const { root, valueType } = parseIn(scope, expression, isTarget);
    return isAssignable(root) ? valueType : undefined;
}

function isAssignable(node: ExpressionNode): boolean {
    if (node.type === 'ConditionalExpression') return isAssignable(node.consequent) && isAssignable(node.alternate);
    return node.type === 'Identifier' || node.type === 'MemberExpression';
}

function write(writer: WordWriter | undefined, words: number[]): number[] {
    if (writer) for (const word of words) writer.writeUint16NonAligned(word);
    return words;
}

/** The type of what an expression gives; nothing for one that has mistakes. */
export function findExpressionType(component: QelObject, expression: string): string | undefined {
    try {
        return prepareExpression(expression).findValueType(getExpressionScope(component));
    } catch {
        return undefined;
    }
}

/** The value of an expression without variables, such as a default value, and its type. */
export function evalConstantExpression(project: Project, expression: Expression): { value: unknown; valueType: string } {
    if (expression === undefined || expression === null) return { value: undefined, valueType: 'undefined' };
    if (typeof expression === 'number') return { value: expression, valueType: 'double' };
    const prepared = prepareExpression(String(expression));
    const scope = getExpressionScope(project);
    const valueType = prepared.findValueType(scope);
    return { value: prepared.evaluate(new Evaluation(scope)), valueType };
}

/** The value of an expression in a running flow, or in the editor, whose variables have their default values. */
export function evalExpression(context: ExpressionContext, component: QelObject | undefined, expression: Expression): unknown {
    if (typeof expression !== 'string') return expression ?? undefined;
    const prepared = withSyntaxMessage(() => prepareExpression(expression));
    const owner = component ?? context.projectStore.project!;
    const scope = getExpressionScope(owner);
    prepared.checkTypesOnce(owner, scope);
    return prepared.evaluate(new Evaluation(scope, context.dataContext, context.flowState));
}

export function evalExpressionGetValueType(
    context: ExpressionContext,
    component: QelObject,
    expression: Expression
): { value: unknown; valueType: string | undefined } {
    if (expression === undefined || expression === null) return { value: undefined, valueType: undefined };
    const prepared = withSyntaxMessage(() => prepareExpression(String(expression)));
    const scope = getExpressionScope(component);
    const valueType = prepared.findValueType(scope);
    return { value: prepared.evaluate(new Evaluation(scope, context.dataContext, context.flowState)), valueType };
}

/** The place that an assignment writes to, or the plain value of a literal. @contract */
export function evalAssignableExpression(context: ExpressionContext, component: QelObject, expression: Expression): unknown {
    if (typeof expression !== 'string') return nowhere();
    const { root, scope } = parseAt(component, expression);
    return evaluateTarget(new Evaluation(scope, context.dataContext, context.flowState), root) ?? nowhere();
}
