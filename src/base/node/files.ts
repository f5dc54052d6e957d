import { existsSync, writeFileSync } from 'node:fs';
import { access, cp, mkdir, mkdtemp, open, readdir, readFile as readWholeFile, stat } from 'node:fs/promises';
import type { FileHandle } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { guid } from '../common/guid.ts';
import { formatBytes } from '../common/sizes.ts';
import { removeFolder } from './held-files.ts';
import { writeFileSafely } from './safe-write.ts';

export { copyFile, renameFile, removeFile, removeFolder } from './held-files.ts';

/** @contract */
export const fileExistsSync = existsSync;

export function fileExists(path: string): Promise<boolean> {
    return access(path).then(
        () => true,
        () => false
    );
}

/** Makes a folder and every missing folder above it. One by one: where none can be made, such as in /proc, the system's own way never ends. */
export async function makeFolder(path: string): Promise<void> {
    const parent = dirname(path);
    if (parent !== path && !(await fileExists(parent))) await makeFolder(parent);
    try {
        await mkdir(path);
    } catch (error) {
        const isThere = await stat(path).then(found => found.isDirectory(), () => false);
        if (!isThere) throw error;
    }
}

/** Copies a folder with everything in it. */
export async function copyDir(from: string, to: string): Promise<void> {
    await cp(from, to, { recursive: true });
}

/** The paths of everything in a folder. @contract */
export async function readFolder(path: string): Promise<string[]> {
    return (await readdir(path)).map(name => `${path}/${name}`);
}

export async function getFileSizeInBytes(path: string): Promise<number> {
    return (await stat(path)).size;
}

/** The first bytes of a file, or all when it has fewer. */
export async function readFileStart(path: string, length: number): Promise<Buffer> {
    const file = await open(path);
    try {
        const { buffer, bytesRead } = await file.read(Buffer.alloc(length), 0, length, 0);
        return buffer.subarray(0, bytesRead);
    } finally {
        await file.close();
    }
}

/** Opens a file for reading. @contract */
export function openFile(path: string): Promise<FileHandle> {
    return open(path);
}

export function readFile<T extends Uint8Array>(file: FileHandle, buffer: T, offset: number, length: number, position: number): Promise<{ bytesRead: number; buffer: T }> {
    return file.read(buffer, offset, length, position);
}

/** @contract */
export function closeFile(file: FileHandle): Promise<void> {
    return file.close();
}

export function readTextFile(path: string): Promise<string> {
    return readWholeFile(path, 'utf8');
}

/** For files that others name, which may be devices or pipes that never end. */
export async function checkReadable(path: string, limit: number): Promise<void> {
    const info = await stat(path);
    if (!info.isFile()) throw new Error(`"${path}" is not a file`);
    if (info.size > limit) throw new Error(`"${path}" is larger than ${formatBytes(limit)}`);
}

/** In bytes. */
const LONGEST_FOREIGN_FILE = 500 << 20;

/** Reads a file that others name or have put into its place. */
export async function readForeignFile(path: string, limit = LONGEST_FOREIGN_FILE): Promise<Buffer> {
    await checkReadable(path, limit);
    return readWholeFile(path);
}

export function readBinaryFile(path: string): Promise<Uint8Array> {
    return readWholeFile(path);
}

export async function readJsObjectFromFile(path: string): Promise<unknown> {
    const text = await readTextFile(path);
    try {
        return JSON.parse(text);
    } catch (error) {
        throw new Error(`"${path}" can't be read: ${(error as Error).message}`);
    }
}

/** Writes a file in one step, as `writeFileSafely` does, and makes the folders that it needs. */
export async function writeTextFile(path: string, text: string): Promise<void> {
    await makeFolder(dirname(path));
    await writeFileSafely(path, text);
}

export function writeJsObjectToFile(path: string, value: unknown): Promise<void> {
    return writeTextFile(path, JSON.stringify(value, undefined, 4));
}

/** As `writeTextFile`, for bytes; a text is written one byte per character. */
export async function writeBinaryData(path: string, data: Uint8Array | string): Promise<void> {
    await makeFolder(dirname(path));
    await writeFileSafely(path, typeof data === 'string' ? Buffer.from(data, 'latin1') : data);
}

/** Makes an empty file, or empties the existing one, at once. */
export function createEmptyFile(path: string): void {
    writeFileSync(path, '');
}

/** A path for a temporary file; nothing is made there. */
export async function getTempFilePath(): Promise<string> {
    return join(tmpdir(), `brivon-${guid()}`);
}

/** A new temporary folder, and what removes it with everything in it. */
export async function getTempDirPath(): Promise<{ path: string; remove(): Promise<void> }> {
    const path = await mkdtemp(join(tmpdir(), 'brivon-'));
    return { path, remove: () => removeFolder(path) };
}
