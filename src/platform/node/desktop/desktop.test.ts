/*
 * Checks how often a browser that exits by itself is launched, and which reason then rejects
 * `ready`. A shell script stands in for the browser: it adds a line to a log at each start and
 * never answers on the pipe, so the launch loop has only its exit status to go by.
 */
import { mkdirSync, mkdtempSync, readFileSync, rmSync, symlinkSync, writeFileSync } from 'node:fs';
import { hostname, tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { Desktop } from './desktop.ts';

let folder: string;
beforeEach(() => (folder = mkdtempSync(join(tmpdir(), 'desktop-'))));
afterEach(() => rmSync(folder, { recursive: true }));

test.each([
    { holder: undefined, starts: 1, reason: 'It ended at once' },
    { holder: process.pid, starts: 2, reason: 'exit status 3' }
])('a browser that ends without an error is started again only while another one holds the profile ($holder)', async ({ holder, starts, reason }) => {
    const profileFolder = join(folder, 'profile');
    mkdirSync(profileFolder);
    // The link's target is only a name and needn't exist as a file. The test's own process id
    // makes the holder one that is running throughout.
    if (holder) symlinkSync(`${hostname()}-${holder}`, join(profileFolder, 'SingletonLock'));
    const [browserPath, log] = ['browser', 'log'].map(name => join(folder, name)) as [string, string];
    // At its second start it fails.
    writeFileSync(browserPath, `#!/bin/sh\n[ -e "${log}" ] && status=3\necho started >> "${log}"\nexit $status\n`, { mode: 0o755 });
    const options = { browserPath, profileFolder, server: { port: 1, identity: { cookieName: 'name', secret: 'secret' } }, isDarkTheme: false };
    await expect(new Desktop(options as never, { id: 'first', address: '/?window=first' }).ready).rejects.toThrow(reason);
    expect(readFileSync(log, 'utf8')).toBe('started\n'.repeat(starts));
});
