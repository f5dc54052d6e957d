/*
 * Defines the table of shortcuts and how its columns become the fields of a record. Columns that
 * may hold NULL or unreadable data are turned into usable values on reading, so that one odd row
 * doesn't keep the others from loading. Names are unique within a group, and the group name also
 * ties rows to an instrument: those of instrument 5 have "__instrument__5".
 */
import * as v from 'valibot';
import { type PropertyType, types } from '../../platform/common/database/property-types.ts';
import { instrumentStore } from '../../instrument/common/instrument-store.ts';
import { createStore } from '../../platform/common/database/store.ts';
import { ACTION_TYPES, type IShortcut, SHORTCUTS_GROUP_NAME_FOR_INSTRUMENT_PREFIX } from './shortcut.ts';

/**
 * An unknown type or data that isn't text replaces the action as a whole: { type: 'other', data:
 * 'x' } is read as SCPI commands with empty code, so the "x" isn't run as something it was not
 * meant to be.
 */
const actionSchema = v.fallback(v.object({ type: v.picklist(ACTION_TYPES), data: v.string() }), { type: 'scpi-commands', data: '' });

/** The shortcuts of all instruments. */
export const shortcutsStore = createStore({
    storeName: 'shortcuts/shortcuts',
    versions: [
        `CREATE TABLE IF NOT EXISTS versions(tableName TEXT PRIMARY KEY, version INT NOT NULL);
         CREATE TABLE "shortcuts/shortcuts"(
             id INTEGER PRIMARY KEY NOT NULL,
             name TEXT NOT NULL,
             action TEXT NOT NULL,
             keybinding TEXT,
             groupName TEXT,
             showInToolbar INTEGER NOT NULL ON CONFLICT REPLACE DEFAULT 0,
             toolbarButtonPosition INTEGER,
             toolbarButtonColor TEXT,
             requiresConfirmation INTEGER NOT NULL ON CONFLICT REPLACE DEFAULT 0,
             originalId TEXT,
             deleted INTEGER NOT NULL ON CONFLICT REPLACE DEFAULT 0
         );
         INSERT INTO versions(tableName, version) VALUES ('shortcuts/shortcuts', 1);`,
        `ALTER TABLE "shortcuts/shortcuts" ADD COLUMN source TEXT;
         UPDATE versions SET version = 2 WHERE tableName = 'shortcuts/shortcuts';`
    ],
    properties: {
        id: types.id,
        name: types.name,
        action: { ...types.object, fromDB: column => v.parse(actionSchema, types.object.fromDB!(column)) } as PropertyType<IShortcut['action']>,
        keybinding: textOrEmpty(),
        groupName: textOrEmpty(),
        showInToolbar: types.boolean,
        toolbarButtonPosition: types.any as PropertyType<number | null>,
        toolbarButtonColor: types.any as PropertyType<string | null>,
        requiresConfirmation: types.boolean,
        originalId: types.any as PropertyType<string | null>,
        source: types.any as PropertyType<string | null>,
        deleted: types.boolean
    },
    uniqueNamesWithin: 'groupName',
    // A window may be editing one that goes, and remembers by its id what wasn't saved.
    keepsIds: true,
    belongsTo: { owner: instrumentStore, rows: `groupName = '${SHORTCUTS_GROUP_NAME_FOR_INSTRUMENT_PREFIX}' || ?` }
});

/**
 * For columns that allow NULL while the record's field is always a string. It is a function
 * declaration because the store above calls it before this point is reached.
 */
function textOrEmpty(): PropertyType<string> {
    return { fromDB: column => types.name.fromDB!(column ?? '') };
}
