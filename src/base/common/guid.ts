const SIZE = 16;
/** Random bytes for many: browsers take longer to hand out a few than all that is done with them here, and copies need thousands. */
const bytes = new Uint8Array(256 * SIZE);
let place = bytes.length;

const HEX = Array.from({ length: 256 }, (_, byte) => byte.toString(16).padStart(2, '0'));
const GROUPS = [4, 6, 8, 10];

/** A new identifier for a stored or project object, such as "3f8a1c5e-0d7b-4c8e-9a52-6be1f0c4d7aa". */
export function guid(): string {
    if (place === bytes.length) {
        crypto.getRandomValues(bytes);
        place = 0;
    }
    let id = '';
    for (let i = 0; i < SIZE; i++) {
        let byte = bytes[place++]!;
        if (i === 6) byte = (byte & 0x0f) | 0x40;
        if (i === 8) byte = (byte & 0x3f) | 0x80;
        id += (GROUPS.includes(i) ? '-' : '') + HEX[byte]!;
    }
    return id;
}
