import { compressBlockInSteps } from '../../lz4/compress-block.ts';
import { bpp } from './color-format.ts';
import { RLEImage } from './rle.ts';

const METHODS = ['NONE', 'RLE', 'LZ4'] as const;
export type CompressMethod = (typeof METHODS)[number];

/** Searching longer wins little with images. */
const LZ4_LEVEL = 0;

/** The data of an image, packed behind a header that says how. Without a method, it stays as it is. */
export function* compressData(cf: number, method: CompressMethod, data: Uint8Array): Generator<void, Uint8Array> {
    if (!METHODS.includes(method)) throw new Error(`Invalid compress method: ${method}`);
    if (method === 'NONE') return data;
    const packed = method === 'LZ4' ? yield* compressBlockInSteps(data, LZ4_LEVEL) : packRuns(data, Math.floor((bpp(cf) + 7) / 8));
    const block = new Uint8Array(12 + packed.length);
    [METHODS.indexOf(method), packed.length, data.length].forEach((word, index) => new DataView(block.buffer).setUint32(index * 4, word, true));
    block.set(packed, 12);
    return block;
}

function packRuns(data: Uint8Array, pixelSize: number): Uint8Array {
    if (pixelSize === 0) throw new Error("An image file can't be compressed as pixels");
    const whole = new Uint8Array(Math.ceil(data.length / pixelSize) * pixelSize);
    whole.set(data);
    return RLEImage.rle_compress(whole, pixelSize);
}
