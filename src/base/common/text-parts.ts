const isHighSurrogate = (code: number): boolean => code >= 0xd800 && code < 0xdc00;

/** The position, or the one behind a character such as 😀 that it would halve. */
export const findCharacterEnd = (text: string, position: number): number => (position < text.length && isHighSurrogate(text.charCodeAt(position - 1)) ? position + 1 : position);

/** The first characters of a text, with the whole of the last one. */
export const cutText = (text: string, length = text.length): string => text.slice(0, findCharacterEnd(text, length));

/** A text in parts of about this length, so that a large one is encoded bit by bit; an empty text has one. */
export function* partsOfText(text: string, length: number): Generator<string> {
    let start = 0;
    do {
        const end = findCharacterEnd(text, Math.min(start + length, text.length));
        yield text.slice(start, end);
        start = end;
    } while (start < text.length);
}
