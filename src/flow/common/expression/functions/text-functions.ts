/*
 * Defines the functions for texts, number parsing, blobs and digests that expressions can call, as
 * two tables of signature, help and code. Most rows hand over to a method of the platform. The
 * helpers above the tables cover what needs more care: number formats with SI prefixes, splitting
 * into whole characters, and padding. Where a short expression could produce a huge text, by
 * padding or replacing, checkLength throws before the text is built.
 */
import { bytesToHex } from '../../../../base/common/bytes.ts';
import { cutText, findCharacterEnd } from '../../../../base/common/text-parts.ts';
import { defineFunctions } from './define-functions.ts';
import { formatText } from './format-text.ts';
import { sha256 } from './sha-256.ts';

/**
 * Ordered by powers of 1000, with no prefix at index 8, so that formatPrefix finds the prefix of a
 * step at step + 8.
 */
const SI_PREFIXES = ['y', 'z', 'a', 'f', 'p', 'n', 'µ', 'm', '', 'k', 'M', 'G', 'T', 'P', 'E', 'Z', 'Y'];

/** As in formats of `printf`, with "," for groups of thousands; without a letter the number has a fixed point. */
const NUMBER_FORMAT = /^%?([-+ 0#]*\d*)(,?)((?:\.\d*)?)([diuoxXfFeEgGs]?)$/;

/** Without a separator each character is a part, also one such as 😀, which the platform would halve. */
const splitText = (text: string, separator: string): string[] => (separator ? text.split(separator) : [...text]);

/** The number with the SI prefix that suits the reference: ".2", 1000, 12345 gives "12.35k". */
function formatPrefix(format: string, reference: number, value: number): string {
    // Counts the powers of 1000 in the reference: 1000 gives 1, 0.002 gives -1. The small addend
    // keeps a logarithm that lands just below a whole number from being floored to the next lower
    // prefix. Zero has no finite logarithm, so it gets no prefix, like NaN and infinity.
    const power = reference === 0 || !Number.isFinite(reference) ? 0 : Math.floor(Math.log10(Math.abs(reference)) / 3 + 1e-12);
    // Keeps step + 8 inside the 17 prefixes, however large or small the reference is.
    const step = Math.min(Math.max(power, -8), 8);
    const parts = NUMBER_FORMAT.exec(format);
    if (!parts) throw new Error(`"${format}" is no format of a number`);
    const [, width, comma, precision, type] = parts;
    // The comma is left out of the format here and applied to the finished text below. In the
    // example, step is 1, so 12345 / 1000 = 12.345 is formatted with "%.2f".
    const text = formatText(`%${width}${precision}${type || 'f'}`, [value / Number(`1e${3 * step}`)]);
    // Only the first run of digits is grouped, so decimals stay as they are: 1234567.5 becomes
    // 1,234,567.5. \B prevents a comma before the first digit.
    return (comma ? text.replace(/\d+/, digits => digits.replace(/\B(?=(\d{3})+$)/g, ',')) : text) + SI_PREFIXES[step + 8];
}

/** By how many characters a short expression can make a text grow. Widgets show it as soon as a project is opened. */
const LONGEST_TEXT = 4 << 20;

/**
 * Returns the length so that it can stand inside a calculation. Negative lengths pass, which
 * callers rely on for texts that shrink or need no padding.
 */
function checkLength(length: number): number {
    if (length > LONGEST_TEXT) throw new Error(`${length} characters are too many for a text`);
    return length;
}

/** What a text lacks of a length. Nothing fills up nothing, whatever the length. */
function makePadding(text: string, length: number, fill = ' '): string {
    // The requested length is checked before repeat allocates anything. A text that is long enough
    // already gives zero or less and gets no padding.
    const missing = fill === '' ? 0 : checkLength(length) - text.length;
    // Rounding up gives enough copies of the fill, and cutText trims the last one: 3 missing
    // characters with the fill "ab" take 2 copies, "abab", cut to 3.
    return missing > 0 ? cutText(fill.repeat(Math.ceil(missing / fill.length)), missing) : '';
}

/**
 * Positions in a text go through findCharacterEnd before the platform's methods see them; a new
 * function that takes a position should do the same. String.fromCodePoint replaces numbers outside
 * Unicode's range by U+FFFD, because the platform's method would throw a RangeError for them.
 */
export const textFunctions = defineFunctions(128, [
    ['String.length(text: string): integer', 'The number of characters.', (_, text) => text.length],
    [
        'String.format(format: string, ...values: any): string',
        'Values written into a text as printf of C does it: String.format("%.2f V", voltage).',
        (_, format, ...values) => formatText(format, values)
    ],
    [
        'String.formatPrefix(format: string, reference: double, value: double): string',
        'A number with the SI prefix that suits the reference number: String.formatPrefix(".2", 1000, 12345) gives "12.35k".',
        (_, format, reference, value) => formatPrefix(format, reference, value)
    ],
    [
        'String.substring(text: string, start: integer, end?: integer): string',
        'The characters from a position on, counted from 0, up to but not including another.',
        (_, text, start, end = text.length) => text.substring(findCharacterEnd(text, start), findCharacterEnd(text, end))
    ],
    [
        'String.indexOf(text: string, part: string, start?: integer): integer',
        'Where a part begins; -1 when it is missing.',
        (_, text, part, start = 0) => text.indexOf(part, findCharacterEnd(text, start))
    ],
    [
        'String.lastIndexOf(text: string, part: string): integer',
        'Where a part begins last; -1 when it is missing.',
        (_, text, part) => text.lastIndexOf(part)
    ],
    [
        'String.startsWith(text: string, part: string): boolean',
        'Whether a text begins with a part.',
        (_, text, part) => text.startsWith(part)
    ],
    [
        'String.endsWith(text: string, part: string): boolean',
        'Whether a text ends with a part.',
        (_, text, part) => text.endsWith(part)
    ],
    [
        'String.replaceAll(text: string, part: string, replacement: string): string',
        'The text with every occurrence of a part replaced.',
        (_, text, part, replacement) => {
            // Splitting and joining takes the replacement literally, whereas the platform's
            // replace methods give "$&" and the like a special meaning.
            const parts = splitText(text, part);
            // Checks the growth, not the whole length: "a.b.c" with "." replaced by "--" has 3
            // parts and grows by 2 * (2 - 1) = 2. A shorter replacement gives a negative number,
            // which passes.
            checkLength((parts.length - 1) * (replacement.length - part.length));
            return parts.join(replacement);
        }
    ],
    [
        'String.split(text: string, separator: string): array:string',
        'The parts between the separators.',
        (_, text, separator) => splitText(text, separator)
    ],
    ['String.trim(text: string): string', 'The text without white space around it.', (_, text) => text.trim()],
    ['String.toUpperCase(text: string): string', 'The text in upper case.', (_, text) => text.toUpperCase()],
    ['String.toLowerCase(text: string): string', 'The text in lower case.', (_, text) => text.toLowerCase()],
    [
        'String.padStart(text: string, length: integer, fill?: string): string',
        'The text filled up at its start.',
        (_, text, length, fill) => makePadding(text, length, fill) + text
    ],
    [
        'String.padEnd(text: string, length: integer, fill?: string): string',
        'The text filled up at its end.',
        (_, text, length, fill) => text + makePadding(text, length, fill)
    ],
    [
        'String.codePointAt(text: string, position: integer): integer',
        'The Unicode number of a character.',
        (_, text, position) => text.codePointAt(findCharacterEnd(text, position))
    ],
    [
        'String.fromCodePoint(codePoint: integer): string',
        'The character with a Unicode number.',
        (_, codePoint) => String.fromCodePoint(codePoint >= 0 && codePoint <= 0x10ffff ? codePoint : 0xfffd)
    ],
    [
        'Number.parseInt(text: string, base?: integer): integer',
        'The whole number at the start of a text.',
        (_, text, base) => parseInt(text, base)
    ],
    ['Number.parseFloat(text: string): double', 'The number at the start of a text.', (_, text) => parseFloat(text)]
]);

/**
 * Conversion between text and bytes never throws for malformed content: a lone surrogate is
 * encoded as U+FFFD, and bytes that are not valid UTF-8 decode to U+FFFD.
 */
export const blobFunctions = defineFunctions(208, [
    ['Blob.length(blob: blob): integer', 'The number of bytes.', (_, blob) => blob.length],
    ['Blob.fromString(text: string): blob', 'The bytes of a text in UTF-8.', (_, text) => new TextEncoder().encode(text)],
    ['Blob.toString(blob: blob): string', 'The text that the bytes hold in UTF-8.', (_, blob) => new TextDecoder().decode(blob)],
    ['Blob.toHex(blob: blob): string', 'The bytes as hexadecimal digits, two for each.', (_, blob) => bytesToHex(blob)],
    ['Crypto.sha256(data: blob): blob', 'The SHA-256 digest of a blob or a text.', (_, data) => sha256(data)]
]);
