import { readlinkSync, realpathSync } from 'node:fs';
import { basename, dirname, isAbsolute, join, normalize, relative, resolve, sep } from 'node:path';

/**
 * A path that others wrote, relative to the folder of a project, in this system's form. It must stay in there, and out of
 * git's own files: what stands in those can name programs that git runs.
 */
export function pathInProject(path: string): string {
    const relative = normalize(path.replace(/\/|\\\\/g, sep));
    const steps = relative.split(/[\\/]/).filter(Boolean);
    const isOutside = path.includes('\0') || isAbsolute(relative) || /^[a-z]:/i.test(relative) || steps.length === 0 || /^\.\.?$/.test(steps[0]!);
    if (isOutside || steps.some(isGitsOwn)) throw new Error(`"${path}" does not lead to a file of the project`);
    return relative;
}

/** Where such a path leads in a folder; links in there must not lead out of it either, nor to git's own files. */
export function pathInside(folder: string, path: string): string {
    const target = join(folder, pathInProject(path));
    const [root, place] = [realpathSync(folder), findRealPath(target)];
    if (!isInside(root, place)) throw new Error(`"${path}" leads out of the folder of the project`);
    if (relative(root, place).split(sep).some(isGitsOwn)) throw new Error(`"${path}" leads to git's own files`);
    return target;
}

/** Characters that the disks of some systems leave out of names. */
const IGNORED = /[\u200c-\u200f\u202a-\u202e\u206a-\u206f\ufeff]/g;

/** Windows also takes the short name for it, and one with a stream. */
export const isGitsOwn = (name: string): boolean => /^(\.git|git~1)[. ]*(:.*)?$/i.test(name.replace(IGNORED, ''));

export function isInside(folder: string, path: string): boolean {
    const way = relative(folder, path);
    return way !== '..' && !way.startsWith(`..${sep}`) && !isAbsolute(way);
}

/** The real path of what is there, or of what would be made under this path: links on it are followed, also those that lead to nothing yet. */
export function findRealPath(path: string): string {
    try {
        return realpathSync(path);
    } catch (error) {
        if ((error as NodeJS.ErrnoException).code !== 'ENOENT' || dirname(path) === path) throw error;
    }
    const folder = findRealPath(dirname(path));
    const place = join(folder, basename(path));
    const link = readLink(place);
    return link === undefined ? place : findRealPath(resolve(folder, link));
}

function readLink(path: string): string | undefined {
    try {
        return readlinkSync(path);
    } catch {
        return undefined;
    }
}
