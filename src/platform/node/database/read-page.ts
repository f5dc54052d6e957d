import type Database from 'better-sqlite3';
import type { RowValues } from '../../common/database/row-format.ts';
import type { Store, WhereClause } from '../../common/database/store.ts';

/** Where a page begins: the row's values of the key columns, then its id. */
export type PageKey = [...key: unknown[], id: string];

export interface PageRequest {
    /** The columns that order the rows; rows that agree in them are ordered by id. */
    key: string[];
    /** Read what comes next to this row; without it, from the end or the start of the table. */
    from?: PageKey;
    direction: 'before' | 'after';
    limit: number;
    where?: WhereClause;
    /** The row for which this answers true is the last one that is read. */
    isEnough?: (row: RowValues) => boolean;
}

/**
 * A page of a table's rows, in ascending order. However deep in the table it lies, it takes the same time, given an
 * index on the key. Turn the rows into records with `store.format.fromValues`, after they have crossed to a page.
 */
export function readPage(connection: Database.Database, store: Store, { key, from, direction, limit, where, isEnough }: PageRequest): RowValues[] {
    const isBefore = direction === 'before';
    const names = [...key.map(name => `"${name}"`), 'id'];
    const conditions: string[] = [];
    if (where) conditions.push(`(${where.whereClause})`);
    if (from) conditions.push(`(${names}) ${isBefore ? '<' : '>'} (${names.map(() => '?')})`);
    const sql = `SELECT ${store.format.selectList} FROM "${store.storeName}"
        ${conditions.length ? `WHERE ${conditions.join(' AND ')}` : ''}
        ORDER BY ${names.map(name => `${name} ${isBefore ? 'DESC' : 'ASC'}`)} LIMIT ?`;
    const rows: RowValues[] = [];
    for (const row of statement(connection, sql).iterate(...(where?.params ?? []), ...(from ?? []), limit) as IterableIterator<RowValues>) {
        rows.push(row);
        if (isEnough?.(row)) break;
    }
    return isBefore ? rows.reverse() : rows;
}

const statements = new WeakMap<Database.Database, Map<string, Database.Statement>>();

/** Compiling a statement takes longer than reading a page with it. */
function statement(connection: Database.Database, sql: string): Database.Statement {
    const known = statements.get(connection) ?? new Map<string, Database.Statement>();
    statements.set(connection, known);
    const statement = known.get(sql) ?? connection.prepare(sql).raw();
    known.set(sql, statement);
    return statement;
}
