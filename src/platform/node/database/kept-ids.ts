import type Database from 'better-sqlite3';
import type { ColumnValues } from '../../common/database/row-format.ts';
import { allStores, type Store } from '../../common/database/store.ts';

/** Holds the highest id that each table with `keepsIds` has given, for when that row is gone. */
export const HIGHEST_IDS = 'CREATE TABLE IF NOT EXISTS highestIds(tableName TEXT PRIMARY KEY, id INTEGER NOT NULL)';

/** Only the last row can take the highest id with it. */
export const keepHighestId = ({ storeName }: Store): string =>
    `CREATE TRIGGER "${storeName}/highestId" AFTER DELETE ON "${storeName}" WHEN NOT EXISTS (SELECT 1 FROM "${storeName}" WHERE id > old.id) BEGIN
        INSERT INTO highestIds(tableName, id) VALUES ('${storeName}', old.id) ON CONFLICT(tableName) DO UPDATE SET id = max(id, excluded.id);
    END`;

/**
 * SQL for the highest id that a table has given. In older files rows may have lost their owner; nobody else must get them with its id.
 */
export function highestIdOf(store: Store): string {
    const { storeName } = store;
    const owned = allStores.filter(({ declaration, format }) => declaration.belongsTo?.owner === store && format.has('oid'));
    const sources = [
        `SELECT max(id) FROM "${storeName}"`,
        ...(store.declaration.keepsIds ? [`SELECT id FROM highestIds WHERE tableName = '${storeName}'`] : []),
        ...owned.map(({ storeName: name }) => `SELECT CAST(max(oid) AS INTEGER) FROM "${name}" WHERE deleted = 0`)
    ];
    return `SELECT max(0, ${sources.map(source => `coalesce((${source}), 0)`).join()})`;
}

/**
 * Numbers the rows of a table so that no id comes twice, not even that of a row that is gone: whoever still has it must not find another
 * row there.
 */
export class KeptIds {
    #highest: Database.Statement<[], bigint>;
    #last = 0n;

    constructor(connection: Database.Database, store: Store) {
        this.#highest = connection.prepare<[], bigint>(highestIdOf(store)).safeIntegers().pluck();
    }

    /** An id for a row that is inserted later. */
    reserve(): string {
        const columns: ColumnValues = [null];
        this.giveTo([columns]);
        return columns[0]!;
    }

    giveTo(rows: ColumnValues[]): void {
        // Others may have written rows too.
        const highest = this.#highest.get()!;
        if (highest > this.#last) this.#last = highest;
        for (const columns of rows) columns[0] ??= String(++this.#last);
    }
}
