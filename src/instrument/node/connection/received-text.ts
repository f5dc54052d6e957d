const LINE_FEED = 10;
const CARRIAGE_RETURN = 13;
const HASH = 35;
const QUOTE = 34;

/** One character per byte. */
export function toText(bytes: Uint8Array): string {
    return Buffer.from(bytes.buffer, bytes.byteOffset, bytes.length).toString('latin1');
}

/** The length of the first line, or of all whole lines: up to a line feed or, when there is none, a carriage return. 0 when no line ends. */
export function findLineEnd(bytes: Uint8Array, all: boolean): number {
    if (all) return Math.max(bytes.lastIndexOf(LINE_FEED), bytes.lastIndexOf(CARRIAGE_RETURN)) + 1;
    return (bytes.indexOf(LINE_FEED) + 1 || bytes.indexOf(CARRIAGE_RETURN) + 1);
}

/** Line ends, blanks and zero bytes alone say nothing. */
export function isBlank(text: string): boolean {
    return !/[^\s\0]/.test(text);
}

/** Whether a text is a known one, of which a bad line may have lost one character, or one in five. Blanks count as nothing. */
export function lacksFew(text: string, known: string): boolean {
    if (text === known) return true;
    if (text.length >= known.length) return false;
    const [rest, whole] = [text, known].map(each => each.replace(/\s/g, '')) as [string, string];
    const lost = whole.length - rest.length;
    if (lost > Math.max(whole.length / 5, 1) || rest === '') return false;
    let found = 0;
    for (const character of whole) if (character === rest[found]) found++;
    return found === rest.length;
}

/** Without what is left of the line before. Where a block without a header is expected, that can only be told when it comes alone. */
export function skipLineEnd(bytes: Uint8Array, expectsNonStandardBlock: boolean): Uint8Array {
    if (expectsNonStandardBlock) return /^\r?\n$/.test(toText(bytes.subarray(0, 3))) ? bytes.subarray(bytes.length) : bytes;
    let start = 0;
    while (start < bytes.length && (bytes[start] === LINE_FEED || bytes[start] === CARRIAGE_RETURN || bytes[start] === 0)) start++;
    return start === 0 ? bytes : bytes.subarray(start);
}

/**
 * Whether a block of bytes begins here rather than a line: with "#", unless a number in another base follows (#H1F), or
 * with anything but an error when a block without a header is expected.
 */
export function isBlockStart(bytes: Uint8Array, expectsNonStandardBlock: boolean): boolean {
    if (bytes.length === 0) return false;
    if (expectsNonStandardBlock) return !toText(bytes.subarray(0, 7)).startsWith('**ERROR');
    return bytes.length > 1 && bytes[0] === HASH && !/^[HQB]$/i.test(String.fromCharCode(bytes[1]));
}

/**
 * Where in a piece of a line a block of bytes begins, after other answers of the same line; -1 when there is none. `start`
 * is what came of the line before. An unfinished header counts, as long as it can still become one.
 */
export function findBlockInLine(start: { isQuoted: boolean; lastCharacter: string }, bytes: Uint8Array): number {
    let { isQuoted } = start;
    let quote = bytes.indexOf(QUOTE);
    for (let index = bytes.indexOf(HASH); index >= 0; index = bytes.indexOf(HASH, index + 1)) {
        for (; quote >= 0 && quote < index; quote = bytes.indexOf(QUOTE, quote + 1)) isQuoted = !isQuoted;
        // Nothing begins before a quoted text ends.
        if (isQuoted) {
            if (quote < 0) return -1;
            index = quote;
            continue;
        }
        const before = index > 0 ? String.fromCharCode(bytes[index - 1]!) : start.lastCharacter;
        if (before !== ';' && before !== ',') continue;
        const header = toText(bytes.subarray(index, index + 13));
        // "…,#12" alone on its line is a text.
        if (/^#($|[1-9]\d*$|[1-9]\d)/.test(header) && isHeader(header) && !/^#\d+\r?\n$/.test(header)) return index;
    }
    return -1;
}

/** Whether a quoted text begins or ends here. */
export const hasOddQuotes = (text: string): boolean => text.split('"').length % 2 === 0;

/** The whole header of a block or the beginning of one: "#", the number of digits, the digits. */
function isHeader(text: string): boolean {
    const digits = Number(text[1] ?? 0);
    return /^\d*$/.test(text.slice(2, 2 + digits));
}
