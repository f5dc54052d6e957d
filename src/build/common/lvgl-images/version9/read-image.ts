import { fromBase64 } from '../../../../base/common/base64.ts';
import type { DecodedImage } from '../../../../assets/common/bitmaps/bitmap-pixels.ts';
import { decodeImage } from '../../../../assets/common/bitmaps/decode-image.ts';
import { projectFiles } from '../../../../project/common/store/project-files.ts';

/** An image, and what its file tells beside the pixels. */
export interface SourceImage extends DecodedImage {
    hasAlpha: boolean;
    /** Red, green, blue and opacity of each colour, if the file has such a list. */
    palette?: Uint8Array | undefined;
}

/** The bytes of an image file, which is given as they are, as a data URL or by its path. */
export async function readSource(source: string | Uint8Array): Promise<Uint8Array> {
    if (typeof source !== 'string') return source;
    return source.startsWith('data:') ? fromBase64(source.includes(',') ? source.slice(source.indexOf(',') + 1) : '') : projectFiles().read(source);
}

const startsWithPng = (bytes: Uint8Array, at = 0): boolean => [0x89, 0x50, 0x4e, 0x47].every((byte, index) => bytes[at + index] === byte);
export const isPng = (bytes: Uint8Array): boolean => startsWithPng(bytes);

/** Some programs leave bytes of their own before a PNG file. */
export function skipStrayBytes(bytes: Uint8Array): Uint8Array {
    for (let at = bytes.indexOf(0x89); at > 0; at = bytes.indexOf(0x89, at + 1)) if (startsWithPng(bytes, at)) return bytes.subarray(at);
    return bytes;
}

export async function readImage(bytes: Uint8Array): Promise<SourceImage> {
    const image = await decodeImage(bytes);
    if (isPng(bytes)) return { ...image, ...readPngColors(bytes) };
    return { ...image, hasAlpha: image.data.some((value, at) => at % 4 === 3 && value < 255) };
}

const COLOR_TYPE_AT = 25;
const ColorTypeFlags = { palette: 1, alpha: 4 } as const;

/** Decoders give the pixels only. */
function readPngColors(bytes: Uint8Array): Pick<SourceImage, 'hasAlpha' | 'palette'> {
    const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.length);
    const chunks = new Map<string, Uint8Array>();
    for (let at = 8; at + 8 <= bytes.length; ) {
        const end = at + 8 + view.getUint32(at);
        chunks.set(String.fromCharCode(...bytes.subarray(at + 4, at + 8)), bytes.subarray(at + 8, end));
        at = end + 4;
    }
    const transparency = chunks.get('tRNS');
    const colorType = bytes[COLOR_TYPE_AT]!;
    const colors = chunks.get('PLTE');
    const hasAlpha = (colorType & ColorTypeFlags.alpha) !== 0 || transparency !== undefined;
    if ((colorType & ColorTypeFlags.palette) === 0 || !colors) return { hasAlpha };
    const palette = new Uint8Array(Math.floor(colors.length / 3) * 4).fill(255);
    for (let index = 0; index * 4 < palette.length; index++) {
        palette.set(colors.subarray(index * 3, index * 3 + 3), index * 4);
        palette[index * 4 + 3] = transparency?.[index] ?? 255;
    }
    return { hasAlpha, palette };
}
