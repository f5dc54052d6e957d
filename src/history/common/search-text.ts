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
    const found: FoundText[] = [];
    if (!searched.replaceAll('%', '')) return found;
    const pattern = searched.replace(/[.*+?^${}()|[\]\\]/g, '\\$&').replace(/%+/g, '[^]*?').replace(/_/g, '[^]');
    for (const { index, 0: { length } } of text.matchAll(new RegExp(pattern, 'gui'))) {
        found.push({ start: index, end: index + length });
        if (found.length >= limit) break;
    }
    return found;
}
