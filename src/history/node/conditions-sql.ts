import type Database from 'better-sqlite3';
import type { WhereClause } from '../../platform/common/database/store.ts';
import { CHART_MIME_TYPES, type HistoryConditions, PLAIN_TEXT_TYPES } from '../common/history-conditions.ts';

/** A "+" before a column keeps SQLite from looking for an index of it: each search has one index that serves it best. */
type Term = [sql: string, ...params: unknown[]];

/** The conditions as one clause, for counts and searches. */
export function toWhereClause(conditions: HistoryConditions): WhereClause {
    return join([...commonTerms(conditions), typeTerm(conditions)]);
}

/**
 * The conditions as several clauses, each of which finds the next rows by one index. Merged, their rows are those that
 * meet the conditions: so the few notes among a million rows are found as fast as the newest row.
 */
export function toBranches(connection: Database.Database, conditions: HistoryConditions): WhereClause[] {
    const { storeName, oids, sid, deleted, types, mediaNoteTypes, forChart } = conditions;
    if (deleted || sid !== null) return [toWhereClause(conditions)];
    if (types || forChart) {
        const chosen = types ?? listTypes(connection, storeName);
        const common = commonTerms({ ...conditions, oids }, '+');
        const ofType = (type: string, ...terms: Term[]) => join([...common, ['type = ?', type], ...terms]);
        const withNotes = types ? mediaNoteTypes.filter(type => !types.includes(type)) : [];
        const candidates = forChart ? chosen.filter(type => !PLAIN_TEXT_TYPES.includes(type)) : chosen;
        return [...candidates.map(type => ofType(type)), ...withNotes.map(type => ofType(type, HAS_MEDIA_NOTE))];
    }
    if (oids.length < 2) return [toWhereClause(conditions)];
    return oids.map(oid => toWhereClause({ ...conditions, oids: [oid] }));
}

function commonTerms({ oids, sid, deleted, forChart }: HistoryConditions, plus = ''): Term[] {
    const terms: Term[] = [];
    if (sid !== null) {
        terms.push(['sid = ?', sid], [`+deleted = ${deleted ? 1 : 0}`]);
        plus = '+';
    } else terms.push([`deleted = ${deleted ? 1 : 0}`]);
    if (deleted) plus = '+';
    // As numbers: behind a "+" SQLite finds no number equal to a text.
    const owners = oids.map(BigInt);
    if (owners.length === 1) terms.push([`${plus}oid = ?`, owners[0]]);
    else if (owners.length) terms.push([`+oid IN (${placeholders(owners)})`, ...owners]);
    else terms.push(['+oid IS NOT NULL']);
    if (forChart) terms.push(CAN_BECOME_CHART);
    return terms;
}

function typeTerm({ types, mediaNoteTypes }: HistoryConditions): Term {
    if (!types) return ['1'];
    const ofTypes = `+type IN (${placeholders(types)})`;
    if (!mediaNoteTypes.length) return [ofTypes, ...types];
    return [`(${ofTypes} OR (+type IN (${placeholders(mediaNoteTypes)}) AND ${HAS_MEDIA_NOTE[0]}))`, ...types, ...mediaNoteTypes];
}

/** JSON functions fail for text that isn't JSON, so it is tested first, which only CASE promises. */
const field = (path: string) => `CASE WHEN json_valid(message) THEN json_extract(message, '$.${path}') END`;

const HAS_MEDIA_NOTE: Term = [`${field('mediaNote')} IS NOT NULL`];

const CAN_BECOME_CHART: Term = [
    `(+type NOT IN (${placeholders(PLAIN_TEXT_TYPES)}) AND ${field('state')} = 'success' AND ${field('dataLength')} > 0
        AND ${field('fileType.mime')} IN (${placeholders(CHART_MIME_TYPES)}))`,
    ...PLAIN_TEXT_TYPES,
    ...CHART_MIME_TYPES
];

function join(terms: Term[]): WhereClause {
    return { whereClause: terms.map(([sql]) => sql).join(' AND '), params: terms.flatMap(([, ...params]) => params) };
}

function placeholders(values: unknown[]): string {
    return values.map(() => '?').join();
}

/** Every type that there is, each found by a jump over the rows of the one before. */
function listTypes(connection: Database.Database, storeName: string): string[] {
    const next = (after: string) => `SELECT min(type) FROM "${storeName}" WHERE deleted = 0 ${after}`;
    const sql = `WITH RECURSIVE types(type) AS (${next('')} UNION ALL SELECT (${next('AND type > types.type')}) FROM types WHERE type IS NOT NULL)
        SELECT type FROM types WHERE type IS NOT NULL`;
    return connection.prepare(sql).pluck().all() as string[];
}
