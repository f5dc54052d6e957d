/*
 * Fills a new database file with a chosen part of the application database, which is attached as
 * `application`. The mode first decides which history rows are noted in the temporary table
 * `chosen`. Instruments and sessions then come from the options or from those rows, and the
 * shortcuts and lists of the instruments follow. The history itself is copied last, in steps that
 * report progress. An archive returns the date limit it used, the other modes null.
 */
import type Database from 'better-sqlite3';
import { storeDescription } from '../../../platform/node/database/schema.ts';
import { SHORTCUTS_GROUP_NAME_FOR_INSTRUMENT_PREFIX } from '../../../shortcuts/common/shortcut.ts';
import type { ExportOptions } from '../../common/database-transfer.ts';
import { columnsOf, copyInSteps } from './copy-history.ts';

/** For an archive: all of it is older, in milliseconds since 1970. */
export type StartOfRest = number | null;

/**
 * Copies what the options choose into a file with empty tables, to which the application database is attached. Rows keep
 * their ids, so that all that names others by them stays true.
 */
export function copyToFile(file: Database.Database, options: ExportOptions, onProgress: (done: number) => void): StartOfRest {
    const { mode, selectedInstruments, selectedSessions, selectedShortcuts } = options;
    const before = mode === 'archive' ? startOfArchive(file, options) : null;
    const chooseHistory = {
        instruments: () => choose(file, 'oid', selectedInstruments),
        sessions: () => choose(file, 'sid', selectedSessions),
        // An age beyond the calendar arrives as -Infinity; no date is smaller, so nothing is
        // chosen.
        archive: () => file.prepare('INSERT INTO chosen SELECT id FROM application.activityLog WHERE deleted = 0 AND date < ?').run(before),
        shortcuts: () => {}
    };
    const ids = file.transaction(() => {
        file.exec('CREATE TEMP TABLE chosen(id INTEGER PRIMARY KEY)');
        chooseHistory[mode]();
        const named = (column: string) => `SELECT ${column} FROM application.activityLog WHERE id IN chosen`;
        // Instruments go first: the queries for shortcuts and lists below read main.instrument,
        // which is filled here.
        if (mode === 'instruments') copyRows(file, 'instrument', selectedInstruments);
        else copyRows(file, 'instrument', named('oid'));
        if (mode === 'sessions') copyRows(file, 'history/sessions', selectedSessions);
        else copyRows(file, 'history/sessions', named('sid'));
        const own = `SELECT id FROM application."shortcuts/shortcuts" WHERE groupName IN (SELECT '${SHORTCUTS_GROUP_NAME_FOR_INSTRUMENT_PREFIX}' || id FROM main.instrument)`;
        copyRows(file, 'shortcuts/shortcuts', mode === 'shortcuts' ? selectedShortcuts : own);
        copyRows(file, 'instrument/lists', 'SELECT id FROM application."instrument/lists" WHERE oid IN (SELECT id FROM main.instrument)');
        return file.prepare('SELECT id FROM chosen ORDER BY id').pluck().all() as number[];
    })();
    const columns = columnsOf(file, 'main', 'activityLog').join();
    // The ids of a step can have gaps. With 10 and 12 chosen the range covers 11 as well, so
    // `chosen` has to be asked again.
    const chosen = 'SELECT id FROM chosen WHERE id BETWEEN ? AND ?';
    const copy = `INSERT INTO main.activityLog(${columns}) SELECT ${columns} FROM application.activityLog WHERE id IN (${chosen})`;
    copyInSteps(ids, file.prepare(copy), onProgress);
    storeDescription(file, options.description);
    return before;
}

/** Days begin at midnight UTC. An age beyond the calendar leaves nothing. */
function startOfArchive(file: Database.Database, { historyOdlerThenYears, historyOdlerThenMonths, historyOdlerThenDays }: ExportOptions): number {
    // With 0 years, 0 months and 9 days this gives midnight UTC nine days ago.
    const steps = [`-${historyOdlerThenYears} years`, `-${historyOdlerThenMonths} months`, `-${historyOdlerThenDays} days`];
    const seconds = file.prepare("SELECT strftime('%s', 'now', 'start of day', ?, ?, ?)").pluck().get(...steps) as string | null;
    return seconds === null ? -Infinity : Number(seconds) * 1000;
}

function choose(file: Database.Database, column: 'oid' | 'sid', owners: string[]): void {
    // An owner with history may be listed once only: the second time its rows would break the
    // primary key of `chosen`, and the transaction would fail.
    const add = file.prepare(`INSERT INTO chosen SELECT id FROM application.activityLog WHERE deleted = 0 AND ${column} = ?`);
    // BigInt binds the digits as a 64-bit integer, exact above 2^53, too.
    for (const owner of owners) add.run(BigInt(owner));
}

/** `rows`: ids, or a query of them. */
function copyRows(file: Database.Database, table: string, rows: string[] | string): void {
    const columns = columnsOf(file, 'main', table).join();
    const copy = `INSERT OR IGNORE INTO main."${table}"(${columns}) SELECT ${columns} FROM application."${table}" WHERE id`;
    if (typeof rows === 'string') return void file.prepare(`${copy} IN (${rows})`).run();
    const copyOne = file.prepare(`${copy} = ?`);
    for (const id of rows) copyOne.run(BigInt(id));
}
