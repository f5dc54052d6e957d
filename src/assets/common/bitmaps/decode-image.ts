import type { DecodedImage } from './bitmap-pixels.ts';
import { hasInkColors, readOrientation, turnUpright } from './jpeg-orientation.ts';

interface Decoder {
    decode(bytes: Uint8Array): DecodedImage;
}

const startsWith =
    (text: string, at = 0) =>
    (bytes: Uint8Array): boolean =>
        [...text].every((character, index) => bytes[at + index] === character.charCodeAt(0));

async function loadJpegDecoder(): Promise<Decoder> {
    const { decode } = (await import('@cwasm/jpeg-turbo')).default;
    return {
        decode: bytes => {
            if (hasInkColors(bytes)) throw new Error('This JPEG image has the colors of printing inks (CMYK). Save it with RGB colors');
            return turnUpright(decode(bytes), readOrientation(bytes));
        }
    };
}

/** Each kind of image by how its files begin. Its decoder comes with the first file. */
const KINDS: { isKind: (bytes: Uint8Array) => boolean; load: () => Promise<Decoder> }[] = [
    { isKind: startsWith('\x89PNG'), load: async () => (await import('@cwasm/lodepng')).default },
    { isKind: startsWith('\xff\xd8'), load: loadJpegDecoder },
    { isKind: startsWith('GIF8'), load: async () => (await import('@cwasm/nsgif')).default },
    { isKind: startsWith('BM'), load: async () => (await import('@cwasm/nsbmp')).default },
    { isKind: startsWith('WEBP', 8), load: async () => (await import('@cwasm/webp')).default }
];

/** Whether the beginning of a file is that of an image. */
export const isImage = (bytes: Uint8Array): boolean => KINDS.some(({ isKind }) => isKind(bytes));

export const NO_IMAGE = 'This is no PNG, JPEG, GIF, BMP or WebP image';

/** The pixels of an image file: the same in a page and in a program without one. */
export async function decodeImage(bytes: Uint8Array): Promise<DecodedImage> {
    const kind = KINDS.find(({ isKind }) => isKind(bytes));
    if (!kind) throw new Error(NO_IMAGE);
    const { width, height, data } = (await kind.load()).decode(bytes);
    return { width, height, data };
}
