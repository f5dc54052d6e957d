/** A font file with a bitmap for one glyph at one size. */
export function withBitmap(font: Buffer, { glyph, size, width, height, depth, pixels }: { glyph: number; size: number; width: number; height: number; depth: number; pixels: number[] }): Buffer {
    // Both helpers write the highest byte first. long leaves its upper two bytes 0, so it holds
    // values up to 65535 only: long(56) is 0, 0, 0, 56.
    const [short, long] = [(value: number) => [value >> 8, value & 255], (value: number) => [0, 0, value >> 8, value & 255]];
    const image = [height, width, 0, height, width + 1, ...pixels];
    const strike = [...long(56), ...long(24), ...long(1), ...long(0), ...Array<number>(24).fill(0), ...short(glyph), ...short(glyph), size, size, depth, 1];
    // The record for one glyph takes 2 + 2 + 4 bytes, hence the offset 8 to what follows it. The 4
    // skips the version in front of the image in EBDT.
    const index = [...short(glyph), ...short(glyph), ...long(8), ...short(1), ...short(1), ...long(4), ...long(0), ...long(image.length)];
    const tables = { EBLC: [0, 2, 0, 0, ...long(1), ...strike, ...index], EBDT: [0, 2, 0, 0, ...image] };

    const count = font.readUInt16BE(4);
    const head = Buffer.alloc(12 + (count + 2) * 16);
    font.copy(head, 0, 0, 12 + count * 16);
    head.writeUInt16BE(count + 2, 4);
    // Two more directory entries of 16 bytes push every old table back by 32, and the first offset
    // stands at 12 + 8.
    for (let at = 20; at < 12 + count * 16; at += 16) head.writeUInt32BE(head.readUInt32BE(at) + 32, at);
    const parts = [head, font.subarray(12 + count * 16)];
    for (const [position, [name, bytes]] of Object.entries(tables).entries()) {
        const at = 12 + (count + position) * 16;
        head.write(name, at, 'latin1');
        // Taken before the push below, this length is where the new table will begin.
        head.writeUInt32BE(Buffer.concat(parts).length, at + 8);
        head.writeUInt32BE(bytes.length, at + 12);
        parts.push(Buffer.from(bytes));
    }
    return Buffer.concat(parts);
}
