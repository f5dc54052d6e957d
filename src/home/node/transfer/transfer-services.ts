import { createHash } from 'node:crypto';
import type Database from 'better-sqlite3';
import * as v from 'valibot';
import { temporaryBeside } from '../../../base/node/safe-write.ts';
import { activityLogStore } from '../../../history/common/activity-log-store.ts';
import { historySessionsStore } from '../../../history/common/history-sessions-store.ts';
import { listsStore } from '../../../instrument-lists/common/lists-store.ts';
import { areConnectionParameters, getConnectionParametersInfo } from '../../../instrument/common/connection-parameters.ts';
import { instrumentStore } from '../../../instrument/common/instrument-store.ts';
import { types } from '../../../platform/common/database/property-types.ts';
import { service } from '../../../platform/common/database/service.ts';
import { allStores } from '../../../platform/common/database/store.ts';
import { describeDatabaseError, isDamage } from '../../../platform/node/database/database-errors.ts';
import { checkTables } from '../../../platform/node/database/foreign-files.ts';
import { areTablesCurrent, hasTables, upgradeTables } from '../../../platform/node/database/schema.ts';
import { withDatabaseFile } from '../../../platform/node/database/with-database-file.ts';
import { sharedProgressSchema, showIn } from '../../../platform/node/workers/shared-progress.ts';
import { implement, type WorkerService } from '../../../platform/node/workers/worker-services.ts';
import { groupsStore } from '../../../shortcuts/common/groups-store.ts';
import { needsAgreement } from '../../../shortcuts/common/shortcut.ts';
import { shortcutsStore } from '../../../shortcuts/common/shortcuts-store.ts';
import { describeFile, exportOptionsSchema, letWait, listStarting } from '../../common/database-transfer.ts';
import { findNeeded, type Removal, removeSameRows } from './compare-with-archive.ts';
import { copyToFile, type StartOfRest } from './copy-to-file.ts';
import { takeInFile, type TakenIn } from './take-in-file.ts';
import { letAllWait, nameFile } from './what-starts.ts';

const transferSchema = { path: v.string(), progress: sharedProgressSchema };

/** Copies what the options choose into a file that has every table, but nothing in them. Errors call it by its name to be. */
export const exportToFile = service<StartOfRest>()(
    'database-transfer/export',
    v.object({ ...transferSchema, name: v.string(), options: exportOptionsSchema })
);

/** The ids of the history in a file. */
export const listArchived = service<{ charts: number[]; others: number[] }>()('database-transfer/list-archived', v.string());

/** Removes rows of the history that are the same in a file, for a moment. To be called in `writeInWorker`. */
export const removeWhatIsIn = service<Removal>()('database-transfer/remove-archived', v.object({ path: v.string(), ids: v.array(v.number()) }));

/** The ids of what may not leave the history alone. */
export const listNeeded = service<number[]>()('database-transfer/list-needed', v.null());

/** The ids of the history that is older, in milliseconds since 1970, and not in the trash. */
export const listOlder = service<number[]>()('database-transfer/list-older', v.number());

/**
 * Tells where the content of a file can be taken from: an older file is copied, beside the application database, and the
 * copy brought up to date.
 */
export const prepareImport = service<string>()('database-transfer/prepare', v.string());

/** Covers what the shortcuts of a file do, and whether they wait for the user. */
export const digestShortcuts = service<string>()('database-transfer/digest-shortcuts', v.string());

/** Takes in a prepared file, in one transaction. The user knows it by its name. Shortcuts that he has exported himself don't wait. To be called in `writeInWorker`. */
export const importFile = service<TakenIn>()('database-transfer/import', v.object({ ...transferSchema, name: v.string(), areShortcutsOwn: v.boolean() }));

const CONNECTS = 'autoConnect <> 0 AND deleted = 0 AND lastConnection IS NOT NULL';

const STORES = [instrumentStore, listsStore, historySessionsStore, activityLogStore, groupsStore, shortcutsStore];

export const transferServices: WorkerService[] = [
    implement(exportToFile, ({ path, name, options, progress }, { databasePath }) =>
        withFile(path, { name }, file => {
            // If this fails, nobody gets the file.
            file.pragma('journal_mode = OFF');
            file.pragma('synchronous = OFF');
            file.prepare('ATTACH ? AS application').run(databasePath);
            return copyToFile(file, options, showIn(progress));
        })
    ),
    implement(listArchived, path =>
        withFile(path, { readonly: true }, file => {
            const list = (condition: string) => file.prepare(`SELECT id FROM activityLog WHERE ${condition} ORDER BY id`).pluck().all() as number[];
            return { charts: list("type = 'instrument/chart'"), others: list("type <> 'instrument/chart'") };
        })
    ),
    implement(removeWhatIsIn, ({ path, ids }, { writer }) => withAttached(writer, { path, name: 'archive' }, () => removeSameRows(writer, ids))),
    implement(listNeeded, (_, { database }) => findNeeded(database)),
    implement(listOlder, (before, { database }) => database.prepare('SELECT id FROM activityLog WHERE deleted = 0 AND date < ?').pluck().all(before) as number[]),
    implement(listStarting, path =>
        withFile(path, { readonly: true }, file => ({
            connections: hasTables(file, [instrumentStore]) ? listConnections(file) : [],
            shortcuts: hasTables(file, [shortcutsStore]) ? listShortcuts(file) : []
        }))
    ),
    implement(letWait, path =>
        withFile(path, {}, file => {
            upgradeTables(file, allStores);
            letAllWait(file);
        })
    ),
    implement(describeFile, path => {
        try {
            return withFile(path, { readonly: true }, file => file.prepare('SELECT description FROM settings').pluck().get() as string | null | undefined) ?? null;
        } catch {
            return null;
        }
    }),
    implement(prepareImport, (path, { databasePath }) => {
        const copy = temporaryBeside(databasePath);
        const isCurrent = withFile(path, { readonly: true }, file => {
            // Fails when it is no database.
            file.pragma('schema_version');
            if (areTablesCurrent(file, STORES)) return true;
            if (!hasTables(file, STORES)) throw new Error(`"${path}" belongs to another program; there is nothing to import`);
            file.prepare('VACUUM INTO ?').run(copy);
            return false;
        });
        if (isCurrent) return path;
        withFile(copy, {}, file => upgradeTables(file, STORES));
        return copy;
    }),
    implement(digestShortcuts, path =>
        withFile(path, { readonly: true }, file => {
            const rows = file.prepare('SELECT name, action, keybinding, requiresConfirmation, source FROM "shortcuts/shortcuts" ORDER BY 1, 2, 3, 4, 5').raw().all();
            return createHash('sha256').update(JSON.stringify(rows)).digest('hex');
        })
    ),
    implement(importFile, ({ path, name, areShortcutsOwn, progress }, { writer }) => withAttached(writer, { path, name: 'file' }, () => {
        nameFile(writer, name);
        return takeInFile(writer, areShortcutsOwn, showIn(progress));
    }))
];

function listConnections(file: Database.Database): string[] {
    const rows = file.prepare<[], [string | null, string]>(`SELECT label, lastConnection FROM instrument WHERE ${CONNECTS}`).raw().all();
    return rows.flatMap(([label, stored]) => {
        const connection: unknown = types.object.fromDB!(stored);
        return areConnectionParameters(connection) ? `${label ?? 'Instrument'} (${getConnectionParametersInfo(connection)})` : [];
    });
}

function listShortcuts(file: Database.Database): string[] {
    const rows = file.prepare<[], Record<string, string>>('SELECT * FROM "shortcuts/shortcuts" WHERE deleted = 0').all();
    const { action, keybinding } = shortcutsStore.declaration.properties;
    return rows.filter(row => row.source !== file.name && needsAgreement({ action: action.fromDB!(row.action), keybinding: keybinding.fromDB!(row.keybinding) })).map(({ name }) => name!);
}

function withAttached<Result>(writer: Database.Database, { path, name }: { path: string; name: string }, work: () => Result): Result {
    writer.prepare(`ATTACH ? AS ${name}`).run(path);
    try {
        return work();
    } catch (error) {
        throw isDamage(error) ? describeDatabaseError(path, error) : error;
    } finally {
        writer.exec(`DETACH ${name}`);
    }
}

/** Errors are about this file, not about the application database. */
const withFile: typeof withDatabaseFile = (path, options, work) =>
    withDatabaseFile(path, options, file => {
        checkTables(file, allStores.map(({ storeName }) => storeName));
        return work(file);
    });
