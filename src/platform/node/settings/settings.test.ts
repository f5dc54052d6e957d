/*
 * Runs `Settings` on real files in a temporary folder that is new for each test, and compares what
 * the object answers with what lies on the disk. The constructor reads the file once, so a test
 * that needs an earlier state writes it before that. Notices reach pages only after `serve`, which
 * also starts the look at recent files. What is stored is compared after a change or `saved()` has
 * completed, since writing goes on behind the change in memory.
 */
import { mkdirSync, mkdtempSync, readdirSync, readFileSync, rmdirSync, rmSync, symlinkSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Notices } from '../messages/notices.ts';
import { Pages } from '../messages/pages.ts';
import { keepViewState } from './keep-view-state.ts';
import { Settings } from './settings.ts';

let folder: string;
const file = () => join(folder, '.brivon.json');
const stored = () => JSON.parse(readFileSync(file(), 'utf8'));

beforeEach(() => {
    folder = mkdtempSync(join(tmpdir(), 'settings-'));
    vi.spyOn(console, 'info').mockReturnValue();
    vi.spyOn(console, 'error').mockReturnValue();
});
afterEach(() => {
    rmSync(folder, { recursive: true });
    vi.restoreAllMocks();
});

test('nothing is written before the first change; then every field is there, in its order', async () => {
    const settings = new Settings(folder);
    expect(readdirSync(folder)).toEqual([]);
    await settings.setMruFilePath({ filePath: '/a.qel-project' });
    // The five web addresses are not in this list: they have no value here, and `JSON.stringify`
    // leaves out what is undefined.
    expect(Object.keys(stored())).toEqual([
        'mru', 'windowStates', 'activeDbPath', 'dbPaths', 'locale', 'dateFormat', 'timeFormat', 'isDarkTheme', '_loaded',
        'showComponentsPaletteInProjectEditor'
    ]);
});

test('an older file names one database, which becomes the active one', () => {
    writeFileSync(file(), '{"dbPath":"/data/old.db"}');
    const settings = new Settings(folder);
    expect(settings.activeDbPath).toBe('/data/old.db');
    // Matched only in part, as the entry also gets the current time for its last compacting.
    expect(settings.getDbPaths()).toMatchObject([{ filePath: '/data/old.db', isActive: true }]);
});

test('a relative path of a database means the same wherever the application is started', () => {
    writeFileSync(file(), '{"dbPaths":[{"filePath":"benches/a.db","isActive":true}]}');
    // The path is resolved against the folder of the settings file, not the working directory.
    expect(new Settings(folder).activeDbPath).toBe(join(folder, 'benches/a.db'));
});

test('settings of a later version are kept, and wrong ones give way to the usual', async () => {
    writeFileSync(file(), '{"later":{"a":[1]},"isDarkTheme":"dusk","locale":"de-CH"}');
    const settings = new Settings(folder);
    expect(settings.isDarkTheme).toBe(false);
    // Reading alone writes nothing, so a change is needed to see what goes back into the file.
    await settings.setMruFilePath({ filePath: '/a.qel-project' });
    expect(stored()).toMatchObject({ later: { a: [1] }, isDarkTheme: false, locale: 'de-CH' });
});

test('what can\'t be saved is told, and saved as soon as it can be', async () => {
    const settings = new Settings(folder);
    const pages = new Pages();
    settings.serve(pages, new Notices(pages));
    const told = () => Object.values(pages.mirrors.snapshot().states['notices']!).flatMap(Object.values);
    // The constructor has read by now, so the folder stands only in the way of writing.
    mkdirSync(file());
    await settings.setMruFilePath({ filePath: '/a.qel-project' });
    expect(told()).toMatchObject([{ kind: 'error', text: expect.stringContaining('Your settings can\'t be saved') }]);
    // Nothing is left to save, but whether the file holds it isn't known.
    await settings.removeFromMru('/a.qel-project');
    // The list is empty as at the start, yet the failed write has made the file forget what was
    // written. So it tries again instead of taking the text for unchanged, and fails under the
    // same matter: still one notice.
    expect(told()).toHaveLength(1);
    rmdirSync(file());
    // Tries at once, without waiting for the retry timer.
    await settings.saved();
    expect(stored().mru).toEqual([]);
    expect(told()).toEqual([]);
});

test('recent files that are gone are dropped, and the others get the type of their project; the start waits for none', async () => {
    const project = join(folder, 'a.qel-project');
    const endless = join(folder, 'b.qel-project');
    symlinkSync('/dev/zero', endless);
    writeFileSync(project, '{"settings":{"general":{"projectType":"LVGL"}}}');
    writeFileSync(file(), JSON.stringify({ mru: [{ filePath: '/gone.qel-project' }, { filePath: endless }, { filePath: project }], dbPaths: [] }));
    const settings = new Settings(folder);
    const pages = new Pages();
    settings.serve(pages, new Notices(pages));
    // Polled, because `serve` doesn't wait for the look at the files. They are looked at one after
    // another, so the type of the last one shows that the endless one before it didn't stop the
    // loop; that one exists and therefore stays, without a type.
    await expect.poll(() => settings.mru).toEqual([{ filePath: endless }, { filePath: project, projectType: 'LVGL' }]);
});

// The first text breaks off and can't be parsed; `[]` can be, but is no record of settings.
test.each(['{"isDarkTheme":true,', '[]', ''])('a damaged file (%j) is kept under another name and reported', async text => {
    writeFileSync(file(), text);
    const settings = new Settings(folder);
    // This write puts a new file at the old path, so the damaged text can only be found below if
    // it was moved before.
    await settings.setMruFilePath({ filePath: '/a.qel-project' });
    const kept = readdirSync(folder).find(name => name.includes('damaged'))!;
    expect(readFileSync(join(folder, kept), 'utf8')).toBe(text);
    expect(settings.problem).toContain(kept);
    expect(stored().mru).toHaveLength(1);
});

test.each(['.brivon.json', 'view-state.json'])('an endless device in the place of "%s" holds up no start', name => {
    symlinkSync('/dev/zero', join(folder, name));
    const pages = new Pages();
    const notices = new Notices(pages);
    new Settings(folder).serve(pages, notices);
    keepViewState(pages, folder, notices);
    // One entry in all: the link has its new name, and nothing was written, since neither text has
    // changed since it was read.
    expect(readdirSync(folder)).toEqual([expect.stringMatching(`^${name}.damaged`)]);
    expect(JSON.stringify(pages.mirrors.snapshot().states['notices'])).toContain(`${name}.damaged`);
});

test('a file opened again moves to the front of the recent ones; each change is in the file when it is answered', async () => {
    const settings = new Settings(folder);
    // None is awaited, so the list in memory goes from a to b, a, then c, b, a, and at last a, c,
    // b: the second `/a` replaces the first.
    const changes = ['/a', '/b', '/c', '/a'].map(filePath => settings.setMruFilePath({ filePath }));
    expect(settings.mru.map(entry => entry.filePath)).toEqual(['/a', '/c', '/b']);
    // All four calls come before the first write begins, so they share its promise, and that write
    // takes the list as it is after the last of them.
    await changes[1];
    expect(stored().mru.map((entry: { filePath: string }) => entry.filePath)).toContain('/b');
    await settings.saved();
    expect(stored().mru).toEqual(settings.mru);
});

// `en_US` has an underscore where a language tag needs a hyphen: `Intl.getCanonicalLocales`
// throws, and the system's locale is taken.
test.each([
    ['de-CH', 'de-CH'],
    ['en_US', Intl.DateTimeFormat().resolvedOptions().locale],
    ['', Intl.DateTimeFormat().resolvedOptions().locale]
])('the locale "%s" of the file gives %s, which every view can work with', (stored, locale) => {
    writeFileSync(file(), JSON.stringify({ locale: stored }));
    expect(new Settings(folder).getLocale()).toBe(locale);
});
