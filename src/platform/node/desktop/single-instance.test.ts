/*
 * Plays first and later starts against each other within one process, each test in a fresh folder.
 * They meet over a local socket: a later request hands its command line to the holder and gets
 * undefined, is rejected with the listener's refusal, or becomes the holder itself once the folder
 * is free.
 */
import { spawnSync } from 'node:child_process';
import { mkdirSync, mkdtempSync, readdirSync, rmSync, statSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { SingleInstance } from './single-instance.ts';

let folder: string;
const start = (...commandLine: string[]) => ({ commandLine, workingFolder: '/work' });
beforeEach(() => (folder = mkdtempSync(join(tmpdir(), 'instance-'))));
afterEach(() => rmSync(folder, { recursive: true }));

// The second name has 12 × 12 = 144 characters, more than the 100 bytes that `socketPath` allows,
// so this run takes the path from `findSocketPath`.
test.each(['', 'a-long-name-'.repeat(12)])('a second start joins the first (in a folder named "%s")', async name => {
    const userData = join(folder, name);
    mkdirSync(userData, { recursive: true });
    const first = (await SingleInstance.request(userData, start()))!;
    // There is no listener yet: the start is queued, answered with `ok`, and handed over by
    // `onSecondStart` below.
    expect(await SingleInstance.request(userData, start('node', 'a.qel-project'))).toBeUndefined();
    const heard: unknown[] = [];
    first.onSecondStart(second => {
        heard.push(second);
        return second.commandLine.length === 0 ? 'Nobody would see it' : undefined;
    });
    await SingleInstance.request(userData, start('node', '--reload-project'));
    expect(heard).toEqual([start('node', 'a.qel-project'), start('node', '--reload-project')]);
    await expect(SingleInstance.request(userData, start())).rejects.toThrow('Nobody would see it');
    await first.release();
    const next = await SingleInstance.request(userData, start());
    expect(next).toBeDefined();
    await next!.release();
});

test('who starts while the application ends runs after it', async () => {
    const first = (await SingleInstance.request(folder, start()))!;
    first.onSecondStart(() => expect.unreachable());
    first.holdStarts();
    let isReleased = false;
    const next = SingleInstance.request(folder, start()).then(instance => ({ instance, isReleased }));
    // Lets the second start reach the first, which holds it for up to 5 seconds. Were it let go
    // early, `isReleased` would be read as false.
    await new Promise(resolve => setTimeout(resolve, 100));
    isReleased = true;
    await first.release();
    expect(await next).toEqual({ instance: expect.any(SingleInstance), isReleased: true });
    await (await next).instance!.release();
});

test('of many that start at once where one was killed, exactly one runs', async () => {
    const socket = join(folder, 'instance.sock');
    // SIGKILL leaves no time to remove the socket file, so the twelve starts below compete to take
    // over a leftover.
    spawnSync(process.execPath, ['-e', `require('net').createServer().listen(${JSON.stringify(socket)}, () => process.kill(process.pid, 'SIGKILL'))`]);
    expect(readdirSync(folder)).toEqual(['instance.sock']);
    const started = await Promise.all(Array.from({ length: 12 }, () => SingleInstance.request(folder, start())));
    const running = started.filter(instance => instance !== undefined);
    expect(running).toHaveLength(1);
    expect(statSync(socket).mode & 0o777).toBe(0o600);
    await running[0]!.release();
});
