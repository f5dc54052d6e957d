import { charactersToBytes } from '../../../base/common/bytes.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { atOnce } from '../../../project/common/work-in-slices.ts';
import type { BuildMessages } from '../assets/build-messages.ts';
import { BuildException } from '../build-exception.ts';

/** What differs in the records of the old versions. Sizes are in bytes. */
export interface Format {
    version: 1 | 2;
    addressSize: 2 | 4;
    /** Of the number of items in a list. */
    countSize: 1 | 4;
    /** Of the numbers by which widgets name variables, actions and styles. */
    indexSize: 1 | 2;
    /** Numbers stand at a multiple of their size, up to this one. Records and texts are filled up to it. */
    alignment: 1 | 4;
    /** The data may be as long as this. */
    capacity: number;
}

type Field = { offset: number } & (
    | { size: 1 | 2 | 4; value: number; name: string; lowest: number; highest: number }
    | { items: readonly Struct[] }
    | { bytes: Uint8Array }
);

/** Something that has an address in the data of a device: numbers, bytes, and the addresses of others. What isn't set is 0. */
export class Struct {
    readonly fields: Field[] = [];
    address = 0;
    private end = 0;

    constructor(
        /** Where the user finds what can't be written. */
        readonly owner: QelObject,
        readonly format: Format,
        private readonly isFilledUp = true
    ) {}

    get size(): number {
        return this.isFilledUp ? roundUp(this.end, this.format.alignment) : this.end;
    }

    uint8(value: number | undefined, name = ''): this {
        return this.number(1, value, name, 0, 0xff);
    }

    int8(value: number | undefined, name: string): this {
        return this.number(1, value, name, -0x80, 0x7f);
    }

    uint16(value: number | undefined, name = ''): this {
        return this.number(2, value, name, 0, 0xffff);
    }

    int16(value: number | undefined, name = ''): this {
        return this.number(2, value, name, -0x8000, 0x7fff);
    }

    uint32(value: number): this {
        return this.number(4, value, '', 0, 0xffffffff);
    }

    /** A number that may have a sign or not, and is read accordingly. Below 0 are the numbers of things of a project that has a master. */
    index(value: number | undefined, name: string, size = this.format.indexSize): this {
        const values = 2 ** (8 * size);
        return this.number(size, value, name, value! < 0 ? -values / 2 : 0, values - 1);
    }

    bytes(bytes: Uint8Array): this {
        this.fields.push({ offset: this.take(bytes.length, 1), bytes });
        return this;
    }

    /** The address of another one, or 0. */
    pointer(target: Struct | undefined): this {
        const { addressSize } = this.format;
        this.fields.push({ offset: this.take(addressSize, addressSize), items: target ? [target] : [] });
        return this;
    }

    /** How many there are, and the address of the first. */
    list(items: readonly Struct[], name: string): this {
        const { addressSize, countSize } = this.format;
        this.number(countSize, items.length, `number of ${name}`, 0, 2 ** (8 * countSize) - 1);
        this.fields.push({ offset: this.take(addressSize, addressSize), items });
        return this;
    }

    private number(size: 1 | 2 | 4, value: number | undefined, name: string, lowest: number, highest: number): this {
        this.fields.push({ offset: this.take(size, size), size, value: value ?? 0, name, lowest, highest });
        return this;
    }

    private take(size: number, alignment: number): number {
        const offset = roundUp(this.end, Math.min(alignment, this.format.alignment));
        this.end = offset + size;
        return offset;
    }
}

export const roundUp = (size: number, alignment: number): number => Math.ceil(size / alignment) * alignment;

/** A text as devices hold it: a byte for each character, and a 0 at the end. */
export function makeText(messages: BuildMessages, owner: QelObject, text: string, format: Format): Struct {
    const unknown = /[^\x01-\xff]/u.exec(text)?.[0];
    if (unknown) {
        const code = unknown.codePointAt(0)!.toString(16).toUpperCase().padStart(4, '0');
        messages.reportError(owner, `The text "${text}" has the character U+${code}. Devices of version ${format.version} know those from U+0001 to U+00FF`);
    }
    return new Struct(owner, format).bytes(charactersToBytes(`${text}\0`));
}

const STRUCTS_IN_STEP = 1000;

/** Gives an address to everything that the root leads to, level by level, and answers all in the order of their addresses. */
export function* placeStructs(root: Struct): Generator<void, readonly Struct[]> {
    const structs = [root];
    let end = 0;
    // The list grows meanwhile.
    for (const [index, struct] of structs.entries()) {
        if (index % STRUCTS_IN_STEP === 0) yield;
        struct.address = end;
        end += struct.size;
        for (const field of struct.fields) if ('items' in field) for (const item of field.items) structs.push(item);
    }
    const { capacity, version } = root.format;
    if (end <= capacity) return structs;
    const first = structs.find(({ address, size }) => address + size > capacity)!;
    throw new BuildException(`There is no room left for this: all of its kind need ${end} bytes, and devices of version ${version} hold ${capacity}`, first.owner);
}

/** The bytes of what was placed. A number that doesn't fit is reported, and is 0. */
export function* writeStructs(messages: BuildMessages, structs: readonly Struct[]): Generator<void, Uint8Array<ArrayBuffer>> {
    const last = structs.at(-1)!;
    const bytes = new Uint8Array(last.address + last.size);
    const view = new DataView(bytes.buffer);
    const write = (at: number, size: number, value: number) => {
        if (size === 1) view.setUint8(at, value);
        else if (size === 2) view.setUint16(at, value, true);
        else view.setUint32(at, value, true);
    };
    for (const [index, { address, fields, format, owner }] of structs.entries()) {
        if (index % STRUCTS_IN_STEP === 0) yield;
        for (const field of fields) {
            const at = address + field.offset;
            if ('bytes' in field) bytes.set(field.bytes, at);
            else if ('items' in field) write(at, format.addressSize, field.items[0]?.address ?? 0);
            else {
                const { size, value, name, lowest, highest } = field;
                const fits = value >= lowest && value <= highest;
                if (!fits) messages.reportError(owner, `The ${name} is ${value}. Devices of version ${format.version} hold numbers from ${lowest} to ${highest} there`);
                write(at, size, fits ? value : 0);
            }
        }
    }
    return bytes;
}

export function* layOutInSteps(messages: BuildMessages, root: Struct): Generator<void, Uint8Array<ArrayBuffer>> {
    return yield* writeStructs(messages, yield* placeStructs(root));
}

export const layOut = (messages: BuildMessages, root: Struct): Uint8Array<ArrayBuffer> => atOnce(layOutInSteps(messages, root));
