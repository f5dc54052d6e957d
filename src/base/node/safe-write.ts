import type { Stats } from 'node:fs';
import { accessSync, constants, createReadStream, existsSync, fchmodSync, fchownSync, lstatSync, readlinkSync, realpathSync, statSync } from 'node:fs';
import { open, readdir, readFile, rm, stat } from 'node:fs/promises';
import type { FileHandle } from 'node:fs/promises';
import { dirname, join, resolve } from 'node:path';
import { partsOfText } from '../common/text-parts.ts';
import { makeTurns } from '../common/turns.ts';
import { removeFile, renameFile, whenFree } from './held-files.ts';
import { randomText } from './random-text.ts';

export interface SafeWriteOptions {
    /** Permissions of a file that does not exist yet; an existing file keeps its own. */
    mode?: number;
    /** A link is replaced itself, not the file that it leads to. */
    replacesLink?: boolean;
}

/** Characters that are encoded and written at a time, so that a large text never blocks the process for long. */
const CHUNK = 1 << 20;

const inTurn = makeTurns<string>();

/** What is written: at once, or in parts as they come. */
export type FileContent = string | Uint8Array | AsyncIterable<Uint8Array>;

/**
 * Replaces the whole content of a file, or creates it. Whatever happens meanwhile, the path holds either the old
 * content or the new one, never a part. Once this completes, the new content survives a power cut. Only in a folder where
 * the user may change files but add none, a power cut in the middle can spoil the file.
 * Writes to one path are carried out in the order in which they were asked for.
 */
export function writeFileSafely(path: string, data: FileContent, options: SafeWriteOptions = {}): Promise<void> {
    const key = resolve(path);
    return inTurn(() => replaceFile(key, data, options), key);
}

async function replaceFile(path: string, data: FileContent, options: SafeWriteOptions): Promise<void> {
    const { target, old, temporary } = plan(path, options);
    const inPlace = (error: unknown, content: () => FileContent) => {
        if (old && isRefused(error)) return overwrite(target, content());
        throw error;
    };
    try {
        const file = await open(temporary, 'wx', old?.mode ?? options.mode).catch(error => inPlace(error, () => data));
        if (!file) return;
        await fill(file, data, old);
        // What comes in parts comes only once.
        await renameFile(temporary, target).catch(error => inPlace(error, () => createReadStream(temporary)));
    } catch (error) {
        throw aboutFile(error, temporary, path);
    } finally {
        if (existsSync(temporary)) await removeFile(temporary);
    }
    await syncFolder(dirname(target));
    await removeLeftovers(dirname(target));
}

async function fill(file: FileHandle, data: FileContent, old: Stats | undefined): Promise<void> {
    try {
        await writeAll(file, data);
        if (old) takeOver(file.fd, old);
        await file.sync();
    } finally {
        await file.close();
    }
}

const isRefused = (error: unknown): boolean => ['EACCES', 'EPERM'].includes((error as NodeJS.ErrnoException).code ?? '');

/** Opens no link, where the system can refuse them. */
export const NO_LINK = constants.O_NOFOLLOW ?? 0;

/**
 * Writes into the file as it stands. If that fails, as with a full disk, it gets its old content back. Links were followed before: one that
 * has come since is somebody's who wants another file to be written.
 */
async function overwrite(path: string, data: FileContent): Promise<void> {
    const old = await readFile(path, { flag: constants.O_RDONLY | NO_LINK });
    const file = await whenFree(() => open(path, constants.O_RDWR | NO_LINK));
    try {
        await file.truncate();
        await writeAll(file, data);
        await file.sync();
    } catch (error) {
        await file.truncate();
        await file.write(old, 0, old.length, 0);
        throw error;
    } finally {
        await file.close();
    }
}

/** The user knows nothing of the temporary file, so the message names the real one. */
function aboutFile(error: unknown, temporary: string, path: string): unknown {
    if (error instanceof Error) error.message = error.message.replaceAll(temporary, path);
    return error;
}

async function writeAll(file: FileHandle, data: FileContent): Promise<void> {
    if (typeof data !== 'string') {
        if (data instanceof Uint8Array) return file.writeFile(data);
        for await (const part of data) await file.writeFile(part);
        return;
    }
    let written = Promise.resolve();
    for (const text of partsOfText(data, CHUNK)) {
        // One part is encoded while the one before it is written.
        const part = Buffer.from(text);
        await written;
        written = file.writeFile(part);
    }
    await written;
}

/** Mostly links stay links: it is the file they lead to that is replaced. */
function plan(path: string, { replacesLink = false }: SafeWriteOptions): { target: string; old?: Stats; temporary: string } {
    const target = replacesLink ? path : followLinks(path);
    const there = (replacesLink ? lstatSync : statSync)(target, { throwIfNoEntry: false });
    const old = there?.isSymbolicLink() ? undefined : there;
    if (old && !old.isFile()) throw new Error(`"${path}" can't be written: it is not a file`);
    // A file that was made read-only is refused, as it would be when written in place.
    if (old) accessSync(target, constants.W_OK);
    return { target, old, temporary: temporaryBeside(target) };
}

function followLinks(path: string): string {
    try {
        return realpathSync(path);
    } catch (error) {
        if ((error as NodeJS.ErrnoException).code !== 'ENOENT') throw error;
    }
    try {
        return followLinks(resolve(dirname(path), readlinkSync(path)));
    } catch {
        return path;
    }
}

/** Gives the new file the owner, the group and the permissions of the one that it replaces, as far as the system allows it. */
function takeOver(file: number, old: Stats): void {
    const user = process.geteuid?.();
    if (user !== undefined) {
        try {
            fchownSync(file, user === 0 ? old.uid : user, old.gid);
        } catch {
            // The user doesn't belong to the group.
        }
    }
    fchmodSync(file, old.mode & 0o7777);
}

/** A file in the same folder for content on its way to a path. What a killed process leaves of such files is removed after a while. */
export const temporaryBeside = (path: string): string => join(dirname(path), `.brivon-${randomText(8, 'hex')}.tmp`);

/** Makes a renaming last. Some systems can't sync a folder; the content itself is on the disk by now. */
export async function syncFolder(folder: string): Promise<void> {
    const handle = await open(folder, 'r').catch(() => undefined);
    await handle?.sync().catch(() => {});
    await handle?.close();
}

const HOUR = 3_600_000;
const tidiedFolders = new Set<string>();

/** A process that was killed while writing left its temporary file behind, and SQLite others with it. Looks once for those in each folder. */
export async function removeLeftovers(folder: string): Promise<void> {
    if (tidiedFolders.has(folder)) return;
    tidiedFolders.add(folder);
    try {
        for (const name of await readdir(folder)) {
            if (!/^\.brivon-[0-9a-f]{16}\.tmp(-journal|-wal|-shm)?$/.test(name)) continue;
            const path = join(folder, name);
            // A young one may belong to a process that is still writing.
            if (Date.now() - (await stat(path)).mtimeMs > HOUR) await rm(path);
        }
    } catch {
        return;
    }
}
