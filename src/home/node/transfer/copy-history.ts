import type Database from 'better-sqlite3';

/** Rows that are copied in one step. */
const STEP = 100;

/** Copies all rows of the history that a query lists by their ids, the oldest first, and tells after each step how many are done, from 0 to 1. */
export function copyInSteps(ids: readonly number[], copy: Database.Statement<[number, number]>, onProgress: (done: number) => void): void {
    for (let start = 0; start < ids.length; start += STEP) {
        const end = Math.min(start + STEP, ids.length);
        copy.run(ids[start]!, ids[end - 1]!);
        onProgress(end / ids.length);
    }
}

/** The columns of a table, as they are written in SQL. */
export const columnsOf = (database: Database.Database, schema: string, table: string): string[] =>
    (database.pragma(`${schema}.table_info("${table}")`) as { name: string }[]).map(({ name }) => `"${name}"`);
