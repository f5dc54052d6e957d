import { getNoteText } from '../../base/common/notes.ts';
import { PLAIN_TEXT_TYPES, readRecord } from './history-conditions.ts';

/** What is searched of a row: the words that the user reads, not the form in which notes are stored, and no recordings. */
export function getSearchText(type: string, message: string): string {
    if (type === 'activity-log/note') return getNoteText(message);
    if (PLAIN_TEXT_TYPES.includes(type) || !/"(note|mediaNote)":/.test(message)) return message;
    const { note, mediaNote, ...rest } = readRecord(message);
    if (note === undefined && mediaNote === undefined) return message;
    return `${typeof note === 'string' ? getNoteText(note) : ''}\n${JSON.stringify(rest)}`;
}

export interface FoundText {
    start: number;
    end: number;
}

/** Where a text stands that a search has found, the first places; "%" in it stands for any text and "_" for any character. */
export function findText(text: string, searched: string, limit = 1000): FoundText[] {
    const toPattern = (part: string) => new RegExp(part.replace(/[.*+?^${}()|[\]\\]/g, '\\$&').replaceAll('_', '[^]'), 'gui');
    const parts = searched.split('%').filter(Boolean).map(toPattern);
    const found: FoundText[] = [];
    for (let end = 0; parts.length > 0 && found.length < limit; ) {
        let start: number | undefined;
        // Each part is looked for after the one before, once. One pattern for all would try every place with every other.
        for (const part of parts) {
            part.lastIndex = end;
            const match = part.exec(text);
            if (!match) return found;
            start ??= match.index;
            end = part.lastIndex;
        }
        found.push({ start: start!, end });
    }
    return found;
}
