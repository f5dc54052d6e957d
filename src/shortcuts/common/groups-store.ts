import { types } from '../../platform/common/database/property-types.ts';
import { createStore } from '../../platform/common/database/store.ts';

/** The user's groups of shortcuts. Instruments for which none was chosen show "Default", so that is there from the start. */
export const groupsStore = createStore({
    storeName: 'shortcuts/groups',
    versions: [
        `CREATE TABLE IF NOT EXISTS versions(tableName TEXT PRIMARY KEY, version INT NOT NULL);
         CREATE TABLE "shortcuts/groups"(
             id INTEGER PRIMARY KEY NOT NULL,
             name TEXT NOT NULL,
             deleted INTEGER NOT NULL ON CONFLICT REPLACE DEFAULT 0
         );
         INSERT INTO "shortcuts/groups"(name) VALUES ('Default');
         INSERT INTO versions(tableName, version) VALUES ('shortcuts/groups', 1);`
    ],
    properties: {
        id: types.id,
        name: types.name,
        deleted: types.boolean
    },
    uniqueNamesWithin: ''
});
