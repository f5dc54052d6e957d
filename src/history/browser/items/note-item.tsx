/*
 * Shows a note that is a history row of its own, and lets the user edit it. The edited text passes
 * three steps in order: the row is read again, a change made elsewhere is confirmed, and only then
 * is it written.
 */
import { observer } from 'mobx-react-lite';
import { transaction } from '../../../platform/common/database/transaction.ts';
import { logGet } from '../model/history-rows.ts';
import { HistoryItem } from '../model/history-item.ts';
import { registerHistoryItem } from '../model/history-items.ts';
import type { HistoryAppStore } from '../model/history-owner.ts';
import { askToReplace } from '../../../ui/browser/dialog/ask-to-replace.ts';
import { showEditNoteDialog } from '../notes/note-dialog.tsx';
import { ItemMargin, type ItemViewProps } from './item-head.tsx';
import { NoteBubble, NoteText } from './note-bubble.tsx';

/** A note of its own in the history. Its message is the note. */
export class NoteHistoryItem extends HistoryItem {
    override get info() {
        return <NoteText note={this.message} />;
    }

    override getListItemElement(appStore: HistoryAppStore) {
        return <NoteHistoryItemComponent appStore={appStore} historyItem={this} />;
    }

    edit(): void {
        // Taken when the dialog opens: later, 'before' must still be the text that the user began
        // with.
        const { store, id, oid, deleted, message: before } = this;
        showEditNoteDialog(before, async message => {
            // The user may have done that in another window; the dialog still has his text.
            const row = await logGet(store, id);
            // A row that is gone altogether fails here too, as undefined differs from both true
            // and false.
            if (row?.deleted !== deleted) throw new Error('This note has been deleted meanwhile.');
            // If the user refuses, this rejects and the update below is not reached.
            await askToReplace('note', { before, now: row.message, text: message });
            await transaction('Edit note', writer => writer.update(store, { id, oid, message }));
        });
    }
}

export const NoteHistoryItemComponent = observer(function NoteHistoryItemComponent(props: ItemViewProps<NoteHistoryItem>) {
    const { historyItem } = props;
    return <NoteBubble note={historyItem.message} onEdit={() => historyItem.edit()} head={<ItemMargin {...props} />} />;
});

registerHistoryItem({ accepts: ['activity-log/note'], create: (...row) => new NoteHistoryItem(...row) });
