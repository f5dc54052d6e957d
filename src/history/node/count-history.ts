/*
 * Counts the rows that meet the history conditions, by day of a time zone or by type. Both counts
 * build on the clause from `toWhereClause`. For days, one prepared query finds the next date with
 * a row, and a counter then takes the whole day around it.
 */
import type Database from 'better-sqlite3';
import type { HistoryConditions } from '../common/history-conditions.ts';
import { toWhereClause } from './conditions-sql.ts';
import { historyStore } from './read-history.ts';
import { daysIn } from './zoned-days.ts';

/** Counts day by day, so that each count is a walk along an index; days without rows are jumped over. */
export function countDays(connection: Database.Database, conditions: HistoryConditions, timeZone: string): [midnight: number, count: number][] {
    const { storeName } = historyStore(conditions.storeName);
    const deleted = `deleted = ${conditions.deleted ? 1 : 0}`;
    const nextDate = connection.prepare(`SELECT min(date) FROM "${storeName}" WHERE ${deleted} AND date >= ?`).pluck();
    const countDay = dayCounter(connection, storeName, conditions);
    const boundsOf = daysIn(timeZone);
    const days: [number, number][] = [];
    // Starts at the earliest time a `Date` can hold. Without further rows `min` gives null, which
    // ends the loop.
    for (let date = nextDate.get(-8.64e15); typeof date === 'number'; ) {
        const [midnight, next] = boundsOf(date);
        const count = countDay(midnight, next);
        // `nextDate` heeds only `deleted`, so a day it finds may have no row that meets the other
        // conditions.
        if (count) days.push([midnight, count]);
        date = nextDate.get(next);
    }
    return days;
}

function dayCounter(connection: Database.Database, storeName: string, conditions: HistoryConditions): (from: number, to: number) => number {
    const prepare = ({ whereClause, params }: ReturnType<typeof toWhereClause>) => {
        const sql = `SELECT count(*) FROM "${storeName}" WHERE ${whereClause} AND date >= ? AND date < ?`;
        const statement = connection.prepare(sql).pluck();
        // The clause's placeholders come before those of the dates, so its values must too.
        return (from: number, to: number) => statement.get(...params, from, to) as number;
    };
    const { oids, sid, types, forChart, deleted } = conditions;
    if (oids.length || sid !== null || types || forChart || deleted) return prepare(toWhereClause(conditions));
    // An index alone tells how many rows a day has, and another one how many of them have no owner.
    const all = prepare({ whereClause: 'deleted = 0', params: [] });
    const ownerless = prepare({ whereClause: 'deleted = 0 AND oid IS NULL', params: [] });
    // Equals the general clause, which without `oids` demands an owner: 10 rows, 3 of them
    // ownerless, give 7.
    return (from, to) => all(from, to) - ownerless(from, to);
}

export function countTypes(connection: Database.Database, conditions: HistoryConditions): [type: string, count: number][] {
    const { storeName } = historyStore(conditions.storeName);
    const { whereClause, params } = toWhereClause(conditions);
    const sql = `SELECT type, count(*) FROM "${storeName}" WHERE ${whereClause} GROUP BY type`;
    // `raw` answers arrays in the order of the selected columns, which the tuple type relies on.
    return connection.prepare(sql).raw().all(...params) as [string, number][];
}
