/** Nobody can guess it. Node loads its library for this only now, so that the first window doesn't wait for it. */
export function randomText(bytes: number, encoding: 'hex' | 'base64url'): string {
    return Buffer.from(crypto.getRandomValues(new Uint8Array(bytes))).toString(encoding);
}
