import { readlinkSync, rmSync } from 'node:fs';
import { hostname } from 'node:os';
import { join } from 'node:path';

/**
 * A browser that was killed leaves its lock, which names the computer. After that has got another name, the next browser would
 * ask in a window of its own whether the lock may go, and then start without the application.
 */
export function removeLockOfOtherName(profileFolder: string): void {
    const lock = join(profileFolder, 'SingletonLock');
    try {
        const holder = readlinkSync(lock);
        if (holder.slice(0, holder.lastIndexOf('-')) !== hostname()) rmSync(lock);
    } catch {
        // There is none, as usual.
    }
}
