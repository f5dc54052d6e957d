import { log } from '../../model/history-rows.ts';
import type { History } from '../../model/history.ts';
import { showAddAudioDialog, showAddVideoDialog } from '../../notes/media-dialog.tsx';
import { showAddNoteDialog } from '../../notes/note-dialog.tsx';

type NewItem = Omit<Parameters<typeof log>[1], 'oid'>;

/**
 * Writes a row of the history's owner, as a step of undo with this label, and shows it. It is kept also while the instrument's
 * history isn't recorded: nobody could read it from the instrument again.
 */
async function add(history: History, label: string, item: NewItem): Promise<void> {
    history.reveal(await log(history.options.store, { ...item, oid: history.oid, temporary: false }, { transaction: label }));
}

/** With one item marked, as the user's selection or as a hit of his search, the note belongs to it and so gets its date. */
export function addNote(history: History): void {
    showAddNoteDialog(message => {
        const marked = history.items.filter(({ selected }) => selected);
        const date = marked.length === 1 ? marked[0]!.date : undefined;
        return add(history, 'Add note', { type: 'activity-log/note', message, ...(date && { date }) });
    });
}

export const addAudio = (history: History): void => showAddAudioDialog(media => add(history, 'Add audio', { type: 'activity-log/media', ...media }));

export const addVideo = (history: History): void => showAddVideoDialog(media => add(history, 'Add video', { type: 'activity-log/media', ...media }));
