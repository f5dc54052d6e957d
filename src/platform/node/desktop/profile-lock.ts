import { existsSync, readlinkSync, rmSync } from 'node:fs';
import { hostname } from 'node:os';
import { join } from 'node:path';

/**
 * A browser that was killed leaves its lock, which names the computer. After that has got another name, the next browser would
 * ask in a window of its own whether the lock may go, and then start without the application.
 */
export function removeLockOfOtherName(profileFolder: string): void {
    const holder = readHolder(profileFolder);
    if (holder && holder.computer !== hostname()) rmSync(lockOf(profileFolder), { force: true });
}

/** Whether a browser runs with this profile: the next one would hand its window over to that, and end. */
export function isProfileInUse(profileFolder: string): boolean {
    // Windows removes this file with the process that has opened it.
    if (process.platform === 'win32') return existsSync(join(profileFolder, 'lockfile'));
    const holder = readHolder(profileFolder);
    try {
        return holder !== undefined && process.kill(holder.process, 0);
    } catch {
        return false;
    }
}

const lockOf = (profileFolder: string): string => join(profileFolder, 'SingletonLock');

/** The lock is a link to the name of the computer, a hyphen and the number of the process. */
function readHolder(profileFolder: string): { computer: string; process: number } | undefined {
    try {
        const holder = readlinkSync(lockOf(profileFolder));
        const end = holder.lastIndexOf('-');
        return { computer: holder.slice(0, end), process: Number(holder.slice(end + 1)) };
    } catch {
        // There is none, as usual.
        return undefined;
    }
}
