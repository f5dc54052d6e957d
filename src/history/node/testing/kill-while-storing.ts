/*
 * Tests that reported blocks survive a sudden end of their process. Each round starts the block
 * writer on the same database file, kills it after a random time and passes its output to
 * `checkBlocks`, which opens the database as a next start would. Since the file is kept between
 * rounds, later ones also start from what earlier kills left behind.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { instrumentStore } from '../../../instrument/common/instrument-store.ts';
import { ApplicationDatabase } from '../../../platform/node/database/application-database.ts';
import { runUntilKilled } from '../../../platform/node/database/testing/run-until-killed.ts';
import { buildWorkerProgram } from '../../../platform/node/workers/testing/worker-program.ts';
import { activityLogStore } from '../../common/activity-log-store.ts';
import { historySessionsStore } from '../../common/history-sessions-store.ts';
import { ActivityLogWriter } from '../activity-log-writer.ts';

/**
 * Kills a process that stores large blocks, again and again, and throws when the next start doesn't have one that was
 * reported. Answers how many blocks only the spool had.
 */
export async function killWhileStoring(rounds: number): Promise<number> {
    const folder = mkdtempSync(join(tmpdir(), 'blocks-'));
    const path = join(folder, 'storage.db');
    const program = buildWorkerProgram(join(import.meta.dirname, 'block-writer.ts'));
    let recovered = 0;
    try {
        for (let round = 0; round < rounds; round++) {
            // The process has begun once it has put out something.
            const lines = await runUntilKilled({ program, args: [path], hasBegun: output => output !== '', time: Math.random() * 100 });
            recovered += checkBlocks(path, lines);
        }
        return recovered;
    } finally {
        rmSync(folder, { recursive: true });
        rmSync(program);
    }
}

function checkBlocks(path: string, lines: string[]): number {
    const database = new ApplicationDatabase(path, { stores: [instrumentStore, historySessionsStore, activityLogStore] });
    try {
        const countMissing = database.connection.prepare('SELECT count(*) FROM activityLog WHERE data IS NULL').pluck();
        // Has to be counted before the writer is created below, because creating it is what fills
        // in missing data.
        const missing = countMissing.get() as number;
        new ActivityLogWriter(database);
        const read = database.connection.prepare('SELECT message, data FROM activityLog WHERE id = ?');
        for (const line of lines) {
            const [, id, length, message] = /^(\d+) (\d+) (.*)$/.exec(line)!;
            const row = read.get(id) as { message: string; data: Buffer | null };
            // The expected bytes are rebuilt from the line: its message, repeated up to the
            // reported length.
            if (row.message !== message || !row.data?.equals(Buffer.alloc(Number(length), message))) throw new Error(`The block "${message}" is lost`);
        }
        // With 2 rows lacking data before and none after, 2 were recovered.
        return missing - (countMissing.get() as number);
    } finally {
        // Closed even after a failed check, before the caller removes the folder.
        database.close();
    }
}
