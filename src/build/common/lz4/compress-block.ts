import { findLongestMatches } from './find-matches.ts';
import { LONG_MATCH, MIN_MATCH, POSITIONS_IN_STEP } from './format.ts';

const LONG = 15;

/** How far to look for matches, by level. */
const SEARCH_DEPTHS = [1, 2, 4, 8, 12, 16, 24, 32, 48, 64, 96, 128, 192];

/** Compresses into one bare LZ4 block. Of all ways to write the matches that are found, the shortest is taken. */
export function* compressBlockInSteps(input: Uint8Array, level = 12): Generator<void, Uint8Array<ArrayBuffer>> {
    const depth = SEARCH_DEPTHS[Math.min(Math.max(level, 0), SEARCH_DEPTHS.length - 1)]!;
    const { lengths, distances } = yield* findLongestMatches(input, depth);
    yield* chooseLengths(lengths, input.length);
    return yield* writeSequences(input, lengths, distances);
}

/** Further bytes that a length takes. */
const extraBytes = (length: number) => (length < LONG ? 0 : 1 + Math.floor((length - LONG) / 255));

/** Replaces each longest match by the length to take from there; 1 means a literal. It looks at the end first: what follows is known. */
function* chooseLengths(lengths: Int32Array, size: number): Generator<void> {
    const costs = new Float64Array(size + 1);
    let literals = 0;
    for (let position = size - 1; position >= 0; position--) {
        if (position % POSITIONS_IN_STEP === 0) yield;
        const longest = lengths[position]!;
        literals++;
        const isLongerRun = literals >= LONG && (literals - LONG) % 255 === 0;
        let cost = costs[position + 1]! + (isLongerRun ? 2 : 1);
        let chosen = 1;
        // Long matches are taken whole: there is little to win, and much time to lose.
        const shortest = longest > LONG_MATCH ? longest : MIN_MATCH;
        for (let length = longest; length >= shortest; length--) {
            const matchCost = costs[position + length]! + 3 + extraBytes(length - MIN_MATCH);
            if (matchCost >= cost) continue;
            cost = matchCost;
            chosen = length;
        }
        if (chosen > 1) literals = 0;
        costs[position] = cost;
        lengths[position] = chosen;
    }
}

function* writeSequences(input: Uint8Array, lengths: Int32Array, distances: Uint16Array): Generator<void, Uint8Array<ArrayBuffer>> {
    const output = new Uint8Array(input.length + Math.ceil(input.length / 255) + 16);
    let end = 0;
    const writeLength = (length: number) => {
        if (length < LONG) return;
        let rest = length - LONG;
        for (; rest >= 255; rest -= 255) output[end++] = 255;
        output[end++] = rest;
    };
    const writeLiterals = (from: number, to: number, matchLength: number) => {
        output[end++] = (Math.min(to - from, LONG) << 4) | Math.min(matchLength, LONG);
        writeLength(to - from);
        output.set(input.subarray(from, to), end);
        end += to - from;
    };
    let literalsFrom = 0;
    let stepEnd = 0;
    for (let position = 0; position < input.length; ) {
        if (position >= stepEnd) {
            yield;
            stepEnd = position + POSITIONS_IN_STEP;
        }
        const length = lengths[position]!;
        if (length > 1) {
            writeLiterals(literalsFrom, position, length - MIN_MATCH);
            output[end++] = distances[position]! & 0xff;
            output[end++] = distances[position]! >> 8;
            writeLength(length - MIN_MATCH);
            literalsFrom = position + length;
        }
        position += length;
    }
    writeLiterals(literalsFrom, input.length, 0);
    return output.slice(0, end);
}
