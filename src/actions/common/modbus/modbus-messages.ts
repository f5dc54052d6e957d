/* Requests and answers as the Modbus application protocol defines them, without what the line adds. */

export const READ_COILS = 1;
export const READ_DISCRETE_INPUTS = 2;
export const READ_HOLDING_REGISTERS = 3;
export const READ_INPUT_REGISTERS = 4;
export const WRITE_SINGLE_COIL = 5;
export const WRITE_SINGLE_REGISTER = 6;
export const WRITE_MULTIPLE_COILS = 15;
export const WRITE_MULTIPLE_REGISTERS = 16;

/** Set in the function code of an answer that says what is wrong. */
export const EXCEPTION = 0x80;

/**
 * The place in the list is the exception code, so the order must stay: 2 gives 'Illegal data
 * address'. For a code past the end, readAnswer falls back to a general text.
 */
const EXCEPTIONS = [
    '',
    'Illegal function',
    'Illegal data address',
    'Illegal data value',
    'Server device failure',
    'Acknowledge',
    'Server device busy',
    '',
    'Memory parity error',
    '',
    'Gateway path unavailable',
    'Gateway target device failed to respond'
];

/**
 * One comparison is enough because the four reading codes are the lowest. A code with the
 * exception bit set is above them and doesn't count as reading.
 */
const isReading = (code: number) => code <= READ_INPUT_REGISTERS;
const hasBits = (code: number) => code === READ_COILS || code === READ_DISCRETE_INPUTS || code === WRITE_MULTIPLE_COILS;

/**
 * Splits each value into two bytes, the high one first: 0x1234 becomes 0x12, 0x34.
 */
const words = (...values: number[]) => values.flatMap(value => [(value >> 8) & 0xff, value & 0xff]);

function checkWord(value: number, what: string): void {
    if (!Number.isInteger(value) || value < 0 || value > 0xffff) throw new Error(`invalid ${what}`);
}

/** As many as one message can hold. */
function checkQuantity(quantity: number, max: number, what: string): void {
    if (!Number.isInteger(quantity) || quantity < 1 || quantity > max) throw new Error(`invalid ${what}: 1 to ${max} at once`);
}

export function makeReadRequest(code: number, address: number, quantity: number): Uint8Array {
    checkWord(address, 'Starting register address');
    // Both limits come to 250 bytes of data, 2000 / 8 or 125 * 2, which the single byte count of
    // the answer can still express.
    checkQuantity(quantity, hasBits(code) ? 2000 : 125, 'Quantity of registers');
    return Uint8Array.of(code, ...words(address, quantity));
}

export function makeWriteCoilRequest(address: number, value: boolean): Uint8Array {
    checkWord(address, 'Register address');
    // The protocol has just two values for a single coil: 0xff00 for on and 0 for off.
    return Uint8Array.of(WRITE_SINGLE_COIL, ...words(address, value ? 0xff00 : 0));
}

/** Negative values are written in two's complement. */
export function makeWriteRegisterRequest(address: number, value: number): Uint8Array {
    checkWord(address, 'Register address');
    return Uint8Array.of(WRITE_SINGLE_REGISTER, ...words(address, toRegister(value, 'Register value')));
}

export function makeWriteCoilsRequest(address: number, values: readonly boolean[]): Uint8Array {
    checkWord(address, 'Starting register address');
    checkQuantity(values.length, 1968, 'Coil values');
    const bytes = new Array<number>(Math.ceil(values.length / 8)).fill(0);
    // Eight coils share a byte, the first in the lowest bit. Ten coils take two bytes, and the one
    // at index 9 goes to byte 1, bit 1. Unused high bits stay 0.
    for (const [index, value] of values.entries()) if (value) bytes[index >> 3]! |= 1 << (index & 7);
    return Uint8Array.of(WRITE_MULTIPLE_COILS, ...words(address, values.length), bytes.length, ...bytes);
}

export function makeWriteRegistersRequest(address: number, values: readonly number[]): Uint8Array {
    checkWord(address, 'Starting register address');
    checkQuantity(values.length, 123, 'Register values');
    // Converted before the message is put together, so one value out of range stops the whole
    // request.
    const registers = values.map(value => toRegister(value, 'Register values'));
    return Uint8Array.of(WRITE_MULTIPLE_REGISTERS, ...words(address, values.length), values.length * 2, ...words(...registers));
}

/**
 * Takes the signed and the unsigned range alike: -1 and 65535 both become 0xffff.
 */
function toRegister(value: number, what: string): number {
    if (!Number.isInteger(value) || value < -0x8000 || value > 0xffff) throw new Error(`invalid ${what}`);
    return value & 0xffff;
}

/** The length of an answer, as far as its first bytes tell it. */
export function getAnswerLength(code: number, byteCount: number | undefined): number | undefined {
    // Counts from the function code on, without device number or checksum. An exception is the
    // code and one detail byte; an answer to writing is the code and two words; an answer to
    // reading is the code, the byte count and the data, so 3 registers give 2 + 6 = 8. Undefined
    // means that the byte count hasn't arrived yet.
    if (code & EXCEPTION) return 2;
    if (!isReading(code)) return 5;
    return byteCount === undefined ? undefined : 2 + byteCount;
}

/** The values of an answer to a request for reading; none for writing. */
export function readAnswer(request: Uint8Array, answer: Uint8Array): (number | boolean)[] {
    const [code, detail = 0] = answer as unknown as [number, number?];
    // Must come first: with the exception bit set, the code would pass for one of writing and the
    // failure would end as an empty list.
    if (code & EXCEPTION) throw new Error(`${EXCEPTIONS[detail] || 'Modbus exception'} (${detail})`);
    if (!isReading(code)) return [];
    // The quantity is taken from the request, since the answer counts only whole bytes: 10 coils
    // come in 2 bytes, and the 6 bits of padding have to be dropped.
    const quantity = request[3]! * 256 + request[4]!;
    const data = answer.subarray(2);
    if (data.length < (hasBits(code) ? Math.ceil(quantity / 8) : quantity * 2)) throw new Error('The answer is too short');
    // Registers are read as unsigned, so a -1 that was written comes back as 65535.
    return Array.from({ length: quantity }, (_, index) =>
        hasBits(code) ? (data[index >> 3]! & (1 << (index & 7))) !== 0 : data[index * 2]! * 256 + data[index * 2 + 1]!
    );
}
