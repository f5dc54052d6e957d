/** How bytes stand in the body of a C array. */
export interface ArrayForm {
    bytesInLine: number;
    lineStart: string;
    /** Behind each byte, the last one too. */
    separator: string;
    lineEnd: string;
}

const BYTES_IN_STEP = 32_768;
const HEX_DIGITS = Uint8Array.from('0123456789abcdef', digit => digit.charCodeAt(0));
const ASCII = new TextDecoder();

/** The text is made bit by bit: that of a large image has many millions of characters. */
export function* writeArray(data: Uint8Array, { bytesInLine, lineStart, separator, lineEnd }: ArrayForm): Generator<void, string> {
    const [start, between, end] = [lineStart, separator, lineEnd].map(text => new TextEncoder().encode(text)) as [Uint8Array, Uint8Array, Uint8Array];
    const linesInStep = Math.ceil(Math.min(BYTES_IN_STEP, data.length) / bytesInLine);
    const text = new Uint8Array(linesInStep * (start.length + end.length + bytesInLine * (4 + between.length)));
    const parts: string[] = [];
    for (let position = 0; position < data.length; ) {
        let length = 0;
        const write = (piece: Uint8Array) => {
            for (let at = 0; at < piece.length; at++) text[length++] = piece[at]!;
        };
        for (let line = 0; line < linesInStep && position < data.length; line++) {
            write(start);
            for (const last = Math.min(position + bytesInLine, data.length); position < last; position++) {
                text[length++] = 0x30;
                text[length++] = 0x78;
                text[length++] = HEX_DIGITS[data[position]! >> 4]!;
                text[length++] = HEX_DIGITS[data[position]! & 15]!;
                write(between);
            }
            write(end);
        }
        parts.push(ASCII.decode(text.subarray(0, length)));
        yield;
    }
    return parts.join('');
}
