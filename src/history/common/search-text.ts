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

/** Where a text stands that a search has found; "%" in it stands for any text and "_" for any character. */
export function findText(text: string, searched: string): { start: number; end: number }[] {
    const pattern = searched.replace(/[.*+?^${}()|[\]\\]/g, '\\$&').replace(/%+/g, '[^]*?').replace(/_/g, '[^]');
    const found = searched.replaceAll('%', '') ? text.matchAll(new RegExp(pattern, 'gui')) : [];
    return [...found].map(({ index, 0: { length } }) => ({ start: index, end: index + length }));
}
