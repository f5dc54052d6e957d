/*
 * Sends four paths, named by a project on the server "own", through the guard with an agreement
 * that covers only "lab".
 */
import { expect, test } from 'vitest';
import { resolvePath } from './file-paths.ts';
import { guardShares } from './guard-shares.ts';
import type { ProjectFiles } from './project-files.ts';

test('a project leads to the shared folders of a computer only when the user has agreed, and to those beside itself', async () => {
    const asked: string[] = [];
    const read: string[] = [];
    const files = { read: async (path: string) => new Uint8Array(read.push(path)), exists: async (path: string) => read.push(path) > 0 } as ProjectFiles;
    const { read: readGuarded, exists } = guardShares(files, async server => asked.push(server) > 0 && server === 'lab');
    // Has to run before the reads: resolving notes each server that differs from the folder's own.
    // The long UNC form yields "stranger" too, in lower case.
    const [beside, lab, stranger, long] = ['pictures/a.png', '\\\\lab\\pictures\\a.png', '//stranger/share/a.png', '\\\\?\\UNC\\Stranger\\share\\b.png'].map(path => resolvePath('//own/projects', path));
    await readGuarded(beside!);
    await readGuarded(lab!);
    await expect(readGuarded(stranger!)).rejects.toThrow('Nobody has agreed');
    expect(await exists(long!)).toBe(false);
    // The guard keeps no answers, so "stranger" is asked for twice. Neither refused path reaches
    // the files underneath.
    expect([asked, read]).toEqual([['lab', 'stranger', 'stranger'], ['//own/projects/pictures/a.png', '//lab/pictures/a.png']]);
});
