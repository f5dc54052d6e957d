import * as v from 'valibot';

/** Which rows a history shows. The same conditions choose rows in the database and test those that come live. */
export const historyConditionsSchema = v.object({
    /** The activity log, or another table with its columns. */
    storeName: v.string(),
    /** The owners; none at all stands for every row that has one. */
    oids: v.array(v.string()),
    /** Rows of this session alone. */
    sid: v.nullable(v.string()),
    /** The trash, in place of what isn't in it. */
    deleted: v.boolean(),
    /** Rows of these types alone. */
    types: v.nullable(v.array(v.string())),
    /** Let rows with an audio or video note pass too, if they are of one of these types. */
    mediaNoteTypes: v.array(v.string()),
    /** Only files from which a chart can be made. */
    forChart: v.boolean()
});

export type HistoryConditions = v.InferOutput<typeof historyConditionsSchema>;

/** The same owners and session, with rows of all kinds. */
export const withoutFilter = (conditions: HistoryConditions): HistoryConditions => ({ ...conditions, types: null, mediaNoteTypes: [], forChart: false });

/** What a chart can be made of. */
export const CHART_MIME_TYPES = ['text/csv', 'application/qel-binary-list', 'application/qel-raw'];

/** Their messages are what was said, never a record of this application's. */
export const PLAIN_TEXT_TYPES = ['instrument/request', 'instrument/answer'];

interface TestedRow {
    oid: string | null;
    sid?: string | null;
    deleted: boolean;
    type: string;
    message: string;
}

export function meetsConditions(row: TestedRow, conditions: HistoryConditions): boolean {
    const { oids, sid, deleted, types, mediaNoteTypes, forChart } = conditions;
    if (row.deleted !== deleted || (sid !== null && row.sid !== sid)) return false;
    if (oids.length ? !oids.includes(row.oid ?? '') : row.oid === null) return false;
    const isChosen = !types || types.includes(row.type) || (mediaNoteTypes.includes(row.type) && hasMediaNote(row.message));
    return isChosen && (!forChart || canBecomeChart(row));
}

const hasMediaNote = (message: string) => (readRecord(message).mediaNote ?? null) !== null;

function canBecomeChart({ type, message }: TestedRow): boolean {
    if (PLAIN_TEXT_TYPES.includes(type)) return false;
    const { state, dataLength, fileType } = readRecord(message);
    const mime = typeof fileType === 'object' && fileType !== null ? (fileType as { mime?: unknown }).mime : undefined;
    return state === 'success' && typeof dataLength === 'number' && dataLength > 0 && CHART_MIME_TYPES.includes(mime as string);
}

/** A message as a record; one that isn't JSON has no fields. */
export function readRecord(message: string): Record<string, unknown> {
    if (!/^\s*\{/.test(message)) return {};
    try {
        return JSON.parse(message);
    } catch {
        return {};
    }
}
