const TABLE = Uint32Array.from({ length: 256 }, (_, number) => {
    for (let bit = 0; bit < 8; bit++) number = number & 1 ? 0xedb88320 ^ (number >>> 1) : number >>> 1;
    return number;
});

function getChecksum(bytes: Uint8Array, from: number, to: number): number {
    let checksum = -1;
    for (let at = from; at < to; at++) checksum = TABLE[(checksum ^ bytes[at]!) & 0xff]! ^ (checksum >>> 8);
    return ~checksum >>> 0;
}

const END = 0x49454e44;

/** Whether a part of the file is missing, or isn't as it was written: much quicker than to unpack it. */
export function isPngDamaged(png: Uint8Array): boolean {
    const view = new DataView(png.buffer, png.byteOffset, png.byteLength);
    for (let at = 8; at + 12 <= png.length; ) {
        const checksum = at + 8 + view.getUint32(at);
        if (checksum + 4 > png.length || view.getUint32(checksum) !== getChecksum(png, at + 4, checksum)) return true;
        if (view.getUint32(at + 4) === END) return false;
        at = checksum + 4;
    }
    return true;
}
