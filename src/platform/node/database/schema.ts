import type Database from 'better-sqlite3';
import type { Store } from '../../common/database/store.ts';
import { listTriggers, removeTriggers } from './foreign-files.ts';
import { HIGHEST_IDS, keepHighestId } from './kept-ids.ts';

/** To make the indexes of more rows takes long enough to be seen. */
const MANY_ROWS = 100_000;

/**
 * Gives a database file every table of the stores and brings older tables up to date, in one transaction: if a step
 * fails, the file stays as it was. Indexes of tables with many rows are left out: the start makes them where the user
 * sees it. Answers the version of each table.
 */
export function upgradeTables(connection: Database.Database, stores: Store[], { isNewFile = false } = {}): Map<string, number> {
    const upgrade = connection.transaction(() => {
        const triggers = stores.flatMap(store => [...(store.declaration.triggers ?? []), ...(store.declaration.keepsIds ? [keepHighestId(store)] : [])]);
        removeTriggers(connection, ({ sql }) => !triggers.includes(sql));
        connection.exec(HIGHEST_IDS);
        const versions = new Map<string, number>();
        for (const store of stores) {
            versions.set(store.storeName, upgradeTable(connection, store));
            if (!isNewFile) store.declaration.onInit?.(connection);
        }
        if (!isNewFile) for (const index of findMissingIndexes(connection, stores).filter(({ table }) => !hasManyRows(connection, table))) makeIndex(connection, index);
        const present = listTriggers(connection).map(({ sql }) => sql);
        if (!isNewFile) for (const trigger of triggers) if (!present.includes(trigger)) connection.exec(trigger);
        return versions;
    });
    return upgrade.exclusive();
}

export interface MissingIndex {
    name: string;
    table: string;
    /** The columns and the condition. */
    content: string;
}

export function findMissingIndexes(connection: Database.Database, stores: readonly Store[]): MissingIndex[] {
    const present = connection.prepare("SELECT lower(name) FROM sqlite_schema WHERE type = 'index'").pluck().all();
    return stores
        .flatMap(({ storeName: table, declaration }) => Object.entries(declaration.indexes ?? {}).map(([name, content]) => ({ name, table, content })))
        .filter(({ name }) => !present.includes(name.toLowerCase()));
}

export function makeIndex(connection: Database.Database, { name, table, content }: MissingIndex): void {
    connection.exec(`CREATE INDEX IF NOT EXISTS ${name} ON "${table}"${content}`);
}

const hasManyRows = (connection: Database.Database, table: string): boolean =>
    (connection.prepare(`SELECT max(id) FROM "${table}"`).pluck().get() as number) > MANY_ROWS;

/** Whether a file has every table of the stores as it is today. */
export const areTablesCurrent = (connection: Database.Database, stores: Store[]): boolean =>
    stores.every(({ storeName, declaration }) => recordedVersion(connection, storeName, declaration.versionTables) >= declaration.versions.length);

/** Whether any version of the application has given a file one of these tables. */
export const hasTables = (connection: Database.Database, stores: Store[]): boolean =>
    stores.some(({ storeName, declaration }) => recordedVersion(connection, storeName, declaration.versionTables) > 0);

function upgradeTable(connection: Database.Database, { storeName, declaration }: Store): number {
    const steps = declaration.versions;
    const version = recordedVersion(connection, storeName, declaration.versionTables);
    for (let i = version; i < steps.length; i++) {
        const step = steps[i]!;
        try {
            if (typeof step === 'string') connection.exec(step);
            else step(connection);
        } catch (error) {
            throw new Error(`The table "${storeName}" could not be brought to version ${i + 1}: ${(error as Error).message}`, { cause: error });
        }
    }
    return Math.max(version, steps.length);
}

/** Tables that are not there yet count as no answer. */
function recordedVersion(connection: Database.Database, storeName: string, versionTables: string[] = []): number {
    const read = (sql: string, ...values: unknown[]) => {
        try {
            return connection.prepare(sql).pluck().get(...values);
        } catch {
            return undefined;
        }
    };
    let version = read('SELECT version FROM versions WHERE tableName = ?', storeName);
    for (const table of versionTables) version ??= read(`SELECT version FROM "${table}" LIMIT 1`);
    return Number(version ?? 0);
}

/** Writes the description that a database file carries with it. */
export function storeDescription(connection: Database.Database, description: string): void {
    connection.exec('CREATE TABLE IF NOT EXISTS settings(description TEXT)');
    const { changes } = connection.prepare('UPDATE settings SET description = ?').run(description);
    if (changes === 0) connection.prepare('INSERT INTO settings(description) VALUES (?)').run(description);
}

/** "" for a file without one. */
export function readDescription(connection: Database.Database): string {
    try {
        return String(connection.prepare('SELECT description FROM settings LIMIT 1').pluck().get() ?? '');
    } catch {
        return '';
    }
}
