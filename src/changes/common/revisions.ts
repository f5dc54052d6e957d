import type { Commit } from './project-history-service.ts';

/** A state of a project: a commit of its file, or one of those below. */
export type Revision = Commit | { hash: string; message: string };

export const MEMORY_HASH = 'memory';
export const UNSTAGED_HASH = 'unstaged';
export const STAGED_HASH = 'staged';
export const FILE_PATH_HASH_PREFIX = 'file_path:';

/** The open project, with what isn't saved yet. */
export const MEMORY: Revision = { hash: MEMORY_HASH, message: '[Memory content]' };
/** The project's file as it is on the disk. */
export const UNSTAGED: Revision = { hash: UNSTAGED_HASH, message: '[File content]' };
/** The file as it stands in git's index. */
export const STAGED: Revision = { hash: STAGED_HASH, message: '[Staged]' };

const FIXED = [MEMORY, UNSTAGED, STAGED];

export const isCommit = (revision: Revision): revision is Commit => 'author_name' in revision;

/** The hash that stands for any other project file. */
export const getHashFromFilePath = (path: string): string => FILE_PATH_HASH_PREFIX + path;

export const getFilePathFromHash = (hash: string): string | undefined =>
    hash.startsWith(FILE_PATH_HASH_PREFIX) ? hash.slice(FILE_PATH_HASH_PREFIX.length) : undefined;

export function getHashLabel(hash: string | undefined): string {
    if (hash === undefined) return '[None]';
    return FIXED.find(revision => revision.hash === hash)?.message ?? getFilePathFromHash(hash) ?? getShortHash(hash);
}

export const getShortHash = (hash: string): string => hash.slice(0, 8);

/** Nothing for a commit that isn't in the list. */
export function findRevision(revisions: readonly Revision[], hash: string): Revision | undefined {
    if (getFilePathFromHash(hash) !== undefined) return { hash, message: hash };
    return [...FIXED, ...revisions].find(revision => revision.hash === hash);
}
