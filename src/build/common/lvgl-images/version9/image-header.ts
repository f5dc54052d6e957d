/*
 * Packs an image's format, flags, size and row length into 12 bytes and reads them back. A row
 * length that is handed in wins; 0 makes the constructor compute the shortest row that holds the
 * pixels and meets the alignment.
 */
import { bpp } from './color-format.ts';

const MAGIC = 0x19;
const SIZE = 12;

export const HeaderFlags = { PREMULTIPLIED: 0x01, COMPRESSED: 0x08 } as const;

/** What the file of an image begins with. */
export class LVGLImageHeader {
    stride: number;

    constructor(
        readonly cf: number,
        readonly w: number,
        readonly h: number,
        stride = 0,
        align = 1,
        readonly flags = 0
    ) {
        this.stride = stride || this.stride_align(align);
    }

    /** How many bytes a row takes at least. */
    get stride_default(): number {
        // The 7 rounds up: nine pixels of 1 bit give (9 + 7) / 8 = 2 bytes.
        return Math.floor((this.w * bpp(this.cf) + 7) / 8);
    }

    /** Makes rows begin at multiples of so many bytes. */
    stride_align(align: number): number {
        if (align < 1) throw new Error(`Invalid stride align: ${align}`);
        return (this.stride = Math.ceil(this.stride_default / align) * align);
    }

    get binary(): Uint8Array<ArrayBuffer> {
        const bytes = new Uint8Array(SIZE);
        const view = new DataView(bytes.buffer);
        bytes[0] = MAGIC;
        bytes[1] = this.cf;
        // Little-endian words at 2, 4, 6 and 8; the last two bytes stay 0.
        [this.flags, this.w, this.h, this.stride].forEach((value, index) => view.setUint16(2 + 2 * index, value, true));
        return bytes;
    }

    /** @contract */
    static fromBinary(bytes: Uint8Array): LVGLImageHeader {
        if (bytes.length < SIZE) throw new Error('invalid header length');
        const read = (offset: number) => bytes[offset]! | (bytes[offset + 1]! << 8);
        // A stored stride of 0 is computed anew.
        return new LVGLImageHeader(bytes[1]! & 0x1f, read(4), read(6), read(8));
    }
}
