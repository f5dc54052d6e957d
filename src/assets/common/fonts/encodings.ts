import { validators } from '../../../base/common/validators.ts';

/* The codes of characters, alone and in ranges. */

export interface EncodingRange {
    from: number;
    to: number;
    /** The code at which the range begins in the font that is made. */
    mapped_from?: number;
}

/** The last one that a character can have. */
export const LAST_CODE = 0x10ffff;
export const codeValidators = [validators.required, validators.rangeInclusive(0, LAST_CODE)];

/** Every run of codes that follow one another is a range. */
export function getEncodingRangesFromEncodingsSet(codes: Iterable<number>): EncodingRange[] {
    const ranges: EncodingRange[] = [];
    for (const code of [...new Set(codes)].sort((a, b) => a - b)) {
        const last = ranges.at(-1);
        if (last?.to === code - 1) last.to = code;
        else ranges.push({ from: code, to: code });
    }
    return ranges;
}

export function getEncodingArrayFromEncodingRanges(ranges: readonly EncodingRange[]): number[] {
    const codes: number[] = [];
    for (const { from, to } of ranges) for (let code = from; code <= to; code++) codes.push(code);
    return codes;
}

export const isEncodingInAnyGroup = (code: number, ranges: readonly EncodingRange[]): boolean =>
    ranges.some(({ from, to }) => from <= code && code <= to);

/** "000065/0x0041 (A)", by which characters are shown and searched. */
export const formatEncoding = (code: number): string =>
    `${String(code).padStart(6, '0')}/0x${code.toString(16).toUpperCase().padStart(4, '0')} (${code <= LAST_CODE ? String.fromCodePoint(code) : ''})`;
