import { EXCEPTION, getAnswerLength } from './modbus-messages.ts';

/** How messages travel on one kind of line. */
export interface Framing {
    /** Whether an answer tells which request it belongs to. */
    readonly isNumbered: boolean;
    /** `number` tells requests of one line apart. */
    wrap(unit: number, message: Uint8Array, number: number): Uint8Array;
    /** The answer, when all of it is among the received bytes. What isn't part of it is skipped. */
    find(bytes: Uint8Array, unit: number, code: number, number: number): Uint8Array | undefined;
}

const HEADER = 7;

/** A header with a number and the length stands before each message. */
export const tcpFraming: Framing = {
    isNumbered: true,
    wrap: (unit, message, number) => {
        const length = message.length + 1;
        return Uint8Array.of(number >> 8, number & 0xff, 0, 0, length >> 8, length & 0xff, unit, ...message);
    },
    find: (bytes, unit, code, number) => {
        for (let start = 0; start + HEADER < bytes.length; ) {
            const end = start + HEADER - 1 + bytes[start + 4]! * 256 + bytes[start + 5]!;
            if (end > bytes.length) return undefined;
            const isAnswer = bytes[start]! * 256 + bytes[start + 1]! === number && bytes[start + 6] === unit;
            // The answer to an earlier request may have come too late.
            if (isAnswer && (bytes[start + HEADER]! & ~EXCEPTION) === code) return bytes.slice(start + HEADER, end);
            start = Math.max(end, start + HEADER);
        }
        return undefined;
    }
};

/** Messages follow the number of the device and end with a checksum. */
export const rtuFraming: Framing = {
    isNumbered: false,
    wrap: (unit, message) => {
        const frame = Uint8Array.of(unit, ...message, 0, 0);
        const sum = crc16(frame.subarray(0, -2));
        frame[frame.length - 2] = sum & 0xff;
        frame[frame.length - 1] = sum >> 8;
        return frame;
    },
    find: (bytes, unit, code) => {
        for (let start = 0; start + 5 <= bytes.length; start++) {
            if (bytes[start] !== unit || (bytes[start + 1]! & ~EXCEPTION) !== code) continue;
            const end = start + 1 + getAnswerLength(bytes[start + 1]!, bytes[start + 2])!;
            if (end + 2 <= bytes.length && crc16(bytes.subarray(start, end)) === bytes[end]! + bytes[end + 1]! * 256) return bytes.slice(start + 1, end);
        }
        return undefined;
    }
};

function crc16(bytes: Uint8Array): number {
    let sum = 0xffff;
    for (const byte of bytes) {
        sum ^= byte;
        for (let bit = 0; bit < 8; bit++) sum = sum & 1 ? (sum >> 1) ^ 0xa001 : sum >> 1;
    }
    return sum;
}
