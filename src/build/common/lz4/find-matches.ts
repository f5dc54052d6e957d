import { LAST_LITERALS, LONG_MATCH, MATCH_LIMIT, MIN_MATCH, POSITIONS_IN_STEP } from './format.ts';

const WINDOW = 0xffff;
const HASH_BITS = 16;

/**
 * For each position the longest earlier piece that comes again there, as far as `depth` tries go. Where there is none, the length is 1.
 */
export function* findLongestMatches(input: Uint8Array, depth: number): Generator<void, { lengths: Int32Array; distances: Uint16Array }> {
    const lengths = new Int32Array(input.length).fill(1);
    const distances = new Uint16Array(input.length);
    /** The last position of each hash, and for each position the one before it with the same hash; both from 1. */
    const heads = new Int32Array(1 << HASH_BITS);
    const previous = new Int32Array(input.length);
    const lastStart = input.length - MATCH_LIMIT;
    const end = input.length - LAST_LITERALS;
    for (let position = 0; position <= lastStart; position++) {
        if (position % POSITIONS_IN_STEP === 0) yield;
        const start = input[position]! | (input[position + 1]! << 8) | (input[position + 2]! << 16) | (input[position + 3]! << 24);
        const hash = Math.imul(start, 0x9e3779b1) >>> (32 - HASH_BITS);
        const newest = heads[hash]!;
        previous[position] = newest;
        heads[hash] = position + 1;
        // What was found one byte earlier goes on here.
        let best = position > 0 ? lengths[position - 1]! - 1 : 0;
        let distance = best >= MIN_MATCH ? distances[position - 1]! : 0;
        if (best < MIN_MATCH) best = MIN_MATCH - 1;
        // Long repetitions can't be improved by much, and looking through them takes long.
        let tries = best > LONG_MATCH ? 0 : depth;
        for (let candidate = newest - 1; candidate >= 0 && position - candidate <= WINDOW && tries > 0; candidate = previous[candidate]! - 1, tries--) {
            if (input[candidate + best] !== input[position + best]) continue;
            let length = 0;
            while (position + length < end && input[candidate + length] === input[position + length]) length++;
            if (length <= best) continue;
            best = length;
            distance = position - candidate;
        }
        if (distance === 0) continue;
        lengths[position] = best;
        distances[position] = distance;
    }
    return { lengths, distances };
}
