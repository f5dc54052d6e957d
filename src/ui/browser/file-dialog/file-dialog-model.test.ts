/*
 * Drives FileDialogModel without any view, over a small folder tree in memory, and compares what
 * it lists, marks, says and answers. A test builds a request, starts the model, acts as the user
 * would by typing or marking, and then awaits `accept()`, which gives paths or undefined. The last
 * folder is shared by all models of the module, so a test that calls `leave()` changes where later
 * dialogs without a path begin.
 */
import { expect, test, vi } from 'vitest';
import type { FileSystem } from '../../common/file-dialog.ts';
import { FileDialogModel, type FileDialogRequest } from './file-dialog-model.ts';

// Reads find nothing and writes are dropped. Imports are evaluated before this line, so the stub
// serves only what happens after the modules have loaded.
vi.stubGlobal('localStorage', { getItem: () => null, setItem() {} });

/**
 * Folders by path, without a slash at the end; a name that ends with a slash is a folder. The
 * files are out of natural order and one name begins with a dot, to give sorting and hiding
 * something to do.
 */
const TREE: Record<string, string[]> = {
    '/': ['home/'],
    '/home': ['a.csv', 'b10.csv', 'b9.csv', 'notes.txt', 'data/', '.cache/'],
    '/home/data': ['old.csv'],
    '/home/.cache': []
};

const files: FileSystem = {
    async list(path) {
        // An empty path means home. One slash at the end is dropped, so "/home/" becomes "/home",
        // but "/" stays, because the pattern needs a character before the slash.
        const folder = path === '' ? '/home' : path.replace(/(.)\/$/, '$1');
        // `accept()` relies on this failure: a target that can't be listed is taken for a file
        // name.
        if (!TREE[folder]) throw new Error(`${folder} is no folder.`);
        const entries = TREE[folder].map(name => ({ name: name.replace('/', ''), isFolder: name.endsWith('/'), size: 1, modified: 0 }));
        // "/home/data" has the parent "/home"; for "/home" the cut leaves nothing, which stands
        // for "/". The root gets no parent, and there `up()` does nothing.
        return { path: folder, ...(folder !== '/' && { parent: folder.replace(/\/[^/]*$/, '') || '/' }), entries };
    },
    async createFolder() {},
    // A folder is found by its key, a file by its name in the list of its parent: "/home/a.csv"
    // looks for "a.csv" under "/home". A missing parent gives false.
    exists: async path => path in TREE || TREE[path.replace(/\/[^/]*$/, '') || '/']?.includes(path.replace(/.*\//, '')) === true,
    places: async () => []
};

const CSV = { name: 'CSV Files', extensions: ['csv'] };
const ALL = { name: 'All Files', extensions: ['*'] };

/**
 * Waits until the first folder is shown; replacing a file is allowed unless a test says otherwise.
 */
async function dialog(request: FileDialogRequest, mayReplace = async (_name: string) => true) {
    const model = new FileDialogModel(request, files, mayReplace);
    await model.start();
    return model;
}

test('lists folders, then the files of the filter, in natural order', async () => {
    const model = await dialog({ kind: 'open', filters: [CSV, ALL] });
    expect(model.entries.map(entry => entry.name)).toEqual(['data', 'a.csv', 'b9.csv', 'b10.csv']);
    model.chooseFilter(ALL);
    expect(model.entries.at(-1)?.name).toBe('notes.txt');
});

// Each row holds a label, the request, what is typed and the answer. Undefined means that the
// dialog stays open.
test.each<[string, FileDialogRequest, string, string[] | undefined]>([
    ['a name', { kind: 'open' }, 'a.csv', ['/home/a.csv']],
    ['a name without its ending', { kind: 'open', filters: [CSV] }, 'a', ['/home/a.csv']],
    ['a whole path', { kind: 'open' }, '/home/data/old.csv', ['/home/data/old.csv']],
    ['a path from the home folder', { kind: 'open' }, '~/data/old.csv', ['/home/data/old.csv']],
    ['what is not there', { kind: 'open' }, 'gone.csv', undefined],
    ['a new file', { kind: 'save', filters: [CSV] }, 'new', ['/home/new.csv']],
    ['an ending in capitals', { kind: 'save', filters: [CSV] }, 'new.CSV', ['/home/new.CSV']],
    ['a required ending under all files', { kind: 'save', filters: [ALL], extension: 'db' }, 'new.old', ['/home/new.old.db']],
    ['another of the required endings', { kind: 'save', filters: [ALL], extension: ['xliff', 'xlf'] }, 'new.XLF', ['/home/new.XLF']],
    ['none of the required endings', { kind: 'save', filters: [ALL], extension: ['xliff', 'xlf'] }, 'new.old', ['/home/new.old.xliff']],
    ['a new file in a missing folder', { kind: 'save' }, 'gone/new.csv', undefined],
    ['a folder', { kind: 'folder' }, 'data', ['/home/data']],
    ['nothing, for the present folder', { kind: 'folder' }, '', ['/home']]
])('accepts what is typed: %s', async (_, request, name, answer) => {
    const model = await dialog(request);
    model.type(name);
    expect(await model.accept()).toEqual(answer);
    // A message has to appear exactly when there is no answer.
    expect(model.message !== undefined).toBe(answer === undefined);
});

test('what is typed before the folder is there stays, and is accepted when it is', async () => {
    for (const [request, typed, answer] of [[{ kind: 'save', defaultPath: '/home/data' }, 'new.csv', '/home/data/new.csv'], [{ kind: 'open', defaultPath: '/home/a.csv' }, 'b9.csv', '/home/b9.csv']] as const) {
        const model = new FileDialogModel(request, files, async () => true);
        // Not awaited, so that typing comes before the folder. For saving, `start()` has by then
        // already set the name "data", which "new.csv" replaces; `accept()` then waits for the
        // start to end.
        void model.start();
        model.type(typed);
        expect(await model.accept()).toEqual([answer]);
    }
});

test('asks before it replaces a file, by its final name', async () => {
    const mayReplace = vi.fn(async () => false);
    const model = await dialog({ kind: 'save', defaultPath: '/home/data/old', filters: [CSV] }, mayReplace);
    // "/home/data/old" can't be listed, so the start falls back to its parent and keeps "old" as
    // the name.
    expect(model.folder.path).toBe('/home/data');
    expect(model.name).toBe('old');
    expect(await model.accept()).toBeUndefined();
    expect(mayReplace).toHaveBeenCalledWith('old.csv');
    mayReplace.mockResolvedValue(true);
    expect(await model.accept()).toEqual(['/home/data/old.csv']);
});

test('marks several files and answers them all', async () => {
    const model = await dialog({ kind: 'open', multiple: true });
    model.select('a.csv');
    model.select('b10.csv', { extend: true });
    // The range from "a.csv" to "b10.csv" also took in "b9.csv", which lies between them in the
    // shown order; the toggle takes it out again.
    model.select('b9.csv', { toggle: true });
    expect(model.name).toBe('"a.csv" "b10.csv"');
    expect(await model.accept()).toEqual(['/home/a.csv', '/home/b10.csv']);
});

test('walks through folders and keeps the name of a file to save', async () => {
    const model = await dialog({ kind: 'save', defaultPath: 'plot.csv' });
    await model.enterFolder('data');
    expect([model.folder.path, model.name]).toEqual(['/home/data', 'plot.csv']);
    await model.up();
    // Marking a folder leaves the typed name alone when saving, so "plot.csv" outlives both moves.
    expect([model.folder.path, model.selected]).toEqual(['/home', ['data']]);
    expect(model.name).toBe('plot.csv');
    expect(await model.visit('/gone')).toBe(false);
    expect([model.folder.path, model.message]).toEqual(['/home', '/gone is no folder.']);
});

// The last one, for all others begin at home.
test('begins in the folder of the last file, also when its whole path was typed', async () => {
    const model = await dialog({ kind: 'save' });
    model.type('/home/data/new.csv');
    // The dialog still shows "/home" here; the folder to remember comes from the answered path.
    model.leave((await model.accept())!);
    expect((await dialog({ kind: 'open' })).folder.path).toBe('/home/data');
});
