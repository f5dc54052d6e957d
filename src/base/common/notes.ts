// Rich texts as they are stored, in the form of the rich-text editor.
import { isRecord } from './is-record.ts';

/** One piece of a rich text: some text or an object such as a picture, and how it looks. */
export interface NoteOperation {
    insert: string | Record<string, unknown>;
    attributes?: Record<string, unknown>;
}

const isOperation = (value: unknown): value is NoteOperation =>
    isRecord(value) && (typeof value.insert === 'string' || isRecord(value.insert));

/** Reads a stored note: the JSON text of its list of operations. Any other text is a note as it stands. */
export function parseNote(note: string): NoteOperation[] {
    if (note === '') return [];
    try {
        const value: unknown = JSON.parse(note);
        const operations = isRecord(value) ? value.ops : value;
        if (Array.isArray(operations)) return operations.filter(isOperation);
    } catch {
        // Not a list of operations.
    }
    return [{ insert: note }];
}

/** The words of a stored note, without their looks and without pictures. */
export const getNoteText = (note: string): string =>
    parseNote(note).map(({ insert }) => (typeof insert === 'string' ? insert : ' ')).join('');
