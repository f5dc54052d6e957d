/*
 * Puts various things where `findSocketPath` looks first, in the temporary folder, and checks
 * whether it stays there or moves to the cache folder in the home.
 */
import { mkdtempSync, rmSync, symlinkSync, writeFileSync } from 'node:fs';
import { tmpdir, userInfo } from 'node:os';
import { dirname, join } from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';
import { findSocketPath } from './local-socket.ts';

// The linked folder belongs to this very user, yet is refused, because `lstatSync` looks at the
// link itself.
test.skipIf(process.platform === 'win32').each([
    ['nothing', () => {}, false],
    ['a file', (path: string) => writeFileSync(path, ''), true],
    ['a link to a folder', (path: string) => symlinkSync(dirname(path), path), true],
    ['a link that leads nowhere', (path: string) => symlinkSync('nowhere', path), true]
])('where another user has put %s in the shared folder, sockets have a place', async (_, put, isInHome) => {
    const folder = mkdtempSync(join(tmpdir(), 'sockets-'));
    // `tmpdir` and `homedir` read these variables on each call, so both candidates lie in the
    // throwaway folder.
    vi.stubEnv('TMPDIR', folder);
    vi.stubEnv('HOME', join(folder, 'home'));
    onTestFinished(() => {
        vi.unstubAllEnvs();
        rmSync(folder, { recursive: true });
    });
    const shared = join(folder, `brivon-${userInfo().uid}`);
    put(shared);
    expect(dirname(await findSocketPath('a'))).toBe(isInHome ? join(folder, 'home/.cache/brivon') : shared);
});
