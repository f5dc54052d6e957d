/*
 * Checks how answers become charts and how recorded rows are described. The conversion tests run
 * on a database in memory that is new for each test: `answer` creates rows in it, `convertToChart`
 * replaces them or refuses, and `shown` lists what isn't deleted. The last test needs no rows in
 * the database and passes numbers directly.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { instrumentStore } from '../../instrument/common/instrument-store.ts';
import { setDatabaseBackend } from '../../platform/common/database/database-backend.ts';
import { ApplicationDatabase } from '../../platform/node/database/application-database.ts';
import { createMainBackend } from '../../platform/node/database/main-backend.ts';
import { activityLogStore } from '../common/activity-log-store.ts';
import { describePlotterRows } from '../common/plotter/describe-plotter.ts';
import { convertToChart } from './serve-plotter.ts';

let database: ApplicationDatabase;

beforeEach(() => {
    database = new ApplicationDatabase(':memory:', { stores: [instrumentStore, activityLogStore] });
    // Work handed to a worker would be rejected, so these tests pass only if the conversion gets
    // by without one.
    setDatabaseBackend(createMainBackend(database, () => Promise.reject(new Error('no workers'))));
});

afterEach(() => {
    setDatabaseBackend(undefined);
    database.close();
});

const answer = (message: string, time: number) => database.table(activityLogStore).create({ oid: '3', date: new Date(time), type: 'instrument/answer', message });
const shown = () => database.connection.prepare('SELECT type, date FROM activityLog WHERE deleted = 0 ORDER BY id').raw().all();

test('answers give way to a chart, and undo brings them back', () => {
    // The ids are out of order on purpose. By date the messages join to "1,2\n3,4\n5,6\n", where
    // the line "5,6" is spread over two answers.
    const ids = [answer('3,4\n5,', 2000), answer('1,2\n', 1000), answer('6\n', 3000)];
    expect(convertToChart(database, '3', ids)).toBe(true);
    expect(shown()).toEqual([['instrument/plotter', 1000]]);
    const { data } = database.connection.prepare("SELECT data FROM activityLog WHERE type = 'instrument/plotter'").get() as { data: Buffer };
    // Copying into a new `Uint8Array` gives a buffer that starts at the first byte and has no
    // others, as `Float64Array` needs. The row is a time followed by the two values. The last
    // line, "5,6", isn't in it.
    expect([...new Float64Array(new Uint8Array(data).buffer)]).toEqual([1000, 3, 4]);
    database.undoManager.undo();
    expect(shown().map(([type]: any) => type)).toEqual(Array(3).fill('instrument/answer'));
});

test('answers without numbers stay', () => {
    const ids = [answer('ready\n', 1000), answer('1\n', 2000)];
    expect(convertToChart(database, '3', ids)).toBe(false);
    expect(shown()).toHaveLength(2);
});

test('a recording is described by its rows', () => {
    // Three rows of time, a and b. They span 5 seconds, hence the step of 5 / 3. Both axes get the
    // range over both columns, -5 to 3, and NaN doesn't count.
    const rows = new Float64Array([1000, 0, -5, 3500, 1, NaN, 6000, 0.5, 3]);
    const dlog = describePlotterRows(rows.buffer, ['a', 'b']);
    expect(dlog).toMatchObject({ length: 3, startTime: 1000, numBytesPerRow: 24, columnDataIndexes: [8, 16], xAxis: { step: 5 / 3, range: { min: 0, max: 3 } } });
    expect(dlog.yAxes.map(({ label, range }) => [label, range])).toEqual([['a', { min: -5, max: 3 }], ['b', { min: -5, max: 3 }]]);
    expect(describePlotterRows(new ArrayBuffer(0), []).length).toBe(0);
});
