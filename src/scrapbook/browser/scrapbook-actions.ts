/*
 * Carries out what the panel's buttons ask for, between the clipboard, the scrapbook store, the
 * project tabs and the project in front. Items are addressed by a URL made of file path and id,
 * and the tab that edits an item is found by that URL with EDIT_PREFIX before it. Code that works
 * on projects is imported on first use. Changes to stored projects go through changeStored, which
 * afterwards brings open tabs up to date.
 */
import { EDIT_PREFIX, loadProjectParts, ProjectEditorTab } from '../../editor/browser/project-tab/project-editor-tab.tsx';
import { runWindowCommand } from '../../platform/browser/windows/window-commands.ts';
import { projectClipboard } from '../../project/common/clipboard/project-clipboard.ts';
import type { ProjectStore } from '../../project/common/store/project-store.ts';
import { closeTabOf, getTabs } from '../../ui/browser/tabs/window-tabs.ts';
import { tellFailure } from '../../ui/browser/toast/tell-failure.ts';
import { getItemUrl } from './item-links.ts';
import { model } from './scrapbook-manager.ts';
import type { ScrapbookItem } from './scrapbook-store.ts';

/* What the buttons of the panel do with items and projects. */

const { store } = model;

/**
 * Needs an open file, which holds for an item taken from the store's list.
 */
const urlOf = ({ id }: ScrapbookItem): string => getItemUrl(store.filePath!, id);

/**
 * The project parts are awaited before the module that is imported after them.
 */
async function loadItemProjects(): Promise<typeof import('./item-projects.ts')> {
    await loadProjectParts();
    return import('./item-projects.ts');
}

/** Whether something was copied that comes from a project. Observed. */
export const isAnythingCopied = (): boolean => projectClipboard().text !== '';

/** The project in front, if it is being edited and doesn't run. Observed. */
export function findDestination(): ProjectStore | undefined {
    const tab = getTabs().activeTab;
    const store = tab instanceof ProjectEditorTab ? tab.session?.store : undefined;
    return store?.runtime ? undefined : store;
}

export async function createItemFromClipboard(): Promise<void> {
    const { pasteIntoNewItem } = await loadItemProjects();
    // The callback's promise isn't awaited, so it needs a tellFailure of its own: a failed
    // addNewItem wouldn't reach the caller.
    await pasteIntoNewItem(getItemUrl(store.filePath!, ''), project => void tellFailure(() => store.addNewItem(findFreeName(), project)));
}

/**
 * Takes the lowest free number: with "Item 1" and "Item 3" in the list the result is "Item 2".
 */
function findFreeName(): string {
    const taken = new Set(store.items.map(({ name }) => name));
    let number = 1;
    while (taken.has(`Item ${number}`)) number++;
    return `Item ${number}`;
}

export async function pasteClipboardIntoItem(item: ScrapbookItem): Promise<void> {
    const url = urlOf(item);
    // Checked before anything is loaded or pasted, because the paste would change the stored
    // project beneath the user's unsaved edits.
    if (getTabs().findTab(EDIT_PREFIX + url)?.modified) throw new Error(`"${item.name}" is open and has changes that are not saved. Save them first.`);
    const { pasteIntoExistingItem } = await loadItemProjects();
    await pasteIntoExistingItem(url, project => void changeStored(() => store.setItemQelProject(item, project)));
}

export async function insertItem(item: ScrapbookItem): Promise<void> {
    const destination = findDestination();
    if (!destination) return;
    const { insertItemIntoProject } = await loadItemProjects();
    await insertItemIntoProject(urlOf(item), destination);
}

export const openItemProject = (item: ScrapbookItem): void => runWindowCommand({ window: 'open-project', args: [urlOf(item)] });

export async function deleteItem(item: ScrapbookItem): Promise<void> {
    // If the item's tab doesn't get closed, the item stays in the file.
    if (await closeTabOf(EDIT_PREFIX + urlOf(item))) await store.deleteItem(item);
}

export const undo = (): Promise<void> => changeStored(() => store.undoManager.undo());
export const redo = (): Promise<void> => changeStored(() => store.undoManager.redo());

/** Tabs that show what an item held before read it again. What the user has changed there stays: saving it is refused. */
async function changeStored(change: () => Promise<void>): Promise<void> {
    await tellFailure(async () => {
        await change();
        for (const item of store.items) {
            const tab = getTabs().findTab(EDIT_PREFIX + urlOf(item));
            // Passes over items without a project tab, tabs without a session yet, and tabs with
            // unsaved changes.
            if (!(tab instanceof ProjectEditorTab) || !tab.session || tab.modified) continue;
            if (await tab.session.store.fileVersion.isOutdated(tab.filePath)) await tab.reloadProject();
        }
    });
}
