import { findExpressions } from '../../../flow/common/expression/resolve-names.ts';
import type { FlowProperty } from '../../../project/common/model/class-info.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import { getFunctions, getSystemNames, getVariables, type KnownName } from './known-names.ts';

export interface Completion {
    /** Takes the place of what was typed from `start` on. */
    text: string;
    label: string;
    detail: string | undefined;
    help: string | undefined;
    start: number;
    /** What was typed is whole without it, or is only contained in it: Enter alone doesn't take it. */
    isGuess: boolean;
}

const LIMIT = 50;
const GUESS = 2;

/** A name, or a path of names and indexes, that ends where the caret stands. */
const TYPED = /[A-Za-z_$][\w$]*(?:\s*\[[^\]]*\]|\.[\w$]*)*$/;

/** The names that go on as the text before the caret begins, first the one that is whole. Those that only contain it come last. */
export function completeExpression(object: QelObject, kind: FlowProperty, text: string, caret: number, isAsked: boolean): Completion[] {
    const expression = findExpressions(kind, text).find(({ start, end }) => start <= caret && caret <= end) ?? openExpression(kind, text, caret);
    if (!expression) return [];
    const before = text.slice(expression.start, caret);
    const typed = isInText(before) ? undefined : TYPED.exec(before)?.[0];
    if (typed === undefined && (!isAsked || isInText(before))) return [];
    const wanted = normalize(typed ?? '');
    const start = caret - (typed?.length ?? 0);
    const isTarget = kind === 'assignable';
    const names = [getVariables(object, isTarget), isTarget ? [] : getSystemNames(getProject(object)), isTarget ? [] : getFunctions(getProject(object))];
    const found = names.flat().flatMap(flatten).filter(({ text }) => normalize(text!).includes(wanted));
    const rank = ({ text }: KnownName) => (normalize(text!) === wanted ? 0 : normalize(text!).startsWith(wanted) ? 1 : GUESS);
    const sorted = found.sort((a, b) => rank(a) - rank(b)).slice(0, LIMIT);
    const completions = sorted.map(name => {
        const text = keepIndexes(name.text!, typed ?? '');
        return {
            text,
            label: name.text!.replace(/\(.*/, '()'),
            detail: name.detail,
            help: name.help,
            start,
            isGuess: rank(name) === GUESS || text === typed || typed?.endsWith(']') === true
        };
    });
    return completions.length === 1 && completions[0]!.text === typed ? [] : completions;
}

const flatten = (name: KnownName): KnownName[] => [...(name.text ? [name] : []), ...(name.children ?? []).flatMap(flatten)];

/** "items[2].na" is looked for as "items[].na". */
const normalize = (text: string) => text.toLowerCase().replace(/\s*\[[^\]]*\]/g, '[]');

function keepIndexes(text: string, typed: string): string {
    const indexes = typed.match(/\[[^\]]*\]/g) ?? [];
    return text.replace(/\[\]/g, () => indexes.shift() ?? '[]');
}

/** Behind an odd number of quotation marks. */
const isInText = (before: string) => (before.replace(/\\./g, '').match(/"/g)?.length ?? 0) % 2 === 1;

/** While the closing brace isn't typed yet, everything behind the opening one is the expression. */
function openExpression(kind: FlowProperty, text: string, caret: number): { start: number } | undefined {
    if (kind !== 'template-literal' && kind !== 'scpi-template-literal') return undefined;
    const opening = text.lastIndexOf('{', caret - 1);
    return opening >= 0 && !text.slice(opening, caret).includes('}') ? { start: opening + 1 } : undefined;
}
