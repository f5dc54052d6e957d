const isHighSurrogate = (code: number): boolean => code >= 0xd800 && code < 0xdc00;

/** A text in parts of about this length, so that a large one is encoded bit by bit; an empty text has one. */
export function* partsOfText(text: string, length: number): Generator<string> {
    let start = 0;
    do {
        let end = Math.min(start + length, text.length);
        // The two halves of a character outside the basic plane must be encoded together.
        if (end < text.length && isHighSurrogate(text.charCodeAt(end - 1))) end++;
        yield text.slice(start, end);
        start = end;
    } while (start < text.length);
}
