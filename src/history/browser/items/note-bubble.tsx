/*
 * Shows the text of a note in a balloon, alone or together with its actions. NoteBubble wraps
 * NoteText and passes its head on, which then stands above the text. Neither stores anything: a
 * change is left to the callback of the owner.
 */
import type { ReactNode } from 'react';
import { IconAction } from '../../../ui/browser/action/actions.tsx';
import { Balloon } from '../../../ui/browser/alert/alert.tsx';
import { RichTextView } from '../../../ui/browser/rich-text/rich-text-view.tsx';
import { PreventDraggable } from './prevent-draggable.tsx';
import './note-bubble.css';

/** A note to be read. */
export const NoteText = ({ note, children }: { note: string; children?: ReactNode }) => (
    <Balloon>
        {children}
        <PreventDraggable>
            <RichTextView value={note} />
        </PreventDraggable>
    </Balloon>
);

interface NoteBubbleProps {
    note: string;
    /**
     * Runs on the edit action and on a double click in the bubble. Double clicks in the toolbar
     * stop there, or two quick clicks on the action would call it a third time.
     */
    onEdit: () => void;
    /** Stands above the text. */
    head?: ReactNode;
    /** Further actions. */
    children?: ReactNode;
}

/** A note with what can be done with it. */
export const NoteBubble = ({ note, onEdit, head, children }: NoteBubbleProps) => (
    <div className="note-bubble" onDoubleClick={onEdit}>
        <NoteText note={note}>{head}</NoteText>
        <div role="toolbar" className="note-actions" onDoubleClick={event => event.stopPropagation()}>
            <IconAction icon="material:edit" title="Edit note" onClick={onEdit} />
            {children}
        </div>
    </div>
);
