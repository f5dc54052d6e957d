/**
 * Computes SHA-256 synchronously in 32-bit integer arithmetic. The constants are derived once on
 * loading, as the first 32 fraction bits of square and cube roots of primes. A call pads its
 * message to whole blocks of 64 bytes, then addBlock mixes them into eight state words, strictly
 * in order, since each block builds on the state before it.
 */
const fraction = (root: number) => ((root - Math.floor(root)) * 2 ** 32) | 0;

const PRIMES: number[] = [];
for (let number = 2; PRIMES.length < 64; number++) if (PRIMES.every(prime => number % prime !== 0)) PRIMES.push(number);
const START = PRIMES.slice(0, 8).map(prime => fraction(Math.sqrt(prime)));
const ROUNDS = PRIMES.map(prime => fraction(Math.cbrt(prime)));

const rotate = (word: number, bits: number) => (word >>> bits) | (word << (32 - bits));

/** The SHA-256 digest of the bytes: 32 bytes. The platform's own digest answers later only; an expression can't wait. */
export function sha256(bytes: Uint8Array): Uint8Array {
    // Leaves room for the byte 0x80 and eight bytes of length: 55 bytes fit into 64, but 56 need
    // 128.
    const length = ((bytes.length + 8) >> 6) * 64 + 64;
    const message = new Uint8Array(length);
    message.set(bytes);
    message[bytes.length] = 0x80;
    const view = new DataView(message.buffer);
    view.setUint32(length - 8, Math.floor(bytes.length / 2 ** 29));
    view.setUint32(length - 4, bytes.length << 3);

    // A copy, because addBlock changes the state in place and START serves every call.
    const state = Int32Array.from(START);
    for (let offset = 0; offset < length; offset += 64) addBlock(state, view, offset);
    const digest = new Uint8Array(32);
    state.forEach((word, index) => new DataView(digest.buffer).setInt32(index * 4, word));
    return digest;
}

function addBlock(state: Int32Array, view: DataView, offset: number): void {
    const words = new Int32Array(64);
    for (let i = 0; i < 16; i++) words[i] = view.getInt32(offset + i * 4);
    for (let i = 16; i < 64; i++) {
        const [w15, w2] = [words[i - 15]!, words[i - 2]!];
        const s0 = rotate(w15, 7) ^ rotate(w15, 18) ^ (w15 >>> 3);
        const s1 = rotate(w2, 17) ^ rotate(w2, 19) ^ (w2 >>> 10);
        // Storing into the Int32Array wraps the sum to 32 bits.
        words[i] = words[i - 16]! + s0 + words[i - 7]! + s1;
    }
    let [a, b, c, d, e, f, g, h] = state as unknown as [number, number, number, number, number, number, number, number];
    for (let i = 0; i < 64; i++) {
        const s1 = rotate(e, 6) ^ rotate(e, 11) ^ rotate(e, 25);
        const t1 = (h + s1 + ((e & f) ^ (~e & g)) + ROUNDS[i]! + words[i]!) | 0;
        const s0 = rotate(a, 2) ^ rotate(a, 13) ^ rotate(a, 22);
        const t2 = (s0 + ((a & b) ^ (a & c) ^ (b & c))) | 0;
        [h, g, f, e, d, c, b, a] = [g, f, e, (d + t1) | 0, c, b, a, (t1 + t2) | 0];
    }
    // state still holds the values from before the rounds, which the sum needs.
    [a, b, c, d, e, f, g, h].forEach((word, index) => (state[index]! += word));
}
