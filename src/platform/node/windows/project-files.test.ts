/*
 * Checks that the last word of a command line becomes an absolute path, or nothing.
 */
import { expect, test } from 'vitest';
import { fileOf } from './project-files.ts';

// The expected paths have no drive letter, and Windows would take "bench" for a network host.
test.skipIf(process.platform === 'win32').each([
    ['a path from where it was started', 'my lamp.qel-project', '/work/my lamp.qel-project'],
    ['an address, as some desktops give it', 'file:///home/me/my%20lamp.qel-dashboard', '/home/me/my lamp.qel-dashboard'],
    ['an address that leads elsewhere', 'file://bench/lamp.qel-project', ''],
    ['something else', 'notes.txt', '']
])('the command line names a project by %s', (_, word, path) => {
    expect(fileOf({ commandLine: ['--option', word], workingFolder: '/work' })).toBe(path);
});
