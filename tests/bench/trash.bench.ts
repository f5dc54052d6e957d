/*
 * Measures how long the main process is held up while 40,000 rows of the activity log are moved to
 * the trash and back, and while as many are removed for good. The database lies in a folder of its
 * own under the system's temporary one. Both measurements share that database, and the result is
 * two entries with a limit in milliseconds.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { activityLogStore } from '../../src/history/common/activity-log-store.ts';
import { purgeSelected } from '../../src/history/node/purge-history.ts';
import type { ApplicationDatabase } from '../../src/platform/node/database/application-database.ts';
import { STORES } from './history-database.ts';
import { longestHold } from './longest-hold.ts';
import { withDatabase } from './with-database.ts';

const ROWS = 40_000;

export const name = `Deleting ${ROWS.toLocaleString('en')} rows of the history`;

export async function run() {
    const folder = mkdtempSync(join(tmpdir(), 'bench-'));
    try {
        // Without await the finally block would remove the folder while the database is still in
        // use.
        return await withDatabase(join(folder, 'storage.db'), measure, { stores: STORES });
    } finally {
        rmSync(folder, { recursive: true });
    }
}

/** For how long the main process answers nobody meanwhile. Two windows show the history. */
async function measure(database: ApplicationDatabase) {
    const table = database.table(activityLogStore);
    // Rows are one second apart, counted from 1970, so no two rows of one fill share a date or a
    // message.
    const fill = () => table.createAll(Array.from({ length: ROWS }, (_, i) => ({ date: new Date(i * 1000), oid: '1', type: 'instrument/answer', message: `${i}.25`, deleted: false, temporary: false })));
    const ids = fill();
    // Each target turns its messages into JSON, so the cost of telling two windows counts in the
    // measurement.
    for (let window = 0; window < 2; window++)
        database.notifications.addTarget({ sourceId: table.source.id, filter: { skipInitialQuery: true }, deliver: (message, source) => JSON.stringify(source.toPlain!(message)) });
    const limit = 25;
    const deleting = await longestHold(async () => {
        await database.move('Delete', { table, ids, isTrashed: true });
        await database.undoManager.undo();
    });
    // Rows can be purged just once, so five sets are created before the clock runs, and each call
    // takes one with pop. A sixth call would find none and throw.
    const purges = Array.from({ length: 5 }, fill);
    const purging = await longestHold(() => purgeSelected(database, table.store.storeName, purges.pop()!.map(Number)));
    return [
        { label: 'longest hold of the main process, with the undo', value: deleting, limit, unit: 'ms' },
        { label: 'the same when they are removed for good', value: purging, limit, unit: 'ms' }
    ];
}
