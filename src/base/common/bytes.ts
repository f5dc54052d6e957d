export function joinBytes(parts: readonly Uint8Array[]): Uint8Array<ArrayBuffer> {
    const joined = new Uint8Array(parts.reduce((length, part) => length + part.length, 0));
    let end = 0;
    for (const part of parts) {
        joined.set(part, end);
        end += part.length;
    }
    return joined;
}
