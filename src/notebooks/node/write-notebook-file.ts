/*
 * Writes chosen items of a store into a zip file: first a JSON description of them all, then an
 * entry for each item that has data. Everything comes from generators, so rows are read and text
 * is built only as the entries are consumed. Progress is told along the way, as the share of the
 * summed sizes that is done.
 */
import type Database from 'better-sqlite3';
import { getFileName } from '../../base/common/file-names.ts';
import { writeZip, type ZipInput } from '../../base/node/zip-writer.ts';
import { historyStore, readRowData } from '../../history/node/read-history.ts';
import type { NotebookItemSource } from '../common/notebook-stores.ts';
import { NOTEBOOK_FILE_EXTENSION } from '../common/notebooks-service.ts';
import { endCopiedTransfer, type ListedItem } from './items-of-store.ts';
import { CONTENT_NAME, dataName, MAX_CONTENT } from './notebook-file.ts';

export interface FileToWrite {
    path: string;
    storeName: string;
    items: Pick<ListedItem, 'id' | 'owner' | 'size'>[];
    /** By the owners of items; one that isn't here stays unknown. */
    sources: Record<string, Omit<NotebookItemSource, 'id'>>;
}

/** Bytes that are packed before it is told how far the work is. */
const PIECE = 4 << 20;

/** Writes the items into a notebook file, the bytes of one after the other. */
export async function writeNotebookFile(database: Database.Database, file: FileToWrite, tell: (done: number, item: number) => void): Promise<void> {
    const { path, items, sources } = file;
    const { storeName } = historyStore(file.storeName);
    // The sum starts at 1, so that items without any bytes give 0 / 1 and not NaN. With sizes 3
    // and 4 it is 8, and the second item starts at 3 / 8.
    const all = items.reduce((sum, { size }) => sum + size, 1);
    const name = getFileName(path).replace(new RegExp(`\\.${NOTEBOOK_FILE_EXTENSION}$`, 'i'), '');
    const inputs = function* (): Generator<ZipInput> {
        yield { name: CONTENT_NAME, data: contentOf(database, { name, storeName, items, sources }) };
        let done = 0;
        for (const [index, { id, size }] of items.entries()) {
            tell(done / all, index + 1);
            const data = readRowData(database, { storeName }, id);
            // Pieces count from the start of this item, so what came before is added. An item
            // without data gets no entry, but its size still counts below.
            if (data) yield { name: dataName(id), data: inPieces(data, piece => tell((done + piece) / all, index + 1)) };
            done += size;
        }
    };
    await writeZip(path, inputs());
}

/** The description of all items as JSON text, indented by two spaces. */
function* contentOf(database: Database.Database, { name, storeName, items, sources }: Omit<FileToWrite, 'path'> & { name: string }): Generator<string> {
    const find = database.prepare(`SELECT date, type, message FROM "${storeName}" WHERE id = ?`);
    const used = new Set(items.map(({ owner }) => owner ?? ''));
    const usedSources = Object.fromEntries(Object.entries(sources).filter(([key]) => used.has(key)));
    yield `{\n  "name": ${JSON.stringify(name)},\n  "sources": ${toText(usedSources, '  ')},\n  "items": [`;
    let length = 0;
    let isFirst = true;
    for (const { id, owner } of items) {
        const row = find.get(id) as { date: number; type: string; message: string } | undefined;
        if (!row) continue;
        const { date, type, message } = row;
        // An owner without a known source becomes undefined, and JSON.stringify then leaves the
        // key out.
        const source = owner !== null && owner in usedSources ? owner : undefined;
        const text = toText({ id, date: new Date(date).toISOString(), type, message: endCopiedTransfer(type, message), source }, '    ');
        // Counts the characters of the item texts alone, neither bytes nor the sources above.
        length += text.length;
        if (length > MAX_CONTENT) throw new Error('The texts and notes of these items are too long for one file. Choose fewer items.');
        // The comma goes before an item, since a later row may be gone and skipped.
        yield `${isFirst ? '' : ','}\n    ${text}`;
        isFirst = false;
    }
    yield isFirst ? ']\n}' : '\n  ]\n}';
}

/**
 * Line breaks inside strings are already escaped by JSON.stringify, so only those of the layout
 * are indented.
 */
const toText = (value: object, indent: string): string => JSON.stringify(value, null, 2).replaceAll('\n', `\n${indent}`);

function* inPieces(data: Uint8Array, onPiece: (done: number) => void): Generator<Uint8Array> {
    for (let start = 0; start < data.length; start += PIECE) {
        // Told once the next piece is asked for: 10 MiB come as 4, 4 and 2, with reports at 4 and
        // 8 MiB. Empty data yields nothing.
        if (start > 0) onPiece(start);
        yield data.subarray(start, start + PIECE);
    }
}
