import { closeSync, existsSync, fsyncSync, lstatSync, openSync, renameSync, rmSync, statSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { temporaryBeside } from '../../../base/node/safe-write.ts';
import { USUAL_DATABASE } from '../../common/database/databases.ts';
import { allStores, type Store } from '../../common/database/store.ts';
import { CodedError } from '../../common/messages/peer.ts';
import { viewStatePath } from '../settings/keep-view-state.ts';
import { ApplicationDatabase, filesBeside, openConnection } from './application-database.ts';
import { describeOpenError } from './database-errors.ts';
import { upgradeTables } from './schema.ts';

export interface OpenedDatabase {
    database: ApplicationDatabase;
    /** Why the chosen database isn't the one in use, or is a new one, for the user. */
    problem?: string;
}

/** Files in the user-data folder that are tried when the chosen one can't be used. */
const FALLBACKS = [USUAL_DATABASE, 'storage-2.db', 'storage-3.db', 'storage-4.db'];

/** Databases that were opened, but then had not what the application needs to start, with the reasons. */
export type UselessDatabases = ReadonlyMap<string, unknown>;

/**
 * Decides once which database this run uses: the chosen one or, if that can't be used, one in the user-data folder. A
 * file that can't be used stays as it is. Not even a full disk keeps the application from starting.
 */
export function openApplicationDatabase(
    chosen: string,
    userDataFolder: string,
    options?: ConstructorParameters<typeof ApplicationDatabase>[1],
    useless: UselessDatabases = new Map(),
    onOpening = (_path: string) => {}
): OpenedDatabase {
    const problems: string[] = [];
    const open = (path: string): ApplicationDatabase | undefined => {
        const isNew = !existsSync(path);
        try {
            if (useless.has(path)) throw useless.get(path);
            onOpening(path);
            if (!lstatSync(path, { throwIfNoEntry: false })) makeFile(path, options?.stores);
            return new ApplicationDatabase(path, options);
        } catch (error) {
            if (isNew) removeNewFile(path);
            const described = describeOpenError(path, error) as Error;
            const isInWords = described instanceof CodedError;
            console.error(`The database "${path}" can't be used:`, error);
            problems.push(isInWords ? described.message : `The database "${path}" can't be used: ${described.message}`);
            return undefined;
        }
    };

    const usual = FALLBACKS.map(name => join(userDataFolder, name));
    const paths = chosen ? [chosen, ...usual] : usual;
    // Every page leaves something there.
    const wasUsed = chosen !== '' || existsSync(viewStatePath(userDataFolder));
    const loss = wasUsed ? describeLoss(paths[0]!) : undefined;
    for (const path of new Set(paths)) {
        const database = open(path);
        if (!database) continue;
        if (problems.length) return { database, problem: `${problems.join(' ')} Until the next start, "${path}" is used instead.` };
        return loss === undefined ? { database } : { database, problem: `The database "${path}" ${loss}. A new, empty one has been made in its place.` };
    }
    const database = new ApplicationDatabase(':memory:', options);
    return { database, problem: `${problems.join(' ')} Until the next start, nothing that you record is kept.` };
}

/**
 * Makes a new database, all at once: SQLite would wait for the disk after each step, which holds up the first window for seconds where that
 * is slow. The file appears under its name only when it is complete.
 */
function makeFile(path: string, stores: Store[] = allStores): void {
    const temporary = temporaryBeside(path);
    try {
        const connection = openConnection(temporary);
        try {
            connection.pragma('synchronous = OFF');
            connection.pragma('journal_mode = WAL');
            upgradeTables(connection, stores);
        } finally {
            // This moves the log into the file.
            connection.close();
        }
        syncNow(temporary, 'r+');
        for (const file of filesBeside(path)) rmSync(file, { force: true });
        renameSync(temporary, path);
        syncFolderNow(dirname(path));
    } catch {
        // It is made in its place then, and that tells what is wrong. A virus scanner may hold this one for a moment.
        rmSync(temporary, { recursive: true, force: true, maxRetries: 5 });
    }
}

function syncNow(path: string, flags: 'r' | 'r+'): void {
    const file = openSync(path, flags);
    try {
        fsyncSync(file);
    } finally {
        closeSync(file);
    }
}

function syncFolderNow(folder: string): void {
    try {
        syncNow(folder, 'r');
    } catch {
        // Some systems can't do that.
    }
}

/** It may have been moved, its disk may be missing, and a full disk or a failed copy leaves a file with nothing in it. */
function describeLoss(path: string): string | undefined {
    if (!existsSync(path)) return 'was not there';
    return statSync(path).size === 0 ? 'had nothing in it' : undefined;
}

/** A database without tables would be taken for the user's at the next start. A link that leads nowhere is the user's. */
function removeNewFile(path: string): void {
    try {
        if (lstatSync(path).isFile()) rmSync(path);
    } catch {
        // There is none, or it can't be reached.
    }
}
