import type { SchemaConnection, StoreMessage, WhereClause } from '../../platform/common/database/store.ts';
import { createStore } from '../../platform/common/database/store.ts';
import { type RowOf, types } from '../../platform/common/database/property-types.ts';
import { instrumentStore } from '../../instrument/common/instrument-store.ts';

/** Everything that ever happened with every instrument, one row per event. */
export const activityLogStore = createStore({
    storeName: 'activityLog',
    versions: [
        `CREATE TABLE IF NOT EXISTS versions(tableName TEXT PRIMARY KEY, version INT NOT NULL);
         CREATE TABLE IF NOT EXISTS activityLog(
             id INTEGER PRIMARY KEY NOT NULL,
             date INTEGER NOT NULL,
             sid INTEGER,
             oid INTEGER,
             type TEXT NOT NULL,
             message TEXT NOT NULL,
             data BLOB,
             deleted INTEGER NOT NULL DEFAULT 0,
             temporary INTEGER NOT NULL DEFAULT 0
         );
         INSERT INTO versions(tableName, version) VALUES ('activityLog', 1);`
    ],
    properties: {
        id: types.id,
        date: types.date,
        /** The session in which the row was written. */
        sid: types.foreign,
        /** The instrument. */
        oid: types.foreign,
        type: types.string,
        /** Plain text for requests and answers, JSON text for most other types. */
        message: types.string,
        /** Never comes with a row: see `loadData`. */
        data: types.lazy(types.any),
        /** In the trash. */
        deleted: types.boolean,
        /** Written while the instrument's history wasn't recorded; only the newest of these stay. */
        temporary: types.boolean
    },
    // Charts name the rows that they show.
    keepsIds: true,
    belongsTo: { owner: instrumentStore, rows: 'oid = ?' },
    orderBy: 'date, id',
    filterMessage: isForWatcher,
    prepareWhereClause,
    triggers: [
        `CREATE TRIGGER activityLogMessageChanged AFTER UPDATE OF message ON activityLog BEGIN
            REPLACE INTO activityLogChanges(id) VALUES (new.id);
        END`,
        `CREATE TRIGGER activityLogRowDeleted AFTER DELETE ON activityLog BEGIN
            REPLACE INTO activityLogChanges(id) VALUES (old.id);
        END`
    ],
    // Rows are read in the order of date and id: all, of one instrument, of one session or of one type. The index by type also
    // tells the instrument, so that the few rows of one are found among those of others without reading these. What is in the
    // trash has indexes of its own, so that neither has to step over the other.
    indexes: {
        activityLogByDate: '(date) WHERE deleted = 0',
        activityLogByInstrument: '(oid, date) WHERE deleted = 0',
        activityLogBySession: '(sid, date) WHERE sid IS NOT NULL',
        activityLogByTypeAndDate: '(type, date, oid) WHERE deleted = 0',
        activityLogTrash: '(date) WHERE deleted = 1',
        activityLogTemporary: '(date) WHERE temporary = 1'
    },
    onInit: listChanges
});

export type ActivityLogRow = RowOf<typeof activityLogStore.declaration.properties>;

/** What a watcher of the log may ask for; nothing means all rows. */
export interface ActivityLogFilter {
    oid?: string;
    /** None stands for all instruments. */
    oids?: string[];
    types?: string[];
}

/** A change whose instrument isn't known reaches everybody, and so does one that doesn't say the type of its row. */
function isForWatcher({ object }: StoreMessage, { oid, oids, types }: ActivityLogFilter): boolean {
    if (Array.isArray(object)) return true;
    if (types?.length && typeof object.type === 'string' && !types.includes(object.type)) return false;
    if (object.oid === undefined) return true;
    if (oid !== undefined) return object.oid === oid;
    return !oids?.length || oids.includes(object.oid);
}

export function prepareWhereClause({ oid, oids, types = [] }: ActivityLogFilter): WhereClause | undefined {
    const conditions: string[] = [];
    const params: unknown[] = [];
    if (oid !== undefined) {
        conditions.push('oid = ?');
        params.push(Number(oid));
    } else if (oids?.length) {
        conditions.push(`oid IN (${oids.map(() => '?')})`);
        params.push(...oids.map(Number));
    }
    if (types.length) {
        conditions.push(`(${types.map(() => 'type = ?').join(' OR ')})`);
        params.push(...types);
    }
    return conditions.length ? { whereClause: conditions.join(' AND '), params } : undefined;
}

/** For the full-text index, which follows later, the rows are listed whose message isn't what it was. */
function listChanges(connection: SchemaConnection): void {
    connection.exec(`
        DROP INDEX IF EXISTS activityLogByType;
        CREATE TABLE IF NOT EXISTS activityLogChanges(number INTEGER PRIMARY KEY AUTOINCREMENT, id INTEGER NOT NULL UNIQUE);`);
}
