import { bytesToHex } from '../../base/common/bytes.ts';

const LINE_FEED = 10;
const BLANKS = new Set([13, 32, 9]);
const LETTER_S = 83;
/** How many bytes the address of a record has, by the digit after the "S". */
const ADDRESS_LENGTHS = [2, 2, 3, 4, 0, 2, 3, 4, 3, 2];
const FIRST_END = 7;

/**
 * Looks through a firmware file in Motorola's S-record format, and answers the title that it gives itself. Throws when
 * a byte of it is wrong or its end is missing: such a file must not reach an instrument.
 */
export function checkFirmwareFile(bytes: Uint8Array): string {
    let title = '';
    let isEnded = false;
    for (let start = 0, line = 1; start < bytes.length; line++) {
        const lineFeed = bytes.indexOf(LINE_FEED, start);
        const next = lineFeed < 0 ? bytes.length : lineFeed + 1;
        let end = lineFeed < 0 ? next : lineFeed;
        while (end > start && BLANKS.has(bytes[end - 1]!)) end--;
        if (end > start) {
            const record = readRecord(bytes, start, end);
            if (!record || isEnded) throw new Error(line === 1 ? 'This is no firmware file' : `The firmware file is damaged in line ${line}`);
            if (record.type === 0) title = String.fromCharCode(...record.data);
            isEnded = record.type >= FIRST_END;
        }
        start = next;
    }
    if (!isEnded) throw new Error(bytes.length === 0 ? 'The firmware file is empty' : 'The firmware file is incomplete');
    return title;
}

/** Nothing when the record is none, or one of its bytes is wrong. */
function readRecord(bytes: Uint8Array, start: number, end: number): { type: number; data: Uint8Array } | undefined {
    const type = bytes[start + 1]! - 48;
    const addressLength = ADDRESS_LENGTHS[type];
    if (bytes[start] !== LETTER_S || !addressLength) return undefined;
    const record = new Uint8Array((end - start - 2) >> 1);
    let sum = 0;
    for (let index = 0; index < record.length; index++) {
        const value = 16 * digitOf(bytes[start + 2 + 2 * index]!) + digitOf(bytes[start + 3 + 2 * index]!);
        if (!(value >= 0)) return undefined;
        record[index] = value;
        sum += value;
    }
    // The first byte counts those that follow, and the last one makes the sum of all whole.
    if (2 * record.length !== end - start - 2 || record[0] !== record.length - 1 || (sum & 255) !== 255) return undefined;
    return { type, data: record.subarray(1 + addressLength, -1) };
}

/** The value of a hexadecimal digit; NaN for any other character. */
function digitOf(character: number): number {
    if (character >= 48 && character <= 57) return character - 48;
    const letter = character & ~32;
    return letter >= 65 && letter <= 70 ? letter - 55 : NaN;
}

/** A firmware file with this title. */
export function makeFirmwareFile(title: string, content: Uint8Array): Uint8Array {
    const lines = [recordOf(0, 0, new TextEncoder().encode(title))];
    for (let address = 0; address < content.length; address += 32) lines.push(recordOf(3, address, content.subarray(address, address + 32)));
    return new TextEncoder().encode([...lines, recordOf(7, 0, new Uint8Array()), ''].join('\n'));
}

function recordOf(type: number, address: number, data: Uint8Array): string {
    const addressLength = ADDRESS_LENGTHS[type]!;
    const bytes = [addressLength + data.length + 1, ...Array.from({ length: addressLength }, (_, index) => (address >>> (8 * (addressLength - 1 - index))) & 255), ...data];
    const sum = bytes.reduce((sum, byte) => sum + byte, 0);
    return `S${type}${bytesToHex([...bytes, 255 - (sum & 255)]).toUpperCase()}`;
}
