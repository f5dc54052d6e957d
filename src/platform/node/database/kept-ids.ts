import type Database from 'better-sqlite3';
import type { ColumnValues } from '../../common/database/row-format.ts';

/**
 * Numbers the rows of a table so that no id comes twice while the application runs, not even that of a row that is gone:
 * whoever still has it must not find another row there.
 */
export class KeptIds {
    #highest: Database.Statement<[], bigint>;
    #last: bigint;

    constructor(connection: Database.Database, storeName: string) {
        this.#highest = connection.prepare<[], bigint>(`SELECT coalesce(max(id), 0) FROM "${storeName}"`).safeIntegers().pluck();
        this.#last = this.#highest.get()!;
    }

    /** An id for a row that is inserted later. */
    reserve(): string {
        const columns: ColumnValues = [null];
        this.giveTo([columns]);
        return columns[0]!;
    }

    giveTo(rows: ColumnValues[]): void {
        // Other programs may have written rows too.
        const highest = this.#highest.get()!;
        if (highest > this.#last) this.#last = highest;
        for (const columns of rows) columns[0] ??= String(++this.#last);
    }
}
