import * as v from 'valibot';
import { defineEvent, defineService, method } from '../../platform/common/messages/contract.ts';
import { historyConditionsSchema } from './history-conditions.ts';

/** A row as a page gives it to the main process, which fills in what is left out. Its bytes travel by themselves. */
export const newRowSchema = v.object({
    storeName: v.string(),
    entry: v.object({
        oid: v.optional(v.nullable(v.string())),
        type: v.string(),
        message: v.optional(v.string()),
        /** Milliseconds since 1970. */
        date: v.optional(v.number()),
        sid: v.optional(v.nullable(v.string())),
        temporary: v.optional(v.boolean())
    }),
    options: v.object({
        /** Makes the new row an undo step of its own, with this label. */
        transaction: v.optional(v.string()),
        undoable: v.optional(v.boolean())
    })
});

export type NewRow = v.InferOutput<typeof newRowSchema>;

const fileToAttachSchema = v.object({ storeName: v.string(), oid: v.string(), path: v.string() });

/** What pages ask of the main process besides reading (history-queries.ts) and changing rows (the stores). */
export const historyService = defineService('history', {
    /** Answers the new row's id. */
    log: method<string>()(newRowSchema),
    /** Keeps a copy of a file of the user's in the history. Answers the new row's id, after `attachmentReadEvent`. */
    attachFile: method<string>()(fileToAttachSchema),
    /** The same for a data log alone, as a step that can be undone. Answers nothing when the file is none. */
    importDlog: method<string | null>()(fileToAttachSchema),
    /** Removes for good what the conditions find in the trash at this moment. */
    emptyTrash: method()(historyConditionsSchema),
    /** Removes these rows for good. */
    removeRows: method()(v.object({ storeName: v.string(), ids: v.array(v.string()) })),
    /** Removes a deleted session for good, and all its rows. The page hears how far it is by `sessionRemovalEvent`. */
    removeSession: method()(v.string())
});

/** The whole file was read, and goes into the database now. */
export const attachmentReadEvent = defineEvent<{ path: string }>('history/attachment-read');

export const sessionRemovalEvent = defineEvent<{ sid: string; done: number; all: number }>('history/session-removal');

/** The address that takes a new row with bytes: the `NewRow` as JSON, a line end, and the bytes. It answers the row's id. */
export const NEW_ROWS = '/history/new';

/** The address that changes fields of a row's message, which may be larger than a message between processes. */
export const messageFieldsAddress = (storeName: string, id: string) => `${MESSAGE_FIELDS}${id}?store=${encodeURIComponent(storeName)}`;

export const MESSAGE_FIELDS = '/history/message-fields/';

/** The body of such a request. */
export const messageFieldsSchema = v.object({
    /** The step of undo; without one, the change is none. */
    label: v.optional(v.string()),
    /** The new values; null takes a field away. */
    fields: v.record(v.string(), v.unknown())
});

export type MessageFields = v.InferOutput<typeof messageFieldsSchema>;

/** The address of a row's bytes, which may be many. */
export const historyDataAddress = (storeName: string, id: string) => `${HISTORY_DATA}${id}?store=${encodeURIComponent(storeName)}`;

export const HISTORY_DATA = '/history/data/';

/** Told once when many rows were removed for good together, under the source `PURGES`: those that fit every field. */
export interface PurgeNotice {
    storeName: string;
    /** Of these owners, or of all that there are when the list is empty. */
    oids: string[];
    sid: string | null;
    /** Only what was in the trash. */
    onlyTrash: boolean;
    /** Only what was older, in milliseconds since 1970, and not in the trash. */
    before?: number;
    /** The ids of those that were older and stay. */
    kept?: string[];
}

export const PURGES = 'history/purges';

interface PurgedRow {
    id: string;
    oid: string | null;
    sid?: string | null;
    deleted: boolean;
    date: Date | null;
}

/** Tells of rows whether they were among those. */
export function purgedBy({ oids, sid, onlyTrash, before, kept }: PurgeNotice): (row: PurgedRow) => boolean {
    const stays = new Set(kept);
    return row => {
        if (before !== undefined && (row.deleted || Number(row.date) >= before || stays.has(row.id))) return false;
        return (!oids.length || oids.includes(row.oid ?? '')) && (sid === null || row.sid === sid) && (!onlyTrash || row.deleted);
    };
}
