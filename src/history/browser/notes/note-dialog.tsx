import { useState } from 'react';
import { Dialog } from '../../../ui/browser/dialog/dialog.tsx';
import { showDialog } from '../../../ui/browser/dialog/show-dialog.tsx';
import { useCloseQuestion } from '../../../ui/browser/dialog/use-close-question.ts';
import { RichTextEditor } from '../../../ui/browser/rich-text/rich-text-editor.tsx';

/** Keeps what the user has made. While that lasts the dialog is open, and it stays open with all it holds if that fails. */
export type Keep<Result> = (result: Result) => unknown;

/** A note is read and sent whole, with the pictures in it. */
const MAX_LENGTH = 20_000_000;

interface NoteDialogProps {
    note: string;
    keep: Keep<string>;
}

function NoteDialog({ note, keep }: NoteDialogProps) {
    const [text, setText] = useState(note);
    const mayDismiss = useCloseQuestion(() => text !== note, 'Discard the note?');
    const finish = async () => {
        if (text.length > MAX_LENGTH) throw new Error('The note is too large. Remove some of its pictures.');
        await keep(text);
        return true;
    };
    return (
        <Dialog title="Add Note" size="large" backdrop="static" mayDismiss={mayDismiss} onOk={finish}>
            <RichTextEditor value={text} onChange={setText} label="Note" autoFocus style={{ height: 'min(420px, 55vh)' }} />
        </Dialog>
    );
}

/** Lets the user write a note; it's kept in the form of the rich-text editor, or empty. */
export function showAddNoteDialog(keep: Keep<string>): void {
    showEditNoteDialog('', keep);
}

export function showEditNoteDialog(note: string, keep: Keep<string>): void {
    showDialog(<NoteDialog note={note} keep={keep} />);
}
