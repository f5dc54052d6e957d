import { closeSync, openSync, rmSync } from 'node:fs';
import { statfs } from 'node:fs/promises';
import { join } from 'node:path';
import Database from 'better-sqlite3';
import * as v from 'valibot';
import { messageOf } from '../../base/common/error-message.ts';
import { getFileName, getFileNameWithoutExtension } from '../../base/common/file-names.ts';
import { formatBytes } from '../../base/common/sizes.ts';
import { randomText } from '../../base/node/random-text.ts';
import { withZipFiles, type ZipFiles } from '../../base/node/zip-reader.ts';
import { remapReferencedItemIds } from '../../history/common/item-references.ts';
import { MAX_DATA_LENGTH } from '../../history/node/read-attachment.ts';
import type { NotebookItemSource } from '../common/notebook-stores.ts';
import { CONTENT_NAME, dataName, MAX_CONTENT, type NotebookContent, notebookContentSchema } from './notebook-file.ts';

/** What was in a notebook file: its items in a table like that of all notebooks, whose sources are these. */
export interface UnpackedNotebook {
    filePath: string;
    sources: NotebookItemSource[];
}

/** The name that a notebook file gives to its notebook. */
export const readNameOf = (path: string): Promise<string> => withNotebook(path, async ({ name }) => name.trim() || getFileNameWithoutExtension(path));

/**
 * Unpacks a notebook file into a database of its own in the folder, which the caller removes. A file that is damaged or
 * something else is refused before anybody sees any of it.
 */
export function unpackNotebook(path: string, folder: string, tell: (done: number) => void): Promise<UnpackedNotebook> {
    return withNotebook(path, async (content, files) => {
        await checkLengths(files, folder);
        // Whoever saves a file there removes those that were forgotten.
        const filePath = join(folder, `.brivon-${randomText(8, 'hex')}.tmp`);
        closeSync(openSync(filePath, 'wx', 0o600));
        const database = new Database(filePath);
        try {
            const sources = await fill(database, content, files, tell);
            database.close();
            return { filePath, sources };
        } catch (error) {
            database.close();
            rmSync(filePath, { force: true });
            throw error;
        }
    });
}

async function fill(database: Database.Database, { items, sources }: NotebookContent, files: ZipFiles, tell: (done: number) => void): Promise<NotebookItemSource[]> {
    // If this fails, nobody gets the file.
    database.pragma('journal_mode = OFF');
    database.pragma('synchronous = OFF');
    database.exec('CREATE TABLE "notebook/items"(id INTEGER PRIMARY KEY, date INTEGER, sid INTEGER, type TEXT, message TEXT, data BLOB)');
    const insert = database.prepare('INSERT INTO "notebook/items" VALUES (?, ?, ?, ?, ?, ?)');
    const keys = Object.keys(sources);
    const sidOf = new Map(keys.map((key, index) => [key, index + 1]));
    const newIds = new Map<string, string>();
    for (const [index, { id, date, type, message, source }] of items.entries()) {
        tell(index / items.length);
        const data = await files.get(dataName(id))?.read();
        insert.run(index + 1, date, sidOf.get(source ?? '') ?? null, type, remapReferencedItemIds({ type, message }, newIds), data ?? null);
        newIds.set(id, String(index + 1));
    }
    return keys.map((key, index) => ({ id: String(index + 1), ...sources[key]! }));
}

/** Errors say which file is meant, and what is wrong with it. */
async function withNotebook<Result>(path: string, use: (content: NotebookContent, files: ZipFiles) => Promise<Result>): Promise<Result> {
    try {
        return await withZipFiles(path, async files => use(await readContent(files), files));
    } catch (error) {
        throw new Error(`"${getFileName(path)}" can't be opened as a notebook: ${messageOf(error)}`, { cause: error });
    }
}

/** A small archive can hold any number of zeros. */
async function checkLengths(files: ZipFiles, folder: string): Promise<void> {
    for (const [name, { length }] of files)
        if (length > MAX_DATA_LENGTH) throw new Error(`"${name}" in it has ${formatBytes(length)}; notebooks take up to ${formatBytes(MAX_DATA_LENGTH)}`);
    // All takes its place twice: here and in the notebook.
    const needed = 2 * [...files.values()].reduce((sum, { length }) => sum + length, 0);
    const { bavail, bsize } = await statfs(folder);
    if (needed > bavail * bsize) throw new Error(`it needs ${formatBytes(needed)} on the disk, where ${formatBytes(bavail * bsize)} are free`);
}

async function readContent(files: ZipFiles): Promise<NotebookContent> {
    const file = files.get(CONTENT_NAME);
    if (!file) throw new Error(`it has no "${CONTENT_NAME}"`);
    if (file.length > 2 * MAX_CONTENT) throw new Error(`"${CONTENT_NAME}" is too long`);
    const content = v.safeParse(notebookContentSchema, parse(await file.read()));
    if (content.success) return content.output;
    const [issue] = content.issues;
    throw new Error(`"${CONTENT_NAME}" is not as it should be: ${v.getDotPath(issue) ?? 'content'}: ${issue.message}`);
}

function parse(text: Uint8Array): unknown {
    try {
        return JSON.parse(Buffer.from(text.buffer, text.byteOffset, text.length).toString());
    } catch (error) {
        throw new Error(`"${CONTENT_NAME}" is damaged: ${messageOf(error)}`);
    }
}
