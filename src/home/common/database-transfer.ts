import * as v from 'valibot';
import { service } from '../../platform/common/database/service.ts';
import { defineEvent, defineService, method } from '../../platform/common/messages/contract.ts';

const id = v.pipe(v.string(), v.regex(/^\d+$/));
const age = v.pipe(v.number(), v.integer(), v.minValue(0), v.maxValue(10_000));

export const exportOptionsSchema = v.object({
    /** "archive": the history that is older than an age. */
    mode: v.picklist(['instruments', 'sessions', 'shortcuts', 'archive']),
    selectedInstruments: v.array(id),
    selectedSessions: v.array(id),
    selectedShortcuts: v.array(id),
    historyOdlerThenYears: age,
    historyOdlerThenMonths: age,
    historyOdlerThenDays: age,
    /** For an archive only. */
    removeHistoryAfterExport: v.boolean(),
    /** Stands in the new file. */
    description: v.string()
});

export type ExportOptions = v.InferOutput<typeof exportOptionsSchema>;

/** Copies parts of the application database into a file of their own, and takes such files in. */
export const databaseTransferService = defineService('database-transfer', {
    /** Completes when the file is there, whole; before, there is none. */
    exportDatabase: method()(v.string(), exportOptionsSchema),
    /** Takes in all of a file, or nothing. */
    importDatabase: method()(v.string())
});

/** The code of the error when an instrument of the file is in the application database already. */
export const KNOWN_INSTRUMENT = 'known-instrument';

/** How much of the history is copied and, of what is in an archive then, removed: from 0 to 1. Removing has begun when that is more than nothing. */
export const transferProgressEvent = defineEvent<{ path: string; done: number; removed: number }>('database-transfer/progress');

/**
 * What a database file starts as soon as it is in use: instruments that connect by themselves, each with where to, and shortcuts that run
 * programs or have keys.
 */
export const listStarting = service<{ connections: string[]; shortcuts: string[] }>()('database-transfer/list-starting', v.string());

/** From now on all of that waits for the user. */
export const letWait = service()('database-transfer/let-wait', v.string());

/** What a database file says of itself; null when it can't be read. */
export const describeFile = service<string | null>()('database-transfer/describe', v.string());
