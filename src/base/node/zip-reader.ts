import { isUtf8 } from 'node:buffer';
import { createWriteStream } from 'node:fs';
import { chmod, mkdir } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import type { Readable } from 'node:stream';
import { pipeline } from 'node:stream/promises';
import { crc32, createInflateRaw } from 'node:zlib';
import { type Entry, getFileNameLowLevel, openPromise, type ZipFile } from 'yauzl';
import { formatBytes } from '../common/sizes.ts';

/** What may come out of an archive; a small one can hold any number of zeros. */
export interface ZipLimits {
    /** Bytes of one file. */
    file: number;
    /** Bytes of all files together. */
    total: number;
}

const LIMITS: ZipLimits = { file: 500 << 20, total: 1 << 30 };

/** For files that are read as a whole. */
const MAX_CONTENT = 100 << 20;

/** Each piece is inflated by another thread; small ones spend their time on the way. */
const CHUNK = 256 << 10;

interface ZipEntry {
    /** Path inside the archive, its parts joined by "/"; that of a folder ends in "/". */
    name: string;
    packed: Entry;
}

const STORED = 0;
const DEFLATED = 8;
const MADE_BY_UNIX = 3;
const FILE_KIND = 0o170000;
const LINK = 0o120000;

/** The content of one file of an archive, by its name or of the first file; nothing when there is none. */
export function readZipEntry(zipPath: string, name?: string): Promise<Uint8Array | undefined> {
    return withArchive(zipPath, async (zip, entries) => {
        const entry = entries.find(entry => (name === undefined ? !entry.name.endsWith('/') : entry.name === name));
        if (!entry) return undefined;
        checkSizes([entry], { file: MAX_CONTENT, total: MAX_CONTENT });
        return readWhole(zip, entry);
    });
}

interface ZipFileContent {
    length: number;
    read(): Promise<Uint8Array>;
}

/** The files of an open archive, by their names. */
export type ZipFiles = ReadonlyMap<string, ZipFileContent>;

/** Opens an archive for whoever reads some files, one after the other, and looks at their lengths before. Of several with one name there is the last. */
export function withZipFiles<Result>(zipPath: string, use: (files: ZipFiles) => Promise<Result>): Promise<Result> {
    const open = (zip: ZipFile, entry: ZipEntry): [string, ZipFileContent] => [entry.name, { length: entry.packed.uncompressedSize, read: () => readWhole(zip, entry) }];
    return withArchive(zipPath, async (zip, entries) => use(new Map(entries.map(entry => open(zip, entry)))));
}

interface ExtractOptions {
    /** Only the entries of these names are written. */
    isWanted?: (name: string) => boolean;
    limits?: ZipLimits;
}

/**
 * Unpacks a whole archive into a folder, which it makes when missing. Existing files are replaced. Before the first file is
 * written, an archive is refused that names anything outside that folder or anything twice, that holds links, or that
 * would unpack to more than the limits allow.
 */
export function zipExtract(zipPath: string, folder: string, { isWanted = () => true, limits = LIMITS }: ExtractOptions = {}): Promise<void> {
    return withArchive(zipPath, async (zip, entries) => {
        entries.forEach(checkEntry);
        checkPaths(entries);
        const wanted = entries.filter(({ name }) => isWanted(name));
        checkSizes(wanted, limits);
        await mkdir(folder, { recursive: true });
        for (const entry of wanted) {
            const path = join(folder, entry.name);
            if (entry.name.endsWith('/')) await mkdir(path, { recursive: true });
            else await unpack(zip, entry, path);
        }
    });
}

export async function withArchive<T>(path: string, use: (zip: ZipFile, entries: ZipEntry[]) => Promise<T>): Promise<T> {
    const zip = await openPromise(path, { lazyEntries: true, autoClose: false, decodeStrings: false }).catch(explain);
    try {
        return await use(zip, await readEntries(zip).catch(explain));
    } finally {
        zip.close();
    }
}

/** Failures of the system speak for themselves. */
function explain(error: NodeJS.ErrnoException): never {
    throw error.code ? error : new Error(`This is no zip archive, or it is damaged: ${error.message}`);
}

async function readEntries(zip: ZipFile): Promise<ZipEntry[]> {
    const entries: ZipEntry[] = [];
    for await (const packed of zip.eachEntry()) entries.push({ name: readName(packed), packed });
    return entries;
}

/** Some archivers don't say that they write UTF-8, and some on Windows write their own separator. */
function readName({ fileNameRaw: name, generalPurposeBitFlag: flags, extraFields }: Entry): string {
    return (isUtf8(name) ? name.toString() : getFileNameLowLevel(flags, name, extraFields, false)).replaceAll('\\', '/');
}

function checkEntry({ name, packed }: ZipEntry): void {
    const parts = name.split('/');
    if (/^\/|^[A-Za-z]:|\0/.test(name) || parts.includes('..'))
        throw new Error(`The archive is refused: its entry "${name}" would be written outside the chosen folder`);
    if (parts.includes('.')) throw new Error(`The archive is refused: its entry "${name}" has no plain name`);
    if ((modeOf(packed) & FILE_KIND) === LINK) throw new Error(`The archive is refused: its entry "${name}" is a link`);
}

/**
 * The same path for names that are one file on some system: on Windows and on a usual Mac letter case doesn't count, and Windows leaves out dots and
 * blanks at the end of a name, and what says that the content itself is meant.
 */
const toOnePath = (name: string): string => {
    const parts = name.normalize('NFKC').toLowerCase().split('/').filter(Boolean);
    return parts.map(part => part.replace(/::\$data$/, '').replace(/(?<![. ])[. ]+$/, '')).join('/');
};

/** Whoever looks into the archive and whoever unpacks it must find the same file. */
function checkPaths(entries: ZipEntry[]): void {
    const names = new Set<string>();
    for (const { name } of entries) {
        const path = toOnePath(name);
        if (names.has(path)) throw new Error(`The archive is refused: it holds "${name}" twice`);
        names.add(path);
    }
}

function checkSizes(entries: ZipEntry[], { file, total }: ZipLimits): void {
    const refuse = (what: string, size: number, limit: number) => {
        throw new Error(`The archive is refused: ${what} would unpack to ${formatBytes(size)}, and ${formatBytes(limit)} are allowed`);
    };
    for (const { name, packed } of entries) if (packed.uncompressedSize > file) refuse(`"${name}"`, packed.uncompressedSize, file);
    const sum = entries.reduce((sum, { packed }) => sum + packed.uncompressedSize, 0);
    if (sum > total) refuse('it', sum, total);
}

async function unpack(zip: ZipFile, entry: ZipEntry, path: string): Promise<void> {
    await mkdir(dirname(path), { recursive: true });
    await pipeline(readContent(zip, entry), createWriteStream(path));
    // The user must be able to read, replace and remove what was unpacked.
    const mode = modeOf(entry.packed);
    if (mode) await chmod(path, (mode & 0o777) | 0o600);
}

async function readWhole(zip: ZipFile, entry: ZipEntry): Promise<Uint8Array> {
    const content = Buffer.allocUnsafeSlow(entry.packed.uncompressedSize);
    let length = 0;
    for await (const bytes of readContent(zip, entry)) {
        content.set(bytes, length);
        length += bytes.length;
    }
    return content;
}

async function* readContent(zip: ZipFile, { name, packed }: ZipEntry): AsyncGenerator<Uint8Array> {
    const { compressionMethod: method } = packed;
    if (packed.isEncrypted()) throw new Error(`"${name}" of the archive is protected by a password`);
    if (method !== STORED && method !== DEFLATED) throw new Error(`"${name}" of the archive is packed in an unknown way (${method})`);
    let length = 0;
    let checksum = 0;
    try {
        const content = await zip.openReadStreamPromise(packed, { decodeFileData: false });
        for await (const bytes of method === STORED ? content : inflate(content)) {
            length += bytes.length;
            checksum = crc32(bytes, checksum);
            if (length > packed.uncompressedSize) break;
            yield bytes;
        }
    } catch (cause) {
        throw new Error(`"${name}" of the archive is damaged`, { cause });
    }
    if (length !== packed.uncompressedSize || checksum !== packed.crc32) throw new Error(`"${name}" of the archive is damaged`);
}

function inflate(content: Readable): Readable {
    const inflater = createInflateRaw({ chunkSize: CHUNK });
    content.once('error', error => inflater.destroy(error));
    return content.pipe(inflater);
}

/** Permissions as Unix writes them, with the kind of file; 0 when the archive does not tell. */
function modeOf({ versionMadeBy, externalFileAttributes }: Entry): number {
    return versionMadeBy >> 8 === MADE_BY_UNIX ? externalFileAttributes >>> 16 : 0;
}
