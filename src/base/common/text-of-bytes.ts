import { bytesToCharacters } from './bytes.ts';

/**
 * How bytes are to be read: by the name that the web has for a character set, as "characters", one for each byte, or as "either": UTF-8 where
 * they are that, else characters.
 */
export type CharacterSet = string;

/** Reads bytes that come in pieces. A character may come in two of them. */
export interface TextReader {
    read(bytes: Uint8Array): string;
    /** What is left when no more comes. */
    end(): string;
}

export function makeTextReader(characterSet: CharacterSet = 'utf-8'): TextReader {
    if (characterSet === 'characters') return { read: bytesToCharacters, end: () => '' };
    let decoder = new TextDecoder();
    try {
        decoder = new TextDecoder(characterSet);
    } catch {
        // A name that nobody knows says nothing.
    }
    return { read: bytes => decoder.decode(bytes, { stream: true }), end: () => decoder.decode() };
}

/** All of it at once. */
export function textOfBytes(bytes: Uint8Array, characterSet?: CharacterSet): string {
    if (characterSet !== 'either') {
        const reader = makeTextReader(characterSet);
        return reader.read(bytes) + reader.end();
    }
    try {
        return new TextDecoder('utf-8', { fatal: true }).decode(bytes);
    } catch {
        return bytesToCharacters(bytes);
    }
}
