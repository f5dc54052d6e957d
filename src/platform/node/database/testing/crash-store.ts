/*
 * Defines what the writing process and the checks after its death share: a small table of texts,
 * and the shape of the settings file.
 */
import { types } from '../../../common/database/property-types.ts';
import { Store } from '../../../common/database/store.ts';

export const crashStore = new Store({
    storeName: 'crash',
    versions: [
        `CREATE TABLE versions(tableName TEXT PRIMARY KEY, version INT NOT NULL);
         CREATE TABLE crash(id INTEGER PRIMARY KEY, text TEXT, deleted INT);
         INSERT INTO versions VALUES ('crash', 1);`
    ],
    properties: { id: types.id, text: types.string, deleted: types.boolean }
});

/** Large enough that writing it takes a while. */
export const SETTINGS_FILLING = 'x'.repeat(300_000);

/**
 * `end` repeats `revision` behind the long filling, so both must agree in a whole file.
 */
export interface SettingsContent {
    revision: number;
    filling: string;
    end: number;
}
