import { bytesToCharacters, charactersToBytes } from './bytes.ts';

/**
 * How bytes are to be read: by the name that the web has for a character set, as "characters", one for each byte, or as "either": UTF-8 where
 * they are that, else characters. A whole text is one or the other; of what comes in pieces, each character.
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
    if (characterSet === 'either') return makeEitherReader();
    let decoder = new TextDecoder();
    try {
        decoder = new TextDecoder(characterSet);
    } catch {
        // A name that nobody knows says nothing.
    }
    return { read: bytes => decoder.decode(bytes, { stream: true }), end: () => decoder.decode() };
}

/** Characters of UTF-8, by how many bytes the first one of each announces, and the beginning of one at the end. */
const CHARACTERS = /(?:[\xc2-\xdf][\x80-\xbf]|[\xe0-\xef][\x80-\xbf]{2}|[\xf0-\xf4][\x80-\xbf]{3})+/g;
const BEGUN = /(?:[\xc2-\xdf]|[\xe0-\xef][\x80-\xbf]?|[\xf0-\xf4][\x80-\xbf]{0,2})$/;

function makeEitherReader(): TextReader {
    let begun = '';
    return {
        read: bytes => {
            const text = begun + bytesToCharacters(bytes);
            begun = BEGUN.exec(text.slice(-3))?.[0] ?? '';
            return text.slice(0, text.length - begun.length).replace(CHARACTERS, characters => textOfBytes(charactersToBytes(characters), 'either'));
        },
        end: () => begun
    };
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
