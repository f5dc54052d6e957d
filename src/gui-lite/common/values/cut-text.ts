const encoder = new TextEncoder();
const decoder = new TextDecoder();

/** As much of a text as fits into so many bytes, with a 0 behind it. */
export function cutText(text: string, size: number): string {
    // No character takes more than 3 bytes for each of its units.
    if (text.length * 3 < size) return text;
    const bytes = encoder.encode(text);
    return bytes.length < size ? text : decoder.decode(bytes.subarray(0, size - 1));
}
