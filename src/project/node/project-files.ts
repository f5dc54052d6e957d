import { createHash } from 'node:crypto';
import { constants, type ReadStream } from 'node:fs';
import { access, lstat, open, rm, stat } from 'node:fs/promises';
import { checkReadable, readForeignFile } from '../../base/node/files.ts';
import { NO_LINK, writeFileSafely } from '../../base/node/safe-write.ts';
import type { FileVersion } from '../common/store/file-version.ts';
import { LONGEST_PROJECT, type ProjectFiles } from '../common/store/project-files.ts';
import { watchFileChanges } from './watch-file.ts';

const PIECE = 1 << 20;

/** Gives a file as it's read. What is wrong is told before the first piece. */
export async function openToRead(path: string, { refusesLink = false } = {}): Promise<ReadStream> {
    // Not every system refuses links when it opens a file.
    if (refusesLink && (await lstat(path)).isSymbolicLink()) throw new Error(`ELOOP: "${path}" is a link`);
    await checkReadable(path, LONGEST_PROJECT);
    return (await open(path, constants.O_RDONLY | (refusesLink ? NO_LINK : 0))).createReadStream({ highWaterMark: PIECE, end: LONGEST_PROJECT });
}

async function findVersion(path: string, withDigest: boolean): Promise<FileVersion | undefined> {
    const info = await stat(path, { bigint: true }).catch(() => undefined);
    if (!info) return undefined;
    const stamp = `${info.size} ${info.mtimeNs}`;
    if (!withDigest) return { stamp };
    const hash = createHash('sha256');
    for await (const piece of await openToRead(path)) hash.update(piece as Buffer);
    return { stamp, digest: hash.digest('hex') };
}

/** Direct access to project files, for programs and for the main process. */
export const nodeProjectFiles: Required<Omit<ProjectFiles, 'isEdited' | 'noteSaving' | 'readPieces' | 'titleOf'>> = {
    read: path => readForeignFile(path, LONGEST_PROJECT),
    /** What projects name in the web is loaded by `own-network.ts` alone, which knows what the user has agreed to. */
    fetch: url => Promise.reject(new Error(`"${url}" can't be loaded here`)),
    write: (path, data) => writeFileSafely(path, data),
    readBeside: async path => Buffer.concat(await (await openToRead(path, { refusesLink: true })).toArray()),
    writeBeside: (path, data) => writeFileSafely(path, data, { replacesLink: true }),
    exists: path =>
        access(path).then(
            () => true,
            () => false
        ),
    remove: path => rm(path, { force: true }),
    findVersion,
    watch: watchFileChanges
};
