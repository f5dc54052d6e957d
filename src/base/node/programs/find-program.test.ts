/*
 * Checks `findProgram` against a made-up PATH and list of programs, so that the rules of both
 * platforms are tested on either.
 */
import { expect, test } from 'vitest';
import { findProgram } from './find-program.ts';

const find = (platform: NodeJS.Platform, PATH: string, ...programs: string[]) => findProgram('git', { platform, environment: { PATH }, isProgram: path => programs.includes(path) });

test('a program is found by its whole path, and never in the folder in which somebody works', () => {
    const windows = 'C:\\Program Files\\Git\\cmd';
    // `.`, the empty entry and `tools` are dropped as not absolute, though programs exist there.
    expect(find('win32', `.;;tools;${windows}`, 'git.exe', '.\\git.exe', 'tools\\git.exe', `${windows}\\git.exe`)).toBe(`${windows}\\git.exe`);
    // Quotes go before the folder is judged, and a bare `git` without an ending doesn't count on
    // Windows.
    expect(find('win32', `"${windows}"`, `${windows}\\git`, `${windows}\\git.com`)).toBe(`${windows}\\git.com`);
    expect(find('linux', '.::/usr/bin:/bin', 'git', './git', '/usr/bin/git', '/bin/git')).toBe('/usr/bin/git');
    expect(find('linux', '.', 'git')).toBeUndefined();
});
