import { readFileSync, renameSync, statSync } from 'node:fs';

/** Reads a text that the start can't do without, at once. In its place there may be a pipe or a device, which would never end. */
export function readOwnFile(path: string): string {
    if (!statSync(path).isFile()) throw new Error(`"${path}" is not a file`);
    return readFileSync(path, 'utf8');
}

/** Gives what can't be used another name, so that nothing is written over it. Answers that name, or nothing when it has to stay. */
export function putAside(path: string): string | undefined {
    const kept = `${path}.damaged-${new Date().toISOString().replace(/[:.]/g, '-')}`;
    try {
        renameSync(path, kept);
        return kept;
    } catch {
        return undefined;
    }
}
