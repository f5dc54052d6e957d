import { unzlibSync } from 'fflate';
import { type Font, parse } from 'opentype.js';

/** How characters are combined. Nothing here draws texts, and a short table can name the same long list thousands of times. */
const UNUSED_TABLES = ['GDEF', 'GPOS', 'GSUB'];
const MOST_CHARACTERS = 0x110000;

/** Reads a font file, and the codes of its characters in the file's order. */
export function parseFont(bytes: Uint8Array): { font: Font; codes: number[] } {
    const font = tryToParse(bytes);
    if (!font?.supported) throw new Error('Font is not supported!');
    const { glyphIndexMap: places } = font.tables.cmap;
    const codes = Object.keys(places).map(Number).filter(code => places[code]! < font.numGlyphs);
    // Characters that look alike share their drawing: a no-break space that of the space.
    return { font, codes: codes.sort((a, b) => places[a]! - places[b]!) };
}

/** The parser fails at damaged files in ways that tell users nothing. */
function tryToParse(bytes: Uint8Array): Font | undefined {
    try {
        // Else it would make objects of tens of thousands of glyphs, while the page waits.
        return parse(prepare(bytes.slice()).buffer, { lowMemory: true });
    } catch (error) {
        console.warn('A font file could not be read:', error);
        return undefined;
    }
}

/** The parser reads all that a font says, however long that takes. What is never needed gets a name that it doesn't know. */
function prepare(bytes: Uint8Array<ArrayBuffer>): Uint8Array<ArrayBuffer> {
    const data = new DataView(bytes.buffer);
    const readTag = (place: number) => String.fromCharCode(...bytes.subarray(place, place + 4));
    const isPacked = readTag(0) === 'wOFF';
    const [countPlace, first, size] = isPacked ? [12, 44, 20] : [4, 12, 16];
    for (let index = 0; index < data.getUint16(countPlace); index++) {
        const entry = first + index * size;
        const tag = readTag(entry);
        if (UNUSED_TABLES.includes(tag)) bytes.fill(0, entry, entry + 4);
        if (tag !== 'cmap') continue;
        const [start, length, fullLength] = isPacked ? [4, 8, 12].map(place => data.getUint32(entry + place)) : [data.getUint32(entry + 8)];
        const table = bytes.slice(start, length === undefined ? undefined : start! + length);
        checkRanges(length === fullLength ? table : unzlibSync(table, { out: new Uint8Array(fullLength!) }));
    }
    return bytes;
}

/** A few bytes can name a range of billions of characters, or the same ranges again and again. */
function checkRanges(table: Uint8Array): void {
    const data = new DataView(table.buffer, table.byteOffset);
    let ranges = 0;
    for (let index = 0; index < data.getUint16(2); index++) {
        const start = data.getUint32(8 + index * 8);
        if (![12, 13].includes(data.getUint16(start))) continue;
        let count = 0;
        for (let group = 0; group < data.getUint32(start + 12); group++) {
            const place = start + 16 + group * 12;
            count += Math.max(0, data.getUint32(place + 4) - data.getUint32(place) + 1);
            if (count > MOST_CHARACTERS || ++ranges > MOST_CHARACTERS) throw new Error('It names more characters than there are');
        }
    }
}
