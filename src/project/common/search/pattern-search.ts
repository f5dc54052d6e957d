import type { QelNode } from '../model/object-tree.ts';
import { isPropertyHidden } from '../model/property-flags.ts';
import type { QelValueObject, TextRange } from '../model/value-object.ts';
import { type PropertyValue, searchValues } from './visit-values.ts';

export interface PatternParameters {
    pattern: string;
    matchCase: boolean;
    matchWholeWord: boolean;
    /** Absent when nothing is to be replaced. */
    replace?: string;
}

const MAX_OCCURRENCES = 1000;

/** The values that contain the pattern, with points at which the search can pause. */
export function searchForPattern(root: QelNode, parameters: PatternParameters): Generator<QelValueObject | undefined> {
    const expression = toRegExp(parameters);
    return searchValues(root, found => expression.test(String(found.value)) && isCandidate(found, parameters.replace));
}

/** Where the pattern stands in the text, from left to right; at most 1000 places. */
export function findAllOccurrences(text: string, pattern: string, matchCase: boolean, matchWholeWord: boolean): TextRange[] {
    if (!pattern) return [];
    const ranges: TextRange[] = [];
    for (const { index, 0: match } of text.matchAll(toRegExp({ pattern, matchCase, matchWholeWord }, 'g'))) {
        ranges.push({ start: index, end: index + match.length });
        if (ranges.length === MAX_OCCURRENCES) break;
    }
    return ranges;
}

/** What a value becomes when the pattern in it is replaced; nothing when a number would be none any more. */
export function replacePattern(value: unknown, parameters: PatternParameters): string | number | undefined {
    const { replace = '' } = parameters;
    const text = String(value).replace(toRegExp(parameters, 'g'), () => replace);
    if (typeof value !== 'number') return text;
    const number = Number.parseFloat(text);
    return Number.isNaN(number) ? undefined : number;
}

/** Replacing needs a property that the user may change, and a text or a number that stays one. */
function isCandidate({ object, propertyInfo, value }: PropertyValue, replace: string | undefined): boolean {
    const isReplacing = replace !== undefined;
    if (propertyInfo.readOnlyInPropertyGrid || isPropertyHidden(object, propertyInfo)) return !isReplacing;
    return typeof value === 'string' || (typeof value === 'number' && (!isReplacing || !Number.isNaN(Number.parseFloat(replace))));
}

function toRegExp({ pattern, matchCase, matchWholeWord }: PatternParameters, flags = ''): RegExp {
    const literal = pattern.replace(/[\\^$.*+?()[\]{}|]/g, '\\$&');
    return new RegExp(matchWholeWord ? `\\b${literal}\\b` : literal, matchCase ? flags : `${flags}i`);
}
