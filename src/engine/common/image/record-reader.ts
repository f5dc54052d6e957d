type Numbers<Count extends number, Found extends number[] = []> = Found['length'] extends Count ? Found : Numbers<Count, [...Found, number]>;

/** Reads one record of an asset image. Offsets are those from its start; references count from where they stand. */
export class RecordReader {
    constructor(
        private readonly view: DataView,
        readonly start = 0
    ) {}

    uint8(offset: number): number {
        return this.view.getUint8(this.start + offset);
    }

    int8(offset: number): number {
        return this.view.getInt8(this.start + offset);
    }

    int16(offset: number): number {
        return this.view.getInt16(this.start + offset, true);
    }

    /** So many fields of this type, one after the other. */
    int16s<Count extends number>(offset: number, count: Count): Numbers<Count> {
        return Array.from({ length: count }, (_, index) => this.int16(offset + index * 2)) as Numbers<Count>;
    }

    uint16(offset: number): number {
        return this.view.getUint16(this.start + offset, true);
    }

    int32(offset: number): number {
        return this.view.getInt32(this.start + offset, true);
    }

    uint32(offset: number): number {
        return this.view.getUint32(this.start + offset, true);
    }

    float(offset: number): number {
        return this.view.getFloat32(this.start + offset, true);
    }

    double(offset: number): number {
        return this.view.getFloat64(this.start + offset, true);
    }

    at(offset: number): RecordReader {
        return new RecordReader(this.view, this.start + offset);
    }

    /** The record that the field refers to; nothing when it refers to none. */
    reference(offset: number): RecordReader | undefined {
        const distance = this.int32(offset);
        return distance === 0 ? undefined : this.at(offset + distance);
    }

    /** The records of a list, each found through an offset of its own. */
    list(offset: number): RecordReader[] {
        const table = this.reference(offset + 4);
        return table ? Array.from({ length: this.uint32(offset) }, (_, index) => table.reference(index * 4)!) : [];
    }

    /** The elements of a list that stand side by side. */
    numbers(offset: number, size: number, read: (record: RecordReader, offset: number) => number): number[] {
        const block = this.reference(offset + 4);
        return block ? Array.from({ length: this.uint32(offset) }, (_, index) => read(block, index * size)) : [];
    }

    bytes(offset: number, length: number): Uint8Array {
        return new Uint8Array(this.view.buffer, this.view.byteOffset + this.start + offset, length);
    }

    /** The text that begins here. */
    text(): string {
        const { buffer, byteOffset, byteLength } = this.view;
        const bytes = new Uint8Array(buffer, byteOffset, byteLength);
        return decoder.decode(bytes.subarray(this.start, bytes.indexOf(0, this.start)));
    }

    textAt(offset: number): string {
        return this.reference(offset)?.text() ?? '';
    }

    /** The 16-bit words from here on, as expressions have them. */
    words(): Uint16Array {
        const { buffer, byteOffset, byteLength } = this.view;
        // Those between the parts of other texts may begin anywhere.
        if ((byteOffset + this.start) % 2) return new Uint16Array(buffer.slice(byteOffset + this.start, byteOffset + byteLength - ((byteLength - this.start) % 2)));
        return new Uint16Array(buffer, byteOffset + this.start, (byteLength - this.start) >> 1);
    }
}

const decoder = new TextDecoder();
