/** Values so deep are written whole: in a project, the characters of its fonts. */
const DEPTH = 4;
/** So many of them are written at once, which is much faster than one by one. */
const GROUP = 32;
/** In characters; a piece can be a little longer. */
const PIECE = 1 << 16;

/** Writes plain values as `JSON.stringify` does, piece by piece, so that a large document holds up nobody. */
export function* stringifyInPieces(value: unknown, indentation = 0, length = PIECE): Generator<string> {
    let text = '';
    // Inside as many lists as `DEPTH` says, values get their indentation at once; the brackets are cut off.
    const inLists = (elements: readonly unknown[]): string => JSON.stringify([[[elements]]], undefined, indentation);
    const brackets = inLists([0]);
    const writeWhole = (elements: readonly unknown[]): void => {
        text += inLists(elements).slice(brackets.indexOf('0'), brackets.indexOf('0') + 1 - brackets.length);
    };

    function* write(value: unknown, level: number): Generator<string> {
        if (typeof value !== 'object' || value === null) text += JSON.stringify(value ?? null);
        else if (level === DEPTH) writeWhole([value]);
        else {
            const line = indentation ? `\n${' '.repeat(indentation * level)}` : '';
            const isList = Array.isArray(value);
            let isEmpty = true;
            const begin = (): void => {
                text += (isEmpty ? '' : ',') + line + ' '.repeat(indentation);
                isEmpty = false;
            };
            text += isList ? '[' : '{';
            if (isList && level === DEPTH - 1) {
                for (let i = 0; i < value.length; i += GROUP) {
                    begin();
                    writeWhole(value.slice(i, i + GROUP));
                    if (text.length >= length) yield takeText();
                }
            } else {
                for (const [key, item] of isList ? value.entries() : Object.entries(value)) {
                    if (item === undefined && !isList) continue;
                    begin();
                    if (!isList) text += `${JSON.stringify(key)}:${indentation ? ' ' : ''}`;
                    yield* write(item, level + 1);
                }
            }
            text += (isEmpty ? '' : line) + (isList ? ']' : '}');
        }
        if (text.length >= length) yield takeText();
    }

    function takeText(): string {
        const taken = text;
        text = '';
        return taken;
    }

    yield* write(value, 0);
    yield text;
}
