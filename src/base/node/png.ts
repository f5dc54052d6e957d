/*
 * Builds a PNG in memory: `encodePng` puts the header, the compressed rows and the end mark in
 * order, and `pngChunk` frames each of them.
 */
import { crc32, deflateSync } from 'node:zlib';

/** Rows of three bytes per pixel, each behind a byte that is 0. */
export function encodePng(width: number, height: number, rows: Buffer): Buffer {
    const header = Buffer.alloc(13);
    header.writeUInt32BE(width, 0);
    header.writeUInt32BE(height, 4);
    // Eight bits per channel, colour type 2 (RGB without alpha), no interlacing.
    header.set([8, 2, 0, 0, 0], 8);
    return Buffer.concat([
        Buffer.from([137, 80, 78, 71, 13, 10, 26, 10]),
        pngChunk('IHDR', header),
        pngChunk('IDAT', deflateSync(rows)),
        pngChunk('IEND', Buffer.alloc(0))
    ]);
}

function pngChunk(type: string, data: Buffer): Buffer {
    const chunk = Buffer.alloc(12 + data.length);
    chunk.writeUInt32BE(data.length, 0);
    chunk.write(type, 4, 'latin1');
    chunk.set(data, 8);
    // The checksum covers type and data, not the length: with 13 bytes of data it spans bytes 4 to
    // 20 and stands at 21.
    chunk.writeUInt32BE(crc32(chunk.subarray(4, 8 + data.length)), 8 + data.length);
    return chunk;
}
