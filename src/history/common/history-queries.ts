import * as v from 'valibot';
import { service } from '../../platform/common/database/service.ts';
import type { RowValues } from '../../platform/common/database/row-format.ts';
import { historyConditionsSchema } from './history-conditions.ts';

// Long reads of the history. They run in worker threads, so neither pages nor instruments wait for them.

const positionSchema = v.object({ date: v.number(), id: v.string() });

/** A place among the rows, which stand in the order of their date and, within a millisecond, their id. */
export type HistoryPosition = v.InferOutput<typeof positionSchema>;

const conditions = historyConditionsSchema;

export interface HistoryBlock {
    /** In ascending order; `store.format.fromValues` makes records of them. */
    rows: RowValues[];
    /** There are rows before the first, or before the position when there is none. */
    hasOlder: boolean;
    hasNewer: boolean;
}

/** The rows around a position: so many before it, and so many from it on, or fewer when they are long. Without a position, those before the end. */
export const readHistory = service<HistoryBlock>()(
    'history/read',
    v.object({ conditions, from: v.nullable(positionSchema), before: v.number(), after: v.number() })
);

/** How many rows each calendar day of a time zone has: `[the day's midnight, count]`, the first day first. */
export const countHistoryDays = service<[midnight: number, count: number][]>()('history/count-days', v.object({ conditions, timeZone: v.string() }));

export const countHistoryTypes = service<[type: string, count: number][]>()('history/count-types', conditions);

export interface SearchStep {
    /** The hits that were found next, in ascending order among themselves. */
    rows: RowValues[];
    /** Where to go on; null when all rows have been searched. */
    next: string | null;
}

/**
 * Looks for a text in the messages, a moment long. A hit contains the text, whatever the case of the letters A to Z;
 * "%" stands for any text in it and "_" for any character.
 */
export const searchHistory = service<SearchStep>()(
    'history/search',
    v.object({ conditions, text: v.string(), from: v.nullable(v.string()), limit: v.number() })
);

/** When the newest row of each of these sessions was written, for null that of all rows; whether or not it is in the trash. */
export const readLastActivities = service<(number | null)[]>()('history/last-activities', v.array(v.nullable(v.string())));

/** The bytes of a row that the database has; `ActivityLogWriter.readData` also knows those that are on their way. */
export const readHistoryData = service<Uint8Array | null>()('history/data', v.object({ storeName: v.string(), id: v.string() }));

const filePart = v.object({ filePath: v.string(), position: v.number(), length: v.number() });

/** Bytes that a worker thread finds in a file. To send it many others would hold up the main process. */
export type FilePart = v.InferOutput<typeof filePart>;

export type HistoryBytes = Uint8Array | FilePart;

/** Gives a row its bytes, which may be many. The date is the row's: its id may belong to a later one by now. */
export const storeHistoryData = service()(
    'history/store-data',
    v.object({
        storeName: v.string(),
        id: v.string(),
        date: v.number(),
        message: v.string(),
        data: v.union([v.custom<Uint8Array>(value => value instanceof Uint8Array), filePart])
    })
);

/** The ids of all rows that meet the conditions, or of a session. Numbers cross much faster than texts. */
export const listHistoryIds = service<number[]>()('history/ids', v.union([v.object({ conditions }), v.object({ sid: v.string() })]));

/** Goes on for a moment with the index that lets `searchHistory` find rare words at once. */
export const indexHistory = service<{ isComplete: boolean; change: number }>()('history/index', v.null());

export interface Attachment {
    /** JSON text, as the rows of files have it. */
    message: string;
    /** What was made of the file, or else the file itself. */
    data: HistoryBytes;
}

/** A file of the user's, by its path, in the form of a history row. */
export const readAttachment = service<Attachment>()('history/read-attachment', v.string());
