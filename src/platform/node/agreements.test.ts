/*
 * Works on a real file in a temporary folder and writes to it both through the functions and
 * behind their back, so each call has to find out for itself what has changed since the last read.
 */
import { appendFileSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';
import { findAgreements, followAgreements, isAgreed, rememberAgreement } from './agreements.ts';

test('agreements that another program adds count as soon as their line is whole, and go with the file', async () => {
    const folder = mkdtempSync(join(tmpdir(), 'agreements-'));
    vi.stubEnv('BRIVON_USER_DATA', folder);
    onTestFinished(() => {
        vi.unstubAllEnvs();
        rmSync(folder, { recursive: true });
    });
    const file = join(folder, 'agreements.txt');
    await rememberAgreement('folder', 'first', 'Größe');
    // Half a line stays unread until the second append ends it.
    appendFileSync(file, '\n["folder","first","/b');
    expect(await findAgreements('first')).toEqual([['folder', 'first', 'Größe']]);
    appendFileSync(file, 'in"]\n');
    await followAgreements('first', 'second');
    expect(await findAgreements('second')).toEqual([['folder', 'second', 'Größe'], ['folder', 'second', '/bin']]);
    // A file shorter than what was read of it makes the kept lines void.
    writeFileSync(file, '');
    expect(await isAgreed('folder', 'first', '/bin')).toBe(false);
});
