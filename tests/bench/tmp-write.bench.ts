/*
 * Times the same 10,000 log records written in four ways: directly through better-sqlite3, and
 * through the application's database unwatched, with undoable off, and with a watcher on the
 * table. Each way has a database of its own, and all take turns in every round. The folder
 * /tmp/dbwork must exist beforehand.
 */
import { rmSync } from 'node:fs';
import Database from 'better-sqlite3';
import { ApplicationDatabase } from '../../src/platform/node/database/application-database.ts';
import { CREATE_LOG, logStore } from './log-store.ts';
const records = Array.from({ length: 10000 }, (_, i) => ({ date: new Date(1.7e12 + i), oid: '12', type: 'instrument/answer', message: `+3.300${i}E+00` }));
for (const f of ['a','b']) rmSync(`/tmp/dbwork/w${f}.db`, { force: true });
const dbs = Object.fromEntries(['unwatched','unrecorded','watched'].map(k => { rmSync(`/tmp/dbwork/w${k}.db`, { force: true }); return [k, new ApplicationDatabase(`/tmp/dbwork/w${k}.db`, { stores: [logStore] })]; }));
const alone = new Database('/tmp/dbwork/wb.db'); alone.pragma('journal_mode = WAL'); alone.pragma('synchronous = FULL'); alone.exec(CREATE_LOG);
const insert = alone.prepare('INSERT INTO log(date, sid, oid, type, message, data, deleted, temporary) VALUES (?, ?, ?, ?, ?, ?, ?, ?)');
/**
 * All rows share one transaction, as they do in fill, so both commit once per round.
 */
const all = alone.transaction(() => { for (const { date, oid, type, message } of records) insert.run(date.getTime(), null, oid, type, message, null, 0, 0); });
const t: Record<string, number[]> = { bare: [], unwatched: [], unrecorded: [], watched: [] };
const m = (k: string, f: () => void) => { const s = performance.now(); f(); t[k]!.push(performance.now() - s); };
const fill = (k: string, o?: any) => dbs[k]!.transaction('Fill', w => w.createAll(logStore, records, o));
for (let i = 0; i < 15; i++) {
    m('bare', all);
    m('unwatched', () => fill('unwatched'));
    m('unrecorded', () => fill('unrecorded', { undoable: false }));
    // Watching begins and ends outside the measured call, so only its effect on the writing
    // counts.
    const id = dbs.watched!.notifications.watch('log', { skipInitialQuery: true }, () => {});
    m('watched', () => fill('watched'));
    dbs.watched!.notifications.unwatch(id);
    await new Promise(r => setTimeout(r, 20));
}
// sort works in place, so the first number is the median of 15 and the second, read afterwards, is
// the second fastest round.
for (const k in t) console.log(k, t[k]!.sort((a, b) => a - b)[7]!.toFixed(1), t[k]![1]!.toFixed(1));
