/*
 * Checks the shortcuts and groups of instrument tabs against a database that the page code and the
 * tests share. The tests run in order and build on each other: two instruments are created once,
 * the shortcut "Mine" of the first test is still expected in later ones, and the last test deletes
 * the first instrument. A test that is moved or left out changes what the following ones find.
 */
import { beforeAll, expect, test } from 'vitest';
import { instrumentStore } from '../../../instrument/common/instrument-store.ts';
import { undo } from '../../../platform/common/database/transaction.ts';
import { dropCopiesWith } from '../../../platform/node/files/drop-copies.ts';
import { becomePage } from '../../../shortcuts/browser/testing/shared-page.ts';
import { type IShortcut, unsavedCopiesOf } from '../../../shortcuts/common/shortcut.ts';
import { shortcutsStore } from '../../../shortcuts/common/shortcuts-store.ts';

const { database, install } = becomePage();
/**
 * Imported dynamically because static imports would be evaluated before becomePage() has run.
 */
const { instruments } = await import('../../../instrument/browser/instruments.ts');
const { ShortcutsStore } = await import('./shortcuts-store.ts');
const { GroupsStore } = await import('./groups-store.ts');

const newShortcut = (name: string, groupName: string): IShortcut => ({
    id: '', name, action: { type: 'javascript', data: '' }, keybinding: '', groupName, showInToolbar: false, requiresConfirmation: false
});
const open = (id: string) => {
    const tab = { instrument: instruments.get(id)! };
    return { ...tab, shortcuts: new ShortcutsStore(tab), groups: new GroupsStore(tab) };
};
const namesOf = ({ shortcuts }: ReturnType<typeof open>) => [...shortcuts.shortcuts.values()].map(({ name }) => name).sort();

let first: ReturnType<typeof open>;
let second: ReturnType<typeof open>;

beforeAll(() => {
    // Both have the same extension, so they share the copies of its shortcuts but not their own
    // ones.
    const [a, b] = [1, 2].map(() => database.table(instrumentStore).create({ instrumentExtensionId: 'supply', commandsProtocol: 'SCPI' }));
    [first, second] = [open(a!), open(b!)];
});

test('a shortcut without a group belongs to its instrument alone, and stays there when it is edited', async () => {
    const id = await first.shortcuts.addShortcut(newShortcut('Mine', ''));
    // These changes name no group, so the store must leave the group as it is.
    await first.shortcuts.updateShortcut({ id, action: { type: 'javascript', data: 'x' } });
    expect(first.shortcuts.shortcuts.get(id)).toMatchObject({ groupName: `__instrument__${first.instrument.id}`, action: { data: 'x' } });
    expect(namesOf(second)).toEqual([]);
});

test('an instrument shows the group of a shortcut that is added there, until both are undone', async () => {
    const bench = { id: await first.groups.addGroup({ id: '', name: 'Bench' }), name: 'Bench' };
    await first.shortcuts.addShortcut(newShortcut('Shared', 'Bench'));
    expect([namesOf(first), first.groups.isGroupEnabled(bench)]).toEqual([['Mine', 'Shared'], true]);
    await second.groups.enableGroup(bench, true);
    expect(namesOf(second)).toEqual(['Shared']);
    await second.groups.enableGroup(bench, false);
    expect(namesOf(second)).toEqual([]);
    // Takes back, in this order, disabling and enabling the group in the second instrument, then
    // adding the shortcut, which had also made the first instrument show the group.
    for (let step = 0; step < 3; step++) await undo();
    expect([namesOf(first), first.groups.isGroupEnabled(bench)]).toEqual([['Mine'], false]);
});

test("an extension's shortcuts are copied once; those that the user deletes come back when he asks", async () => {
    // The ids matter here: a copy is matched with its definition by them.
    const shortcuts = ['Zero', 'Reset'].map(name => ({ ...newShortcut(name, ''), id: name }));
    await install({ id: 'supply', properties: { shortcuts } }, { isNew: false });
    await expect.poll(() => namesOf(second)).toEqual(['Reset', 'Zero']);
    expect(first.shortcuts.isAnyMissingShortcuts).toBe(false);

    for (const shortcut of [...second.shortcuts.shortcuts.values()]) await second.shortcuts.deleteShortcut(shortcut);
    const third = open(second.instrument.id);
    // The new tab asks for the first copies again, which must not bring back what was deleted. As
    // nothing should happen, there is nothing to poll for, only time to let pass.
    await new Promise(done => setTimeout(done, 20));
    expect([namesOf(third), third.shortcuts.isAnyMissingShortcuts]).toEqual([[], true]);
    await third.shortcuts.addMissingShortcuts();
    // Neither asking twice nor the undo may double or lose a shortcut: each name is expected once,
    // also in the other instrument of the extension.
    await third.shortcuts.addMissingShortcuts();
    await undo();
    expect(namesOf(first)).toEqual(['Mine', 'Reset', 'Zero']);
});

test('the own shortcuts of an instrument go when it is deleted for good, with what was not saved of them', async () => {
    const { id } = first.instrument;
    const copies = new Set([...first.shortcuts.shortcuts.values()].filter(({ name }) => name === 'Mine').map(shortcut => `script/${shortcut.id}`));
    // A set takes the place of the files: the callback gets the name of each copy to drop and
    // removes it there.
    dropCopiesWith(shortcutsStore, id => Object.values(unsavedCopiesOf(id)), async name => void copies.delete(name));
    expect(copies.size).toBe(1);
    await instrumentStore.deleteObject({ id }, { deletePermanently: true });
    // Counted in the table itself, whatever the stores of the tabs show; pluck() makes get()
    // return the bare number instead of a row.
    const count = database.connection.prepare('SELECT count(*) FROM "shortcuts/shortcuts" WHERE groupName = ?').pluck();
    await expect.poll(() => [count.get(`__instrument__${id}`), copies.size]).toEqual([0, 0]);
    // The second instrument still uses the extension, so its copies have to stay.
    expect(count.get('__extension__supply')).toBeGreaterThan(0);
});
