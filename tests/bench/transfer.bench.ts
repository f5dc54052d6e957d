import { cpSync, mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { pathToFileURL } from 'node:url';
import type { ExportOptions } from '../../src/home/common/database-transfer.ts';
import { exportDatabase, importDatabase } from '../../src/home/node/transfer/serve-database-transfer.ts';
import { setDatabaseBackend } from '../../src/platform/common/database/database-backend.ts';
import { ApplicationDatabase } from '../../src/platform/node/database/application-database.ts';
import { initInstrumentDatabase } from '../../src/platform/node/database/instrument-databases.ts';
import { createMainBackend } from '../../src/platform/node/database/main-backend.ts';
import { WorkerPool } from '../../src/platform/node/workers/worker-pool.ts';
import { historyDatabase } from './history-database.ts';
import { timeOf } from './times.ts';

export const name = 'Export and import (1,000,000 rows)';

const ARCHIVE: ExportOptions = {
    mode: 'archive',
    selectedInstruments: [],
    selectedSessions: [],
    selectedShortcuts: [],
    historyOdlerThenYears: 0,
    historyOdlerThenMonths: 0,
    historyOdlerThenDays: 0,
    removeHistoryAfterExport: false,
    description: 'Everything'
};

/** Each against the import of the same rows into an empty database. */
export async function run() {
    const folder = mkdtempSync(join(tmpdir(), 'bench-'));
    const [full, empty, file] = ['full.db', 'empty.db', 'archive.db'].map(name => join(folder, name)) as [string, string, string];
    cpSync(historyDatabase(), full);
    const archive = (options: Partial<ExportOptions>) =>
        withDatabase(full, database =>
            exportDatabase({ database, databases: { createDatabase: initInstrumentDatabase } }, file, { ...ARCHIVE, ...options }, new SharedArrayBuffer(16))
        );
    try {
        const exported = await archive({});
        const imported = await withDatabase(empty, database => importDatabase(database, file, new SharedArrayBuffer(16)));
        const removed = await archive({ removeHistoryAfterExport: true });
        return [
            { label: 'import', value: imported / 1000, limit: undefined, unit: 's' },
            { label: 'export, to the import', value: exported / imported, limit: 2, unit: 'times' },
            { label: 'archiving with removal, to the import', value: removed / imported, limit: 6, unit: 'times' }
        ];
    } finally {
        rmSync(folder, { recursive: true });
    }
}

/** The time that something takes, done as the application does it. */
async function withDatabase(path: string, work: (database: ApplicationDatabase) => Promise<void>): Promise<number> {
    const database = new ApplicationDatabase(path);
    const workers = new WorkerPool(pathToFileURL('out/worker.js'), { databasePath: path });
    setDatabaseBackend(createMainBackend(database, workers.run));
    // Worker threads alone don't keep a process running.
    const running = setInterval(() => {}, 1000);
    try {
        return await timeOf(() => work(database));
    } finally {
        clearInterval(running);
        setDatabaseBackend(undefined);
        await workers.close();
        database.close();
    }
}
