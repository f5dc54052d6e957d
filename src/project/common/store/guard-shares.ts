import type { ProjectFiles } from './project-files.ts';

/*
 * Who looks at "//server/folder/…" on Windows logs in at that server, with the user's name and a digest of his password. So a path that a
 * project names leads to another computer only when the user has agreed to that.
 */

/** The servers that projects have named, which lie on others themselves. */
const named = new Set<string>();

const serverOf = (path: string): string | undefined => /^[\\/]{2}(?:[?.][\\/]unc[\\/])?([^\\/]+)/i.exec(path)?.[1]?.toLowerCase();

/** To be told of each path that was found in a file of this folder. */
export function noteNamedPath(path: string, folder: string): void {
    const server = serverOf(path);
    if (server !== undefined && server !== serverOf(folder)) named.add(server);
}

export function guardShares(files: ProjectFiles, agree: (server: string) => Promise<boolean>): ProjectFiles {
    const check = async (path: string) => {
        const server = serverOf(path);
        if (server !== undefined && named.has(server) && !(await agree(server))) throw new Error(`Nobody has agreed to look into the folders of "${server}"`);
    };
    const { readPieces, findVersion, watch } = files;
    return {
        ...files,
        read: path => check(path).then(() => files.read(path)),
        exists: path => check(path).then(() => files.exists(path), () => false),
        ...(readPieces && {
            readPieces: async function* (path) {
                await check(path);
                yield* readPieces(path);
            }
        }),
        ...(findVersion && { findVersion: (path, withDigest) => check(path).then(() => findVersion(path, withDigest)) }),
        ...(watch && {
            watch(path, onChange) {
                let stop: (() => void) | undefined;
                let isWanted = true;
                check(path).then(() => isWanted && (stop = watch(path, onChange)), () => {});
                return () => {
                    isWanted = false;
                    stop?.();
                };
            }
        })
    };
}
