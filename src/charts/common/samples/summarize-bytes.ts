/*
 * Oscilloscopes send a byte for each sample, and millions of them: the first picture waits until all were read once. WebAssembly takes 16 of
 * them together. It is also as fast the first time, when JavaScript takes several times as long as later, most of all on a busy computer.
 * The module is small enough to be put together here, instruction by instruction.
 */

/** Samples of one summary. */
export const ENTRY = 64;
/** Smallest and largest sample, and the sum of all. */
export const FIELDS = 3;

/** Bytes that are summarized at once, and in the module's memory the place behind them. */
const PIECE = 1 << 16;
const NUMBER = Float64Array.BYTES_PER_ELEMENT;

// Types, and the places of parameters and variables

const [I32, F64, V128] = [0x7f, 0x7c, 0x7b];
const [FROM, TO, TARGET, OFFSET, SCALE, LOW, HIGH, KEPT] = [0, 1, 2, 3, 4, 5, 6, 7];
const PARTS = [8, 9, 10, 11];

// Instructions

const END = 0x0b;
const LOOP = [0x03, 0x40];
const get = (place: number) => [0x20, place];
const set = (place: number) => [0x21, place];
const vector = (operation: number) => (operation < 0x80 ? [0xfd, operation] : [0xfd, (operation & 0x7f) | 0x80, operation >> 7]);
const [SMALLEST, LARGEST, ADD_16] = [vector(0x77), vector(0x79), vector(0x8e)];
const [PAIRS_OF_8, PAIRS_OF_16] = [vector(0x7d), vector(0x7f)];
const [ADD, IS_LESS, TO_NUMBER, MULTIPLY, PLUS, LESSER, GREATER] = [0x6a, 0x49, 0xb8, 0xa2, 0xa0, 0xa4, 0xa5];
const move = (place: number, bytes: number) => [...get(place), 0x41, ...leb(bytes), ADD, ...set(place)];
const store = (field: number, value: number[]) => [...get(TARGET), ...value, 0x39, 0, field * NUMBER];

/** What a signed number is in the format of modules. */
function leb(value: number): number[] {
    return value < 0x40 ? [value] : [(value & 0x7f) | 0x80, ...leb(value >> 7)];
}

/** The smallest or largest of 64 bytes: of each four, then of both halves of what is left, until it is one. */
const reduce = (choose: number[]) => [
    ...[...get(PARTS[0]!), ...get(PARTS[1]!), ...choose, ...get(PARTS[2]!), ...choose, ...get(PARTS[3]!), ...choose, ...set(KEPT)],
    ...[8, 4, 2, 1].flatMap(half => {
        const other = [...get(KEPT), ...get(KEPT), ...vector(0x0d), ...Array.from({ length: 16 }, (_, i) => (i + half) % 16)];
        return [...get(KEPT), ...other, ...choose, ...set(KEPT)];
    }),
    ...[...get(KEPT), ...vector(0x16), 0, TO_NUMBER, ...get(SCALE), MULTIPLY, ...get(OFFSET), PLUS]
];

const sum = [
    ...PARTS.flatMap((part, index) => [...get(part), ...PAIRS_OF_8, ...(index ? ADD_16 : [])]),
    ...[...PAIRS_OF_16, ...set(KEPT)],
    ...[0, 1, 2, 3].flatMap(lane => [...get(KEPT), ...vector(0x1b), lane, ...(lane ? [ADD] : [])]),
    ...[TO_NUMBER, ...get(SCALE), MULTIPLY, ...get(OFFSET), 0x44, ...new Uint8Array(new Float64Array([ENTRY]).buffer), MULTIPLY, PLUS]
];

const summarizeEntries = [
    ...LOOP,
    ...PARTS.flatMap((part, index) => [...get(FROM), ...vector(0), 0, index * 16, ...set(part)]),
    ...[...reduce(SMALLEST), ...set(LOW), ...reduce(LARGEST), ...set(HIGH)],
    // A negative scale changes their places.
    ...store(0, [...get(LOW), ...get(HIGH), LESSER]),
    ...store(1, [...get(LOW), ...get(HIGH), GREATER]),
    ...store(2, sum),
    ...[...move(FROM, ENTRY), ...move(TARGET, FIELDS * NUMBER), ...get(FROM), ...get(TO), IS_LESS, 0x0d, 0],
    ...[END, END]
];

const section = (id: number, content: number[]) => [id, ...leb(content.length), ...content];
const name = (text: string) => [text.length, ...new TextEncoder().encode(text)];
const body = [2, 2, F64, 1 + PARTS.length, V128, ...summarizeEntries];
const program = [
    ...[0x00, 0x61, 0x73, 0x6d, 1, 0, 0, 0],
    ...section(1, [1, 0x60, 5, I32, I32, I32, F64, F64, 0]),
    ...section(3, [1, 0]),
    ...section(5, [1, 0, 2]),
    ...section(7, [2, ...name('memory'), 2, 0, ...name('run'), 0, 0]),
    ...section(10, [1, ...leb(body.length), ...body])
];

interface Program {
    memory: { buffer: ArrayBuffer };
    run(from: number, to: number, target: number, offset: number, scale: number): void;
}

const { WebAssembly: assembly } = globalThis as unknown as {
    WebAssembly: { Module: new (bytes: Uint8Array) => object; Instance: new (module: object) => { exports: unknown } };
};
let started: Program | undefined;

/** Bytes that stand for samples: each is `offset + byte * scale`. */
export interface SampleBytes {
    bytes: Uint8Array;
    offset: number;
    scale: number;
}

/** Fills in the summaries of all whole entries. Answers how many samples they have. */
export function summarizeBytes({ bytes, offset, scale }: SampleBytes, fields: Float64Array): number {
    const { memory, run } = (started ??= new assembly.Instance(new assembly.Module(new Uint8Array(program))).exports as Program);
    const whole = bytes.length - (bytes.length % ENTRY);
    for (let from = 0; from < whole; from += PIECE) {
        const count = Math.min(PIECE, whole - from);
        new Uint8Array(memory.buffer).set(bytes.slice(from, from + count));
        run(0, count, PIECE, offset, scale);
        fields.set(new Float64Array(memory.buffer, PIECE, (count / ENTRY) * FIELDS), (from / ENTRY) * FIELDS);
    }
    return whole;
}
