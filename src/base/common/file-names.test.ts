/*
 * Checks the path helpers with both separators, and the name checks in their long and 8.3 forms.
 * The table sends each path through four functions that all rest on `getFileName`; the later tests
 * cover repaired names, valid names, names that Windows refuses, and whole paths.
 */
import { expect, test } from 'vitest';
import {
    findWindowsProblem,
    getFileName,
    getFileNameExtension,
    getFileNameWithoutExtension,
    getFolderName,
    getShortFileName,
    getValidFileNameFromFileName,
    isValidFileName,
    isValidPath
} from './file-names.ts';

// "/data.d/" first loses its closing separator; cutting off the 6 characters of "data.d" then
// leaves "/", which stays as a root. "file.csv" leaves nothing, hence ".".
test.each([
    ['/home/ana/my.project.json', '/home/ana', 'my.project.json', 'my.project', 'json'],
    ['C:\\data\\readme', 'C:\\data', 'readme', 'readme', undefined],
    ['C:\\readme.txt', 'C:\\', 'readme.txt', 'readme', 'txt'],
    ['/data.d/', '/', 'data.d', 'data', 'd'],
    ['file.csv', '.', 'file.csv', 'file', 'csv']
])('%s', (path, folder, name, bareName, extension) => {
    expect(getFolderName(path)).toBe(folder);
    expect(getFileName(path)).toBe(name);
    expect(getFileNameWithoutExtension(path)).toBe(bareName);
    expect(getFileNameExtension(path)).toBe(extension);
});

// Without the lookbehinds in the patterns, a search would start anew at each of the 300,000
// characters and take quadratic time.
test('names of any length are found at once', () => {
    const long = 'a'.repeat(300_000);
    const separators = '/'.repeat(300_000);
    expect(getFileName(`${long}/b`)).toBe('b');
    expect(getFolderName(`${separators}b`)).toBe(separators);
});

test('names are made to fit', () => {
    expect(getValidFileNameFromFileName('a:b?.txt')).toBe('a_b_.txt');
    // The emoji is two UTF-16 units, each replaced by its own "_"; "é" lies below U+0100 and
    // stays.
    expect(getValidFileNameFromFileName('é😀[1]')).toBe('é___1_');
    expect(['my-data file.csv', '/x/readme', 'a.json'].map(getShortFileName)).toEqual(['MYDATAFI.CSV', 'README', 'A.JSO']);
});

test('names are checked', () => {
    const valid = ['README.TXT', 'A.B.C', 'ABCDEFGH', 'x-1'].map(name => isValidFileName(name, true));
    const invalid = ['LONGFILENAME.TXT', 'ABCDEFGHI', 'A.JSON', 'A B.TXT', ''].map(name => isValidFileName(name, true));
    expect([...new Set(valid), ...new Set(invalid)]).toEqual([true, false]);
    expect(isValidFileName('LONG file name.json')).toBe(true);
    expect(isValidFileName('a?b')).toBe(false);
});

test('names that Windows takes for something else are known', () => {
    // A device name counts only at the start and when a dot, spaces or the end follow, so "com10"
    // and "a.con" pass.
    const problems = ['Run 10:30.csv', 'why?', 'aux', 'COM1.txt', 'auxiliary.txt', 'com10', 'a.con'].map(name => findWindowsProblem(name) !== undefined);
    expect(problems).toEqual([true, true, true, true, false, false, false]);
});

test('paths are checked', () => {
    expect(isValidPath('0:/Scripts/run.py', true)).toBe(true);
    expect(isValidPath('/Scripts//run.py', true)).toBe(false);
    // The empty component in the middle equals its own repaired form, so only the short form,
    // which needs a character, refuses it.
    expect(isValidPath('/Scripts//run.py')).toBe(true);
    expect(isValidPath('\\Scripts\\a|b')).toBe(false);
});
