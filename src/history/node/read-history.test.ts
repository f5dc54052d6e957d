/*
 * Checks that `readBlock`, called again and again from where the last block ended, brings all rows
 * in order and never too many long ones at once. Each test starts with forty fresh rows in an
 * in-memory database, whose ids are kept in the order of writing. `readAll` walks through them in
 * one direction and joins the blocks for comparison with these ids.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { instrumentStore } from '../../instrument/common/instrument-store.ts';
import type { RowValues } from '../../platform/common/database/row-format.ts';
import { ApplicationDatabase } from '../../platform/node/database/application-database.ts';
import { activityLogStore } from '../common/activity-log-store.ts';
import type { HistoryConditions } from '../common/history-conditions.ts';
import type { HistoryBlock } from '../common/history-queries.ts';
import { historySessionsStore } from '../common/history-sessions-store.ts';
import { readBlock } from './read-history.ts';

const NOTES = { storeName: 'activityLog', oids: [], sid: null, deleted: false, mediaNoteTypes: [], forChart: false };
const TYPES = ['activity-log/note', 'instrument/answer'];
/**
 * One such message stays below the 1,048,576 characters that `weigh` allows beside the first row,
 * two go beyond.
 */
const PICTURE = 700_000;

let database: ApplicationDatabase;
let ids: string[];

/** Some notes hold pictures, also several in a row. */
beforeEach(() => {
    database = new ApplicationDatabase(':memory:', { stores: [instrumentStore, historySessionsStore, activityLogStore] });
    ids = Array.from({ length: 40 }, (_, i) => {
        const message = `note ${'x'.repeat([2, 3, 4, 9, 20, 39].includes(i) ? PICTURE : i)}`;
        // Two neighbours share a date but differ in type: rows 0 and 1 both get 1000, rows 2 and 3
        // get 1001. So the order within a date rests on the id.
        return database.table(activityLogStore).create({ oid: '1', type: TYPES[i % 2]!, message, date: new Date(1000 + (i >> 1)) });
    });
});
afterEach(() => database.close());

const toRow = (values: RowValues) => activityLogStore.format.fromValues(values);

/** Reads to the end in one direction, block by block. */
function readAll(conditions: HistoryConditions, direction: 'before' | 'after'): string[] {
    const found: string[] = [];
    let from = direction === 'before' ? null : { date: 0, id: '1' };
    for (let hasMore = true; hasMore; ) {
        const count = direction === 'before' ? { before: 15, after: 0 } : { before: 0, after: 15 };
        const { rows, hasOlder, hasNewer }: HistoryBlock = readBlock(database.connection, { conditions, from, ...count });
        // The first row isn't counted and the second picture still fits; a third would bring
        // 1,400,010 characters, so the block ends before it.
        expect(rows.map(toRow).filter(({ message }) => message.length > PICTURE).length).toBeLessThan(3);
        const read = rows.map(([id]) => id);
        found.splice(direction === 'before' ? 0 : found.length, 0, ...read);
        hasMore = direction === 'before' ? hasOlder : hasNewer;
        const { date, id } = toRow(rows.at(direction === 'before' ? 0 : -1)!);
        // Reading back leaves out the row at the position, reading on includes it. Hence the id
        // goes up by one, or the last row would come twice.
        from = { date: date!.getTime(), id: direction === 'before' ? id : String(Number(id) + 1) };
    }
    return found;
}

test.each([['all rows', null], ['rows of chosen types', TYPES]])('%s come in blocks that are never long to send, and none is left out', (_, types) => {
    expect(readAll({ ...NOTES, types }, 'before')).toEqual(ids);
    expect(readAll({ ...NOTES, types }, 'after')).toEqual(ids);
});
