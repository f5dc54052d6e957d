import { createHash } from 'node:crypto';
import { chmodSync, mkdirSync } from 'node:fs';
import { homedir } from 'node:os';
import { join, resolve } from 'node:path';
import { describeWriteError } from '../../base/common/file-errors.ts';

/** The folder of everything that the application keeps for this user. It may not be there yet. */
export const findUserDataFolder = (): string => resolve(process.env['BRIVON_USER_DATA'] || usualFolder());

/** Tells apart what applications have outside of their folders, such as containers: users of one computer can see each other's. */
export const userDataDigest = (folder: string): string => createHash('sha256').update(folder).digest('hex').slice(0, 12);

/** Ends the names of what is kept there. Empty for the usual folder. */
export const userDataSuffix = (folder: string): string => (folder === usualFolder() ? '' : `-${userDataDigest(folder)}`);

/** Makes the folder on the first start, for this user alone. */
export function openUserDataFolder(): string {
    const folder = findUserDataFolder();
    try {
        mkdirSync(folder, { recursive: true, mode: 0o700 });
        if (process.platform !== 'win32') chmodSync(folder, 0o700);
    } catch (error) {
        throw new Error(`The folder for settings and data, "${folder}", can't be used. ${describeWriteError(error)} BRIVON_USER_DATA can name another one.`);
    }
    return folder;
}

function usualFolder(): string {
    switch (process.platform) {
        case 'win32':
            return join(process.env['APPDATA'] || join(homedir(), 'AppData', 'Roaming'), 'Brivon');
        case 'darwin':
            return join(homedir(), 'Library', 'Application Support', 'Brivon');
        default:
            return join(process.env['XDG_CONFIG_HOME'] || join(homedir(), '.config'), 'brivon');
    }
}
