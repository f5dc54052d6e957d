/*
 * Draws the notebooks section: a list with its tools on the left, the items of the selected
 * notebook on the right. The selection lives in the section's store, where the list, the toolbar
 * and the details read it, so that a notebook can also be selected from outside. The tools ask the
 * user first and then change the database; the list follows from the collection of notebooks and
 * isn't updated by hand.
 */
import { observer } from 'mobx-react-lite';
import { useSyncExternalStore } from 'react';
import { DeletedHistoryItemsTools, DeletedHistoryItemsView } from '../../../history/browser/views/deleted-history.tsx';
import { HistoryView } from '../../../history/browser/views/history-view.tsx';
import { HistoryTools } from '../../../history/browser/views/tools/history-tools.tsx';
import { IconAction } from '../../../ui/browser/action/actions.tsx';
import { DropdownIconAction, DropdownItem } from '../../../ui/browser/action/dropdown-actions.tsx';
import { confirmPromise } from '../../../ui/browser/dialog/message-box.tsx';
import { EmptyState } from '../../../ui/browser/empty-state/empty-state.tsx';
import { Body, ToolbarHeader, VerticalHeaderWithBody } from '../../../ui/browser/header/header.tsx';
import { List } from '../../../ui/browser/list/list.tsx';
import { Splitter } from '../../../ui/browser/splitter/splitter.tsx';
import { tellFailure } from '../../../ui/browser/toast/tell-failure.ts';
import type { Notebook } from '../../common/notebook-stores.ts';
import { askNotebookName } from '../ask-notebook.ts';
import { chooseImport } from '../import-notebook.tsx';
import { addNotebook, deletedNotebooks, deleteNotebook, listNotebooks, updateNotebook } from '../notebooks.ts';
import type { AppStore } from './app-store.ts';
import { showDeletedNotebooksDialog } from './deleted-notebooks-dialog.tsx';
import { notebooksHomeSectionStore as store } from './notebooks-home-section-store.ts';
import './notebooks-home-section.css';

/**
 * Matches up to and including 1000 pixels: at 1000 the list starts with 180px, at 1001 with 240px.
 */
const narrow = matchMedia('(max-width: 1000px)');

/**
 * Stays outside the component so that it is the same function at every render; React would
 * otherwise unsubscribe and subscribe again each time.
 */
const onNarrow = (tell: () => void) => {
    narrow.addEventListener('change', tell);
    return () => narrow.removeEventListener('change', tell);
};

/** The notebooks, and beside them what is in the selected one. */
export const NotebooksHomeSection = observer(function NotebooksHomeSection() {
    const isNarrow = useSyncExternalStore(onNarrow, () => narrow.matches);
    // The store sets appStore in a reaction to the selected notebook, so the two are separate
    // values and both are checked before the details are drawn.
    const { selectedNotebook, appStore } = store;
    // Each width has its own persistId, so a splitter position chosen in a narrow window doesn't
    // carry over to a wide one. The key on the details makes React build them anew for another
    // notebook, and no view state leaks from one to the next.
    return (
        <Splitter
            type="horizontal"
            sizes={isNarrow ? '180px|100%' : '240px|100%'}
            persistId={isNarrow ? 'notebook/notebooks/narrow-splitter' : 'notebook/notebooks/splitter'}
            splitterSize={4}
            className="notebooks"
        >
            <MasterView />
            {selectedNotebook && appStore ? (
                <DetailsView key={appStore.notebookId} notebook={selectedNotebook} appStore={appStore} isNarrow={isNarrow} />
            ) : (
                <EmptyState text={listNotebooks().length > 0 ? 'Select a notebook to see what it keeps.' : ''} />
            )}
        </Splitter>
    );
});

async function add(): Promise<void> {
    const name = await askNotebookName({ okButtonText: 'Add' });
    // The new id is selected even if the notebook hasn't reached this window yet. The store keeps
    // the id, and the details appear as soon as the collection has the notebook.
    if (name !== undefined) store.selectItem(await addNotebook(name));
}

async function rename(notebook: Notebook): Promise<void> {
    // Passing the notebook fills in its present name and leaves it out of the check for
    // duplicates, so confirming the name unchanged is accepted.
    const name = await askNotebookName({ label: 'Name', okButtonText: 'Rename', renamed: notebook });
    if (name !== undefined) await updateNotebook({ id: notebook.id, name });
}

async function remove(notebook: Notebook): Promise<void> {
    // Only moves the notebook to the trash, so a short question is enough. The selection needs no
    // care here: the store drops it when the notebook leaves the collection.
    if (await confirmPromise('Are you sure?')) await deleteNotebook(notebook);
}

const MasterView = observer(function MasterView() {
    const { selectedNotebook: selected } = store;
    // Binds an action to the notebook that was selected at this render. If the selection changes
    // while a question is open, the action still applies to the notebook it was started for. With
    // none selected it does nothing.
    const withSelected = (act: (notebook: Notebook) => Promise<void>) => () => void tellFailure(() => selected && act(selected));
    // The trash button depends on the deleted notebooks and not on the selection, so it stays
    // usable when the list is empty but the trash isn't.
    return (
        <VerticalHeaderWithBody>
            <ToolbarHeader className="notebooks-tools">
                <DropdownIconAction icon="material:add" iconSize={16} title="Add notebook" hasArrow>
                    <DropdownItem text="Add an empty notebook" onClick={() => void tellFailure(add)} />
                    <DropdownItem text="Import notebook from file" onClick={() => void tellFailure(chooseImport)} />
                </DropdownIconAction>
                <IconAction icon="material:delete" iconSize={16} title="Remove notebook" enabled={selected !== undefined} onClick={withSelected(remove)} />
                <IconAction icon="material:edit" iconSize={16} title="Change notebook name" enabled={selected !== undefined} onClick={withSelected(rename)} />
                <IconAction
                    icon="material:delete_sweep"
                    iconSize={16}
                    title="Show deleted notebooks"
                    enabled={deletedNotebooks.size > 0}
                    className="notebooks-trash"
                    onClick={showDeletedNotebooksDialog}
                />
            </ToolbarHeader>
            <Body>
                <List
                    label="Notebooks"
                    nodes={listNotebooks().map(({ id, name }) => ({ id, label: name, selected: id === selected?.id }))}
                    selectNode={({ id }) => store.selectItem(id)}
                    empty="Notebooks keep history items that matter, with your notes and charts. Add one, or import a file."
                />
            </Body>
        </VerticalHeaderWithBody>
    );
});

/**
 * The width comes in from the parent, so that the splitter and the details switch at the same
 * moment.
 */
interface DetailsViewProps {
    notebook: Notebook;
    appStore: AppStore;
    isNarrow: boolean;
}

/** The items of a notebook or its trash. The items keep their place meanwhile. */
const DetailsView = observer(function DetailsView({ notebook, appStore, isNarrow }: DetailsViewProps) {
    // Kept in the notebook's store and not in the component, so the trash stays open when the
    // views below are mounted anew.
    const { showDeletedHistoryItems } = appStore.navigationStore;
    // The items are hidden while the trash is shown, not unmounted, which is how they keep their
    // place; the trash view is mounted just for as long as it is needed. The key on the history
    // view has another effect: crossing the width limit mounts it anew, with the side bar on
    // demand in a narrow window and fixed in a wide one.
    return (
        <VerticalHeaderWithBody>
            <ToolbarHeader className="notebooks-details-tools">
                <h2 className="notebooks-name" title={notebook.name}>
                    {notebook.name}
                </h2>
                {showDeletedHistoryItems ? <DeletedHistoryItemsTools appStore={appStore} /> : <HistoryTools appStore={appStore} />}
            </ToolbarHeader>
            <Body visible={!showDeletedHistoryItems}>
                <HistoryView key={String(isNarrow)} appStore={appStore} persistId="notebook/items" showSideBar={isNarrow ? 'on-demand' : true} />
            </Body>
            {showDeletedHistoryItems && <DeletedHistoryItemsView appStore={appStore} persistId="notebook/deleted-items" />}
        </VerticalHeaderWithBody>
    );
});
