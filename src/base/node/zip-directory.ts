/*
 * Lists what a zip archive holds without reading any packed content. The end record is searched in
 * the last bytes of the file; it tells where the directory lies and how many entries it has, and
 * the directory is then read in one piece and decoded. Sizes and offsets are checked against the
 * file's real length, and what doesn't fit ends in an error instead of a partial list.
 */
import type { FileHandle } from 'node:fs/promises';

export interface ZipEntry {
    /** Path inside the archive, its parts joined by "/"; that of a folder ends in "/". */
    name: string;
    /**
     * Unpacked length as the directory states it; nothing here compares it with the content.
     */
    size: number;
    /** Permissions as Unix writes them, with the kind of file; 0 when the archive does not tell. */
    mode: number;
    compressedSize: number;
    /**
     * 0 for stored, 8 for deflated; other values are passed on as they are.
     */
    method: number;
    checksum: number;
    encrypted: boolean;
    /**
     * Where the entry's own header starts, counted from the start of the file; the content comes
     * after it.
     */
    headerOffset: number;
}

const END_SIGNATURE = 0x06054b50;
const ENTRY_SIGNATURE = 0x02014b50;
const END_LENGTH = 22;
const ENTRY_LENGTH = 46;
const LONGEST_COMMENT = 0xffff;
const MADE_BY_UNIX = 3;

/** The entries of a zip archive in their order. Reads the archive's directory only, whatever its size. */
export async function readZipDirectory(file: FileHandle): Promise<ZipEntry[]> {
    const { size } = await file.stat();
    // A comment has at most 65,535 bytes, so the record starts within the last 65,557. A shorter
    // file is read whole.
    const tail = await readBytes(file, Math.max(0, size - END_LENGTH - LONGEST_COMMENT), size);
    const end = findEnd(tail);
    if (end < 0) throw new Error('This is no zip archive, or its end is missing');
    const count = tail.readUInt16LE(end + 10);
    const length = tail.readUInt32LE(end + 12);
    const start = tail.readUInt32LE(end + 16);
    // Full fields say that the real numbers stand in a 64-bit record, which isn't read here.
    if (count === 0xffff || start === 0xffffffff) throw new Error('Zip archives of 4 GB or more are not supported');
    // Must precede the read, which allocates as many bytes as the record claims.
    if (start + length > size) throw new Error('The zip archive is damaged: its directory is incomplete');
    const entries = readEntries(await readBytes(file, start, start + length), count);
    const cut = entries.find(entry => entry.headerOffset + entry.compressedSize > size);
    if (cut) throw new Error(`"${cut.name}" of the archive is damaged`);
    return entries;
}

/**
 * The end is exclusive. Fewer bytes than asked for are an error, so callers can rely on the full
 * length.
 */
export async function readBytes(file: FileHandle, start: number, end: number): Promise<Buffer> {
    const bytes = Buffer.alloc(end - start);
    const { bytesRead } = await file.read(bytes, 0, bytes.length, start);
    if (bytesRead < bytes.length) throw new Error('The zip archive is damaged: it ends too early');
    return bytes;
}

/** The end record stands last, followed by its own comment. */
function findEnd(tail: Buffer): number {
    // Goes backwards and also wants the comment to fit into the rest, so that a chance signature
    // is less likely to be taken for the record.
    for (let offset = tail.length - END_LENGTH; offset >= 0; offset--)
        if (tail.readUInt32LE(offset) === END_SIGNATURE && offset + END_LENGTH + tail.readUInt16LE(offset + 20) <= tail.length) return offset;
    return -1;
}

function readEntries(directory: Buffer, count: number): ZipEntry[] {
    const entries: ZipEntry[] = [];
    let offset = 0;
    for (let index = 0; index < count; index++) {
        if (offset + ENTRY_LENGTH > directory.length || directory.readUInt32LE(offset) !== ENTRY_SIGNATURE)
            throw new Error('The zip archive is damaged: its directory is incomplete');
        const nameEnd = offset + ENTRY_LENGTH + directory.readUInt16LE(offset + 28);
        entries.push({
            // Some archivers on Windows write their own separator.
            name: directory.toString('utf8', offset + ENTRY_LENGTH, nameEnd).replaceAll('\\', '/'),
            size: directory.readUInt32LE(offset + 24),
            mode: directory[offset + 5] === MADE_BY_UNIX ? directory.readUInt16LE(offset + 40) : 0,
            compressedSize: directory.readUInt32LE(offset + 20),
            method: directory.readUInt16LE(offset + 10),
            checksum: directory.readUInt32LE(offset + 16),
            encrypted: (directory.readUInt16LE(offset + 8) & 1) === 1,
            headerOffset: directory.readUInt32LE(offset + 42)
        });
        // Name, additional field and comment follow the 46 fixed bytes. With lengths of 5, 0 and
        // 0, the next entry starts 51 bytes on.
        offset = nameEnd + directory.readUInt16LE(offset + 30) + directory.readUInt16LE(offset + 32);
    }
    return entries;
}
