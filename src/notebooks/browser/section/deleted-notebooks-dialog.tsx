/*
 * Shows the notebooks in the trash, each with buttons to restore it or to delete it for good, and
 * one more button that deletes them all. The list is read from the shared collection at each
 * render, so what happens to a notebook here or in another window shows up without any state of
 * the dialog's own.
 */
import { observer } from 'mobx-react-lite';
import { Button } from '../../../ui/browser/action/button.tsx';
import { Dialog } from '../../../ui/browser/dialog/dialog.tsx';
import { confirmForGood } from '../../../ui/browser/dialog/message-box.tsx';
import { showDialog } from '../../../ui/browser/dialog/show-dialog.tsx';
import { tellFailure } from '../../../ui/browser/toast/tell-failure.ts';
import type { Notebook } from '../../common/notebook-stores.ts';
import { deletedNotebooks, deleteNotebookPermanently, restoreNotebook } from '../notebooks.ts';
import './deleted-notebooks-dialog.css';

/**
 * Serves one notebook as well as all of them; the detail is the warning that fits the case.
 */
async function deletePermanently(notebooks: readonly Notebook[], detail: string): Promise<void> {
    // The question names what will be lost: notebooks Lab and Tests give "Lab", "Tests".
    const names = notebooks.map(({ name }) => `"${name}"`).join(', ');
    // The answer may take a while, so what was in the trash at the click is looked up again below
    // before anything is deleted.
    if (!(await confirmForGood(names, detail))) return;
    // Another window may have restored some meanwhile.
    await tellFailure(() => Promise.all(notebooks.filter(({ id }) => deletedNotebooks.has(id)).map(deleteNotebookPermanently)));
}

/** The trash of notebooks. It closes when it is empty. */
const DeletedNotebooksDialog = observer(function DeletedNotebooksDialog() {
    // A copy made at this render. Delete All passes on exactly this list, so a notebook that
    // arrives in the trash while the question is open is not deleted with the others, as the user
    // never saw its name there.
    const notebooks = [...deletedNotebooks.values()];
    const deleteAll = {
        id: 'delete-all',
        type: 'danger' as const,
        text: 'Delete All Permanently',
        onClick: () => void deletePermanently(notebooks, 'It will also delete all the items.')
    };
    // When the last notebook is restored or deleted, the next render has an empty list and open
    // turns false, which closes the dialog.
    return (
        <Dialog open={notebooks.length > 0} label="Deleted notebooks" additionalButtons={[deleteAll]}>
            <ul className="deleted-notebooks">
                {notebooks.map(notebook => (
                    <li key={notebook.id}>
                        <span className="deleted-notebook-name">{notebook.name}</span>
                        <Button size="small" title="Restore" className="deleted-notebook-restore" onClick={() => void tellFailure(() => restoreNotebook(notebook))}>
                            Restore
                        </Button>
                        <Button
                            size="small"
                            title="Delete notebook permanently including all the items"
                            className="deleted-notebook-delete"
                            onClick={() => void deletePermanently([notebook], 'It will also delete all the items in the notebook.')}
                        >
                            Delete Permanently
                        </Button>
                    </li>
                ))}
            </ul>
        </Dialog>
    );
});

/**
 * Returns at once instead of waiting for the dialog to close, so it can serve directly as a click
 * handler.
 */
export const showDeletedNotebooksDialog = (): void => void showDialog(<DeletedNotebooksDialog />);
