/*
 * Keeps this window's picture of the notebooks, those in use and those in the trash, and offers
 * the operations that change them. The changes go to the store and not to the collections, which
 * follow by watching it. So a caller that has just added a notebook may hold an id that isn't in
 * the collection yet.
 */
import { stringCompare } from '../../base/common/text.ts';
import { shownInWindow } from '../../platform/browser/messages/window-address.ts';
import { windows } from '../../platform/browser/windows/current-window.ts';
import '../../platform/browser/database/connect.ts';
import { createStoreObjectsCollection } from '../../platform/common/database/objects-collection.ts';
import { transaction } from '../../platform/common/database/transaction.ts';
import { getTabs } from '../../ui/browser/tabs/window-tabs.ts';
import { type Notebook, notebookItemSources, notebookItemSourcesStore, notebooksStore } from '../common/notebook-stores.ts';

/**
 * The section is registered under this id and navigated to by it, so both must use the same
 * constant.
 */
export const NOTEBOOKS_SECTION = 'notebooks';

/**
 * Two collections watch the same store: this one without options, the other with deletedOption
 * 'only'. Removing a notebook therefore moves it from one to the other.
 */
const live = createStoreObjectsCollection<Notebook>();
const deleted = createStoreObjectsCollection<Notebook>({ skipHooks: true });

/** By id. */
export const notebooks = live.objects;

/** Those in the trash, by id. */
export const deletedNotebooks = deleted.objects;

/** Completes when this window knows the notebooks. */
export const notebooksReady = notebooksStore.watch(live).ready;
notebooksStore.watch(deleted, { deletedOption: 'only' });
// Fills the sources in this window; the store of items looks up there which instrument an item
// came from, and gives null for a source it doesn't find.
notebookItemSourcesStore.watch(notebookItemSources);

/** By name. */
export const listNotebooks = (): Notebook[] => [...notebooks.values()].sort((a, b) => stringCompare(a.name, b.name));

/** Answers the new id. */
export const addNotebook = (name: string): Promise<string> => transaction('Add notebook', writer => writer.create(notebooksStore, { name }));

export const updateNotebook = ({ id, name }: Pick<Notebook, 'id' | 'name'>): Promise<void> =>
    transaction('Rename notebook', writer => writer.update(notebooksStore, { id, name }));

/**
 * Into the trash, from where restoreNotebook brings it back under the same id.
 */
export const deleteNotebook = ({ id }: Notebook): Promise<void> => transaction('Remove notebook', writer => writer.delete(notebooksStore, { id }));

export const restoreNotebook = ({ id }: Notebook): Promise<void> => notebooksStore.undeleteObject({ id });

/** Its items go with it. */
export const deleteNotebookPermanently = ({ id }: Notebook): Promise<void> => notebooksStore.deleteObject({ id }, { deletePermanently: true });

/** In this window, or in the home window where this one shows something else. */
export function showNotebook(id: string): void {
    if (shownInWindow) void windows.showSection({ sectionId: NOTEBOOKS_SECTION, itemId: id });
    else getTabs().navigateToTab(NOTEBOOKS_SECTION, id);
}
