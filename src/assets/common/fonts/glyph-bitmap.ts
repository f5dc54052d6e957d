/*
 * The pixels of a character as devices read them: rows one after another, each from a byte of its own, the leftmost pixel in the
 * highest bits. With 8 bits a pixel holds its coverage; with 1 bit it is set or clear.
 */

import { bytesToHex } from '../../../base/common/bytes.ts';

export interface GlyphBitmap {
    width: number;
    height: number;
    pixelArray: number[];
}

export type BitsPerPixel = 1 | 2 | 4 | 8;

/** Any other number means 1. */
export const depthOf = (bpp: number): BitsPerPixel => (bpp === 8 || bpp === 4 || bpp === 2 ? bpp : 1);

/** In bytes. */
export const getRowLength = (width: number, bpp: number): number => Math.floor((depthOf(bpp) * width + 7) / 8);

/** Where a pixel stands: its byte, and how far it is shifted in it. */
function find(width: number, x: number, y: number, bpp: BitsPerPixel): { byte: number; shift: number } {
    const pixelsPerByte = 8 / bpp;
    return { byte: y * getRowLength(width, bpp) + Math.floor(x / pixelsPerByte), shift: 8 - bpp - (x % pixelsPerByte) * bpp };
}

/** A pixel of 1 bit is answered in its place in the byte: 128 in the first column, 64 in the next. */
export function getPixel(bitmap: GlyphBitmap | undefined, x: number, y: number, bpp: number): number {
    if (!bitmap || x < 0 || y < 0 || x >= bitmap.width || y >= bitmap.height) return 0;
    const depth = depthOf(bpp);
    const { byte, shift } = find(bitmap.width, x, y, depth);
    const mask = ((1 << depth) - 1) << shift;
    const bits = (bitmap.pixelArray[byte] ?? 0) & mask;
    return depth === 1 ? bits : bits >> shift;
}

/** Writes into the bitmap itself, at a place inside it. */
export function setPixelInplace({ width, pixelArray }: GlyphBitmap, x: number, y: number, value: number, bpp: number): void {
    const depth = depthOf(bpp);
    const { byte, shift } = find(width, x, y, depth);
    const greatest = (1 << depth) - 1;
    const bits = depth === 1 ? (value ? 1 : 0) : value & greatest;
    pixelArray[byte] = ((pixelArray[byte] ?? 0) & ~(greatest << shift)) | (bits << shift);
}

const emptyBitmap = (width: number, height: number, bpp: number): GlyphBitmap => ({
    width,
    height,
    pixelArray: new Array<number>(getRowLength(width, bpp) * height).fill(0)
});

function drawBitmap(width: number, height: number, bpp: number, pixelAt: (x: number, y: number) => number): GlyphBitmap {
    const drawn = emptyBitmap(width, height, bpp);
    for (let y = 0; y < height; y++) for (let x = 0; x < width; x++) setPixelInplace(drawn, x, y, pixelAt(x, y), bpp);
    return drawn;
}

/** What lies beyond the new size is dropped; new pixels are clear. */
export const resizeGlyphBitmap = (bitmap: GlyphBitmap | undefined, width: number, height: number, bpp: number): GlyphBitmap =>
    drawBitmap(width, height, bpp, (x, y) => getPixel(bitmap, x, y, bpp));

/** A copy with one pixel changed, large enough to hold it. */
export function setPixel(bitmap: GlyphBitmap | undefined, x: number, y: number, value: number, bpp: number): GlyphBitmap {
    const changed = resizeGlyphBitmap(bitmap, Math.max(bitmap?.width ?? 0, x + 1), Math.max(bitmap?.height ?? 0, y + 1), bpp);
    setPixelInplace(changed, x, y, value, bpp);
    return changed;
}

/** The byte that holds a pixel of 1 bit. @contract */
export const getPixelByteIndex = ({ width }: GlyphBitmap, x: number, y: number): number => find(width, x, y, 1).byte;

/** The coverage, from 0 to 255, that a pixel stands for. */
export function pixelToAlpha(value: number, bpp: number): number {
    const depth = depthOf(bpp);
    if (depth === 1) return value ? 255 : 0;
    return Math.round((255 * value) / ((1 << depth) - 1));
}

export function alphaToPixel(alpha: number, bpp: number): number {
    const depth = depthOf(bpp);
    if (depth === 1) return alpha > 127 ? 1 : 0;
    return Math.round((alpha * ((1 << depth) - 1)) / 255);
}

export const convertGlyphBitmap = (bitmap: GlyphBitmap, fromBpp: number, toBpp: number): GlyphBitmap =>
    drawBitmap(bitmap.width, bitmap.height, toBpp, (x, y) => alphaToPixel(pixelToAlpha(getPixel(bitmap, x, y, fromBpp), fromBpp), toBpp));

/** @contract */
export const from1to8bpp = (bitmap: GlyphBitmap): GlyphBitmap => convertGlyphBitmap(bitmap, 1, 8);

/** Packs what a typeface covers, from 0 to 255 a pixel. With 1 bit a pixel is set whose coverage is above the threshold. */
export const packCoverage = (coverage: ArrayLike<number>, width: number, height: number, bpp: number, threshold: number): GlyphBitmap =>
    drawBitmap(width, height, bpp, (x, y) => {
        const covered = coverage[y * width + x]!;
        return depthOf(bpp) === 1 ? Number(covered > threshold) : alphaToPixel(covered, bpp);
    });

/** By the code of the digit; what is no digit counts as 0. Large fonts have millions of bytes. */
const VALUES = new Uint8Array(128);
[...'0123456789abcdef'].forEach((digit, value) => (VALUES[digit.charCodeAt(0)] = VALUES[digit.toUpperCase().charCodeAt(0)] = value));

/** How files hold the pixels: two hexadecimal digits a byte. */
export const serializePixelArray = (bytes: readonly number[]): string => bytesToHex(bytes);

/** Older files hold the numbers themselves. */
export function deserializePixelArray(value: string | number[]): number[] {
    if (typeof value !== 'string') return value;
    if (value.length % 2) return [];
    const valueAt = (place: number) => VALUES[value.charCodeAt(place)] ?? 0;
    const bytes: number[] = [];
    for (let place = 0; place < value.length; place += 2) bytes.push(valueAt(place) * 16 + valueAt(place + 1));
    return bytes;
}
