/*
 * Checks the upload form without a dialog, an instrument or a disk: how name and folder are
 * derived, when typed text is kept, and which errors the check gives. Each test opens a fresh form
 * from the same instructions, with a few changes, and a path counts as an existing file unless it
 * contains "missing".
 */
import { expect, test } from 'vitest';
import type { UploadInstructions } from '../../common/upload-instructions.ts';
import { UploadForm } from './upload-form.ts';

/**
 * Short names are on, and two extensions share the folder /Lists, which shows that suggestions
 * aren't repeated.
 */
const given: UploadInstructions = {
    sourceFilePath: '',
    destinationFileName: '',
    destinationFolderPath: '/',
    shortFileName: true,
    startCommandTemplate: 'START <file>',
    fileSizeCommandTemplate: '',
    sendChunkCommandTemplate: 'DATA <chunk>',
    finishCommandTemplate: '',
    abortCommandTemplate: '',
    chunkSize: 1024,
    favoriteDestinationPaths: [
        { ext: '.list', path: '/Lists' },
        { ext: '.py', path: '/Scripts' },
        { ext: '.csv', path: '/Lists' }
    ]
};
const open = (changes: Partial<UploadInstructions> = {}) => new UploadForm({ ...given, ...changes }, async path => !path.includes('missing'));
/**
 * Folder and name in one text, so that one comparison covers both.
 */
const target = ({ instructions: { destinationFolderPath, destinationFileName } }: UploadForm) => `${destinationFolderPath} ${destinationFileName}`;

test('name and folder follow the file until they are typed, and again when they are emptied', () => {
    const form = open();
    expect(form.suggestedFolders).toEqual(['/Lists', '/Scripts']);
    form.chooseFile('/home/me/report data.csv');
    // The space goes, the letters become capitals, and REPORTDATA is cut to eight: REPORTDA.
    expect(target(form)).toBe('/Lists REPORTDA.CSV');
    form.chooseFile('C:\\data\\notes.txt');
    // No folder is listed for .txt, so the one from the file before remains. The backslashes of
    // the path are understood as well.
    expect(target(form)).toBe('/Lists NOTES.TXT');
    form.type('destinationFileName', 'MINE.TXT');
    form.chooseFile('/a/ramp.py');
    // Only the name was typed; the folder still follows the extension.
    expect(target(form)).toBe('/Scripts MINE.TXT');
    // A blank counts as emptied, so the next file gives the name again.
    form.type('destinationFileName', ' ');
    form.chooseFile('/a/ramp.py');
    expect(target(form)).toBe('/Scripts RAMP.PY');
});

test('another kind of names changes a name that was derived, and leaves one that was typed', () => {
    const form = open();
    form.chooseFile('/home/me/report data.csv');
    // Takes the three paths out. Left in, their empty texts would overwrite the chosen file when
    // the settings are applied.
    const { sourceFilePath: _source, destinationFileName: _name, destinationFolderPath: _folder, ...settings } = given;
    form.applySettings({ ...settings, shortFileName: false });
    expect(target(form)).toBe('/Lists report data.csv');
    form.type('destinationFileName', 'MINE.CSV');
    form.applySettings({ ...settings, shortFileName: true });
    // The typed name differs from the derived one, "report data.csv", and therefore survives the
    // change.
    expect(target(form)).toBe('/Lists MINE.CSV');
});

// Short names apply in each case: TOOLONGNAME and TooLongFolder exceed eight characters. An empty
// file path gives just the "fill out" error, and the folder "/" passes.
test.each([
    [{ sourceFilePath: '/a/missing.txt', destinationFileName: 'A.TXT' }, { sourceFilePath: ['File not found.'] }],
    [{}, { sourceFilePath: ['Please fill out this field.'], destinationFileName: ['Please fill out this field.'] }],
    [{ sourceFilePath: '/a.txt', destinationFileName: 'TOOLONGNAME.TXT' }, { destinationFileName: ['Invalid file name.'] }],
    [{ sourceFilePath: '/a.txt', destinationFileName: 'A.TXT', destinationFolderPath: '0:/TooLongFolder' }, { destinationFolderPath: ['Invalid path.'] }],
    [{ sourceFilePath: '/a.txt', destinationFileName: 'A.TXT', destinationFolderPath: '0:/Scripts' }, {}]
])('%j is checked', async (changes, errors) => {
    const form = open(changes);
    // The check completes with true exactly when no errors are expected.
    expect(await form.check()).toBe(Object.keys(errors).length === 0);
    expect(form.errors).toEqual(errors);
});
