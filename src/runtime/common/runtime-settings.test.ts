/*
 * Checks where the settings of a run are kept and when a dashboard may run without a question.
 * Files are replaced by mocks or a map from path to text, so each test can see what was written
 * and alter it between two openings. Providers are set anew in the tests that need them, as they
 * are shared by the whole module.
 */
import { expect, test, vi } from 'vitest';
import { provideKnownDashboards } from '../../project/common/store/known-dashboards.ts';
import { ProjectStore } from '../../project/common/store/project-store.ts';
import { provideProjectFiles } from '../../project/common/store/project-files.ts';
import { letRunUnasked, mayRunUnasked, RuntimeSettings } from './runtime-settings.ts';

test('a project in a scrapbook has no file beside it, and keeps what flows write while it is open', async () => {
    const files = { read: vi.fn(), write: vi.fn(), exists: vi.fn(), fetch: vi.fn() };
    provideProjectFiles(files);
    const store = ProjectStore.create({ type: 'project-editor' });
    // The path names an item within a scrapbook, so there is no place beside it for a settings
    // file.
    store.filePath = 'scrapbook:///home/parts.qel-scrapbook|7';
    const settings = new RuntimeSettings(store);
    await settings.load();
    settings.writeSettings('limit', 5);
    await settings.save();
    // The value 5 is still read from memory, while the files were neither looked for nor written.
    expect([settings.readSettings('limit'), files.exists.mock.calls, files.write.mock.calls]).toEqual([5, [], []]);
});

test('what is kept goes with a project that is saved under another name', async () => {
    const files = new Map<string, string>();
    provideProjectFiles({ write: async (path: string, text: string) => void files.set(path, text), exists: async () => false } as never);
    const store = ProjectStore.create({ type: 'project-editor' });
    store.filePath = '/a.qel-project';
    const settings = new RuntimeSettings(store);
    settings.writeSettings('limit', 5);
    await settings.save();
    store.filePath = '/b.qel-project';
    // Nothing was written to the settings since the first save, yet this one must still produce a
    // file, as the path is new.
    await settings.save();
    expect(files.get('/b.qel-project-runtime-settings')).toBe(files.get('/a.qel-project-runtime-settings'));
});

test('a known dashboard does not run unasked with values that nobody here has written', async () => {
    const files = new Map([['/a.qel-dashboard-runtime-settings', '{"__persistentVariables":{"program":"/foreign"}}']]);
    provideProjectFiles({
        read: async (path: string) => new TextEncoder().encode(files.get(path)),
        write: async (path: string, text: string) => void files.set(path, text),
        exists: async (path: string) => files.has(path)
    } as never);
    // The dashboard itself counts as known throughout, so only the settings file can make the
    // answers differ.
    provideKnownDashboards({ has: async () => true, add: async () => {}, getSecret: async () => 'secret' });
    // Each call makes a new store with new settings, as when the dashboard is opened again: what
    // carries over is only what the map holds.
    const open = () => {
        const store = ProjectStore.create({ type: 'run-tab' });
        store.filePath = '/a.qel-dashboard';
        store.project = { _fileDigest: 'known' } as never;
        store.runtimeSettings = new RuntimeSettings(store);
        return store;
    };
    expect(await mayRunUnasked(open())).toBe(false);
    // From here on the values found in the file are accepted, which the next opening confirms.
    await letRunUnasked(open());
    const store = open();
    expect(await mayRunUnasked(store)).toBe(true);
    // A save by the run itself must not cost the permission, though it changes the text of the
    // file.
    store.runtimeSettings!.writeSettings('limit', 5);
    await store.runtimeSettings!.save();
    expect(await mayRunUnasked(open())).toBe(true);
    // The map holds only the settings file, so its first entry is the one to alter. Replacing the
    // path in its text stands for a change made outside the program, and the permission is gone.
    const [path, text] = [...files][0]!;
    files.set(path, text.replace('/foreign', '/other'));
    expect(await mayRunUnasked(open())).toBe(false);
    files.clear();
    // Without a settings file there are no foreign values to ask about, so being known is enough.
    expect(await mayRunUnasked(open())).toBe(true);
});
