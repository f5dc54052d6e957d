import { createStore } from '../../platform/common/database/store.ts';
import { type PropertyType, type RowOf, types } from '../../platform/common/database/property-types.ts';

/** Named periods of work. While one is active, every row of the activity log carries its id. */
export const historySessionsStore = createStore({
    storeName: 'history/sessions',
    versions: [
        `CREATE TABLE "history/sessions"(
             id INTEGER PRIMARY KEY NOT NULL UNIQUE,
             name TEXT NOT NULL,
             folder TEXT NOT NULL,
             isActive BOOLEAN NOT NULL,
             deleted BOOLEAN NOT NULL);
         CREATE TABLE IF NOT EXISTS versions(tableName TEXT PRIMARY KEY, version INT NOT NULL);
         INSERT INTO versions(tableName, version) VALUES ('history/sessions', 1);`,
        `ALTER TABLE "history/sessions" ADD COLUMN uuid TEXT;
         UPDATE versions SET version = 2 WHERE tableName = 'history/sessions';`
    ],
    properties: {
        id: types.id,
        /** The same in every database file that knows the session. */
        uuid: types.string as PropertyType<string | null>,
        name: types.name,
        folder: types.string,
        isActive: types.boolean,
        deleted: types.boolean
    },
    uniqueNamesWithin: ''
});

export type HistorySession = RowOf<typeof historySessionsStore.declaration.properties>;

export const SESSION_FREE_ID = 'free';

/** Stands for working without a session. It is never stored. */
export const FREE_SESSION: Readonly<HistorySession> = Object.freeze({
    id: SESSION_FREE_ID,
    uuid: 'e06929d6-b97e-4d65-bcb0-0c9f00058dd6',
    name: 'Free mode',
    folder: '',
    isActive: false,
    deleted: false
});
