const utf8 = new TextDecoder();

/** Reads numbers with the low byte first, one after the other. Beyond the end of the data all bytes are 0. */
export class ByteReader {
    private readonly scratch = new DataView(new ArrayBuffer(8));

    constructor(
        private readonly bytes: Uint8Array,
        public position = 0
    ) {}

    uint8(): number {
        return this.read(1).getUint8(0);
    }

    uint16(): number {
        return this.read(2).getUint16(0, true);
    }

    uint32(): number {
        return this.read(4).getUint32(0, true);
    }

    /** As the decimal number that was meant: 0.1, not 0.10000000149. */
    float(): number {
        const value = this.read(4).getFloat32(0, true);
        for (let digits = 6; digits < 9; digits++) {
            const short = Number(value.toPrecision(digits));
            if (Math.fround(short) === value) return short;
        }
        return value;
    }

    double(): number {
        return this.read(8).getFloat64(0, true);
    }

    text(length: number): string {
        const start = this.position;
        this.position += length;
        return utf8.decode(this.bytes.slice(start, start + Math.max(length, 0)));
    }

    private read(count: number): DataView {
        for (let i = 0; i < count; i++) this.scratch.setUint8(i, this.bytes[this.position + i] ?? 0);
        this.position += count;
        return this.scratch;
    }
}
