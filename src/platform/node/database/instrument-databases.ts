/*
 * Keeps the list of known database files and does the work on them that pages ask for. The state
 * of the mirror is the working copy of the list; the settings get only path, active flag and
 * compaction time. Changes to the list after the start go through `#change`, which decides whether
 * the settings must be written too. Work on the open file goes through `ApplicationDatabase`, so
 * that it fits in with other writes, while other files are handled by their path. Descriptions and
 * sizes come from the files themselves and arrive after the list is already shown.
 */
import { statSync } from 'node:fs';
import { open, realpath, rm } from 'node:fs/promises';
import { dirname, resolve } from 'node:path';
import { getFileSizeInBytes, readFileStart, renameFile } from '../../../base/node/files.ts';
import { whenFree } from '../../../base/node/held-files.ts';
import { syncFolder, temporaryBeside } from '../../../base/node/safe-write.ts';
import {
    type CompactionResult,
    type DatabaseInfo,
    databasesMirror,
    databasesService,
    examineDatabases,
    vacuum,
    writeDescription
} from '../../common/database/databases.ts';
import { allStores } from '../../common/database/store.ts';
import type { MirrorSource } from '../messages/mirrors.ts';
import type { Pages } from '../messages/pages.ts';
import type { DatabaseEntry } from '../settings/settings-file.ts';
import { type ApplicationDatabase, filesBeside, openConnection } from './application-database.ts';
import { describeOpenError } from './database-errors.ts';
import { storeDescription, upgradeTables } from './schema.ts';

/** The first bytes of every database file. */
const DATABASE_START = 'SQLite format 3\0';

/** Where the list is kept between runs. */
export interface DatabaseSettings {
    /**
     * Asked once, in the constructor; from then on the mirror holds the list.
     */
    getDbPaths(): readonly DatabaseEntry[];
    /**
     * Gets the whole new list, not just the entry that changed.
     */
    setDbPaths(list: DatabaseEntry[]): void;
}

/** Gives a new file every table, and lets `fill` write into it. The file appears under its name only when it is complete. */
export async function initInstrumentDatabase(filePath: string, fill?: (path: string) => Promise<void>): Promise<void> {
    // In the same folder, so that the rename below stays within one file system and can replace
    // the file in one step.
    const temporary = temporaryBeside(filePath);
    try {
        const connection = openConnection(temporary);
        try {
            // Waiting for the disk at each step would gain nothing: a crash here costs only the
            // temporary file, and the finished one is synced below.
            connection.pragma('synchronous = OFF');
            upgradeTables(connection, allStores, { isNewFile: true });
        } finally {
            connection.close();
        }
        await fill?.(temporary);
        // Opened for writing, which Windows demands for a sync. The content must be on the disk
        // before the rename, or a power cut could leave the final name on an incomplete file.
        const file = await open(temporary, 'r+');
        await file.sync().finally(() => file.close());
        // A log left by the replaced file would be applied to the new database when it is opened,
        // so such files go before the new one takes the name.
        await Promise.all(filesBeside(filePath).map(file => whenFree(() => rm(file, { force: true }))));
        await renameFile(temporary, filePath);
        // Makes the rename itself last through a power cut.
        await syncFolder(dirname(filePath));
    } catch (error) {
        // `force` lets this pass when the temporary file was never made or has already been
        // renamed.
        await rm(temporary, { force: true });
        throw describeOpenError(filePath, error);
    }
}

/** The known database files. Another active one takes effect at the next start. */
export class InstrumentDatabases {
    #settings: DatabaseSettings;
    #database: ApplicationDatabase;
    #mirror: MirrorSource<(typeof databasesMirror)['initial']>;
    /** The list as the settings have it; the database that is open belongs to it even before it is written there. */
    #kept: string;

    constructor(pages: Pages, settings: DatabaseSettings, database: ApplicationDatabase) {
        this.#settings = settings;
        this.#database = database;
        this.#mirror = pages.mirror(databasesMirror);
        // Descriptions and sizes start empty, so the list can be shown before any file has been
        // read.
        const databases = withOpenDatabase(settings.getDbPaths(), database.path).map(entry => ({ ...plainEntry(entry), description: '', databaseSize: 0 }));
        // Counts the open database as already kept, so a start by itself writes nothing to the
        // settings.
        this.#kept = toText(databases);
        this.#mirror.change({ databases, activeDatabasePath: database.path });
        // The constructor doesn't wait for this. An application that ends meanwhile rejects it
        // with `closing`, which is no failure worth logging.
        this.#examine(databases.map(({ filePath }) => filePath)).catch(error => {
            if (error.code !== 'closing') console.error('Examining the databases failed:', error);
        });

        pages.serve(databasesService, {
            createDatabase: (_, path) => this.createDatabase(path),
            checkDatabase: (_, path) => this.checkDatabase(path),
            addDatabase: (_, path, becomeActive) => this.addDatabase(path, becomeActive),
            removeDatabase: (_, path) => this.removeDatabase(path),
            setAsActiveDatabase: (_, path) => this.setAsActiveDatabase(path),
            storeDescription: (_, path, description) => this.storeDescription(path, description),
            measureDatabase: (_, path) => this.measureDatabase(path),
            compactDatabase: (_, path) => this.compactDatabase(path)
        });
    }

    get databases(): readonly DatabaseInfo[] {
        return this.#mirror.state.databases;
    }

    /** With what `fill` writes into it before it has its name. */
    async createDatabase(filePath: string, fill?: (path: string) => Promise<void>): Promise<void> {
        // The open database is named separately because it may have been removed from the list
        // while it is still in use.
        const known = [this.#database.path, ...this.databases.map(database => database.filePath)];
        // The wished path goes first, so that destructuring parts it from the known ones.
        // Following links finds a known file under another path too.
        const [wished, ...taken] = await Promise.all([filePath, ...known].map(withoutLinks));
        if (taken.includes(wished))
            throw new Error(`"${filePath}" is one of your databases. Choose another name, so that nothing in it is lost.`);
        await initInstrumentDatabase(filePath, fill);
    }

    /** An empty file is a database without tables. */
    async checkDatabase(filePath: string): Promise<void> {
        // Reads 16 bytes at most, since that is the length of the expected start.
        const start = await readFileStart(filePath, DATABASE_START.length).catch(error => Promise.reject(describeOpenError(filePath, error)));
        // In latin1 each byte becomes one character, so the texts match only if all bytes do. A
        // file that is shorter but not empty is refused.
        if (start.length && start.toString('latin1') !== DATABASE_START) throw describeOpenError(filePath, { code: 'SQLITE_NOTADB' });
    }

    async addDatabase(filePath: string, becomeActive: boolean): Promise<void> {
        const listed = this.#find(filePath);
        // Adding a listed file again makes no second entry and keeps its compaction time; at most
        // it becomes the active one.
        if (listed) {
            if (becomeActive) this.setAsActiveDatabase(filePath);
            return;
        }
        // Clears the flag of the others, so that there is one active entry at most.
        const others = becomeActive ? this.databases.map(database => ({ ...database, isActive: false })) : this.databases;
        // The period until compaction is advised begins with the adding, as the file's own past is
        // unknown.
        const added = { filePath, isActive: becomeActive, timeOfLastDatabaseCompactOperation: Date.now(), description: '', databaseSize: 0 };
        this.#change([...others, added]);
        await this.#examine([filePath]);
    }

    removeDatabase(filePath: string): void {
        this.#change(this.databases.filter(database => database.filePath !== filePath));
    }

    setAsActiveDatabase(filePath: string): void {
        const chosen = this.#find(filePath);
        if (!chosen) throw new Error(`The database "${filePath}" is not in the list any more`);
        // Comparing objects works because `#find` returned one out of this same state.
        this.#change(this.databases.map(database => ({ ...database, isActive: database === chosen })));
    }

    async storeDescription(filePath: string, description: string): Promise<void> {
        // The open file is written through its own connection, once nothing holds it; a compaction
        // in progress comes first.
        if (this.#isOpen(filePath)) await this.#database.whenWritable(() => storeDescription(this.#database.connection, description));
        else await writeDescription({ path: filePath, description });
        // Reached only when the file has taken the description, so the list never shows one that
        // failed to be stored.
        this.#update(filePath, { description });
    }

    async measureDatabase(filePath: string): Promise<void> {
        if (!this.#find(filePath)) return;
        // What was written last may stand in the log beside the file only.
        const sizes = await Promise.all([filePath, `${filePath}-wal`].map(path => getFileSizeInBytes(path).catch(() => 0)));
        const databaseSize = sizes[0]! + sizes[1]!;
        this.#update(filePath, { databaseSize });
    }

    async compactDatabase(filePath: string): Promise<CompactionResult> {
        const compact = () => vacuum(filePath);
        // For the open file `writeInWorker` makes the writes of the main process wait until the
        // compaction is over. Nothing in this process writes through a connection to the others.
        const result = await (this.#isOpen(filePath) ? this.#database.writeInWorker(compact) : compact());
        this.#update(filePath, { timeOfLastDatabaseCompactOperation: Date.now(), databaseSize: result.sizeAfter });
        return result;
    }

    async #examine(paths: string[]): Promise<void> {
        if (paths.length === 0) return;
        const found = await examineDatabases(paths);
        // Results are matched by position, so `examineDatabases` must answer in the order of the
        // paths.
        paths.forEach((path, index) => this.#update(path, found[index]!));
    }

    #isOpen(filePath: string): boolean {
        // Compares absolute paths without following links.
        return resolve(filePath) === resolve(this.#database.path);
    }

    #find(filePath: string): DatabaseInfo | undefined {
        return this.databases.find(database => resolve(database.filePath) === resolve(filePath));
    }

    #update(filePath: string, changes: Partial<DatabaseInfo>): void {
        // Changes nothing when the path is not listed, so an answer that comes after the removal
        // doesn't bring the entry back.
        this.#change(this.databases.map(database => (database.filePath === filePath ? { ...database, ...changes } : database)));
    }

    #change(databases: DatabaseInfo[]): void {
        const text = toText(databases);
        // A size that goes from 4,096 to 8,192 leaves the text as it was: pages are told, but the
        // settings are not written.
        if (text !== this.#kept) this.#settings.setDbPaths(databases.map(plainEntry));
        this.#kept = text;
        this.#mirror.change({ databases });
    }
}

/**
 * Without the database that is open, users would not find the way back to it once they have chosen another. It is the
 * active one where the list names none.
 */
function withOpenDatabase(entries: readonly DatabaseEntry[], path: string): readonly DatabaseEntry[] {
    // A database in memory has no file that one could return to.
    if (path === ':memory:') return entries;
    const isActive = !entries.some(entry => entry.isActive);
    const isOpen = ({ filePath }: DatabaseEntry) => resolve(filePath) === resolve(path);
    // With A and B listed, neither active and B open, B gets the flag. If A has it, the list stays
    // as it is, even though B is open.
    if (entries.some(isOpen)) return isActive ? entries.map(entry => ({ ...entry, isActive: isOpen(entry) })) : entries;
    // A new file is as compact as can be.
    const timeOfLastDatabaseCompactOperation = Math.round(statSync(path).birthtimeMs) || Date.now();
    // The open database goes to the head of the list, and is active only if no other entry is.
    return [{ filePath: path, isActive, timeOfLastDatabaseCompactOperation }, ...entries];
}

/**
 * `realpath` fails for a file that doesn't exist yet, which is usual for a new name; the absolute
 * path then has to do.
 */
const withoutLinks = (path: string): Promise<string> => realpath(path).catch(() => resolve(path));

/**
 * Entries pass through `plainEntry` so that they have the same fields in the same order; otherwise
 * equal lists could give different texts.
 */
const toText = (entries: readonly DatabaseEntry[]): string => JSON.stringify(entries.map(plainEntry));

/**
 * Also takes entries with a description and a size, and drops both.
 */
const plainEntry = ({ filePath, isActive, timeOfLastDatabaseCompactOperation }: DatabaseEntry): DatabaseEntry => ({
    filePath,
    isActive,
    timeOfLastDatabaseCompactOperation
});
