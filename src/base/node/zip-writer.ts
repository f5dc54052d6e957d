import { readdir, stat } from 'node:fs/promises';
import { join, relative, sep } from 'node:path';
import { PassThrough, Readable } from 'node:stream';
import { pipeline } from 'node:stream/promises';
import { crc32, createDeflateRaw } from 'node:zlib';
import { readForeignFile } from './files.ts';
import { writeFileSafely } from './safe-write.ts';

export interface ZipInput {
    /** Path inside the archive, its parts joined by "/". */
    name: string;
    /** Large content may come in parts, which are taken when they are needed. */
    data: Uint8Array | string | Iterable<Uint8Array | string>;
    /** Permissions; 0644 when left out. */
    mode?: number;
    /** The content stays as it is: others read it without unpacking the archive. */
    isStored?: boolean;
}

/**
 * Packs files as tightly as possible into an archive of any size. A failure leaves an existing archive as it was. One input
 * at a time is in memory.
 */
export async function writeZip(zipPath: string, inputs: Iterable<ZipInput> | AsyncIterable<ZipInput>): Promise<void> {
    await writeFileSafely(zipPath, makeArchive(inputs));
}

/** Every accepted file below a folder, for `writeZip`, named by its path relative to that folder. */
export async function* filesOfFolder(folder: string, accept: (name: string) => boolean = () => true): AsyncGenerator<ZipInput> {
    const entries = await readdir(folder, { recursive: true, withFileTypes: true });
    const paths = entries.filter(entry => entry.isFile()).map(entry => join(entry.parentPath, entry.name));
    for (const path of paths.sort()) {
        const name = relative(folder, path).replaceAll(sep, '/');
        if (accept(name)) yield { name, data: await readForeignFile(path), mode: (await stat(path)).mode & 0o777 };
    }
}

const UTF8_NAMES = 0x800;
const STORED = 0;
const DEFLATED = 8;
const MADE_BY_UNIX = 3;
const PLAIN_FILE = 0o100000;
const VERSION = 20;
/** The first version that knows large archives. */
const VERSION_64 = 45;

/** Fields that can't hold a larger number are full, and an additional field of 64 bits follows. */
const FULL_16 = 0xffff;
const FULL_32 = 0xffffffff;

/** Each piece is packed by another thread; small ones spend their time on the way. */
const CHUNK = 256 << 10;

async function* makeArchive(inputs: Iterable<ZipInput> | AsyncIterable<ZipInput>): AsyncGenerator<Uint8Array> {
    const directory: Buffer[] = [];
    let offset = 0;
    for await (const { name, data, mode = 0o644, isStored = false } of inputs) {
        const { packed, packedLength, length, checksum } = await pack(typeof data === 'string' || data instanceof Uint8Array ? [data] : data, isStored);
        if (Math.max(length, packedLength) >= FULL_32) throw new Error(`"${name}" is too long for an archive`);
        const path = Buffer.from(name);
        const common = numbers([2, UTF8_NAMES], [2, isStored ? STORED : DEFLATED], [4, dosTime(new Date())], [4, checksum], [4, packedLength], [4, length], [2, path.length]);
        const header = Buffer.concat([numbers([4, 0x04034b50], [2, VERSION]), common, numbers([2, 0]), path]);
        directory.push(describeEntry(common, path, mode, offset));
        yield header;
        yield* packed;
        offset += header.length + packedLength;
    }
    yield Buffer.concat([...directory, endOfArchive(directory, offset)]);
}

async function pack(parts: Iterable<Uint8Array | string>, isStored: boolean): Promise<{ packed: Buffer[]; packedLength: number; length: number; checksum: number }> {
    const packed: Buffer[] = [];
    let packedLength = 0;
    let length = 0;
    let checksum = 0;
    const content = function* () {
        for (const part of parts) {
            const bytes = typeof part === 'string' ? Buffer.from(part) : part;
            length += bytes.length;
            checksum = crc32(bytes, checksum);
            if (bytes.length) yield bytes;
        }
    };
    await pipeline(Readable.from(content()), isStored ? new PassThrough() : createDeflateRaw({ level: 9, chunkSize: CHUNK }), async chunks => {
        for await (const chunk of chunks) {
            packed.push(chunk);
            packedLength += chunk.length;
        }
    });
    return { packed, packedLength, length, checksum };
}

function describeEntry(common: Buffer, path: Buffer, mode: number, offset: number): Buffer {
    const isFar = offset >= FULL_32;
    const version = isFar ? VERSION_64 : VERSION;
    return Buffer.concat([
        numbers([4, 0x02014b50], [1, version], [1, MADE_BY_UNIX], [2, version]),
        common,
        numbers([2, isFar ? 12 : 0], [2, 0], [2, 0], [2, 0], [4, ((PLAIN_FILE | mode) << 16) >>> 0], [4, Math.min(offset, FULL_32)]),
        path,
        isFar ? numbers([2, 1], [2, 8], [8, offset]) : numbers()
    ]);
}

function endOfArchive(directory: Buffer[], offset: number): Buffer {
    const count = directory.length;
    const length = directory.reduce((sum, { length }) => sum + length, 0);
    const shownCount = Math.min(count, FULL_16);
    const end = numbers([4, 0x06054b50], [4, 0], [2, shownCount], [2, shownCount], [4, Math.min(length, FULL_32)], [4, Math.min(offset, FULL_32)], [2, 0]);
    if (count < FULL_16 && length < FULL_32 && offset < FULL_32) return end;
    const end64 = numbers([4, 0x06064b50], [8, 44], [2, VERSION_64], [2, VERSION_64], [8, 0], [8, count], [8, count], [8, length], [8, offset]);
    return Buffer.concat([end64, numbers([4, 0x07064b50], [4, 0], [8, offset + length], [4, 1]), end]);
}

/** Unsigned numbers in so many bytes each, the lowest byte first. */
function numbers(...fields: [size: number, value: number][]): Buffer {
    const bytes = Buffer.alloc(fields.reduce((sum, [size]) => sum + size, 0));
    let place = 0;
    for (const [size, value] of fields) place = size === 8 ? bytes.writeBigUInt64LE(BigInt(value), place) : bytes.writeUIntLE(value, place, size);
    return bytes;
}

/** Local time in steps of two seconds. */
function dosTime(date: Date): number {
    const day = ((date.getFullYear() - 1980) << 9) | ((date.getMonth() + 1) << 5) | date.getDate();
    const time = (date.getHours() << 11) | (date.getMinutes() << 5) | (date.getSeconds() >> 1);
    return ((day << 16) | time) >>> 0;
}
