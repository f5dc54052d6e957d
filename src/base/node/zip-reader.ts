import { chmod, mkdir, open, writeFile } from 'node:fs/promises';
import type { FileHandle } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import { promisify } from 'node:util';
import { crc32, inflateRaw } from 'node:zlib';
import { readBytes, readZipDirectory } from './zip-directory.ts';
import type { ZipEntry } from './zip-directory.ts';

const inflate = promisify(inflateRaw);

const STORED = 0;
const DEFLATED = 8;
const HEADER_LENGTH = 30;
const FILE_KIND = 0o170000;
const LINK = 0o120000;

/** The names of an archive's entries, in their order; those of folders end in "/". */
export function readZipNames(zipPath: string): Promise<string[]> {
    return withArchive(zipPath, async (_, entries) => entries.map(entry => entry.name));
}

/** The content of one file of an archive, by its name or of the first file; nothing when there is none. */
export function readZipEntry(zipPath: string, name?: string): Promise<Uint8Array | undefined> {
    return withArchive(zipPath, async (file, entries) => {
        const entry = entries.find(entry => (name === undefined ? !entry.name.endsWith('/') : entry.name === name));
        return entry && readContent(file, entry);
    });
}

/**
 * Unpacks a whole archive into a folder, which it makes when missing. Existing files are replaced. An archive that
 * names anything outside that folder, or holds links, is refused before the first file is written. With `isWanted` only
 * the entries of those names are written.
 */
export function zipExtract(zipPath: string, folder: string, isWanted: (name: string) => boolean = () => true): Promise<void> {
    return withArchive(zipPath, async (file, entries) => {
        entries.forEach(checkEntry);
        await mkdir(folder, { recursive: true });
        for (const entry of entries.filter(({ name }) => isWanted(name))) {
            const path = join(folder, entry.name);
            if (entry.name.endsWith('/')) await mkdir(path, { recursive: true });
            else await unpack(file, entry, path);
        }
    });
}

async function withArchive<T>(path: string, use: (file: FileHandle, entries: ZipEntry[]) => Promise<T>): Promise<T> {
    const file = await open(path);
    try {
        return await use(file, await readZipDirectory(file));
    } finally {
        await file.close();
    }
}

function checkEntry({ name, mode }: ZipEntry): void {
    if (/^\/|^[A-Za-z]:|\0/.test(name) || name.split('/').includes('..'))
        throw new Error(`The archive is refused: its entry "${name}" would be written outside the chosen folder`);
    if ((mode & FILE_KIND) === LINK) throw new Error(`The archive is refused: its entry "${name}" is a link`);
}

async function unpack(file: FileHandle, entry: ZipEntry, path: string): Promise<void> {
    await mkdir(dirname(path), { recursive: true });
    await writeFile(path, await readContent(file, entry));
    // The user must be able to read, replace and remove what was unpacked.
    if (entry.mode) await chmod(path, (entry.mode & 0o777) | 0o600);
}

async function readContent(file: FileHandle, entry: ZipEntry): Promise<Buffer> {
    if (entry.encrypted) throw new Error(`"${entry.name}" of the archive is protected by a password`);
    if (entry.method !== STORED && entry.method !== DEFLATED) throw new Error(`"${entry.name}" of the archive is packed in an unknown way (${entry.method})`);
    const header = await readBytes(file, entry.headerOffset, entry.headerOffset + HEADER_LENGTH);
    const start = entry.headerOffset + HEADER_LENGTH + header.readUInt16LE(26) + header.readUInt16LE(28);
    const packed = await readBytes(file, start, start + entry.compressedSize);
    const content = entry.method === STORED ? packed : await inflate(packed, { maxOutputLength: Math.max(entry.size, 1) }).catch(() => undefined);
    if (!content || content.length !== entry.size || crc32(content) !== entry.checksum) throw new Error(`"${entry.name}" of the archive is damaged`);
    return content;
}
