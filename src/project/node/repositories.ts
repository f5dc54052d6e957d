import { existsSync, statSync } from 'node:fs';
import { homedir } from 'node:os';
import { dirname, join, relative } from 'node:path';
import { findRealPath, isInside } from '../../base/node/paths-inside.ts';

/** The user's own folder, or one around it: that a project lies there says nothing of what belongs to it. */
export const holdsAll = (folder: string): boolean => folder === dirname(folder) || isInside(folder, findRealPath(homedir()));

export function findRepository(folder: string): string | undefined {
    if (holdsAll(folder)) return undefined;
    return existsSync(join(folder, '.git')) ? folder : findRepository(dirname(folder));
}

/** A project by its place in the user's clone of a repository, if it lies in one. Another clone in that place has another name. */
export function identifyInClone(path: string): string | undefined {
    const project = findRealPath(path);
    const repository = findRepository(dirname(project));
    if (repository === undefined) return undefined;
    const { ino, birthtimeNs } = statSync(join(repository, '.git'), { bigint: true });
    return `clone ${ino} ${birthtimeNs} ${relative(repository, project)}`;
}
