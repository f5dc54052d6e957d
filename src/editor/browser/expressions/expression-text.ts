import { ExpressionError } from '../../../flow/common/expression/expression-error.ts';
import { ExpressionScanner } from '../../../flow/common/expression/expression-scanner.ts';
import {
    checkAssignableExpression,
    checkExpression,
    checkTemplateLiteralExpression,
    evalConstantExpression
} from '../../../flow/common/expression/expression.ts';
import { findExpressions } from '../../../flow/common/expression/resolve-names.ts';
import type { FlowProperty, PropertyInfo } from '../../../project/common/model/class-info.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';

/** Pieces of a text, one after the other, each with the classes of its style. */
export interface TextPiece {
    text: string;
    className?: string | undefined;
}

interface Mark {
    start: number;
    end: number;
    className: string;
}

/** What is wrong with the expressions in a text. Without places all of it is. */
export function findExpressionError(object: QelObject, kind: FlowProperty, { expressionIsConstant }: PropertyInfo, text: string): ExpressionError | undefined {
    if (!text.trim()) return undefined;
    try {
        if (kind === 'template-literal') checkTemplateLiteralExpression(object, text);
        else if (kind === 'assignable') checkAssignableExpression(object, text);
        else if (expressionIsConstant) evalConstantExpression(getProject(object), text);
        else if (kind === 'input') checkExpression(object, text);
    } catch (error) {
        return error instanceof ExpressionError ? error : new ExpressionError((error as Error).message);
    }
    return undefined;
}

/** The text with its colours, and with a line under the place that is wrong. */
export function colorExpression(kind: FlowProperty, text: string, error: ExpressionError | undefined): TextPiece[] {
    const marks = findExpressions(kind, text).flatMap(({ start, end }) => scan(text.slice(start, end), start));
    if (error?.start === undefined) return cut(text, marks);
    // At the end of the text there is nothing to underline but what stands before.
    const start = Math.min(error.start, Math.max(text.length - 1, 0));
    return cut(text, marks, { start, end: Math.max(error.end ?? 0, start + 1), className: 'expression-wrong' });
}

function scan(source: string, offset: number): Mark[] {
    const marks: Mark[] = [];
    try {
        for (const scanner = new ExpressionScanner(source); scanner.kind !== 'end'; scanner.next()) {
            const { kind, start, end } = scanner;
            const isCall = kind === 'name' && /^\s*(\.\s*\w+\s*)*\(/.test(source.slice(end));
            marks.push({ start: start + offset, end: end + offset, className: `expression-${isCall ? 'function' : kind}` });
        }
    } catch {
        // What follows a sign that can't be read stays without colours until it can be.
    }
    return marks;
}

function cut(text: string, marks: readonly Mark[], error?: Mark): TextPiece[] {
    const places = new Set([0, text.length, ...marks.flatMap(({ start, end }) => [start, end]), ...(error ? [error.start, error.end] : [])]);
    const sorted = [...places].filter(place => place <= text.length).sort((a, b) => a - b);
    let next = 0;
    return sorted.slice(0, -1).map((start, index) => {
        while (marks[next] && marks[next]!.end <= start) next++;
        const mark = marks[next];
        const classes = [mark && mark.start <= start && mark.className, error && error.start <= start && start < error.end && error.className];
        return { text: text.slice(start, sorted[index + 1]), className: classes.filter(Boolean).join(' ') || undefined };
    });
}
