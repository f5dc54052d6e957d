import type { LvglModule } from '../module/lvgl-module.ts';

/** The pixels of a bitmap, row by row. */
export interface BitmapPixels {
    width: number;
    height: number;
    bpp: number;
    pixels: ArrayLike<number>;
}

/** Writes a bitmap into an engine's memory and answers its address, or 0 when there is no room. */
export type WriteBitmap = (wasm: LvglModule, bitmap: BitmapPixels) => number;

function write(wasm: LvglModule, { pixels }: BitmapPixels, descriptorSize: number, describe: (data: number) => number[]): number {
    const address = wasm._malloc!(descriptorSize + pixels.length);
    if (!address) return 0;
    wasm.HEAPU32.set(
        describe(address + descriptorSize).map(word => word >>> 0),
        address >> 2
    );
    wasm.HEAPU8.set(pixels, address + descriptorSize);
    return address;
}

const Format8 = { rgb565Alpha: 20, opaque: 4, alpha: 5 } as const;

export const writeBitmap8: WriteBitmap = (wasm, bitmap) => {
    const { width, height, bpp, pixels } = bitmap;
    const format = bpp === 32 ? Format8.alpha : bpp === 24 ? Format8.opaque : Format8.rgb565Alpha;
    return write(wasm, bitmap, 12, data => [format | (width << 10) | (height << 21), pixels.length, data]);
};

/** Its first byte tells the version, the second one that each pixel has four bytes. */
const HEADER_9 = 0x1019;

export const writeBitmap9: WriteBitmap = (wasm, bitmap) => {
    const { width, height, pixels } = bitmap;
    return write(wasm, bitmap, 20, data => [HEADER_9, width | (height << 16), 4 * width, pixels.length, data]);
};
