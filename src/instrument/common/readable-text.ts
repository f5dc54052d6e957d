/** What an instrument has said is kept as one character for each byte. Where the bytes are UTF-8, this is what they mean. */
export function readableText(text: string): string {
    if (!/[\x80-\xff]/.test(text) || /[^\0-\xff]/.test(text)) return text;
    try {
        return new TextDecoder('utf-8', { fatal: true }).decode(Uint8Array.from(text, character => character.charCodeAt(0)));
    } catch {
        return text;
    }
}
