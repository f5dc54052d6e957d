import { toBase64 } from '../../../base/common/base64.ts';
import type { Surface } from '../../common/device-drawing/surface.ts';

const HEADER = 14;
const INFO = 108;
const MASKS = [0x000000ff, 0x0000ff00, 0x00ff0000, 0xff000000];

/** The picture as an address of an image. The pixels stand in it as they are: browsers read that at once, and nothing is compressed. */
export function toImageUrl({ data, width, height }: Surface): string {
    const bytes = new Uint8Array(HEADER + INFO + data.length);
    const view = new DataView(bytes.buffer);
    bytes.set([0x42, 0x4d]);
    view.setUint32(2, bytes.length, true);
    view.setUint32(10, HEADER + INFO, true);
    view.setUint32(HEADER, INFO, true);
    view.setInt32(HEADER + 4, width, true);
    // The first row is the uppermost.
    view.setInt32(HEADER + 8, -height, true);
    view.setUint16(HEADER + 12, 1, true);
    view.setUint16(HEADER + 14, 32, true);
    view.setUint32(HEADER + 16, 3, true);
    MASKS.forEach((mask, index) => view.setUint32(HEADER + 40 + 4 * index, mask, true));
    bytes.set([0x42, 0x47, 0x52, 0x73], HEADER + 56);
    bytes.set(data, HEADER + INFO);
    return `data:image/bmp;base64,${toBase64(bytes)}`;
}
