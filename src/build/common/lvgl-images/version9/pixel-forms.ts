/*
 * Translates one pixel between a colour of four 8-bit channels and the bytes of a format.
 * `pixelForms` is looked up by format number, and the entry's `write` and `read` work at a byte
 * offset that the caller computes. Formats of 16 bits share the word helpers, so they differ just
 * in byte order and in where the opacity goes. A format that isn't listed gives undefined.
 */
import { ColorFormat } from './color-format.ts';
import { toLuminance } from './luminance.ts';

type Color = readonly [r: number, g: number, b: number, a: number];

/** How a pixel stands in the data of an image. */
interface PixelForm {
    /** Whether the background shines through what is transparent. */
    isFlat?: true;
    /**
     * `at` counts bytes, not pixels.
     */
    write(bytes: Uint8Array, at: number, color: Color): void;
    read(bytes: Uint8Array, at: number): Color;
}

/** Fills up a value of a few bits by repeating it. */
export function bit_extend(value: number, bits: number): number {
    let extended = value;
    // Two bits: 2 becomes 2 | 128 | 32 | 8 = 170. Five bits: one round, 16 | 128 = 144.
    for (let filled = bits; filled < 8; filled += bits) extended |= value << (8 - filled);
    return extended;
}

/**
 * Low bits are dropped, not rounded: green 8 becomes 2, which reads back as 10.
 */
const toWord = ([r, g, b]: Color): number => ((r >> 3) << 11) | ((g >> 2) << 5) | (b >> 3);
/**
 * Red needs no mask, as a word has no bits above the 16th.
 */
const fromWord = (word: number, a: number): Color => [bit_extend(word >> 11, 5), bit_extend((word >> 5) & 0x3f, 6), bit_extend(word & 0x1f, 5), a];

const writeBytes = (bytes: Uint8Array, at: number, ...values: number[]): void => {
    for (let index = 0; index < values.length; index++) bytes[at + index] = values[index]!;
};
/**
 * Low byte first.
 */
const writeWord = (bytes: Uint8Array, at: number, word: number): void => writeBytes(bytes, at, word & 0xff, word >> 8);
const readWord = (bytes: Uint8Array, at: number): number => bytes[at]! | (bytes[at + 1]! << 8);

const withAlpha: PixelForm = {
    write: (bytes, at, [r, g, b, a]) => writeBytes(bytes, at, b, g, r, a),
    read: (bytes, at) => [bytes[at + 2]!, bytes[at + 1]!, bytes[at]!, bytes[at + 3]!]
};
/**
 * The fourth byte is written as 255 whatever opacity comes in, but read back as it stands.
 */
const filledUp: PixelForm = {
    isFlat: true,
    write: (bytes, at, [r, g, b]) => writeBytes(bytes, at, b, g, r, 255),
    read: withAlpha.read
};

export const pixelForms: { readonly [format: number]: PixelForm } = {
    [ColorFormat.RAW]: filledUp,
    [ColorFormat.RAW_ALPHA]: withAlpha,
    [ColorFormat.XRGB8888]: filledUp,
    [ColorFormat.ARGB8888]: withAlpha,
    [ColorFormat.ARGB8888_PREMULTIPLIED]: {
        // The opacity goes in unchanged behind the products; reading returns the multiplied
        // colours and doesn't divide them again.
        write: (bytes, at, [r, g, b, a]) => writeBytes(bytes, at, ...[b, g, r].map(value => Math.floor((value * a) / 255)), a),
        read: withAlpha.read
    },
    [ColorFormat.RGB888]: {
        isFlat: true,
        write: (bytes, at, [r, g, b]) => writeBytes(bytes, at, b, g, r),
        read: (bytes, at) => [bytes[at + 2]!, bytes[at + 1]!, bytes[at]!, 255]
    },
    [ColorFormat.RGB565]: {
        isFlat: true,
        write: (bytes, at, color) => writeWord(bytes, at, toWord(color)),
        read: (bytes, at) => fromWord(readWord(bytes, at), 255)
    },
    [ColorFormat.RGB565_SWAPPED]: {
        isFlat: true,
        // High byte first, the reverse of `writeWord`.
        write: (bytes, at, color) => writeBytes(bytes, at, toWord(color) >> 8, toWord(color) & 0xff),
        read: (bytes, at) => fromWord((bytes[at]! << 8) | bytes[at + 1]!, 255)
    },
    // The opacity of all pixels follows their colours.
    [ColorFormat.RGB565A8]: {
        write: (bytes, at, color) => writeWord(bytes, at, toWord(color)),
        // The opacity isn't next to the pixel, so 255 stands in until the caller reads it from its
        // own place.
        read: (bytes, at) => fromWord(readWord(bytes, at), 255)
    },
    [ColorFormat.ARGB8565]: {
        write: (bytes, at, color) => {
            writeWord(bytes, at, toWord(color));
            // The opacity is the third byte, right behind the word.
            bytes[at + 2] = color[3];
        },
        read: (bytes, at) => fromWord(readWord(bytes, at), bytes[at + 2]!)
    },
    [ColorFormat.L8]: {
        isFlat: true,
        // Reading gives the grey three times; the colour itself is lost.
        write: (bytes, at, [r, g, b]) => writeBytes(bytes, at, toLuminance(r, g, b)),
        read: (bytes, at) => [bytes[at]!, bytes[at]!, bytes[at]!, 255]
    },
    [ColorFormat.AL88]: {
        write: (bytes, at, [r, g, b, a]) => writeBytes(bytes, at, toLuminance(r, g, b), a),
        read: (bytes, at) => [bytes[at]!, bytes[at]!, bytes[at]!, bytes[at + 1]!]
    }
};
