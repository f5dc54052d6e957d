import type { NoteOperation } from '../../../base/common/notes.ts';
import { isSafePictureAddress } from '../../../base/common/safe-pictures.ts';

export { type NoteOperation, parseNote } from '../../../base/common/notes.ts';

export interface NoteLine {
    pieces: NoteOperation[];
    /** Of the line as a whole: heading, list, alignment and so on. */
    attributes: Record<string, unknown>;
}

/** The lines of a note. What a line is stands with the line break that ends it. */
export function noteLines(operations: readonly NoteOperation[]): NoteLine[] {
    const lines: NoteLine[] = [];
    let pieces: NoteOperation[] = [];
    for (const operation of operations) {
        const { insert, attributes = {} } = operation;
        if (typeof insert !== 'string') {
            pieces.push(operation);
            continue;
        }
        insert.split('\n').forEach((text, index) => {
            if (index > 0) {
                lines.push({ pieces, attributes });
                pieces = [];
            }
            if (text) pieces.push({ insert: text, attributes });
        });
    }
    if (pieces.length > 0) lines.push({ pieces, attributes: {} });
    return lines;
}

/** The rows of a table that begins with this line: a line is a cell, and those of one row carry the row's name. */
export function tableRows(lines: readonly NoteLine[], start: number): NoteLine[][] {
    const rows: NoteLine[][] = [];
    let name: unknown;
    for (const line of lines.slice(start)) {
        if (!line.attributes.table) break;
        if (line.attributes.table === name) rows.at(-1)!.push(line);
        else rows.push([line]);
        name = line.attributes.table;
    }
    return rows;
}

/** The address if a click on it can do no harm. */
export function safeLink(address: unknown): string | undefined {
    return typeof address === 'string' && /^(https?:\/\/|mailto:)/i.test(address.trim()) ? address.trim() : undefined;
}

/** The address of a picture that the note itself contains. Others would tell their server who reads the note. */
export function safePicture(address: unknown): string | undefined {
    return typeof address === 'string' && isSafePictureAddress(address) ? address : undefined;
}
