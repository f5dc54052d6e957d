/*
 * Tests the scrapbook store against real files in a temporary folder, with the worker's services
 * run in this process. Two stores on the same path stand for two windows. The tests cover undo and
 * redo, changes refused because the file has moved on, and a failed load.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { type DatabaseBackend, setDatabaseBackend } from '../../platform/common/database/database-backend.ts';
import { scrapbookWorkerServices } from '../node/scrapbook-worker-services.ts';
import { ScrapbookStore } from './scrapbook-store.ts';

let folder: string;
beforeEach(() => {
    folder = mkdtempSync(join(tmpdir(), 'brivon-scrapbook-'));
    // Finds the service by name and runs it directly. The empty context is cast, as these tests
    // give the services nothing there.
    const runService = async (name: string, input: unknown) => scrapbookWorkerServices.find(({ service }) => service.serviceName === name)!.run(input, {} as never);
    setDatabaseBackend({ runService } as DatabaseBackend);
});
afterEach(() => {
    setDatabaseBackend(undefined);
    rmSync(folder, { recursive: true });
});

/**
 * May create the file, so the first call makes it and later ones read what is on the disk.
 */
const open = async (name = 'Mine') => {
    const store = new ScrapbookStore();
    await store.load(join(folder, name), true);
    return store;
};
/**
 * Writes the names in order with the selected one in brackets, as in "[Card] B".
 */
const show = ({ items, selectedItem }: ScrapbookStore) => items.map(item => (item === selectedItem ? `[${item.name}]` : item.name)).join(' ');

test('whatever was done is undone and done again, in the file too', async () => {
    const store = await open();
    const { undoManager } = store;
    await store.addNewItem('A', '{"fonts":[{"name":"Small"}]}');
    await store.addNewItem('B', '{}');
    const [a] = store.items;
    // The four names that follow, the empty one included, must become a single step, so one undo
    // leads from "Card" back to "A".
    undoManager.setCombineCommands(true);
    // As fast as somebody types.
    for (const name of ['', 'C', 'Ca', 'Card']) void store.setItemName(a!, name);
    undoManager.setCombineCommands(false);
    await store.setItemQelProject(a!, '{"colors":[{"name":"Red"}]}');
    store.select(a);
    await store.deleteItem(a!);

    const states = [show(store)];
    while (undoManager.canUndo) {
        await undoManager.undo();
        states.push(`${show(store)} ${store.items[0]?.contents?.map(({ objects }) => objects).join() ?? ''}`.trim());
        // Brackets are removed before comparing, because the selection isn't in the file: a store
        // that was just loaded selects its first item.
        expect(show(await open()).replace(/[[\]]/g, '')).toBe(show(store).replace(/[[\]]/g, ''));
    }
    expect(states).toEqual(['B', '[Card] B Red', '[Card] B Small', '[A] B Small', '[A] Small', '']);
    while (undoManager.canRedo) await undoManager.redo();
    // At first this state was "B" without brackets, since A was selected by hand before it was
    // deleted. Selecting is no command, so on redo B is still selected from being added.
    expect([show(store), show(await open())]).toEqual(['[B]', '[B]']);
});

test('what another window has changed is neither replaced nor deleted, but shown', async () => {
    const [ours, theirs] = [await open(), await open()];
    await ours.addNewItem('A', '{}');
    // This store was opened while the file was empty and must read it again to see A.
    await theirs.load(theirs.filePath!);
    await theirs.setItemQelProject(theirs.items[0]!, '{"fonts":[{"name":"Small"}]}');
    await expect(ours.setItemQelProject(ours.items[0]!, '{"fonts":[{"name":"Large"}]}')).rejects.toThrow('"A" was changed in another window');
    expect(ours.items[0]!.contents![0]!.objects).toEqual(['Small']);
    // The refused change made the store read the file again, which clears its history.
    expect(ours.undoManager.canUndo).toBe(false);
    await theirs.setItemName(theirs.items[0]!, 'B');
    // The name alone differs this time, and the message gives the one now in the file.
    await expect(ours.deleteItem(ours.items[0]!)).rejects.toThrow('"B" was changed in another window');
    expect(show(ours)).toBe('[B]');
});

test('a file that cannot be opened leaves the open one as it is', async () => {
    const store = await open();
    await store.addNewItem('A', '{}');
    // Without mayCreate a path that doesn't exist is refused, and items, selection and history all
    // stay.
    await expect(store.load(join(folder, 'gone'))).rejects.toThrow();
    expect([show(store), store.undoManager.canUndo]).toEqual(['[A]', true]);
    await store.load(join(folder, 'Other'), true);
    expect([show(store), store.undoManager.canUndo]).toEqual(['', false]);
});
