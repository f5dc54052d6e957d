/*
 * Turns the text of character ranges into records and reduces ranges and single symbols to what a
 * font needs once. getEncodings splits the text at commas and has readRange read each piece; one
 * bad piece spoils the whole text. removeDuplicates then merges the ranges first, because the
 * symbols are tested against the merged result.
 */
import { VALIDATION_MESSAGE_REQUIRED, type Values } from '../../../../base/common/validators.ts';
import { type EncodingRange, isEncodingInAnyGroup, LAST_CODE } from '../encodings.ts';

/* Which characters a font for LVGL has: "32-127,160,0x410-0x44F=>65" and single characters beside these ranges. */

const MAPPED = '=>';

/** Decimal, or hexadecimal after "0x"; what stands behind the digits doesn't count. */
function readCode(text: string): number | undefined {
    // NaN fails the comparison below too, so an empty text and a negative number both give
    // undefined.
    const code = parseInt(text);
    return code >= 0 ? code : undefined;
}

function readRange(item: string): EncodingRange | undefined {
    const [codes = '', target, ...rest] = item.split(MAPPED);
    const mapped = target === undefined || rest.length > 0 ? undefined : readCode(target);
    if (target !== undefined && rest.length === 0 && mapped === undefined) return undefined;
    const ends = codes.split('-').map(readCode);
    // For '160' the end is the start. The default also hides an unreadable end, as in '5-x', hence
    // the search in ends below.
    const [from, to = from] = ends;
    if (ends.length > 2 || ends.includes(undefined) || to! < from! || to! > LAST_CODE) return undefined;
    return { from: from!, to: to!, ...(mapped !== undefined && { mapped_from: mapped }) };
}

/** Nothing for a text that can't be read. */
export function getEncodings(text: string): EncodingRange[] | undefined {
    if (!text.trim()) return [];
    const ranges = text.trim().split(',').map(readRange);
    return ranges.includes(undefined) ? undefined : (ranges as EncodingRange[]);
}

export interface LvglCharacters {
    encodings: EncodingRange[];
    symbols: string;
}

/** Joins ranges that overlap, and leaves out characters that are there already. */
export function removeDuplicates(ranges: readonly EncodingRange[], symbols: string): LvglCharacters {
    const encodings: EncodingRange[] = [];
    for (const range of ranges.toSorted((a, b) => a.from - b.from)) {
        const last = encodings.at(-1);
        // Sorting by start makes the last range the only one to compare with. It is a copy, so
        // extending it leaves the caller's records alone.
        if (last && range.from <= last.to) last.to = Math.max(last.to, range.to);
        else encodings.push({ ...range });
    }
    const isNew = (character: string) => !isEncodingInAnyGroup(character.codePointAt(0)!, encodings);
    // A Set goes through the text by code point, which keeps an emoji whole, and holds characters
    // in first-seen order.
    return { encodings, symbols: [...new Set(symbols)].filter(isNew).join('') };
}

export const getLvglEncodingsAndSymbols = (ranges: string | undefined, symbols: string | undefined): LvglCharacters =>
    removeDuplicates(getEncodings(ranges ?? '') ?? [], symbols ?? '');

// Validators of dialogs

export function validateRanges(values: Values, name: string): string | null {
    const text: string | undefined = values[name];
    if (text === undefined || text === null) return VALIDATION_MESSAGE_REQUIRED;
    // Blank text passes, since an empty list is truthy; only undefined fails.
    return getEncodings(text) ? null : 'Invalid range';
}

export const requiredRangesOrSymbols = ({ ranges, symbols }: Values): string | null => (ranges || symbols ? null : 'Either ranges or symbols are required');
