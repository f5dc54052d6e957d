import { databaseBackend } from '../../../platform/common/database/database-backend.ts';
import type { Store, WriteOptions } from '../../../platform/common/database/store.ts';
import { mainProcess } from '../../../platform/browser/messages/main-process.ts';
import '../../../platform/browser/database/connect.ts';
import type { HistoryEntry } from '../../common/history-entry.ts';
import { historyDataAddress, historyService, type MessageFields, messageFieldsAddress, NEW_ROWS, type NewRow } from '../../common/history-service.ts';

// What pages do with the rows of a history store: the activity log or the items of notebooks. Several changes that are
// one step of undo go into a `transaction`, with `writer.update`, `writer.delete` and `writer.undelete`.

const service = mainProcess.client(historyService);

export interface LogOptions {
    /** Makes the new row an undo step of its own, with this label. */
    transaction?: string;
    undoable?: boolean;
}

/** Writes a row and answers its id. What the entry leaves out is filled in: the date, the session, the temporary mark. */
export async function log(store: Store, entry: HistoryEntry & { type: string }, options: LogOptions = {}): Promise<string> {
    const { data, date, ...rest } = entry;
    const row: NewRow = { storeName: store.storeName, entry: { ...rest, date: date?.getTime() }, options };
    if (!data) return service.log(row);
    return post(NEW_ROWS, new Blob([`${JSON.stringify(row)}\n`, data as Uint8Array<ArrayBuffer>]));
}

/** Sets fields of a message that is a record, with a label as one step of undo; null takes a field away. The others stay as they are. */
export async function changeMessageFields(store: Store, id: string, change: MessageFields): Promise<void> {
    await post(messageFieldsAddress(store.storeName, id), new Blob([JSON.stringify(change)]));
}

async function post(address: string, body: Blob): Promise<string> {
    const response = await mainProcess.fetch(address, { method: 'POST', headers: { 'content-type': 'application/octet-stream' }, body });
    const answer = await response.text();
    if (!response.ok) throw new Error(answer);
    return answer;
}

/** Changes the fields that are given, at once and without undo. Name the row's `oid` too: it tells who is concerned. */
export function logUpdate(store: Store, changes: HistoryEntry & { id: string }, options?: WriteOptions): Promise<void> {
    return store.updateObject(changes, options);
}

/** Removes the row for good. */
export function logDelete(store: Store, row: { id: string; oid?: string | null }, options?: WriteOptions): Promise<void> {
    return store.deleteObject(row, options);
}

/** Takes the row out of the trash. @contract */
export function logUndelete(store: Store, row: { id: string; oid?: string | null }, options?: WriteOptions): Promise<void> {
    return store.undeleteObject(row, options);
}

export function logGet(store: Store, id: string): Promise<any> {
    return databaseBackend().find(store, 'id', id);
}

/** The bytes of a row, null when there are none; nothing when they can't be read, which the console tells. */
export async function loadData(store: Store, id: string): Promise<Uint8Array | null | undefined> {
    try {
        const response = await mainProcess.fetch(historyDataAddress(store.storeName, id));
        if (response.ok) return new Uint8Array(await response.arrayBuffer());
        if (response.status === 404) return null;
        console.error(`Reading the data of history item ${id} failed:`, await response.text());
    } catch (error) {
        console.error(`Reading the data of history item ${id} failed:`, error);
    }
    return undefined;
}
