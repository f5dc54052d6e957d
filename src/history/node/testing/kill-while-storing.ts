import { spawn } from 'node:child_process';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { instrumentStore } from '../../../instrument/common/instrument-store.ts';
import { ApplicationDatabase } from '../../../platform/node/database/application-database.ts';
import { buildWorkerProgram } from '../../../platform/node/workers/testing/worker-program.ts';
import { activityLogStore } from '../../common/activity-log.ts';
import { historySessionsStore } from '../../common/history-sessions-store.ts';
import { ActivityLogWriter } from '../activity-log.ts';

/**
 * Kills a process that stores large blocks, again and again, and throws when the next start doesn't have one that was
 * reported. Answers how many blocks only the spool had.
 */
export async function killWhileStoring(rounds: number): Promise<number> {
    const folder = mkdtempSync(join(tmpdir(), 'blocks-'));
    const path = join(folder, 'storage.db');
    const program = fileURLToPath(buildWorkerProgram(join(import.meta.dirname, 'block-writer.ts')));
    let recovered = 0;
    try {
        for (let round = 0; round < rounds; round++) recovered += checkBlocks(path, await storeUntilKilled(program, path));
        return recovered;
    } finally {
        rmSync(folder, { recursive: true });
        rmSync(program);
    }
}

function storeUntilKilled(program: string, path: string): Promise<string[]> {
    return new Promise((resolve, reject) => {
        const child = spawn(process.execPath, [program, path], { stdio: ['ignore', 'pipe', 'inherit'] });
        let output = '';
        child.stdout.on('data', chunk => {
            if (!output) setTimeout(() => child.kill('SIGKILL'), Math.random() * 100);
            output += chunk;
        });
        child.on('error', reject);
        child.on('close', (code, signal) => {
            if (signal === 'SIGKILL') resolve(output.split('\n').slice(0, -1));
            else reject(new Error(`The storing process ended by itself with status ${code}`));
        });
    });
}

function checkBlocks(path: string, lines: string[]): number {
    const database = new ApplicationDatabase(path, { stores: [instrumentStore, historySessionsStore, activityLogStore] });
    try {
        const countMissing = database.connection.prepare('SELECT count(*) FROM activityLog WHERE data IS NULL').pluck();
        const missing = countMissing.get() as number;
        new ActivityLogWriter(database);
        const read = database.connection.prepare('SELECT message, data FROM activityLog WHERE id = ?');
        for (const line of lines) {
            const [, id, length, message] = /^(\d+) (\d+) (.*)$/.exec(line)!;
            const row = read.get(id) as { message: string; data: Buffer | null };
            if (row.message !== message || !row.data?.equals(Buffer.alloc(Number(length), message))) throw new Error(`The block "${message}" is lost`);
        }
        return missing - (countMissing.get() as number);
    } finally {
        database.close();
    }
}
