/*
 * Lets the user add, edit and delete the two notes of a history item, and draws them. A change
 * goes from a button through a dialog, if text or sound is needed, to changeMessageFields, which
 * writes to the store under an undo label. The methods never set the note on the item themselves.
 */
import { computed, makeObservable } from 'mobx';
import type { ReactNode } from 'react';
import type { Store } from '../../../platform/common/database/store.ts';
import { readAsDataUrl } from '../../../platform/browser/files/read-as-data-url.ts';
import { IconAction } from '../../../ui/browser/action/actions.tsx';
import { RECORD_AUDIO_ICON } from '../../../ui/browser/icon/named-icons.tsx';
import { tellFailure } from '../../../ui/browser/toast/tell-failure.ts';
import { readRecord } from '../../common/history-conditions.ts';
import { changeMessageFields, logGet } from '../model/history-rows.ts';
import { HistoryItem, type HistoryRow, type MediaNote } from '../model/history-item.ts';
import { askToReplace } from '../../../ui/browser/dialog/ask-to-replace.ts';
import { showAddAudioDialog } from '../notes/media-dialog.tsx';
import { MediaPlayer, stopPlaying } from '../notes/media-player.tsx';
import { showAddNoteDialog, showEditNoteDialog } from '../notes/note-dialog.tsx';
import { NoteBubble, NoteText } from './note-bubble.tsx';
import { PreventDraggable } from './prevent-draggable.tsx';
import './annotated-item.css';

/**
 * An item to which the user can add a note and an audio note. Its message is a JSON record, of which they are two
 * fields. The `render…` methods are pieces for the item's view, to be called in an observer.
 */
export abstract class AnnotatedHistoryItem extends HistoryItem {
    constructor(store: Store, row: HistoryRow, data?: Uint8Array) {
        super(store, row, data);
        // As a computed value, the address with the whole recording in it isn't built anew on each
        // drawing while an observer uses it.
        makeObservable(this, { mediaSource: computed });
    }

    /** The audio note as an address that plays it. */
    get mediaSource(): string | undefined {
        return this.mediaNote && `data:${this.mediaNote.mimeType};base64,${this.mediaNote.data}`;
    }

    override dispose(): void {
        stopPlaying(this);
    }

    onAddNote(): void {
        showAddNoteDialog(note => this.replaceNote('Add note', '', note));
    }

    onEditNote(): void {
        const before = this.note ?? '';
        // Unchanged text ends here, so it writes nothing and leaves no step of undo.
        showEditNoteDialog(before, note => note === before || this.replaceNote('Edit note', before, note));
    }

    onDeleteNote(): Promise<void> {
        return this.setNote('Delete note', null);
    }

    onAddMediaNote(): void {
        showAddAudioDialog(async ({ message, data }) => {
            const { mimeType } = JSON.parse(message) as { mimeType: string };
            // Only the bare base64 is stored: "data:application/octet-stream;base64,T2dn" becomes
            // "T2dn". The mediaSource getter puts a prefix back, with the type of the recording.
            await this.setMediaNote('Add audio note', { mimeType, data: (await readAsDataUrl(new Blob([data as Uint8Array<ArrayBuffer>]))).replace(/^.*,/, '') });
        });
    }

    onDeleteMediaNote(): Promise<void> {
        return this.setMediaNote('Delete audio note', null);
    }

    /** Each is one step of undo with the label. The item has the new note when the store tells of it. */
    setNote(label: string, note: string | null): Promise<void> {
        return changeMessageFields(this.store, this.id, { label, fields: { note } });
    }

    private async replaceNote(label: string, before: string, text: string): Promise<void> {
        // The note may have changed while the dialog was open, so the stored row is read afresh.
        // The question gets the text the user started from, the text stored now and the new one; a
        // missing row or note counts as empty. The note is written only after the question
        // resolves, and a rejection leaves the store as it was.
        const row = await logGet(this.store, this.id);
        await askToReplace('note', { before, now: readRecord(row?.message ?? '').note?.toString() ?? '', text });
        await this.setNote(label, text);
    }

    setMediaNote(label: string, mediaNote: MediaNote | null): Promise<void> {
        // Stopped before the write, so that a sound being replaced or deleted doesn't play on.
        stopPlaying(this);
        return changeMessageFields(this.store, this.id, { label, fields: { mediaNote } });
    }

    renderAddNoteAction(): ReactNode {
        // The test is for undefined, not for empty text: an empty note still counts as one, so it
        // gets its bubble and no button to add another.
        return this.note === undefined && <IconAction icon="material:comment" title="Add note" onClick={() => this.onAddNote()} />;
    }

    renderNote(): ReactNode {
        if (this.note === undefined) return null;
        return (
            <NoteBubble note={this.note} onEdit={() => this.onEditNote()}>
                <IconAction icon="material:delete" title="Delete note" onClick={() => void tellFailure(() => this.onDeleteNote())} />
            </NoteBubble>
        );
    }

    renderNoteInfo(): ReactNode {
        // Unlike the bubble, this shows nothing for an empty note.
        return this.note && <NoteText note={this.note} />;
    }

    renderAddMediaNoteAction(): ReactNode {
        return (
            this.mediaNote === undefined && <IconAction icon={RECORD_AUDIO_ICON} title="Add audio note" onClick={() => this.onAddMediaNote()} />
        );
    }

    renderMediaNote(): ReactNode {
        if (!this.mediaNote) return null;
        return (
            <PreventDraggable className="media-note">
                <MediaPlayer mimeType={this.mediaNote.mimeType} source={this.mediaSource!} item={this} />
                <IconAction icon="material:delete" title="Delete audio note" onClick={() => void tellFailure(() => this.onDeleteMediaNote())} />
            </PreventDraggable>
        );
    }
}
