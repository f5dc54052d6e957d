/*
 * Follows a blocker that serves two pages by the lines in a log file. PATH is changed so that
 * programs from the tests folder are found before those of the system.
 */
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { delimiter, join } from 'node:path';
import { expect, test, vi } from 'vitest';
import { Pages } from '../messages/pages.ts';
import { SleepBlocker } from './sleep-blocker.ts';

test.runIf(process.platform === 'linux')('one program keeps the computer awake until no page wants it any more, or the last such page is gone', async () => {
    const folder = mkdtempSync(join(tmpdir(), 'sleep-blocker-'));
    const log = join(folder, 'log');
    writeFileSync(log, '');
    vi.stubEnv('PATH', join(import.meta.dirname, '../../../../tests/programs') + delimiter + process.env['PATH']);
    vi.stubEnv('SLEEP_LOG', log);
    // The whole log has to match, so a second program started alongside the first would show as a
    // further "awake".
    const hasLogged = (...lines: string[]) => vi.waitFor(() => expect(readFileSync(log, 'utf8').trim().split('\n')).toEqual(lines));

    const pages = new Pages();
    const closers: (() => void)[] = [];
    const connect = () => pages.connect('', 0, { waiting: () => 0, onEmpty() {}, send() {}, close() {}, onFrame() {}, onClose: listener => closers.push(listener) });
    const [first, second] = [connect(), connect()];
    const blocker = new SleepBlocker();
    try {
        // The first page asks twice but has to take it back only once: requests aren't counted.
        for (const page of [first, first, second]) blocker.set(page, true);
        await hasLogged('awake');
        blocker.set(second, false);
        blocker.set(first, false);
        await hasLogged('awake', 'over');

        blocker.set(second, true);
        await hasLogged('awake', 'over', 'awake');
        // Closes the second page without a call of set, which has to release the computer just the
        // same.
        closers[1]!();
        await hasLogged('awake', 'over', 'awake', 'over');
    } finally {
        vi.unstubAllEnvs();
        rmSync(folder, { recursive: true });
    }
});
