/*
 * Drives RuntimeSettings from writing a value to the text that ends up in a file, with project
 * files that exist in memory only. Each test installs its own files before it loads or saves, as
 * these are provided for the whole module and not handed to the store. Where a test needs the next
 * run of a project, it makes a new RuntimeSettings for the same path, because `load` reads the
 * file just once per instance. Explicit calls of `save` take the place of the delayed one, so that
 * no test has to wait for the timer.
 */
import { expect, test, vi } from 'vitest';
import { Variable } from '../../../flow/common/variables/variable.ts';
import '../../../widgets/common/widgets-part.ts';
import { openPage } from '../../../pages/common/testing/open-page.ts';
import { provideProjectDialogs } from '../../../project/common/dialogs/project-dialogs.ts';
import { newObject } from '../../../project/common/file/create-object.ts';
import { initProjectEditor } from '../../../project/common/project-editor.ts';
import { provideAgreements } from '../../../project/common/store/agreements.ts';
import { ProjectStore } from '../../../project/common/store/project-store.ts';
import { projectFiles, provideProjectFiles } from '../../../project/common/store/project-files.ts';
import { letRunUnasked, mayRunUnasked, RuntimeSettings } from './runtime-settings.ts';
import { changeSettingsFile } from './settings-file.ts';

/**
 * The map that comes back is the live one: tests look into it for what was written, and change it
 * to play somebody else who writes the file.
 */
function keepFiles(content: Record<string, string>): Map<string, string> {
    const files = new Map(Object.entries(content));
    provideProjectFiles({
        // `encode` of undefined gives an empty array, so reading a missing path yields no bytes
        // and doesn't reject.
        read: async (path: string) => new TextEncoder().encode(files.get(path)),
        write: async (path: string, text: string) => void files.set(path, text),
        exists: async (path: string) => files.has(path)
    } as never);
    return files;
}

test('a project in a scrapbook has no file beside it, and keeps what flows write while it is open and when it gets one', async () => {
    const files = { read: vi.fn(), write: vi.fn(), exists: vi.fn(async () => false), fetch: vi.fn() };
    provideProjectFiles(files);
    const store = ProjectStore.create({ type: 'project-editor' });
    store.filePath = 'scrapbook:///home/parts.qel-scrapbook|7';
    const settings = new RuntimeSettings(store);
    await settings.load();
    settings.writeSettings('limit', 5);
    await settings.save();
    // Without a path `write` returns before it empties `changed`. The value can be read, no file
    // is touched, and the place of `limit` still waits to be written.
    expect([settings.readSettings('limit'), files.exists.mock.calls, files.write.mock.calls]).toEqual([5, [], []]);
    // Nothing is written to the settings between the two saves. The second one finds `limit` still
    // in `changed` and now has a path for it.
    store.filePath = '/parts.qel-project';
    await settings.save();
    expect(files.write.mock.calls).toEqual([['/parts.qel-project-runtime-settings', expect.stringContaining('"limit": 5')]]);
});

test('what is kept goes with a project that is saved under another name', async () => {
    const files = keepFiles({});
    const store = ProjectStore.create({ type: 'project-editor' });
    store.filePath = '/a.qel-project';
    const settings = new RuntimeSettings(store);
    settings.writeSettings('limit', 5);
    await settings.save();
    // The first save has emptied `changed`, so that the new path alone must cause the second:
    // `keptIn` still names the file beside /a.qel-project, and `save` then writes all settings
    // instead of the changes.
    store.filePath = '/b.qel-project';
    await settings.save();
    expect(files.get('/b.qel-project-runtime-settings')).toBe(files.get('/a.qel-project-runtime-settings'));
});

test('a known dashboard does not run unasked with values that nobody here has written', async () => {
    // This text has no mark, so it counts as foreign until `letRunUnasked` has it written again.
    const files = keepFiles({ '/a.qel-dashboard-runtime-settings': '{"__persistentVariables":{"#program":"/foreign"}}' });
    provideAgreements({ has: async () => true, add: async () => {}, follow: async () => {}, getSecret: async () => 'secret' });
    // A new store each time, as `isOwn` is found out when the file is read and then stays in
    // memory.
    const open = () => {
        const store = ProjectStore.create({ type: 'run-tab' });
        store.filePath = '/a.qel-dashboard';
        // With an undefined digest `mayRunUnasked` would be true for a known dashboard without a
        // look at the settings.
        store.project = { _fileDigest: 'known', allGlobalVariables: [] } as never;
        store.runtimeSettings = new RuntimeSettings(store);
        return store;
    };
    expect(await mayRunUnasked(open())).toBe(false);
    await letRunUnasked(open());
    const store = open();
    expect(await mayRunUnasked(store)).toBe(true);
    store.runtimeSettings!.writeSettings('limit', 5);
    await store.runtimeSettings!.save();
    expect(await mayRunUnasked(open())).toBe(true);
    const [path, text] = [...files][0]!;
    // Only the value changes and the mark stays as it was, so the two no longer fit together.
    files.set(path, text.replace('/foreign', '/other'));
    expect(await mayRunUnasked(open())).toBe(false);
    // Where there is no file, `isOwn` keeps its initial true: no values, nothing to agree to.
    files.clear();
    expect(await mayRunUnasked(open())).toBe(true);
});

test('stored values stay with their variables and widgets, also those that went by names and positions before', async () => {
    await initProjectEditor();
    const widget = (objID: string) => ({ objID, type: 'EmbeddedDashboardWidget', left: 0, top: 0, width: 9, height: 9 });
    const variable = { name: 'limit', type: 'integer', persistent: true };
    const { store, project, find } = openPage({ components: [widget('left'), widget('right')] }, { variables: { globalVariables: [variable] } });
    const before = { __persistentVariables: { limit: 48 }, __embeddedDashboards: { 'userPages/0/components/0': { supply: 'left bench' }, 'userPages/0/components/1': { supply: 'right bench' } } };
    const files = keepFiles({ '/a.qel-project-runtime-settings': JSON.stringify(before) });
    store.filePath = '/a.qel-project';
    const settings = (store.runtimeSettings = new RuntimeSettings(store));
    await settings.load();
    // This has to come after `load`, which replaces positions by lasting keys. Once the left
    // widget is gone, the right one stands at components/0, and the old key would give it "left
    // bench".
    store.deleteObject(find('left'));
    const [limit] = project.allGlobalVariables as readonly Variable[];
    store.updateObject(limit!, { name: 'maximum' });
    // The new variable takes over the old name. If values still went by names, it would get the 48
    // that belongs to the renamed one.
    const next = store.addObject((limit as unknown as { _qel_parent: Variable[] })._qel_parent, newObject(store, Variable, { ...variable, type: 'string' }));
    await settings.save();

    // The constructor takes `kept` from the parent's `runtimeSettings`, so this is called only
    // after the store has been given its settings.
    const inside = (dashboardPath: string) => new RuntimeSettings(ProjectStore.create({ type: 'run-embedded', parentProjectStore: store, dashboardPath }));
    // First the instance that has replaced the keys in memory, then one that knows them only from
    // the saved file.
    for (const again of [settings, new RuntimeSettings(store)]) {
        store.runtimeSettings = again;
        await again.load();
        expect([limit!, next].map(variable => again.getVariableValue(variable))).toEqual([48, undefined]);
        expect(inside('#right').readSettings('supply')).toBe('right bench');
    }
    // The same widget in a list, or in a user widget that stands there twice: one of them goes on.
    const [first, second] = [inside('#right 0'), inside('#right 1')];
    // Both loads wait for the same parent, and the first to go on moves the entry from "#right" to
    // "#right 0". The second then finds nothing under "#right" and stays empty.
    await Promise.all([first.load(), second.load()]);
    first.writeSettings('limit', 5);
    expect([first, second].map(({ settings }) => settings)).toEqual([{ supply: 'right bench', limit: 5 }, {}]);
    await first.save();
    // "#left" is still there although its widget was deleted: its key was already a lasting one by
    // then, and such keys are left alone.
    expect(JSON.parse(files.get('/a.qel-project-runtime-settings')!).__embeddedDashboards).toEqual({ '#left': { supply: 'left bench' }, '#right 0': { supply: 'right bench', limit: 5 } });
});

test('instruments that shared what their dashboard kept go on with it, each by itself; a later one begins with nothing', async () => {
    provideAgreements({ has: async () => true, add: async () => {}, follow: async () => {}, getSecret: async () => 'secret' });
    keepFiles({});
    // Written by the application's own function and not put into the map as text, because
    // `takeFromExtension` passes over a shared file that isn't the user's own.
    await changeSettingsFile('/d0.qel-project-runtime-settings', [[['limit'], 5]]);
    const paths = ['/a.json', '/b.json'];
    const open = async (path: string) => {
        const settings = { path, dashboard: 'Front panel', findPathsOfAll: async () => paths };
        const store = ProjectStore.create({ type: 'instrument-dashboard', instrument: undefined, settings });
        store.filePath = '/d0.qel-project';
        const kept = new RuntimeSettings(store);
        await kept.load();
        return kept;
    };
    const first = await open('/a.json');
    expect(first.readSettings('limit')).toBe(5);
    first.writeSettings('limit', 6);
    await first.save();
    // The first `open` has copied the 5 to /a.json and /b.json and emptied the shared file, so an
    // instrument that is listed from now on has nothing to take.
    paths.push('/later.json');
    expect(await Promise.all(['/a.json', '/b.json', '/later.json'].map(async path => (await open(path)).readSettings('limit')))).toEqual([6, 5, undefined]);
});

test('a folder that nobody can write is told when a run wants to keep something, not when old keys are replaced', async () => {
    await initProjectEditor();
    const { store } = openPage({ components: [] }, { variables: { globalVariables: [{ name: 'limit', type: 'integer', persistent: true }] } });
    keepFiles({ '/a.qel-project-runtime-settings': '{"__persistentVariables":{"limit":48}}' });
    const told = vi.fn();
    provideProjectDialogs({ error: told });
    // Reading still works, so `load` finds the old key `limit` and moves it. That goes through
    // `move`, which leaves `hasNews` false, and the failed write stays silent.
    provideProjectFiles({ ...projectFiles(), write: async () => Promise.reject(new Error('EROFS')) });
    store.filePath = '/a.qel-project';
    const settings = new RuntimeSettings(store);
    await settings.load();
    await settings.save();
    expect(told).not.toHaveBeenCalled();
    settings.writeSettings('limit', 5);
    await settings.save();
    expect(told).toHaveBeenCalledOnce();
});

test('what could not be written is written later as it is then', async () => {
    const files = keepFiles({});
    const { write } = projectFiles();
    const failing = vi.fn(write).mockRejectedValueOnce(new Error('ENOSPC'));
    provideProjectFiles({ ...projectFiles(), write: failing });
    const store = ProjectStore.create({ type: 'run-tab' });
    store.filePath = '/a.qel-project';
    const settings = new RuntimeSettings(store);
    // Both saves start before either has finished. The first write fails and puts the place of
    // `limit` back into `changed`, the second succeeds with 2.
    await Promise.all([1, 2].map(limit => (settings.writeSettings('limit', limit), settings.save())));
    await settings.save();
    // One rejected, one with 2, and one more for the place that was put back. `changed` holds
    // places and not values, so the last write looks up the present 2 and doesn't bring back the
    // 1.
    expect(failing).toHaveBeenCalledTimes(3);
    expect(JSON.parse(files.get('/a.qel-project-runtime-settings')!)).toMatchObject({ limit: 2 });
});

test('of two runs of one project each writes what it has changed, and the next begins with that', async () => {
    const files = keepFiles({ '/a.qel-project-runtime-settings': '{"left":1,"right":1,"gone":1}' });
    const open = async () => {
        const store = ProjectStore.create({ type: 'run-tab' });
        store.filePath = '/a.qel-project';
        const settings = new RuntimeSettings(store);
        await settings.load();
        return settings;
    };
    const [one, other] = [await open(), await open()];
    one.writeSettings('left', 2);
    // A null takes the entry out of the file, as the expected content shows.
    one.writeSettings('gone', null);
    other.writeSettings('right', 3);
    // Each run still has the other's old value in memory, `one` with right 1 and `other` with left
    // 1. Writing whole tables would undo one of the changes; only changed places are written.
    await Promise.all([one.save(), other.save()]);
    expect(JSON.parse(files.get('/a.qel-project-runtime-settings')!)).toEqual({ left: 2, right: 3 });
    // `load` alone would do nothing here, having run before. `loadForRun` also refreshes, and so
    // replaces the old right 1 by the 3 of the other run.
    await one.loadForRun();
    expect(one.settings).toEqual({ left: 2, right: 3 });
});
