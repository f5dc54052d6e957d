/// <reference lib="es2024.arraybuffer" />
const ALIGNMENT = 8;
const FIRST_SIZE = 1 << 20;
const MOST = 2 ** 30;

/** The memory that callers and an engine share by addresses, as a compiled program would have it. */
export class Memory {
    private readonly buffer = new ArrayBuffer(FIRST_SIZE, { maxByteLength: MOST });
    readonly bytes = new Uint8Array(this.buffer);
    readonly signedBytes = new Int8Array(this.buffer);
    readonly shorts = new Int16Array(this.buffer);
    readonly unsignedShorts = new Uint16Array(this.buffer);
    readonly words = new Int32Array(this.buffer);
    readonly unsignedWords = new Uint32Array(this.buffer);
    readonly floats = new Float32Array(this.buffer);
    readonly doubles = new Float64Array(this.buffer);
    /** Address 0 means "nothing". */
    private end = ALIGNMENT;
    private readonly sizes = new Map<number, number>();
    private readonly freed = new Map<number, number[]>();
    private readonly encoder = new TextEncoder();
    /** A text may begin with the character that otherwise marks the order of bytes. */
    private readonly decoder = new TextDecoder('utf-8', { ignoreBOM: true });

    /** Answers the address of a new block, or 0 when there is no room for it. */
    allocate(size: number): number {
        const whole = roundUp(size);
        const address = this.freed.get(whole)?.pop() ?? this.extend(whole);
        if (address) this.sizes.set(address, whole);
        return address;
    }

    private extend(size: number): number {
        const end = this.end + size;
        if (!(end <= MOST)) return 0;
        if (end > this.buffer.byteLength) this.buffer.resize(Math.min(MOST, Math.max(end, this.buffer.byteLength * 2)));
        const address = this.end;
        this.end = end;
        return address;
    }

    /** Blocks of one size are used again for the same size. Answers false for an address at which no block begins, or no longer. */
    free(address: number): boolean {
        const size = this.sizes.get(address);
        if (size === undefined) return false;
        this.sizes.delete(address);
        const others = this.freed.get(size);
        if (others) others.push(address);
        else this.freed.set(size, [address]);
        return true;
    }

    writeText(text: string): number {
        const bytes = this.encoder.encode(text);
        const address = this.allocate(bytes.length + 1);
        if (!address) return 0;
        this.bytes.set(bytes, address);
        this.bytes[address + bytes.length] = 0;
        return address;
    }

    readText(address: number): string {
        if (!address) return '';
        return this.decoder.decode(this.bytes.slice(address, this.bytes.indexOf(0, address)));
    }

    compare(a: number, b: number): number {
        for (let i = 0; ; i++) {
            const difference = this.bytes[a + i]! - this.bytes[b + i]!;
            if (difference !== 0 || this.bytes[a + i] === 0) return difference;
        }
    }
}

/** There are few sizes, four between a number and its double, so that what grows a little each time finds the blocks that it has left. */
function roundUp(size: number): number {
    const step = Math.max(ALIGNMENT, 2 ** (Math.floor(Math.log2(size)) - 2));
    return Math.max(ALIGNMENT, Math.ceil(size / step) * step);
}

export type SharedMemory = ReturnType<typeof shareMemory>;

/** The memory under the names by which callers of compiled engines know it. */
export const shareMemory = (memory: Memory) => ({
    HEAP8: memory.signedBytes,
    HEAPU8: memory.bytes,
    HEAP16: memory.shorts,
    HEAPU16: memory.unsignedShorts,
    HEAP32: memory.words,
    HEAPU32: memory.unsignedWords,
    HEAPF32: memory.floats,
    HEAPF64: memory.doubles,
    stringToNewUTF8: (text: string) => memory.writeText(text),
    UTF8ToString: (address: number) => memory.readText(address)
});
