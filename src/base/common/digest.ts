import { bytesToHex } from './bytes.ts';

/** The SHA-256 digest in lower-case hexadecimal digits: who doesn't know a content can't name its digest. */
export async function getDigest(content: string | Uint8Array): Promise<string> {
    const bytes = typeof content === 'string' ? new TextEncoder().encode(content) : (content as Uint8Array<ArrayBuffer>);
    return bytesToHex(new Uint8Array(await crypto.subtle.digest('SHA-256', bytes)));
}
