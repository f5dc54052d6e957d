/*
 * Hashes a text with MD5 in plain TypeScript: the bytes are packed into 32-bit words with padding,
 * and each block of sixteen words is mixed into four state words, whose bytes are the digest.
 */
import { bytesToHex } from '../../../base/common/bytes.ts';

const SHIFTS = [7, 12, 17, 22, 5, 9, 14, 20, 4, 11, 16, 23, 6, 10, 15, 21];
/**
 * Int32Array wraps values of 2 ** 31 and above to negative ones; the bits stay the same.
 */
const SINES = Int32Array.from({ length: 64 }, (_, i) => Math.floor(Math.abs(Math.sin(i + 1)) * 2 ** 32));

/** The MD5 digest of a text's UTF-8 bytes, as 32 lower-case hexadecimal digits. It makes ids; it protects nothing. */
export function md5(text: string): string {
    const bytes = new TextEncoder().encode(text);
    // Leaves room for the 0x80 mark and eight bytes of length: 55 bytes fit into 16 words, 56 need
    // 32.
    const words = new Int32Array(((bytes.length + 8) >> 6) * 16 + 16);
    bytes.forEach((byte, i) => (words[i >> 2] |= byte << ((i & 3) * 8)));
    words[bytes.length >> 2] |= 0x80 << ((bytes.length & 3) * 8);
    words[words.length - 2] = bytes.length * 8;

    const state = Int32Array.of(0x67452301, 0xefcdab89, 0x98badcfe, 0x10325476);
    for (let block = 0; block < words.length; block += 16) addBlock(state, words, block);
    return bytesToHex(new Uint8Array(state.buffer));
}

function addBlock(state: Int32Array, words: Int32Array, block: number): void {
    let [a, b, c, d] = state;
    for (let i = 0; i < 64; i++) {
        const round = i >> 4;
        const mixed = round === 0 ? (b & c) | (~b & d) : round === 1 ? (d & b) | (~d & c) : round === 2 ? b ^ c ^ d : c ^ (b | ~d);
        const index = round === 0 ? i : round === 1 ? 5 * i + 1 : round === 2 ? 3 * i + 5 : 7 * i;
        const sum = (a + mixed + SINES[i] + words[block + (index & 15)]) | 0;
        const shift = SHIFTS[round * 4 + (i & 3)];
        // The right side is worked out before anything is assigned; `>>>` keeps sign bits out of
        // the rotation.
        [a, d, c, b] = [d, c, b, (b + ((sum << shift) | (sum >>> (32 - shift)))) | 0];
    }
    state[0] += a;
    state[1] += b;
    state[2] += c;
    state[3] += d;
}
