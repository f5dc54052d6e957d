/** So many bytes become a text at once: a call takes no more arguments. */
const PART = 0x8000;

export function joinBytes(parts: readonly Uint8Array[]): Uint8Array<ArrayBuffer> {
    const joined = new Uint8Array(parts.reduce((length, part) => length + part.length, 0));
    let end = 0;
    for (const part of parts) {
        joined.set(part, end);
        end += part.length;
    }
    return joined;
}

/** The text of which each character is one byte. */
export function bytesToCharacters(bytes: Uint8Array): string {
    let text = '';
    for (let at = 0; at < bytes.length; at += PART) text += Reflect.apply(String.fromCharCode, undefined, bytes.subarray(at, at + PART));
    return text;
}

export function charactersToBytes(text: string): Uint8Array<ArrayBuffer> {
    const bytes = new Uint8Array(text.length);
    for (let at = 0; at < bytes.length; at++) bytes[at] = text.charCodeAt(at);
    return bytes;
}

const DIGITS = charactersToBytes('0123456789abcdef');
const decoder = new TextDecoder();

/** Two lower-case hexadecimal digits a byte. There may be millions. */
export function bytesToHex(bytes: ArrayLike<number>): string {
    const digits = new Uint8Array(bytes.length * 2);
    for (let at = 0; at < bytes.length; at++) {
        digits[at * 2] = DIGITS[(bytes[at]! >> 4) & 15]!;
        digits[at * 2 + 1] = DIGITS[bytes[at]! & 15]!;
    }
    return decoder.decode(digits);
}
