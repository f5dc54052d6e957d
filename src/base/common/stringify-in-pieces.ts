/** Values so deep or less are taken apart: in a project, down to the characters of its fonts. */
const DEPTH = 4;
/** In characters; a piece can be a little longer. */
const PIECE = 1 << 16;

/** Writes plain values as `JSON.stringify` does, piece by piece, so that a large document holds up nobody. */
export function* stringifyInPieces(value: unknown, indentation = 0, length = PIECE): Generator<string> {
    let text = '';

    /** Each further line of the value begins with this one's start. */
    function* write(value: unknown, line: string, depth: number): Generator<string> {
        if (depth === 0 || typeof value !== 'object' || value === null) {
            const whole = JSON.stringify(value ?? null, undefined, indentation);
            text += line.length > 1 ? whole.replaceAll('\n', line) : whole;
        } else {
            const nextLine = indentation ? line + ' '.repeat(indentation) : '';
            const isList = Array.isArray(value);
            let isEmpty = true;
            text += isList ? '[' : '{';
            for (const [key, item] of Object.entries(value)) {
                if (item === undefined && !isList) continue;
                text += (isEmpty ? '' : ',') + nextLine + (isList ? '' : `${JSON.stringify(key)}:${indentation ? ' ' : ''}`);
                isEmpty = false;
                yield* write(item, nextLine, depth - 1);
            }
            text += (isEmpty ? '' : line) + (isList ? ']' : '}');
        }
        if (text.length < length) return;
        yield text;
        text = '';
    }

    yield* write(value, indentation ? '\n' : '', DEPTH);
    yield text;
}
