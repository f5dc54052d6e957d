import type { ImageWriter } from '../../../pages/common/build/image-writer.ts';
import { atOnce } from '../../../project/common/work-in-slices.ts';

/** No image is larger. */
const CAPACITY = 32 * 1024 * 1024;
const FIRST_CAPACITY = 256 * 1024;
/** How much is written in one step, whichever comes first. */
const OBJECTS_IN_STEP = 32;
const BYTES_IN_STEP = 32 * 1024;

type Write = () => void;

/** All that the writers of image records use. */
export interface RecordWriter extends ImageWriter {
    /** Nothing is written; what is asked for gets its number. */
    readonly isDryRun: boolean;
    /** The same list of offsets, but objects with equal keys stand in the image once. Those without a key have a place each. */
    writeSharedArray<T>(items: readonly T[], write: (item: T) => void, getKey: (item: T) => number | undefined): void;
    writeUint64(value: number): void;
    /** The head of a list that is complete only when everything else has been written. */
    writeFutureArray(write: Write): void;
    addPadding(): void;
    addPadding8(): void;
}

/** Writes an element of a list; what stands alone is written without one. */
type WriteItem = (item: never, position: number) => void;

/** Objects whose offsets stand one after the other. An image has many lists, most of them short: each waits as one record. */
interface DeferredObjects {
    /** The place of the first offset. */
    field: number;
    items: readonly unknown[];
    /** As it was written before them. */
    length: number;
    write: WriteItem;
    alignment: number;
    kind: Kind;
    getKey?: (item: never) => number | undefined;
}

/**
 * Objects have an offset each. Of a table the offsets come next, and its objects later. Numbers stand together behind one offset.
 */
type Kind = 'objects' | 'table' | 'numbers';

/** Stands alone. */
const ONE: readonly unknown[] = [undefined];

/**
 * The little-endian writer of the asset image. Records hold offsets, counted from the offset itself, to what stands elsewhere; that
 * follows later, in the order in which the offsets were written.
 */
export class DataBuffer implements RecordWriter {
    readonly isDryRun = false;
    private bytes = new Uint8Array(FIRST_CAPACITY);
    private view = new DataView(this.bytes.buffer);
    private offset = 0;
    /** Those that were written leave a gap: an image has tens of thousands. */
    private readonly objects: (DeferredObjects | undefined)[] = [];
    /** Where the objects stand that others share, by their keys. */
    private readonly shared = new Map<number, number>();
    private readonly futureArrays: { head: number; write: Write }[] = [];

    constructor(
        /** Texts are UTF-8, else one byte for each character. */
        private readonly utf8Support: boolean,
        /** Hears of a value that doesn't fit into its byte, which stays 0. */
        private readonly onByteOutOfRange: (value: number) => void = value => console.error('A byte can not hold', value)
    ) {}

    get size(): number {
        return this.offset;
    }

    /** The written bytes; cut to their size by `finalize`. */
    get buffer(): Uint8Array<ArrayBuffer> {
        return this.bytes;
    }

    writeInt8(value: number): void {
        const offset = this.advance(1);
        this.view.setInt8(offset, checkRange(value, -0x80, 0x7f));
    }

    writeUint8(value: number): void {
        const offset = this.advance(1);
        if (value >= 0 && value <= 0xff) this.bytes[offset] = value;
        else this.onByteOutOfRange(value);
    }

    writeInt16(value: number): void {
        const offset = this.advance(2, 2, 1);
        this.view.setInt16(offset, checkRange(value, -0x8000, 0x7fff), true);
    }

    writeUint16(value: number): void {
        const offset = this.advance(2, 2, 2);
        this.view.setUint16(offset, checkRange(value, 0, 0xffff), true);
    }

    writeUint16NonAligned(value: number): void {
        const offset = this.advance(2);
        this.view.setUint16(offset, checkRange(value, 0, 0xffff), true);
    }

    writeInt32(value: number): void {
        const offset = this.advance(4, 4, 3);
        this.view.setInt32(offset, checkRange(value, -0x80000000, 0x7fffffff), true);
    }

    writeUint32(value: number): void {
        const offset = this.advance(4, 4, 4);
        this.view.setUint32(offset, checkRange(value, 0, 0xffffffff), true);
    }

    writeUint64(value: number): void {
        const offset = this.advance(8, 8, 5);
        this.view.setBigUint64(offset, BigInt(checkRange(value, 0, Number.MAX_SAFE_INTEGER)), true);
    }

    writeFloat(value: number): void {
        const offset = this.advance(4, 4, 6);
        this.view.setFloat32(offset, value, true);
    }

    writeDouble(value: number): void {
        const offset = this.advance(8, 8, 7);
        this.view.setFloat64(offset, value, true);
    }

    writeUint8Array(bytes: Uint8Array | readonly number[]): void {
        const offset = this.advance(bytes.length, 4, 8);
        this.bytes.set(bytes, offset);
        this.addPadding();
    }

    writeString(text: string): void {
        const bytes = this.utf8Support ? new TextEncoder().encode(text) : Uint8Array.from(text, character => character.charCodeAt(0));
        const offset = this.advance(bytes.length + 1, 4, 9);
        this.bytes.set(bytes, offset);
        this.addPadding();
    }

    writeArray<T>(items: readonly T[], write: (item: T, position: number) => void, alignment: 4 | 8 = 4): void {
        if (this.writeLength(items, 10)) this.objects.push({ field: this.advance(4, 4, 13), items, length: items.length, write: write as WriteItem, alignment, kind: 'table' });
    }

    writeSharedArray<T>(items: readonly T[], write: (item: T) => void, getKey: (item: T) => number | undefined): void {
        this.writeArray(items, write);
        if (items.length > 0) this.objects.at(-1)!.getKey = getKey as DeferredObjects['getKey'];
    }

    writeNumberArray<T>(items: readonly T[], write: (item: T, position: number) => void): void {
        if (this.writeLength(items, 12)) this.objects.push({ field: this.advance(4, 4, 13), items, length: items.length, write: write as WriteItem, alignment: 4, kind: 'numbers' });
    }

    /** Answers whether there is something to write. */
    private writeLength({ length }: readonly unknown[], check: number): boolean {
        this.advance(0, 4, check);
        this.writeUint32(length);
        if (length === 0) this.writeUint32(0);
        return length > 0;
    }

    writeFutureArray(write: Write): void {
        this.futureArrays.push({ head: this.advance(8, 4, 11), write });
    }

    writeObjectOffset(write: Write, alignment: 4 | 8 = 4): void {
        this.objects.push({ field: this.advance(4, 4, 13), items: ONE, length: 1, write, alignment, kind: 'objects' });
    }

    addPadding(): void {
        this.align(4);
    }

    addPadding8(): void {
        this.align(8);
    }

    /** Writes everything that was deferred and cuts the buffer to its size. Nothing is written afterwards. */
    finalize(): void {
        atOnce(this.finalizeInSteps());
    }

    *finalizeInSteps(): Generator<void> {
        this.addPadding();
        yield* this.writeObjects();
        const end = this.offset;
        for (const { head, write } of this.futureArrays) {
            this.offset = head;
            write();
        }
        this.offset = end;
        yield* this.writeObjects();
        this.bytes = this.bytes.slice(0, this.offset);
    }

    finalizeObjectList(): void {
        atOnce(this.writeObjects());
    }

    /** Objects may queue further ones while they are written. */
    private *writeObjects(): Generator<void> {
        let end = this.offset + BYTES_IN_STEP;
        let count = 0;
        for (let i = 0; i < this.objects.length; i++) {
            const object = this.objects[i]!;
            this.objects[i] = undefined;
            const { field, items, length, write, alignment, kind, getKey } = object;
            if (kind !== 'objects') {
                this.align(4);
                const start = this.offset;
                this.view.setInt32(field, start - field, true);
                if (kind === 'numbers') {
                    for (let position = 0; position < length; position++) write(items[position] as never, position);
                    this.align(4);
                } else {
                    this.advance(4 * length);
                    object.field = start;
                    object.kind = 'objects';
                    this.objects.push(object);
                }
                continue;
            }
            for (let position = 0; position < length; position++) {
                const key = getKey?.(items[position] as never);
                const known = key === undefined ? undefined : this.shared.get(key);
                if (known !== undefined) {
                    this.view.setInt32(field + 4 * position, known - (field + 4 * position), true);
                    continue;
                }
                this.align(alignment);
                const start = this.offset;
                if (key !== undefined) this.shared.set(key, start);
                write(items[position] as never, position);
                this.align(alignment);
                this.view.setInt32(field + 4 * position, start - (field + 4 * position), true);
                if (++count % OBJECTS_IN_STEP !== 0 && this.offset < end) continue;
                yield;
                end = this.offset + BYTES_IN_STEP;
            }
        }
        this.objects.length = 0;
    }

    private align(alignment: number): void {
        this.advance(-this.offset & (alignment - 1));
    }

    /** Makes room and answers where it begins. */
    private advance(size: number, alignment = 1, check = 0): number {
        const { offset } = this;
        if ((offset & (alignment - 1)) !== 0) throw new Error(`invalid offset ${check}`);
        if (offset + size > this.bytes.length) this.grow(offset + size);
        this.offset += size;
        return offset;
    }

    private grow(size: number): void {
        if (size > CAPACITY) throw new Error(`The assets need more than ${CAPACITY / 1024 / 1024} MB`);
        const { bytes } = this;
        this.bytes = new Uint8Array(Math.min(Math.max(size, bytes.length * 2), CAPACITY));
        this.bytes.set(bytes);
        this.view = new DataView(this.bytes.buffer);
    }
}

function checkRange(value: number, min: number, max: number): number {
    if (!(value >= min && value <= max)) throw new RangeError(`The value ${value} is out of range: it must be between ${min} and ${max}`);
    return value;
}

const nothing = () => {};

/**
 * Writes nothing, and runs what `DataBuffer` defers at once: a build first lets everything be written here, so that all that the
 * image refers to has its number.
 */
export class DummyDataBuffer implements RecordWriter {
    readonly isDryRun = true;
    readonly size = 0;
    readonly buffer = new Uint8Array();
    writeInt8 = nothing;
    writeUint8 = nothing;
    writeInt16 = nothing;
    writeUint16 = nothing;
    writeUint16NonAligned = nothing;
    writeInt32 = nothing;
    writeUint32 = nothing;
    writeUint64 = nothing;
    writeFloat = nothing;
    writeDouble = nothing;
    writeUint8Array = nothing;
    writeString = nothing;
    addPadding = nothing;
    addPadding8 = nothing;
    finalize = nothing;
    finalizeObjectList = nothing;

    writeArray<T>(items: readonly T[], write: (item: T, position: number) => void): void {
        items.forEach(write);
    }

    writeSharedArray<T>(items: readonly T[], write: (item: T) => void): void {
        this.writeArray(items, write);
    }

    writeNumberArray<T>(items: readonly T[], write: (item: T, position: number) => void): void {
        items.forEach(write);
    }

    writeObjectOffset(write: Write): void {
        write();
    }

    writeFutureArray(write: Write): void {
        write();
    }
}

/** Calls that stand deeper are carried out at once. */
const STEP_DEPTH = 2;

/** The same in steps, as large as a page's widget or a flow. */
export class SteppedDryRun extends DummyDataBuffer {
    private readonly waiting: { depth: number; write: Write }[] = [];
    private readonly last: Write[] = [];
    private depth = 0;

    *finalizeInSteps(): Generator<void> {
        yield* this.writeWaiting();
        for (const write of this.last) {
            // A list among these can be long too.
            this.waiting.push({ depth: STEP_DEPTH - 1, write });
            yield* this.writeWaiting();
        }
    }

    private *writeWaiting(): Generator<void> {
        for (const { depth, write } of this.waiting) {
            this.depth = depth;
            write();
            yield;
        }
        this.waiting.length = 0;
    }

    override writeArray<T>(items: readonly T[], write: (item: T, position: number) => void): void {
        if (this.depth < STEP_DEPTH) items.forEach((item, position) => this.defer(() => write(item, position)));
        else super.writeArray(items, write);
    }

    override writeObjectOffset(write: Write): void {
        if (this.depth < STEP_DEPTH) this.defer(write);
        else write();
    }

    override writeFutureArray(write: Write): void {
        this.last.push(write);
    }

    private defer(write: Write): void {
        this.waiting.push({ depth: this.depth + 1, write });
    }
}
