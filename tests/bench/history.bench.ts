/*
 * Times the queries behind the history view, and the writing of traffic, on the large database.
 * `measure` goes from reading to searching to writing, and this order matters: the first read has
 * to find nothing warmed up, and the searches need a finished index. Most figures come from
 * `slowest`, so a single slow case among many is enough to exceed a limit.
 */
import { activityLogStore } from '../../src/history/common/activity-log-store.ts';
import type { HistoryConditions } from '../../src/history/common/history-conditions.ts';
import { countHistoryDays, indexHistory, readHistory, searchHistory } from '../../src/history/common/history-queries.ts';
import { ActivityLogWriter } from '../../src/history/node/activity-log-writer.ts';
import type { ApplicationDatabase } from '../../src/platform/node/database/application-database.ts';
import { DAYS, FIRST_DAY, historyDatabase, STORES } from './history-database.ts';
import { median, timeOf } from './times.ts';
import { withDatabase } from './with-database.ts';

export const name = 'History (1,000,000 rows of three years)';

/**
 * The other two conditions differ from this one in a single field each, so that instrument and
 * type are tried separately.
 */
const EVERYTHING: HistoryConditions = { storeName: 'activityLog', oids: [], sid: null, deleted: false, types: null, mediaNoteTypes: [], forChart: false };
const OF_INSTRUMENT = { ...EVERYTHING, oids: ['3'] };
const NOTES = { ...EVERYTHING, types: ['activity-log/note'] };
const BLOCK = 100;
const DAY = 86_400_000;

/** Asked as a page asks: in a worker thread, with the rows turned into records here. */
export const run = () => withDatabase(historyDatabase(), measure, { stores: STORES });

async function measure(database: ApplicationDatabase) {
    const opening = await timeOf(() => read(EVERYTHING, null));
    // Each call does a part of the index and says whether more is left, so the empty loop only
    // repeats it until it is complete.
    while (!(await indexHistory(null)).isComplete);
    // A hundred days spread over the three years: the one at 50 is day 547. Some, like day 32,
    // have no rows, so the jump has to go on to a later day.
    const days = Array.from({ length: 100 }, (_, i) => FIRST_DAY + Math.floor((i * DAYS) / 100) * DAY);
    const jumps = await slowest(days, day => [EVERYTHING, OF_INSTRUMENT, NOTES].map(conditions => () => read(conditions, day)));
    // From frequent to absent: "nowhere" is in none of the generated rows, so that search cannot
    // stop early at 20 hits. Single characters and "%", a wildcard in SQL patterns, are tried as
    // well.
    const words = ['ripple', 'board 999999', 'VOLT', 'no error', '39.98', 'nowhere', 'V', '%'];
    const hits = await slowest(words, text => [EVERYTHING, OF_INSTRUMENT].map(conditions => () => searchHistory({ conditions, text, from: null, limit: 20 })));
    return [
        { label: 'opening on the newest rows, the first time', value: opening, limit: 100, unit: 'ms' },
        { label: 'jumping to a day, the slowest of 300', value: jumps, limit: 100, unit: 'ms' },
        { label: 'first hits of a search, the slowest of 16', value: hits, limit: 100, unit: 'ms' },
        { label: 'first hits while another search goes on', value: await searchWhileSearching(), limit: 100, unit: 'ms' },
        { label: 'counting all days', value: await timeOf(() => countHistoryDays({ conditions: EVERYTHING, timeZone: 'Pacific/Auckland' })), limit: 500, unit: 'ms' },
        { label: 'writing a row of traffic', value: writeTraffic(database), limit: 200, unit: 'µs' }
    ];
}

/**
 * `toTasks` only answers functions, so nothing starts before its time is taken, and the tasks run
 * one after another without slowing each other.
 */
async function slowest<Item>(items: Item[], toTasks: (item: Item) => (() => Promise<unknown>)[]): Promise<number> {
    let longest = 0;
    for (const task of items.flatMap(toTasks)) longest = Math.max(longest, await timeOf(task));
    return longest;
}

async function read(conditions: HistoryConditions, day: number | null): Promise<void> {
    // Without a day, the block before the end is read, which holds the newest rows. With one, the
    // block after it is read, and the id 0 comes before the ids of all rows, so none at that very
    // moment is left out.
    const from = day === null ? null : { date: day, id: '0' };
    const { rows } = await readHistory({ conditions, from, before: day === null ? BLOCK : 0, after: day === null ? 0 : BLOCK });
    // Turning rows into records is part of the time. An empty answer throws, as it would otherwise
    // pass for a very fast one.
    if (!rows.map(row => activityLogStore.format.fromValues(row)).length) throw new Error('The history is empty');
}

/** A search that finds half of all rows leaves room for others. */
async function searchWhileSearching(): Promise<number> {
    let isDone = false;
    const long = (async () => {
        // Goes on from where the last part ended; after the last part `next` is null and it begins
        // again, so it is still busy however long the short searches take.
        for (let from: string | null = null; !isDone; ) from = (await searchHistory({ conditions: EVERYTHING, text: 'e', from, limit: 500 })).next;
    })();
    const longest = await slowest(['ripple', 'board 5000', 'VOLT'], text => [() => searchHistory({ conditions: EVERYTHING, text, from: null, limit: 20 })]);
    isDone = true;
    // Lets the last part end, so that it does not run into the next measurement, and passes on an
    // error if there was one.
    await long;
    return longest;
}

/** The middle of many, with the rows taken back afterwards. */
function writeTraffic(database: ApplicationDatabase): number {
    const log = new ActivityLogWriter(database);
    const ids: string[] = [];
    const times = Array.from({ length: 10_000 }, (_, i) => {
        // Each row is timed by itself, so that a few slow writes do not move the median. It is in
        // milliseconds: 0.05 becomes 50 µs.
        const start = performance.now();
        ids.push(log.log({ oid: '1', type: 'instrument/answer', message: `${i}.5` }));
        return performance.now() - start;
    });
    database.atomically(() => ids.forEach(id => log.logDelete({ id })));
    return median(times) * 1000;
}
