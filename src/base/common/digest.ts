import { bytesToHex, joinBytes } from './bytes.ts';
import { makePauses } from './delay.ts';
import { partsOfText } from './text-parts.ts';

const PART = 1 << 20;

/** The SHA-256 digest in lower-case hexadecimal digits: who doesn't know a content can't name its digest. */
export async function getDigest(content: string | Uint8Array): Promise<string> {
    const bytes = typeof content === 'string' ? await encode(content) : (content as Uint8Array<ArrayBuffer>);
    return bytesToHex(new Uint8Array(await crypto.subtle.digest('SHA-256', bytes)));
}

/** A long text bit by bit: that takes longer than its digest. */
async function encode(text: string): Promise<Uint8Array<ArrayBuffer>> {
    const encoder = new TextEncoder();
    if (text.length <= PART) return encoder.encode(text);
    const parts: Uint8Array[] = [];
    const pause = makePauses();
    for (const part of partsOfText(text, PART)) {
        parts.push(encoder.encode(part));
        await pause();
    }
    const bytes = joinBytes(parts);
    await pause();
    return bytes;
}
