import { chmodSync, mkdtempSync } from 'node:fs';
import { rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';

/** Tests find the same on every computer: English texts, UTF-8 in names of files, and a temporary folder that goes with all that they leave there. */
export default function prepareEnvironment() {
    const folder = mkdtempSync(join(tmpdir(), 'brivon-'));
    // Like the system's own, it is there for all users: some tests act as another one.
    chmodSync(folder, 0o1777);
    Object.assign(process.env, { LC_ALL: 'C.UTF-8', TMPDIR: folder });
    // A browser that was ended may still be writing. `rmSync` would try the folder again, and not what has come into it.
    return () => rm(folder, { recursive: true, force: true, maxRetries: 20 });
}
