/*
 * Declares the database table in which lists are kept, with the types of its columns and the rules
 * for picking rows by instrument. The same optional `oid` narrows both the query and the messages
 * about changes, so a view of one instrument's lists loads and follows the same rows. Names are
 * declared unique within an instrument, not across the table.
 */
import { instrumentStore } from '../../instrument/common/instrument-store.ts';
import { type PropertyType, type RowOf, types } from '../../platform/common/database/property-types.ts';
import { createStore, type StoreMessage } from '../../platform/common/database/store.ts';
import type { ListType } from './list-data.ts';

/** The lists that the user keeps for his instruments. */
export const listsStore = createStore({
    storeName: 'instrument/lists',
    versions: [
        `CREATE TABLE IF NOT EXISTS versions(tableName TEXT PRIMARY KEY, version INT NOT NULL);
         CREATE TABLE "instrument/lists"(
             id INTEGER PRIMARY KEY NOT NULL,
             oid INTEGER NOT NULL,
             name TEXT NOT NULL,
             description TEXT,
             modifiedAt INTEGER,
             type TEXT NOT NULL,
             data TEXT NOT NULL,
             deleted INTEGER NOT NULL DEFAULT 0
         );
         CREATE INDEX instrumentListsByInstrument ON "instrument/lists"(oid);
         INSERT INTO versions(tableName, version) VALUES ('instrument/lists', 1);`
    ],
    properties: {
        id: types.id,
        /** The instrument. */
        oid: types.foreign,
        name: types.name,
        description: types.string as PropertyType<string | null>,
        modifiedAt: types.date,
        type: types.string as PropertyType<ListType>,
        data: types.object as PropertyType<Record<string, unknown>>,
        deleted: types.boolean
    },
    uniqueNamesWithin: 'oid',
    belongsTo: { owner: instrumentStore, rows: 'oid = ?' },
    // A message that doesn't tell its instrument passes every filter, since it may concern any of
    // them. With a filter of "3", messages for "3" or without `oid` pass, and one for "4" doesn't.
    filterMessage: ({ object }: StoreMessage, { oid }: { oid?: string }) => oid === undefined || object.oid === undefined || object.oid === oid,
    // The program has ids as strings, while the column holds integers, hence the conversion.
    // Without an `oid` there is no condition and the rows of all instruments are meant.
    prepareWhereClause: ({ oid }: { oid?: string }) => (oid === undefined ? undefined : { whereClause: 'oid = ?', params: [Number(oid)] })
});

/** The name of the copy that is kept of a list while its changes aren't saved. */
export const unsavedCopyOf = (id: string): string => `list/${id}`;

/**
 * Derived from the properties above, so a property changed there changes the type of the rows with
 * it.
 */
export type ListRow = RowOf<typeof listsStore.declaration.properties>;
