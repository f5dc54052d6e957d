/*
 * Exports a large history database to an archive, imports that archive into an empty database, and
 * archives once more with removal. Both exports are judged against the import, so the limits
 * depend less on the speed of the computer.
 */
import { cpSync, mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { ExportOptions } from '../../src/home/common/database-transfer.ts';
import { exportDatabase, importDatabase } from '../../src/home/node/transfer/serve-database-transfer.ts';
import { initInstrumentDatabase } from '../../src/platform/node/database/instrument-databases.ts';
import { historyDatabase } from './history-database.ts';
import { timeOf } from './times.ts';
import { withDatabase } from './with-database.ts';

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
    // Works on a copy, since the last step removes history from it.
    cpSync(historyDatabase(), full);
    // The given options are spread last and so win over those of ARCHIVE.
    const archive = (options: Partial<ExportOptions>) =>
        withDatabase(full, database =>
            timeOf(() => exportDatabase({ database, databases: { createDatabase: initInstrumentDatabase } }, file, { ...ARCHIVE, ...options }, new SharedArrayBuffer(16)))
        );
    try {
        // The order is fixed: the import needs the file of the first export, and removal comes
        // last because it changes the source.
        const exported = await archive({});
        const imported = await withDatabase(empty, database => timeOf(() => importDatabase(database, file, new SharedArrayBuffer(16))));
        const removed = await archive({ removeHistoryAfterExport: true });
        // An import of 20 s and an export of 30 s give 1.5. The import itself has no limit.
        return [
            { label: 'import', value: imported / 1000, limit: undefined, unit: 's' },
            { label: 'export, to the import', value: exported / imported, limit: 2, unit: 'times' },
            { label: 'archiving with removal, to the import', value: removed / imported, limit: 6, unit: 'times' }
        ];
    } finally {
        rmSync(folder, { recursive: true });
    }
}
