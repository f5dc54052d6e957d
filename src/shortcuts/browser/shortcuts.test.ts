/*
 * Exercises shortcuts, their groups and the edit dialog's model as a page uses them, on a real
 * database in memory. The page is set up first and its modules are imported after that, so changes
 * made through the page stores go to the database and come back into the live maps that the tests
 * read. Database, groups, instruments and extensions are shared by all tests in the order they
 * stand; only the shortcuts are cleared before each. Undo and redo therefore work on steps that
 * the test itself has just made.
 */
import { beforeEach, describe, expect, it, test, vi } from 'vitest';
import { instrumentStore } from '../../instrument/common/instrument-store.ts';
import { redo, undo } from '../../platform/common/database/transaction.ts';
import { getShortcutChanges, type IShortcut } from '../common/shortcut.ts';
import { shortcutsStore } from '../common/shortcuts-store.ts';
import { becomePage } from './testing/shared-page.ts';

vi.stubGlobal('localStorage', { getItem: () => null, setItem: () => {} });
/**
 * The mocks registered in here affect only modules imported later. Static imports run before any
 * statement, so the page's modules have to follow as awaited imports.
 */
const { database, install, uninstall } = becomePage();
const { instruments } = await import('../../instrument/browser/instruments.ts');
const { menuMirror } = await import('../../platform/common/windows/menu-mirror.ts');
const { mirror } = await import('../../platform/browser/messages/main-process.ts');
const { shortcuts } = await import('./shortcuts.ts');
const { groups } = await import('./groups.ts');
const { allShortcuts, pageGroupsStore, pageShortcutsStore } = await import('./page-stores.ts');
const { ShortcutDialogModel } = await import('./shortcut-dialog-model.ts');
const { getShortcutRuns } = await import('./shortcut-rows.ts');
const { showExtensionShortcuts } = await import('./list-state.ts');

/**
 * A record that passes the dialog's checks, so that a test names only the field it is about. The
 * empty id doesn't matter for adding: the store gives a new one.
 */
const newShortcut = (more: Partial<IShortcut> = {}): IShortcut => ({
    id: '', name: 'Identify', action: { type: 'scpi-commands', data: '*IDN?' }, keybinding: '', groupName: 'Default',
    showInToolbar: true, toolbarButtonPosition: 1, toolbarButtonColor: '#727b84', requiresConfirmation: false, ...more
});
/**
 * Looks in the live map at each call. A changed shortcut is a new record there, so a result kept
 * from before still shows the old values.
 */
const named = (name: string) => [...shortcuts.values()].filter(shortcut => shortcut.name === name);
const groupNames = () => [...groups.values()].map(({ name }) => name);

beforeEach(() => {
    // A Map may lose entries while its keys are being walked, so no copy of the keys is needed.
    for (const id of shortcuts.keys()) database.writer.delete(shortcutsStore, { id });
});

describe('a group', () => {
    it('"Default" is there from the start, also for rows that say nothing of the trash', () => {
        expect(groupNames()).toEqual(['Default']);
        // Written with plain SQL, so the page isn't told: the next test still finds just "Default"
        // and "Bench". The NULL becomes 0 because the column replaces it with its default.
        database.connection.exec(`INSERT INTO "shortcuts/groups"(name, deleted) VALUES ('Imported', NULL)`);
        expect(database.connection.prepare('SELECT deleted FROM "shortcuts/groups"').pluck().all()).toEqual([0, 0]);
    });

    it('takes its shortcuts and the choices of instruments along, in one step of undo', async () => {
        const id = await pageGroupsStore.addGroup({ id: '', name: 'Bench' });
        await pageShortcutsStore.addShortcut!(newShortcut({ groupName: 'Bench' }));
        // One instrument has chosen the group and one has not; the second shows that unrelated
        // choices are left alone.
        const [user, other] = [['Default', 'Bench'], ['Other']].map(selectedShortcutGroups => database.table(instrumentStore).create({ selectedShortcutGroups }));
        // Reads all three places that hold the group's name, so a step that forgets one of them
        // shows up as a difference.
        const state = () => [groupNames(), named('Identify').map(({ groupName }) => groupName), instruments.get(user!)!.selectedShortcutGroups];
        const [before, renamed, deleted] = [
            [['Default', 'Bench'], ['Bench'], ['Default', 'Bench']],
            [['Default', 'Rack'], ['Rack'], ['Default', 'Rack']],
            [['Default'], [], ['Default']]
        ];

        await pageGroupsStore.updateGroup({ id, name: 'Rack' });
        expect(state()).toEqual(renamed);
        // A single undo must restore the group, the shortcut and the instrument's choice; three
        // separate steps would leave two of them at "Rack".
        await undo();
        expect(state()).toEqual(before);
        // Back to "Rack" first, so that undoing the deletion has to end at the renamed state and
        // not at the original one.
        await redo();
        await pageGroupsStore.deleteGroup({ id, name: 'Rack' });
        expect(state()).toEqual(deleted);
        await undo();
        expect(state()).toEqual(renamed);
        expect(instruments.get(other!)!.selectedShortcutGroups).toEqual(['Other']);
    });

    it('whose name has been given to another one meanwhile is not brought back beside that', async () => {
        await pageGroupsStore.addGroup({ id: '', name: 'Scope' });
        await undo();
        const id = await pageGroupsStore.addGroup({ id: '', name: 'Scope' });
        // The step that was undone can still be redone after a new change, but it would make a
        // second "Scope", so it is refused.
        await expect(redo()).rejects.toThrow('Something else is called "Scope" by now');
        expect(groupNames().filter(name => name === 'Scope')).toHaveLength(1);
        await pageGroupsStore.updateGroup({ id, name: 'Meter' });
        // The refused step was kept: once the other group is called "Meter", the same redo
        // succeeds.
        await redo();
        expect(groupNames()).toEqual(expect.arrayContaining(['Scope', 'Meter']));
    });
});

describe('shortcuts of extensions', () => {
    // Its id is the one inside the extension. The stored copy gets an id of its own and keeps
    // "guid-1" as `originalId`.
    const definition = newShortcut({ id: 'guid-1', name: 'Zero', keybinding: 'f6' });
    const supply = (id: string, more: unknown[] = []) => ({ id, displayName: id.toUpperCase(), properties: { shortcuts: [definition, ...more] } });

    it('come and go with them', async () => {
        // Neither additional entry fits the schema, one for lack of an action and one for being a
        // string, so both are left out and "Zero" is still stored.
        await install(supply('a', [{ id: 'x', name: 'no action' }, 'nonsense']));
        expect(named('Zero')).toMatchObject([{ groupName: '__extension__a', originalId: 'guid-1' }]);
        // Storing what an extension brings is no step of the user, so undo must not offer it.
        expect(database.undoManager.undoStack.at(-1)?.label).not.toBe('Add shortcut');
        await pageShortcutsStore.deleteShortcut!(named('Zero')[0]!);
        uninstall('a');
        expect(shortcuts.size).toBe(0);
        // Counts rows whatever their `deleted` flag says: uninstalling must also remove the copy
        // that the user had deleted before.
        expect(database.connection.prepare('SELECT count(*) FROM "shortcuts/shortcuts"').pluck().get()).toBe(0);
    });

    it('of several versions stand in one row and change together', async () => {
        await install(supply('a'));
        await install(supply('b'));
        const rowsOf = () => getShortcutRuns(pageShortcutsStore, pageGroupsStore).map(run => run.map(({ groupName }) => groupName));
        // The two copies differ only in id and group, which the comparison of copies ignores, so
        // they form one run.
        expect(rowsOf()).toEqual([['__extension__a', '__extension__b']]);
        // Without a groups store each copy stands for itself.
        expect(getShortcutRuns(pageShortcutsStore, undefined)).toHaveLength(2);
        // Only the first copy is handed over, yet the one of "b" has to get "f7" too, and the one
        // undo below has to take both back to "f6".
        await pageShortcutsStore.updateShortcut!({ ...named('Zero')[0]!, keybinding: 'f7' });
        expect(named('Zero').map(({ keybinding, groupName }) => [keybinding, groupName])).toEqual([['f7', '__extension__a'], ['f7', '__extension__b']]);
        await undo();
        expect(named('Zero').map(({ keybinding }) => keybinding)).toEqual(['f6', 'f6']);
        // This state belongs to the module and outlives the test, hence it is set back below.
        showExtensionShortcuts.value = false;
        expect(rowsOf()).toEqual([]);
        showExtensionShortcuts.value = true;
        await pageShortcutsStore.deleteShortcut!(named('Zero')[0]!);
        expect(shortcuts.size).toBe(0);
    });

    it('keep what the user has changed when another version of the extension is installed', async () => {
        await install(supply('a', [{ ...definition, id: 'guid-2', name: 'Gone' }]));
        await pageShortcutsStore.updateShortcut!({ ...named('Zero')[0]!, keybinding: 'f9', toolbarButtonColor: '#7BC3D4' });
        // Taken while the record exists, to play a dialog that is still open when the new version
        // arrives without "guid-2".
        const edited = named('Gone')[0]!;
        const action = { type: 'scpi-commands', data: 'ZERO' };
        const newer = { ...definition, name: 'Zero all', keybinding: 'f5', action };
        await install({ id: 'a', properties: { shortcuts: [newer, { ...definition, id: 'guid-3', name: 'New' }] } });
        // The key "f9" wins over the new "f5" because the user had changed it. The name follows
        // the extension since he had left it alone, and the action does so because it isn't among
        // the fields he can change.
        expect([...shortcuts.values()]).toMatchObject([{ name: 'Zero all', keybinding: 'f9', toolbarButtonColor: '#7BC3D4', action }, { name: 'New', keybinding: 'f6' }]);
        await expect(pageShortcutsStore.updateShortcut!(edited)).rejects.toThrow('deleted meanwhile');
    });

    it('can be brought back to what the extension says', async () => {
        await install(supply('a'));
        const callback = vi.fn();
        const model = new ShortcutDialogModel({ shortcutsStore: pageShortcutsStore, shortcut: named('Zero')[0]!, callback });
        expect(model.isChangedFromDefinition).toBe(false);
        model.change({ keybinding: 'f8', name: 'Null' });
        expect(model.isChangedFromDefinition).toBe(true);
        model.resetToDefinition();
        expect([model.isChangedFromDefinition, model.shortcut.name, model.shortcut.keybinding]).toEqual([false, 'Zero', 'f6']);
    });
});

test('a shortcut that was deleted while it was edited is not taken for stored', async () => {
    await pageShortcutsStore.addShortcut!(newShortcut());
    const [shortcut] = named('Identify');
    await pageShortcutsStore.deleteShortcut!(shortcut!);
    await expect(pageShortcutsStore.updateShortcut!({ ...shortcut!, name: 'Edited' })).rejects.toThrow('deleted meanwhile');
    // The refused update left no step behind, so this undo reaches the deletion.
    await undo();
    expect(named('Identify')).toHaveLength(1);
});

test('two windows can change different things of a shortcut', async () => {
    await pageShortcutsStore.addShortcut!(newShortcut());
    const before = named('Identify')[0]!;
    const action = { type: 'scpi-commands' as const, data: '*TST?' };
    // Both windows start from `before`. The first sends the id and the action, the second the id
    // and "f4", the third the id alone. Whole records would let the second put "*IDN?" back over
    // "*TST?".
    for (const changes of [{ action }, { keybinding: 'f4' }, {}]) await pageShortcutsStore.updateShortcut!(getShortcutChanges(before, { ...before, ...changes }));
    expect(named('Identify')).toMatchObject([{ action, keybinding: 'f4', groupName: 'Default' }]);
});

test('what was missing in the code is no longer asked for once it is typed', async () => {
    const shortcut = newShortcut({ action: { type: 'scpi-commands', data: '' } });
    const model = new ShortcutDialogModel({ shortcutsStore: pageShortcutsStore, shortcut, callback: vi.fn() });
    expect(await model.submit()).toBe(false);
    expect(model.codeErrors).toEqual(['Please fill out this field.']);
    model.changeCode('*RST');
    // The errors are checked again some time after the change, not necessarily before `changeCode`
    // returns.
    await vi.waitFor(() => expect(model.codeErrors).toEqual([]));
});

test('the page shows no shortcut that belongs to one instrument alone', async () => {
    // The same name three times is accepted because names have to be unique only within a group.
    for (const groupName of ['Default', '__instrument__1', '']) await pageShortcutsStore.addShortcut!(newShortcut({ groupName }));
    expect([...allShortcuts.get().values()].map(({ groupName }) => groupName)).toEqual(['Default']);
});

describe('the dialog', () => {
    // Starts without a name and then fills in "New", so that everything but the given changes is
    // valid. `inputs` come last and can replace the stores.
    const open = (changes: Partial<IShortcut>, inputs: object = {}) => {
        const callback = vi.fn();
        const shortcut = newShortcut({ name: '' });
        const model = new ShortcutDialogModel({ shortcutsStore: pageShortcutsStore, groupsStore: pageGroupsStore, shortcut, callback, ...inputs });
        model.change({ name: 'New', ...changes });
        return { model, callback };
    };

    // Each row holds a title, the changes, the errors expected by field, and further inputs of the
    // model.
    it.each<[string, Partial<IShortcut>, object, object]>([
        ['no name', { name: ' ' }, { name: ['Please fill out this field.'] }, {}],
        ['a name that another one has', { name: 'Taken' }, { name: ['Shortcut with the same name already exists.'] }, {}],
        ['no group', { groupName: '' }, { groupName: ['Please fill out this field.'] }, {}],
        ['no group, for one instrument', { groupName: '' }, {}, { groupsStore: { ...pageGroupsStore, isGroupEnabled: () => true } }],
        ['no code', { action: { type: 'commands', data: '\n' } }, { action: ['Please fill out this field.'] }, {}],
        ['no code, edited elsewhere', { action: { type: 'commands', data: '' } }, {}, { hideCodeEditor: true }],
        ['modifiers alone', { keybinding: 'ctrl+shift+' }, { keybinding: ['Keybinding is not completed.'] }, {}],
        ['the key "+"', { keybinding: 'shift++' }, {}, {}],
        ['keys of the application', { keybinding: 'ctrl+c' }, { keybinding: ['This keybinding is reserved for application.'] }, {}],
        ['keys of its menu', { keybinding: 'ctrl+n' }, { keybinding: ['This keybinding is reserved for application.'] }, {}],
        ['such keys and another one', { keybinding: 'ctrl+shift+c' }, {}, {}],
        ['no position', { toolbarButtonPosition: 0 }, { toolbarButtonPosition: ['Please enter value greater than or equal to 1.'] }, {}],
        ['no position, not being shown', { toolbarButtonPosition: 0, showInToolbar: false }, {}, {}],
        ['fields that MicroPython hides', { action: { type: 'micropython', data: 'x' }, keybinding: 'ctrl+', toolbarButtonPosition: 0 }, {}, {}]
    ])('checks: %s', async (_, changes, errors, inputs) => {
        Object.assign(mirror(menuMirror), { reservedKeybindings: ['Ctrl+N'] });
        await pageShortcutsStore.addShortcut!(newShortcut({ name: 'Taken' }));
        const { model, callback } = open(changes, inputs);
        // No expected errors means that the dialog is accepted and its callback runs once;
        // otherwise it must not run at all.
        expect(await model.submit()).toBe(Object.keys(errors).length === 0);
        expect(model.errors).toEqual(errors);
        expect(callback).toHaveBeenCalledTimes(Object.keys(errors).length === 0 ? 1 : 0);
    });

    it('hands over a record without a button when none is wanted, and makes one that was never there', async () => {
        const { model, callback } = open({ toolbarButtonPosition: 0, toolbarButtonColor: null, showInToolbar: false });
        await model.submit();
        // The invalid position 0 is left out of the record instead of being handed over.
        expect(callback.mock.lastCall![0]).not.toHaveProperty('toolbarButtonPosition');
        // Has to supply position and colour itself, since the record came with neither in usable
        // form.
        model.showInToolbar(true);
        await model.submit();
        expect(callback.mock.lastCall![0]).toMatchObject({ toolbarButtonPosition: 1, toolbarButtonColor: '#727b84' });
    });
});
