import { copyFile as copy, rename, rm } from 'node:fs/promises';
import { delay } from '../common/delay.ts';

/** How long a file is waited for, about, in milliseconds, and how long the first pause is. Each is twice as long as the one before. */
const PATIENCE = 2000;
const FIRST_PAUSE = 10;

/** What Windows says of a file that another program holds. Elsewhere only the first means that, in folders of the network. */
const SIGNS = process.platform === 'win32' ? ['EBUSY', 'EACCES', 'EPERM'] : ['EBUSY'];

/**
 * Does something to a file, and tries again while another program holds it: a virus scanner, an index, a backup or a cloud folder does so
 * for a moment.
 */
export async function whenFree<T>(act: () => Promise<T>): Promise<T> {
    for (let pause = FIRST_PAUSE; ; pause *= 2) {
        try {
            return await act();
        } catch (error) {
            if (pause > PATIENCE / 2 || !SIGNS.includes((error as NodeJS.ErrnoException).code ?? '')) throw error;
            await delay(pause);
        }
    }
}

export const renameFile = (from: string, to: string): Promise<void> => whenFree(() => rename(from, to));
export const copyFile = (from: string, to: string): Promise<void> => whenFree(() => copy(from, to));
export const removeFile = (path: string): Promise<void> => whenFree(() => rm(path));

/** Removes a folder with everything in it. */
export const removeFolder = (path: string): Promise<void> => whenFree(() => rm(path, { recursive: true, force: true }));
