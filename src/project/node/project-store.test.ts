/*
 * Runs the project store against real files in a temporary folder that is made anew for each test.
 * The dialogs are replaced by functions that answer at once, and file access is the real one, in
 * places with a single function exchanged to slow a write down or to claim a file. Most tests
 * change the project through the store, save it, and then compare three things: the text on disk,
 * `isModified` and `filePath`. The samples are first taken through a full round of opening, saving
 * and opening again. Later groups deal with saves that overlap, with paths that must still lead to
 * the same files after a move, and with projects that import each other.
 */
import { mkdir, mkdtemp, readdir, readFile, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { basename, join } from 'node:path';
import { setTimeout as delay } from 'node:timers/promises';
import { unzipSync, zipSync } from 'fflate';
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { getDigest } from '../../base/common/digest.ts';
import { provideProjectDialogs } from '../common/dialogs/project-dialogs.ts';
import type { JsonObject } from '../common/model/class-info.ts';
import { getJSON } from '../common/store/project-text.ts';
import { findAsset } from '../common/project/assets.ts';
import { getAssetFullName, getName, NamingConvention } from '../common/project/asset-names.ts';
import type { Project } from '../common/project/project.ts';
import { provideAgreements } from '../common/store/agreements.ts';
import { ownChangesFollowed } from '../common/store/own-projects.ts';
import { provideProjectFiles } from '../common/store/project-files.ts';
import { ProjectStore } from '../common/store/project-store.ts';
import { watchLoadHooks } from '../common/testing/watch-load-hooks.ts';
import { nodeProjectFiles } from './project-files.ts';

const SAMPLES = join(import.meta.dirname, '../../../tests/data/projects');

let folder: string;
let store: ProjectStore;
const pathOf = (name: string) => join(folder, name);
const textOf = (name: string) => readFile(pathOf(name), 'utf8');

beforeEach(async () => {
    folder = await mkdtemp(join(tmpdir(), 'project-'));
    // Several tests provide file access of their own, with another `write` or an `isEdited`. This
    // puts the plain one back before the next test.
    provideProjectFiles(nodeProjectFiles);
    provideProjectDialogs({ error: () => {} });
    vi.spyOn(console, 'warn').mockImplementation(() => {});
    store = ProjectStore.create({ type: 'project-editor' });
});
afterEach(() => rm(folder, { recursive: true }));

/** Fails unless the copy has everything of the original, with its keys in the same order. */
function expectKept(copy: any, original: unknown, path: string): void {
    // `typeof null` is "object" too, so null has to be caught here, or `Object.keys` would throw
    // on it.
    if (typeof original !== 'object' || original === null) return expect(copy, path).toBe(original);
    const keys = Object.keys(original);
    // The copy may have keys that the original lacks, as they are filtered out before the
    // comparison. With `a, b` in the original, `a, x, b` passes, while `b, a` and a missing `b`
    // both fail.
    expect(Object.keys(copy).filter(key => keys.includes(key)), path).toEqual(keys);
    for (const key of keys) expectKept(copy[key], (original as JsonObject)[key], `${path}/${key}`);
}

/**
 * Has to be set up before any sample is opened, since every sample ends by checking that this is
 * still empty.
 */
const keysLeft = watchLoadHooks();

/**
 * Read while the tests are still being collected, because `test.each` needs the names at once and
 * can't wait for a hook.
 */
const samples = (await readdir(SAMPLES)).filter(name => name.endsWith('.qel-project'));

test.each(samples)('%s comes back as it was', async name => {
    const path = join(SAMPLES, name);
    const text = await readFile(path, 'utf8');
    await store.openFile(path);
    const saved = getJSON(store);
    // Compared by content here, since saving may add keys to what an older sample has. The second
    // round below is stricter: there the whole text must be equal.
    expectKept(JSON.parse(saved), JSON.parse(text), '');
    const again = ProjectStore.create({ type: 'read-only' });
    // Turns the save away from the sample, which would otherwise be overwritten in the test data.
    store.filePath = pathOf(name);
    await store.save();
    await again.openFile(pathOf(name));
    expect(getJSON(again)).toBe(saved);
    expect(keysLeft).toEqual([]);
});

describe('saving', () => {
    // Runs after the outer hook, which has just created the store that gets the new project.
    beforeEach(() => store.newProject());

    test('asks for a name once, and marks as saved what was written', async () => {
        const chooseFileToSave = vi.fn(async () => pathOf('new.qel-project'));
        provideProjectDialogs({ chooseFileToSave });
        const { general } = store.project!.settings;
        store.updateObject(general, { title: 'ä' });
        const saving = store.save();
        await vi.waitFor(() => expect(chooseFileToSave).toHaveBeenCalled());
        expect(await saving).toBe(true);
        expect([store.isModified, store.title]).toEqual([false, 'new']);
        expect(chooseFileToSave).toHaveBeenCalledWith(expect.objectContaining({ extension: 'qel-project' }));
        // The file starts with `objID`, indented by two spaces, and ends with the closing brace
        // without a line break after it. The title also shows that a letter outside ASCII is
        // written as UTF-8.
        expect(await textOf('new.qel-project')).toMatch(/^\{\n {2}"objID": "[^]*"title": "ä"[^]*\}$/);

        store.updateObject(general, { title: 'b' });
        const write = vi.fn(nodeProjectFiles.write);
        provideProjectFiles({ ...nodeProjectFiles, write });
        const second = store.save();
        await vi.waitFor(() => expect(write).toHaveBeenCalled());
        // By now `write` has been given its text, so this title isn't in it. The save succeeds,
        // but the project has to count as modified afterwards. The name was chosen in the first
        // save, so the count of questions stays at 1.
        store.updateObject(general, { title: 'while it is written' });
        await second;
        expect([store.isModified, chooseFileToSave.mock.calls.length]).toEqual([true, 1]);
    });

    test('leaves the newest text in the file, however long each write takes', async () => {
        // The first write takes 50 ms longer than the second. If both ran side by side, the older
        // text would land last and replace "newest".
        const delays = [50, 0];
        const write = async (path: string, data: string | Uint8Array) => {
            await delay(delays.shift());
            await nodeProjectFiles.write(path, data);
        };
        provideProjectFiles({ ...nodeProjectFiles, write });
        store.filePath = pathOf('a.qel-project');
        const first = store.save();
        store.updateObject(store.project!.settings.general, { title: 'newest' });
        await Promise.all([first, store.save()]);
        expect([await textOf('a.qel-project'), store.isModified]).toEqual([expect.stringContaining('newest'), false]);
    });

    test('knows which state is in the file, however often the project changes meanwhile', async () => {
        const { general } = store.project!.settings;
        // A long list makes the text big, so that saving takes long enough for changes to fall
        // into it.
        store.updateObject(general, { resourceFiles: Array.from({ length: 20_000 }, (_, i) => ({ filePath: `file ${i}` })) });
        store.filePath = pathOf('a.qel-project');
        // With 0 nothing changes during the save, with 1 there is a single early change, and with
        // 100 the changes go on for at least 100 ms and can outlast the save.
        for (const changes of [0, 1, 100]) {
            store.updateObject(general, { title: `before ${changes}` });
            const saving = store.save();
            for (let i = 0; i < changes; i++) {
                await delay(1);
                store.updateObject(general, { title: `change ${i} of ${changes}` });
            }
            await saving;
            const { title } = JSON.parse(await textOf('a.qel-project')).settings.general;
            // Which title gets into the file depends on timing, so none is expected here. What
            // must hold is that the project counts as modified exactly when the title in the file
            // differs from the present one.
            expect(store.isModified, title).toBe(title !== general.title);
        }
    });

    test('waits for a save under way, which may give the document another file', async () => {
        const chooseFileToSave = vi.fn(async () => pathOf('new.qel-project'));
        provideProjectDialogs({ chooseFileToSave });
        // Neither save has a file name at the start. The second must wait until the first has got
        // one, or the user would be asked twice.
        await Promise.all([store.save(), store.save()]);
        expect(chooseFileToSave).toHaveBeenCalledOnce();
        chooseFileToSave.mockResolvedValue(pathOf('other.qel-project'));
        const moving = store.saveAs();
        store.updateObject(store.project!.settings.general, { title: 'later' });
        // This save is asked for while `saveAs` is still under way. If it took the path of that
        // moment, "later" would end up in `new.qel-project`, which the document is just leaving.
        await Promise.all([moving, store.save()]);
        expect([store.title, await textOf('new.qel-project')]).toEqual(['other', expect.not.stringContaining('later')]);
    });

    test('an item of a scrapbook as a file takes along what the user has agreed to for it', async () => {
        const follow = vi.fn(async () => {});
        provideAgreements({ has: async () => false, add: async () => {}, follow });
        store.filePath = 'scrapbook:///parts.qel-scrapbook|7';
        provideProjectDialogs({ chooseFileToSave: async () => pathOf('part.qel-project') });
        await store.saveAs();
        // That `saveAs` has returned isn't taken to mean that the agreements have been passed on,
        // so this is waited for separately.
        await ownChangesFollowed();
        // Passed on from the old address to the digest of the text that was really written, as a
        // project with a file is known by its content.
        expect(follow.mock.calls).toEqual([['scrapbook:///parts.qel-scrapbook|7', await getDigest(await textOf('part.qel-project'))]]);
    });

    test('into another folder finds the files that it has left behind', async () => {
        await mkdir(pathOf('copy'));
        // Of the three resource files below, `left.txt` lies in the old folder alone, `both.txt`
        // in both folders, and `gone.txt` in neither.
        for (const name of ['left.txt', 'both.txt', 'copy/both.txt']) await writeFile(pathOf(name), '');
        await writeFile(pathOf('parts.qel-project'), getJSON(store));
        await writeFile(pathOf('a.qel-project'), getJSON(store));
        await store.openFile(pathOf('a.qel-project'));
        const { general, build } = store.project!.settings;
        store.updateObject(general, { imports: [{ projectFilePath: 'parts.qel-project', importAs: 'parts' }], resourceFiles: ['left.txt', 'both.txt', 'gone.txt'].map(filePath => ({ filePath })) });
        store.updateObject(build, { destinationFolder: 'src' });
        provideProjectDialogs({ chooseFileToSave: async () => pathOf('copy/b.qel-project') });
        expect([await store.saveAs(), store.isModified]).toEqual([true, false]);
        const saved = JSON.parse(await textOf('copy/b.qel-project')).settings;
        // `left.txt` gets a path back to the old folder. `both.txt` stays and now means the file
        // beside the copy. `gone.txt` can be found nowhere, so there is nothing to lead to and it
        // stays as written.
        expect(saved.general.resourceFiles.map(({ filePath }: JsonObject) => filePath)).toEqual(['../left.txt', 'both.txt', 'gone.txt']);
        expect([saved.general.imports[0].projectFilePath, saved.build.destinationFolder]).toEqual(['../parts.qel-project', 'src']);
    });

    test('between folders leads to the same files after undo and on the way back, and to the import that came along', async () => {
        for (const name of ['old', 'new']) await mkdir(pathOf(name));
        for (const name of ['old', 'new']) await writeFile(pathOf(`${name}/parts.qel-project`), JSON.stringify({ settings: { general: { title: name } } }));
        for (const name of ['old/first.txt', 'old/later.txt']) await writeFile(pathOf(name), '');
        const general = { imports: [{ projectFilePath: 'parts.qel-project' }], resourceFiles: [{ filePath: 'first.txt' }, { filePath: 'later.txt' }], commandsDocFolder: '../old' };
        await writeFile(pathOf('old/a.qel-project'), JSON.stringify({ settings: { general } }));
        await store.openFile(pathOf('old/a.qel-project'));
        store.mount();
        const { resourceFiles, imports } = store.project!.settings.general;
        const paths = () => resourceFiles.map(({ filePath }) => filePath);
        // These two steps are made before the move, so the undo history holds paths that were
        // meant from `old`.
        store.deleteObject(resourceFiles[1]!);
        store.updateObject(resourceFiles[0]!, { filePath: 'later.txt' });

        provideProjectDialogs({ chooseFileToSave: async () => pathOf('new/b.qel-project') });
        await store.saveAs();
        // Both folders have a `parts.qel-project`, so the path of the import stays the same but
        // leads to another file, which has to be loaded. That may end after `saveAs` has returned,
        // hence the polling.
        await expect.poll(() => imports[0]!.project?.settings.general.title).toBe('new');
        store.undoManager.undo();
        store.undoManager.undo();
        // Undoing brings back values from before the move. They must be adapted too, as a bare
        // `first.txt` would be looked for in `new`, where there is none.
        expect(paths()).toEqual(['../old/first.txt', '../old/later.txt']);
        store.undoManager.redo();
        store.undoManager.redo();
        // Redoing both steps leads back to the state that was saved, so the project is unmodified
        // again.
        expect([paths(), store.isModified]).toEqual([['../old/later.txt'], false]);

        provideProjectDialogs({ chooseFileToSave: async () => pathOf('old/c.qel-project') });
        await store.saveAs();
        const saved = JSON.parse(await textOf('old/c.qel-project')).settings.general;
        // Seen from `new`, the paths are `../old/later.txt` and `../old`. Once the project lies in
        // `old` itself, they shrink to `later.txt` and `.`.
        expect([paths(), saved.resourceFiles[0].filePath, saved.commandsDocFolder]).toEqual([['later.txt'], 'later.txt', '.']);
        store.unmount();
    });

    test('answers false when no name is given, and fails without touching the old name', async () => {
        provideProjectDialogs({ chooseFileToSave: async () => undefined });
        expect([await store.save(), store.filePath]).toEqual([false, undefined]);
        provideProjectDialogs({ chooseFileToSave: async () => pathOf('no/such/folder.qel-project') });
        store.updateObject(store.project!.settings.general, { title: 'a' });
        await expect(store.saveAs()).rejects.toThrow('"folder.qel-project" was not saved. Its folder is not there any more.');
        // The new path may count only after the write has succeeded. Here it fails, so the project
        // has no file as before and is still modified.
        expect([store.filePath, store.isModified]).toEqual([undefined, true]);
    });

    test('asks before it replaces what another program has written', async () => {
        const answers: string[] = [];
        const choose = vi.fn(async () => answers.shift()!);
        provideProjectDialogs({ choose: choose as never, chooseFileToSave: async () => pathOf('copy.qel-project') });
        const path = pathOf('a.qel-project');
        await writeFile(path, getJSON(store));
        await store.openFile(path);
        const change = (title: string) => store.updateObject(store.project!.settings.general, { title });
        const write = async (text: string) => {
            // The store must know the version of its own file before another program writes.
            // Otherwise it could take the foreign text for the one it has read, and nothing would
            // be asked.
            await store.fileVersion.get();
            await writeFile(path, text);
        };
        change('mine');
        // The same text again is no change.
        await write(await textOf('a.qel-project'));
        // Writing the same text changes the time of the file but not its digest, so there is no
        // reason to ask.
        expect([await store.save(), choose.mock.calls.length]).toEqual([true, 0]);

        change('mine too');
        await write('theirs');
        // Taken in this order by the next two saves: the first gives up and leaves the project
        // modified, the second goes to `copy.qel-project`. "theirs" stays in the old file both
        // times.
        answers.push('Cancel', 'Save As...');
        expect([await store.save(), store.isModified, await textOf('a.qel-project')]).toEqual([false, true, 'theirs']);
        expect([await store.save(), await textOf('a.qel-project')]).toEqual([true, 'theirs']);
        expect(await textOf('copy.qel-project')).toContain('mine too');

        change('last');
        await writeFile(pathOf('copy.qel-project'), 'theirs');
        answers.push('Replace It');
        // The third question is the one for this replacement. The save right after it asks
        // nothing, since the file then holds what the store itself has written.
        expect([await store.save(), await store.save(), choose.mock.calls.length]).toEqual([true, true, 3]);
        expect(await textOf('copy.qel-project')).toContain('last');
        // What has gone is nobody's.
        await rm(pathOf('copy.qel-project'));
        expect(await store.save()).toBe(true);
    });

    test('never takes the file of a project that is open elsewhere', async () => {
        // `nodeProjectFiles` has no `isEdited`, so it is added here and claims this one path.
        provideProjectFiles({ ...nodeProjectFiles, isEdited: async path => path === pathOf('open.qel-project') });
        provideProjectDialogs({ chooseFileToSave: async () => pathOf('open.qel-project') });
        await expect(store.saveAs()).rejects.toThrow('open in another tab');
        expect(store.filePath).toBe(undefined);
    });

    test('a dashboard package stays a package', async () => {
        const path = pathOf('Room.qel-dashboard');
        const text = '{"settings":{"general":{"projectType":"dashboard","title":"Room"},"build":{}}}';
        // The project is found in the package although its entry has an arbitrary name and isn't
        // alone there.
        await writeFile(path, zipSync({ 'any name': new TextEncoder().encode(text), other: new Uint8Array(3) }));
        await store.openFile(path);
        expect([store.project!._isDashboardBuild, store.title]).toEqual([true, 'Room dashboard']);
        store.updateObject(store.project!.settings.general, { title: 'Hall' });
        await store.save();
        const entries = Object.entries(unzipSync(await readFile(path)));
        // Saving builds the package anew: its one entry is named after the file, and `other` isn't
        // carried over.
        expect(entries.map(([name]) => name)).toEqual(['Room.qel-project']);
        // No space after the colon: within a package the text is compact, unlike the indented one
        // of a plain project file.
        expect(new TextDecoder().decode(entries[0][1])).toContain('"title":"Hall"');
    });
});

test('what is no project is refused, and stays as it is', async () => {
    // Three ways to be no project: JSON that breaks off, a zip archive without entries, and a byte
    // between quotes that isn't valid UTF-8.
    const files = { 'half.qel-project': '{"settings": {', 'empty.qel-dashboard': zipSync({}), 'latin.qel-project': Uint8Array.of(0x22, 0xe4, 0x22) };
    for (const [name, content] of Object.entries(files)) {
        await writeFile(pathOf(name), content);
        await expect(store.openFile(pathOf(name))).rejects.toThrow(`${name} is no valid project file.`);
        expect(store.project).toBe(undefined);
        // With no project loaded there is nothing to save. That counts as success, but it must not
        // write anything over the refused file.
        expect(await store.save()).toBe(true);
        expect(await readFile(pathOf(name))).toEqual(Buffer.from(content as Uint8Array));
    }
    await expect(store.openFile(pathOf('missing'))).rejects.toThrow(`File read error: "${pathOf('missing')}" is not there.`);
});

describe('projects that use others', () => {
    // Every project written here also gets a configuration named `Dot`, which the test of full
    // names uses further down.
    const write = (name: string, general: JsonObject, parts: JsonObject = {}) =>
        writeFile(pathOf(name), JSON.stringify({ settings: { general, build: { configurations: [{ name: 'Dot' }] } }, ...parts }));
    // An import given without a second element gets `importAs: undefined`, which `JSON.stringify`
    // drops, so the file has an import without a prefix.
    const imports = (...imports: [projectFilePath: string, importAs?: string][]) =>
        imports.map(([projectFilePath, importAs]) => ({ projectFilePath, importAs }));

    beforeEach(async () => {
        // `main` imports `lib`, which imports `main` again, so loading has to cope with a circle.
        // The folder `x` doesn't exist: the path leads to `other` only if it is simplified before
        // it is used. `gone` is missing on purpose.
        await write('main', { imports: imports(['lib', 'lib'], ['./x/../other'], ['gone', 'gone']), masterProject: 'master' }, { bitmaps: [{ name: 'Logo', id: 1 }] });
        await write('lib', { imports: imports(['deep', 'deep'], ['main', 'back']) }, { bitmaps: [{ name: 'Flag' }] });
        await write('other', {}, { bitmaps: [{ name: 'Logo' }] });
        await write('deep', {}, { bitmaps: [{ name: 'Dot' }] });
        await write('master', { imports: imports(['deep']) }, { bitmaps: [{ name: 'Seal', id: 7 }, { name: 'Draft' }] });
    });

    test('load each file once, and name what they see', async () => {
        const errors: string[] = [];
        provideProjectDialogs({ error: text => errors.push(text) });
        await store.openFile(pathOf('main'));
        const project = store.project!;
        expect(errors).toEqual([`Failed to load project ${pathOf('gone')}`]);
        const nameOf = (project: Project) => basename(store.openProjectsManager.openProjects.find(open => open.project === project)!.filePath);
        // Each import is followed to its end before the next one: `deep` comes through `lib` and
        // so stands before `other`. `main` is listed once despite the circle, and the master
        // project isn't among them.
        expect(store.openProjectsManager.projects.map(nameOf)).toEqual(['main', 'lib', 'deep', 'other']);
        expect(project.masterProject!.projectName).toBe('master');
        expect([project._isReadOnly, project.masterProject!._isReadOnly]).toEqual([false, true]);

        const seen = (name: string) => findAsset(project, 'bitmaps', name)?.name;
        // What an import has is seen with its prefix alone, so `Flag` finds nothing, and imports
        // of imports aren't seen at all, so `lib.deep.Dot` doesn't either. From the master project
        // `Seal` is seen, which has an id, but not `Draft`, which has none.
        expect(['Logo', 'lib.Flag', 'Flag', 'lib.deep.Dot', 'Seal', 'Draft'].map(seen)).toEqual(['Logo', 'Flag', undefined, undefined, 'Seal', undefined]);
        // An import without a prefix stands in front of the project's own.
        expect(project._assets.maps.name.find('bitmaps', 'Logo')).toEqual([{ name: 'Logo' }]);
        expect(project._assets.maps.id.find('bitmaps', 7)).toHaveLength(1);

        const [lib] = project.settings.general.imports;
        const [deep] = lib.project!.settings.general.imports;
        const [inside] = deep.project!.settings.build.configurations;
        // The full name takes the prefixes of the whole way from the main project, although
        // `findAsset` doesn't look that deep.
        expect(getAssetFullName(inside)).toBe('lib.deep.Dot');
        expect(getName('PAGE_', inside, NamingConvention.UnderscoreUpperCase)).toBe('PAGE_LIB_DEEP_DOT');
    });

    test('follow their files, and the list of imports, while the project is being edited', async () => {
        const errors: string[] = [];
        provideProjectDialogs({ error: text => errors.push(text) });
        await store.openFile(pathOf('main'));
        store.mount();
        const { general } = store.project!.settings;
        store.updateObject(general, { title: 'Not saved' });
        // Gives a function, so that `waitFor` can try it again until the import has been loaded.
        // For `lib.Banner` the asset found must be named `Banner`, the part after the last dot.
        const sees = (name: string) => () => expect(findAsset(store.project!, 'bitmaps', name)?.name).toBe(name.split('.').at(-1));
        // Kept to compare by identity below: when `lib` changes, the other import must not be
        // loaded again.
        const other = general.imports[1]!.project;

        await write('lib', {}, { bitmaps: [{ name: 'Banner' }] });
        await vi.waitFor(sees('lib.Banner'));
        expect([general.title, general.imports[1]!.project]).toEqual(['Not saved', other]);

        // Opening has already reported `gone`. From here on the list holds what the broken file
        // brings about.
        errors.length = 0;
        await writeFile(pathOf('lib'), '{ "half');
        await vi.waitFor(() => expect(errors).toContain(`Failed to load project ${pathOf('lib')}`));
        // A file that can't be read is reported, but the last good content stays in use.
        sees('lib.Banner')();

        store.updateObject(general.imports[1]!, { projectFilePath: 'deep', importAs: 'deep' });
        await vi.waitFor(sees('deep.Dot'));
        expect(findAsset(store.project!, 'bitmaps', 'Flag')).toBe(undefined);
        store.unmount();
    });
});

test('C names', () => {
    const { UnderscoreLowerCase: lower, UnderscoreUpperCase: upper } = NamingConvention;
    // A run of capitals is one word, so `USBDevice` is split before the `D`. A digit stays with
    // the letters before it and a capital after it starts a new word: `Page2Test` gives
    // `page2_test`. A leading `$` is dropped, and an underscore already there isn't doubled.
    const rows: [string, NamingConvention, string][] = [
        ['Main Page', upper, 'MAIN_PAGE'],
        ['myUSBDevice', lower, 'my_usb_device'],
        ['Page2Test', lower, 'page2_test'],
        ['ABC_DEF', lower, 'abc_def'],
        ['$Temp value', lower, 'temp_value'],
        ['Roboto 24', lower, 'roboto_24']
    ];
    for (const [name, convention, expected] of rows) expect(getName('', name, convention)).toBe(expected);
});
