/*
 * Wires the history to pages and HTTP routes around one `ActivityLogWriter`, which is also
 * returned to the caller. New rows from either side end up in `log`, which picks the way to write
 * them by the size of their data. Removals first gather the ids and then hand them to the purge
 * functions. Changes to a message wait for the row to be stored and then merge single fields into
 * its JSON.
 */
import * as v from 'valibot';
import { checkMime } from '../../instrument/common/files/file-state.ts';
import { MIME_QEL_DLOG } from '../../instrument/common/files/file-type.ts';
import type { Store } from '../../platform/common/database/store.ts';
import type { ApplicationDatabase } from '../../platform/node/database/application-database.ts';
import type { Pages } from '../../platform/node/messages/pages.ts';
import { HttpError, type HttpRoutes, readBody } from '../../platform/node/server/routes.ts';
import { activityLogStore } from '../common/activity-log-store.ts';
import { type Attachment, type HistoryBytes, listHistoryIds, readAttachment } from '../common/history-queries.ts';
import {
    attachmentReadEvent,
    HISTORY_DATA,
    historyService,
    MESSAGE_FIELDS,
    type MessageFields,
    messageFieldsSchema,
    NEW_ROWS,
    type NewRow,
    newRowSchema,
    sessionRemovalEvent
} from '../common/history-service.ts';
import { historySessionsStore } from '../common/history-sessions-store.ts';
import { ActivityLogWriter } from './activity-log-writer.ts';
import { keepIndex } from './keep-index.ts';
import { purgeRows, purgeSelected, purges } from './purge-history.ts';
import { MAX_DATA_LENGTH } from './read-attachment.ts';
import { historyStore } from './read-history.ts';

interface Surroundings {
    pages: Pages;
    routes: HttpRoutes;
    database: ApplicationDatabase;
}

/** So many that to write them at once would hold up everybody. */
const MANY_BYTES = 1 << 20;

/** Lets pages write the history, read the bytes of its rows and remove many rows at once. */
export function serveHistory({ pages, routes, database }: Surroundings): { activityLog: ActivityLogWriter; close(): void } {
    const activityLog = new ActivityLogWriter(database);
    database.notifications.registerSource(purges);

    const log = async ({ storeName, entry, options }: NewRow, data?: HistoryBytes) => {
        // A missing message becomes an empty text, and a missing date stays undefined instead of
        // turning into an invalid `Date`.
        const row = { ...entry, message: entry.message ?? '', date: entry.date === undefined ? undefined : new Date(entry.date) };
        const store = historyStore(storeName);
        // Data that is still in a file has no length to compare here, so it goes the way of large
        // data, as do bytes from 1 MiB on. Smaller rows are written whole, once the database is
        // writable.
        if (data && ('filePath' in data || data.length >= MANY_BYTES)) return activityLog.logLarge({ ...row, data }, options, store);
        return database.whenWritable(() => activityLog.log({ ...row, data }, options, store));
    };

    const attach = (storeName: string, oid: string, { message, data }: Attachment, options: NewRow['options']) =>
        log({ storeName, entry: { oid, type: 'instrument/file-attachment', message, temporary: false }, options }, data);

    pages.serve(historyService, {
        log: (_page, row) => log(row),
        attachFile: async (page, { storeName, oid, path }) => {
            const attachment = await readAttachment(path);
            // Sent when the attachment has been read but before its row is written, so a page that
            // gets this event can't yet count on finding the row.
            page.emit(attachmentReadEvent, { path });
            return attach(storeName, oid, attachment, { undoable: false });
        },
        importDlog: async (_page, { storeName, oid, path }) => {
            const attachment = await readAttachment(path);
            const isDlog = checkMime(attachment.message, [MIME_QEL_DLOG]);
            // A file of another type gives null and leaves the history untouched.
            return isDlog ? attach(storeName, oid, attachment, { transaction: 'Add DLOG chart' }) : null;
        },
        emptyTrash: async (_page, conditions) => {
            const { storeName, oids } = conditions;
            // `deleted: true` comes after the spread and so wins over whatever the page sent: the
            // ids listed are those of rows in the trash.
            const ids = await listHistoryIds({ conditions: { ...conditions, deleted: true } });
            await purgeRows(database, ids, { storeName, oids, sid: null, onlyTrash: true });
        },
        removeRows: (_page, { storeName, ids }) => purgeSelected(database, storeName, ids.map(Number)),
        removeSession: async (page, sid) => {
            // The ids are listed once, so `all` stays the same in every progress event while
            // `done` changes.
            const ids = await listHistoryIds({ sid });
            const onProgress = (done: number) => page.emit(sessionRemovalEvent, { sid, done, all: ids.length });
            await purgeRows(database, ids, { storeName: activityLogStore.storeName, oids: [], sid, onlyTrash: false }, onProgress);
            // The session's own row goes last. If purging its rows fails, the session is still
            // there and can be removed again.
            await database.whenWritable(() => database.table(historySessionsStore).delete({ id: sid }, { deletePermanently: true }));
        }
    });

    routes.post(NEW_ROWS, async ({ body }) => {
        // A request that ends right after the first line gives data of length 0, not undefined,
        // and such a row takes the small path in `log`.
        const { row, data } = splitNewRow(await readBody(body, MAX_DATA_LENGTH));
        return { type: 'text/plain', body: await log(row, data) };
    });
    routes.post(MESSAGE_FIELDS, async ({ rest, query, body }) => {
        const change = readAs(messageFieldsSchema, (await readBody(body, MAX_DATA_LENGTH)).toString());
        // `changeMessage` throws when it can't find the row, so a change that arrives soon after
        // its row was logged has to wait for that row here.
        await activityLog.whenStored(rest);
        await database.whenWritable(() => changeMessage(database, historyStore(query.get('store') ?? activityLogStore.storeName), rest, change));
        return { type: 'text/plain', body: '' };
    });
    routes.get(HISTORY_DATA, async ({ rest, query }) => {
        const data = await activityLog.readData(query.get('store') ?? activityLogStore.storeName, rest);
        return data ? { type: 'application/octet-stream', body: data } : undefined;
    });

    return { activityLog, close: keepIndex(database) };
}

/**
 * The first line is the row as JSON, and everything behind it is raw data, which may contain line
 * ends itself. For a body of 50 bytes with its first line end at 19, the JSON has 19 bytes and the
 * data 30. Without a line end the JSON text is empty, which `readAs` answers with status 400.
 */
function splitNewRow(body: Buffer): { row: NewRow; data: Uint8Array } {
    const lineEnd = body.indexOf('\n');
    return { row: readAs(newRowSchema, body.toString('utf8', 0, lineEnd)), data: body.subarray(lineEnd + 1) };
}

/**
 * Text that isn't JSON and JSON that doesn't fit the schema both end as status 400, so the sender
 * is told that the request was at fault.
 */
function readAs<Schema extends v.GenericSchema>(schema: Schema, json: string): v.InferOutput<Schema> {
    try {
        return v.parse(schema, JSON.parse(json));
    } catch (error) {
        throw new HttpError(400, `The request is malformed: ${(error as Error).message}`);
    }
}

/** Leaves all other fields as they are, also those that were written a moment ago. */
function changeMessage(database: ApplicationDatabase, store: Store, id: string, { label, fields }: MessageFields): void {
    const row = database.table(store).findById(id);
    if (!row) throw new Error('This history item is no longer there');
    // Nothing is awaited between reading the message and writing it back, so no other code of this
    // process can change the row in between and have its fields overwritten.
    const message = JSON.parse(row.message as string);
    for (const [name, value] of Object.entries(fields)) {
        // Null removes a field: {"a":1,"b":2} changed by {"a":null,"c":3} becomes {"b":2,"c":3}.
        if (value === null) delete message[name];
        else message[name] = value;
    }
    const changes = { id, oid: row.oid as string | null, message: JSON.stringify(message) };
    // A label makes the change a named transaction. The comparison is with undefined, so an empty
    // label counts as one too.
    if (label === undefined) database.table(store).update(changes);
    else database.transaction(label, writer => writer.update(store, changes));
}
