import { FORMAT_VERSION, HEADER_SIZE } from '../../../build/common/image/format.ts';
import { unpackBlock } from '../../../build/common/lz4/unpack-block.ts';
import { RecordReader } from './record-reader.ts';

const LVGL_PROJECT = 6;

export interface OpenImage {
    /** Everything else is reached from here. */
    root: RecordReader;
    /** Only other images have pages, styles, fonts and bitmaps: four lists in front of the rest. */
    isLVGL: boolean;
    /** The part of the root that all images have. */
    rest: RecordReader;
    /** Colours have 16 bits, else 32. */
    has16Bits: boolean;
}

/** Throws when it is no image. */
export function openImage(image: Uint8Array<ArrayBuffer>): OpenImage {
    const tag = String.fromCharCode(...image.subarray(0, 4));
    if (tag.toUpperCase() !== '~QEL' || image[4] !== FORMAT_VERSION) throw new Error('This is no built project of a version that can be run');
    const header = new DataView(image.buffer, image.byteOffset, HEADER_SIZE);
    let body: Uint8Array<ArrayBuffer> = image.subarray(HEADER_SIZE);
    if (tag === '~qel') body = unpackBlock(body, header.getUint32(8, true));
    const root = new RecordReader(new DataView(body.buffer, body.byteOffset, body.byteLength));
    const isLVGL = image[6] === LVGL_PROJECT;
    return { root, isLVGL, rest: root.at(isLVGL ? 4 : 36), has16Bits: image[5] === 0 };
}
