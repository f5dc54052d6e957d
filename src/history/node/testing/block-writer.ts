/*
 * Runs until it is killed, writing blocks to the database named by its first argument. Two loops
 * share one `ActivityLogWriter`, and the worker services run in this thread on the same
 * connection. Each line of output holds an id, a length and a message, from which a reader can
 * rebuild the block.
 */
import { writeSync } from 'node:fs';
import { delay } from '../../../base/common/delay.ts';
import { instrumentStore } from '../../../instrument/common/instrument-store.ts';
import { setDatabaseBackend } from '../../../platform/common/database/database-backend.ts';
import { ApplicationDatabase } from '../../../platform/node/database/application-database.ts';
import { createMainBackend } from '../../../platform/node/database/main-backend.ts';
import { activityLogStore } from '../../common/activity-log-store.ts';
import { historySessionsStore } from '../../common/history-sessions-store.ts';
import { ActivityLogWriter } from '../activity-log-writer.ts';
import { runHistoryService } from './run-history-service.ts';

// Stores large blocks without end, two at a time, and reports each on the standard output once it can be read.
const database = new ApplicationDatabase(process.argv[2]!, { stores: [instrumentStore, historySessionsStore, activityLogStore] });
const { connection } = database;
const runService = async (name: string, input: unknown) => {
    // The random delay varies which step a kill interrupts.
    await delay(Math.random() * 20);
    return runHistoryService(name, input, { databasePath: database.path, database: connection, writer: connection });
};
setDatabaseBackend(createMainBackend(database, runService));
const log = new ActivityLogWriter(database);

async function storeBlocks(name: string) {
    for (let i = 0; ; i++) {
        const message = `${name} ${i} of ${process.pid};`;
        const id = log.log({ type: 'instrument/file-download', message: '' });
        // The message is repeated to fill the block, and each round adds a byte, so blocks of one
        // loop differ in content and length.
        const data = Buffer.alloc(2_000_000 + i, message);
        const block = log.openBlock(data.length);
        // Each call passes everything received so far, not just the new part: 0, 300,000 and so on
        // up to 1,800,000 bytes. The whole block is first passed to `store`.
        for (let length = 0; length < data.length; length += 300_000) block.advance(data.subarray(0, length));
        const stored = block.store(id, { oid: '1', message, data });
        await log.readData(activityLogStore.storeName, id);
        // Reported once it is readable but before `stored` is settled, so a kill can fall between
        // the two. The synchronous write puts the line out before anything else runs.
        writeSync(1, `${id} ${2_000_000 + i} ${message}\n`);
        await stored;
    }
}

await Promise.all([storeBlocks('left'), storeBlocks('right')]);
