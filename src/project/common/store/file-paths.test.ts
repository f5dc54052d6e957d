/*
 * Checks on one table of Unix, drive and shared-folder paths that resolvePath and relativePath fit
 * together.
 */
import { expect, test } from 'vitest';
import { relativePath, resolvePath } from './file-paths.ts';

test.each([
    ['/home/me/project', 'images/logo.png', '/home/me/project/images/logo.png', 'images/logo.png'],
    ['/home/me/project', '../lib/./a.qel-project', '/home/me/lib/a.qel-project', '../lib/a.qel-project'],
    ['/', 'images/small/logo.png', '/images/small/logo.png', 'images/small/logo.png'],
    ['C:\\work', '..\\lib\\a', 'C:/lib/a', '../lib/a'],
    ['C:\\work', 'D:\\lib\\a', 'D:/lib/a', 'D:/lib/a'],
    ['\\\\server\\share\\work', '..\\lib\\a', '//server/share/lib/a', '../lib/a'],
    ['C:\\work', '\\\\server\\share\\a', '//server/share/a', '//server/share/a']
])('in %s the path %s leads to %s', (folder, path, absolute, relative) => {
    expect(resolvePath(folder, path)).toBe(absolute);
    // Starts from the resolved path, so detours are gone: "../lib/./a.qel-project" comes back
    // without its "./", and a path on another drive stays whole.
    expect(relativePath(folder, absolute)).toBe(relative);
});
