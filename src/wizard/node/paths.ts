import { realpathSync } from 'node:fs';
import { dirname, isAbsolute, join, normalize, sep } from 'node:path';

/**
 * A path that others wrote, relative to the folder of a project, in this system's form. It must stay in there, and out of
 * git's own files: what stands in those can name programs that git runs.
 */
export function pathInProject(path: string): string {
    const relative = normalize(path.replace(/\/|\\\\/g, sep));
    const steps = relative.split(/[\\/]/).filter(Boolean);
    const isOutside = path.includes('\0') || isAbsolute(relative) || /^[a-z]:/i.test(relative) || steps.length === 0 || /^\.\.?$/.test(steps[0]!);
    if (isOutside || steps.some(step => /^\.git[. ]*$/i.test(step))) throw new Error(`"${path}" does not lead to a file of the project`);
    return relative;
}

/** Where such a path leads in a folder; links in there must not lead out of it either. */
export function pathInside(folder: string, path: string): string {
    const target = join(folder, pathInProject(path));
    const root = realpathSync(folder) + sep;
    if (!realPathOfExisting(target).startsWith(root)) throw new Error(`"${path}" leads out of the folder of the project`);
    return target;
}

/** The real path of as much of a path as there is, with a separator at its end. */
function realPathOfExisting(path: string): string {
    try {
        return realpathSync(path) + sep;
    } catch (error) {
        if ((error as NodeJS.ErrnoException).code !== 'ENOENT' || dirname(path) === path) throw error;
        return realPathOfExisting(dirname(path));
    }
}
