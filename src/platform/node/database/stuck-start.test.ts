/*
 * Runs the real watching thread against a main thread that blocks itself, and checks that the path
 * of the opened database is left in a file, withdrawn when the start goes on, and handed out only
 * once.
 */
import { existsSync, mkdtempSync, rmSync, statSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { buildWorkerProgram } from '../workers/testing/worker-program.ts';
import { takeStuckDatabase, watchStart } from './stuck-start.ts';

test('a database with which the start stands still is passed over once, unless the start goes on', async () => {
    const folder = mkdtempSync(join(tmpdir(), 'stuck-'));
    const file = join(folder, 'stuck-database.txt');
    const watch = watchStart(buildWorkerProgram(join(import.meta.dirname, 'watch-start.ts')), folder, 5);
    watch.opens('/home/me/foreign.db');
    // Nothing else runs in this thread meanwhile.
    const standStill = () => {
        // The busy loop keeps the timer from beating; it ends when the thread has written the
        // path, as an empty file has size 0.
        while (!statSync(file, { throwIfNoEntry: false })?.size);
    };
    standStill();
    // Polling frees the event loop, so the beats go on and the thread takes its file back.
    await expect.poll(() => existsSync(file)).toBe(false);
    standStill();
    expect(takeStuckDatabase(folder)).toMatchObject([['/home/me/foreign.db', { message: expect.stringContaining('stood still with the database "/home/me/foreign.db"') }]]);
    expect(takeStuckDatabase(folder)).toEqual([]);
    watch.end();
    rmSync(folder, { recursive: true });
});
