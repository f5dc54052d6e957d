import { existsSync, readFileSync } from 'node:fs';

/** Whether a process still runs. In a container, ended ones may stay in the list because nobody collects them. */
export function isAlive(pid: number): boolean {
    try {
        process.kill(pid, 0);
        const status = `/proc/${pid}/stat`;
        // The name before the state may hold any sign.
        return !existsSync(status) || !/^ [ZX]/.test(readFileSync(status, 'utf8').split(')').at(-1)!);
    } catch {
        return false;
    }
}
