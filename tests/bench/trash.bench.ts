import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { pathToFileURL } from 'node:url';
import { activityLogStore } from '../../src/history/common/activity-log-store.ts';
import { purgeSelected } from '../../src/history/node/purge-history.ts';
import { setDatabaseBackend } from '../../src/platform/common/database/database-backend.ts';
import { ApplicationDatabase } from '../../src/platform/node/database/application-database.ts';
import { createMainBackend } from '../../src/platform/node/database/main-backend.ts';
import { WorkerPool } from '../../src/platform/node/workers/worker-pool.ts';
import { STORES } from './history-database.ts';
import { longestHold } from './longest-hold.ts';

const ROWS = 40_000;

export const name = `Deleting ${ROWS.toLocaleString('en')} rows of the history`;

/** For how long the main process answers nobody meanwhile. Two windows show the history. */
export async function run() {
    const folder = mkdtempSync(join(tmpdir(), 'bench-'));
    const path = join(folder, 'storage.db');
    const database = new ApplicationDatabase(path, { stores: STORES });
    const workers = new WorkerPool(pathToFileURL('out/worker.js'), { databasePath: path });
    setDatabaseBackend(createMainBackend(database, workers.run));
    const running = setInterval(() => {}, 1000);
    const table = database.table(activityLogStore);
    const fill = () => table.createAll(Array.from({ length: ROWS }, (_, i) => ({ date: new Date(i * 1000), oid: '1', type: 'instrument/answer', message: `${i}.25`, deleted: false, temporary: false })));
    const ids = fill();
    for (let window = 0; window < 2; window++)
        database.notifications.addTarget({ sourceId: table.source.id, filter: { skipInitialQuery: true }, deliver: (message, source) => JSON.stringify(source.toPlain!(message)) });
    const limit = 25;
    try {
        const deleting = await longestHold(async () => {
            await database.move('Delete', { table, ids, isTrashed: true });
            await database.undoManager.undo();
        });
        const purges = Array.from({ length: 5 }, fill);
        const purging = await longestHold(() => purgeSelected(database, table.store.storeName, purges.pop()!.map(Number)));
        return [
            { label: 'longest hold of the main process, with the undo', value: deleting, limit, unit: 'ms' },
            { label: 'the same when they are removed for good', value: purging, limit, unit: 'ms' }
        ];
    } finally {
        clearInterval(running);
        setDatabaseBackend(undefined);
        await workers.close();
        database.close();
        rmSync(folder, { recursive: true });
    }
}
