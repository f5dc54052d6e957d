/*
 * An LZ4 block is a list of sequences: a byte with the lengths of both parts, literal bytes, and a match with what came up to 64 KB
 * before. Lengths of 15 and more go on in further bytes.
 */

export const MIN_MATCH = 4;
/** Decoders copy eagerly, so the block must end with literals, and its last match begin earlier still. */
export const LAST_LITERALS = 5;
export const MATCH_LIMIT = 12;
/** Not a part of the format: longer ones are taken as they are found. */
export const LONG_MATCH = 100;
/** Nor is this: large blocks are compressed in steps, so that a page can answer in between. */
export const POSITIONS_IN_STEP = 8192;
