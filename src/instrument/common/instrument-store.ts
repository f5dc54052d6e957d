import { createStore, LEAVING, type SchemaConnection } from '../../platform/common/database/store.ts';
import { type PropertyType, types } from '../../platform/common/database/property-types.ts';
import type { ConnectionParameters } from './connection-parameters.ts';
import type { CommandLineEnding, CommandsProtocol } from './instrument-record.ts';
import type { UploadInstructions } from './upload-instructions.ts';

/** The instruments that the user has added. */
export const instrumentStore = createStore({
    storeName: 'instrument',
    versions: [
        `CREATE TABLE IF NOT EXISTS versions(tableName TEXT PRIMARY KEY, version INT NOT NULL);
         CREATE TABLE instrument(
             id INTEGER PRIMARY KEY NOT NULL,
             uuid TEXT,
             instrumentExtensionId TEXT,
             label TEXT,
             idn TEXT,
             lastConnection TEXT,
             autoConnect INTEGER NOT NULL DEFAULT 0,
             lastFileUploadInstructions TEXT,
             selectedShortcutGroups TEXT,
             recordHistory INTEGER NOT NULL DEFAULT 1,
             custom TEXT,
             commandsProtocol TEXT,
             commandLineEnding TEXT,
             deleted INTEGER NOT NULL DEFAULT 0
         );
         INSERT INTO versions(tableName, version) VALUES ('instrument', 1);`
    ],
    properties: {
        id: types.id,
        /** The same in every database file that knows the instrument. What is kept about it elsewhere names it so. */
        uuid: types.string,
        instrumentExtensionId: types.string,
        label: types.name as PropertyType<string | null>,
        idn: types.name as PropertyType<string | null>,
        lastConnection: types.object as PropertyType<ConnectionParameters | undefined>,
        autoConnect: types.boolean,
        lastFileUploadInstructions: types.object as PropertyType<UploadInstructions | undefined>,
        selectedShortcutGroups: types.object as PropertyType<string[] | undefined>,
        recordHistory: types.boolean,
        custom: types.object as PropertyType<Record<string, unknown> | undefined>,
        commandsProtocol: types.string as PropertyType<CommandsProtocol | null>,
        commandLineEnding: types.string as PropertyType<CommandLineEnding | null>,
        deleted: types.boolean
    },
    keepsIds: true,
    onInit: connection => {
        dropOldList(connection);
        giveUuids(connection);
    }
});

/** As in older files instruments may lack theirs, or have that of a copy. What is kept about them is called by it: one that is endless is none. */
export function giveUuids(connection: Pick<SchemaConnection, 'exec'>): void {
    const letters = (bytes: number, from = 1) => `substr(hex(randomblob(${bytes})), ${from})`;
    const first = `min(iif(deleted <> ${LEAVING}, id, NULL)) OVER (PARTITION BY uuid)`;
    connection.exec(`
        UPDATE main.instrument SET uuid = lower(${letters(4)} || '-' || ${letters(2)} || '-4' || ${letters(2, 2)} || '-a' || ${letters(2, 2)} || '-' || ${letters(6)})
        WHERE coalesce(length(uuid), 0) NOT BETWEEN 1 AND 100 OR id IN (SELECT id FROM (SELECT id, ${first} AS first FROM main.instrument) WHERE first < id)`);
}

/** Old databases list what is on the bench in a table of its own. An instrument that isn't in that list was removed. */
function dropOldList(connection: SchemaConnection): void {
    const list = connection.prepare(`SELECT sql FROM sqlite_master WHERE type = 'table' AND name = 'workbench/objects'`).get();
    if (!list || !/\boid\b/.test(list.sql)) return;
    connection.exec(`
        DELETE FROM instrument WHERE NOT EXISTS (SELECT 1 FROM "workbench/objects" WHERE oid = instrument.id);
        DROP TABLE "workbench/objects";`);
}
