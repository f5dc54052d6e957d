import { readFileSync } from 'node:fs';

/** Another text after each start of the computer. Only Linux has one that costs nothing to ask for. */
export function readBootId(): string | undefined {
    try {
        return readFileSync('/proc/sys/kernel/random/boot_id', 'latin1').trim();
    } catch {
        return undefined;
    }
}
