/*
 * Answers two questions from the segments that precede a JPEG's pixels, how the image is to be
 * turned and whether it has four colours, and turns decoded pixels upright. Both readers walk the
 * same generator and stop at the first segment that answers them, so the compressed pixels are
 * never looked at. decode-image.ts refuses four-colour files first, then decodes, then hands the
 * orientation to turnUpright.
 */
import type { DecodedImage } from './bitmap-pixels.ts';

/* Cameras store photos as the sensor lay, and note how they are to be turned. Browsers follow that note. */

const [START_OF_SCAN, APPLICATION_DATA] = [0xffda, 0xffe1];
const ORIENTATION = 0x0112;

/** The places of what stands before the pixels. */
function* findSegments(view: DataView): Generator<number> {
    // A segment's length counts its own two bytes but not the marker's two, hence 2 + length. The
    // margin of 18 bytes keeps the callers' reads at fixed offsets inside the file, up to the end
    // of the eight-byte TIFF header.
    for (let at = 2; at + 18 < view.byteLength && view.getUint16(at) !== START_OF_SCAN; at += 2 + view.getUint16(at + 2)) yield at;
}

const viewOf = (jpeg: Uint8Array) => new DataView(jpeg.buffer, jpeg.byteOffset, jpeg.byteLength);

/** From 1, upright, to 8. */
export function readOrientation(jpeg: Uint8Array): number {
    const view = viewOf(jpeg);
    for (const at of findSegments(view)) {
        const isExif = view.getUint16(at) === APPLICATION_DATA && view.getUint32(at + 4) === 0x45786966;
        if (isExif) return findOrientation(new DataView(jpeg.buffer, jpeg.byteOffset + at + 10, view.byteLength - at - 10)) ?? 1;
    }
    return 1;
}

/** Whether there are four colours, as printers have them. */
export function hasInkColors(jpeg: Uint8Array): boolean {
    const view = viewOf(jpeg);
    for (const at of findSegments(view)) {
        const marker = view.getUint16(at);
        const isFrame = marker >= 0xffc0 && marker <= 0xffcf && ![0xffc4, 0xffc8, 0xffcc].includes(marker);
        if (isFrame) return view.getUint8(at + 9) === 4;
    }
    return false;
}

function findOrientation(tiff: DataView): number | undefined {
    const isLittleEndian = tiff.getUint16(0) === 0x4949;
    // Zero beyond the end: a directory outside the file has no entries, and a cut-off one matches
    // nothing further.
    const short = (at: number) => (at + 2 <= tiff.byteLength ? tiff.getUint16(at, isLittleEndian) : 0);
    const directory = tiff.getUint32(4, isLittleEndian);
    for (let entry = 0; entry < short(directory); entry++) {
        const at = directory + 2 + 12 * entry;
        const value = short(at + 8);
        if (short(at) === ORIENTATION) return value >= 1 && value <= 8 ? value : undefined;
    }
    return undefined;
}

export function turnUpright(image: DecodedImage, orientation: number): DecodedImage {
    if (orientation === 1) return image;
    const isOnSide = orientation >= 5;
    const isMirroredAcross = [2, 3, 7, 8].includes(orientation);
    const isMirroredDown = [3, 4, 6, 7].includes(orientation);
    const [width, height] = isOnSide ? [image.height, image.width] : [image.width, image.height];
    const from = new Uint32Array(image.data.slice().buffer);
    const pixels = new Uint32Array(from.length);
    for (let y = 0; y < height; y++)
        for (let x = 0; x < width; x++) {
            // Orientation 6 turns a 4 by 3 image into 3 by 4: target (0, 0) reads column 0 of the
            // last row, 2, which makes a quarter turn clockwise.
            const [across, down] = isOnSide ? [y, x] : [x, y];
            const column = isMirroredAcross ? image.width - 1 - across : across;
            const row = isMirroredDown ? image.height - 1 - down : down;
            pixels[y * width + x] = from[row * image.width + column]!;
        }
    return { width, height, data: new Uint8Array(pixels.buffer) };
}
