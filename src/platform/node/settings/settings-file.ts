import { stat } from 'node:fs/promises';
import { dirname, resolve } from 'node:path';
import * as v from 'valibot';
import { isRecord } from '../../../base/common/is-record.ts';
import { isWebAddress } from '../../../base/common/web-address.ts';
import { readForeignFile } from '../../../base/node/files.ts';
import { putAside, readOwnFile } from '../../../base/node/own-files.ts';
import { type RecentFile, recentFile } from '../../common/settings/settings-service.ts';
import type { Rectangle } from '../desktop/desktop-window.ts';

export interface SavedWindowState {
    /** The last bounds of the window when it was neither maximized, minimized nor full screen. */
    bounds: Rectangle;
    isMaximized: boolean;
    isFullScreen: boolean;
    /** The display that the window was on. */
    displayBounds: Rectangle;
}

/** A list from which entries that can't be understood are left out. */
const listOf = <Schema extends v.GenericSchema>(schema: Schema) =>
    v.pipe(
        v.fallback(v.array(v.unknown()), []),
        v.transform(entries => {
            const read = entries.map(entry => v.safeParse(schema, entry));
            return read.flatMap(({ success, output }) => (success ? [output as v.InferOutput<Schema>] : []));
        })
    );

const databaseEntry = v.object({
    filePath: v.pipe(v.string(), v.nonEmpty()),
    /** The entry to use at the next start. */
    isActive: v.fallback(v.boolean(), false),
    timeOfLastDatabaseCompactOperation: v.fallback(v.pipe(v.number(), v.minValue(1)), () => Date.now())
});

export type DatabaseEntry = v.InferOutput<typeof databaseEntry>;

/** Absent when there is none, and "" from when it is taken away until the next start. */
const webAddress = v.fallback(v.optional(v.pipe(v.string(), v.check(isWebAddress))), undefined);

/** Every setting in the order in which it is written, with what holds when the file has none or a wrong one. */
const fields = {
    mru: listOf(recentFile),
    /** By the address of the window. */
    windowStates: v.fallback(v.record(v.string(), v.custom<SavedWindowState>(isRecord)), {}),
    activeDbPath: v.fallback(v.string(), ''),
    dbPaths: listOf(databaseEntry),
    locale: v.fallback(v.string(), ''),
    dateFormat: v.fallback(v.string(), ''),
    timeFormat: v.fallback(v.string(), ''),
    isDarkTheme: v.fallback(v.boolean(), false),
    _loaded: v.fallback(v.literal(true), true),
    showComponentsPaletteInProjectEditor: v.fallback(v.boolean(), true),
    catalogUrl: webAddress,
    examplesRepository: webAddress,
    templateServer: webAddress,
    simulatorRepository: webAddress,
    zarboDownloads: webAddress
};

/** What other versions of the application have written beside these is kept. */
const settingsSchema = v.looseObject(fields);

export type SettingsData = v.InferOutput<v.ObjectSchema<typeof fields, undefined>>;

export interface ReadSettings {
    data: SettingsData;
    /** What went wrong, for the user. */
    problem?: string;
    /** The unreadable file could not be put aside: it must not be overwritten. */
    isLocked?: boolean;
}

/** Reads the settings. A file that can't be read or understood is put aside under another name, never overwritten. */
export function readSettingsFile(path: string): ReadSettings {
    try {
        return { data: understand(JSON.parse(readOwnFile(path).replace(/^\uFEFF/, '')), dirname(path)) };
    } catch (error) {
        if ((error as NodeJS.ErrnoException).code === 'ENOENT') {
            console.info(`Settings file "${path}" doesn't exist.`);
            return { data: v.parse(settingsSchema, {}) };
        }
        console.error(`The settings file "${path}" can't be used:`, error);
        return { data: v.parse(settingsSchema, {}), ...giveUp(path) };
    }
}

function giveUp(path: string): Omit<ReadSettings, 'data'> {
    const kept = putAside(path);
    if (kept !== undefined) return { problem: `The settings file was damaged, so the usual settings apply. The damaged file is kept as "${kept}".` };
    return {
        problem: `The settings file "${path}" can't be read or moved, so the usual settings apply and changes of them are not kept.`,
        isLocked: true
    };
}

function understand(stored: unknown, folder: string): SettingsData {
    if (!isRecord(stored)) throw new Error('The settings file holds no settings');
    // Older files name one database.
    const { dbPath, ...rest } = stored;
    const data = v.parse(settingsSchema, { dbPaths: [{ filePath: dbPath, isActive: true }], ...rest });
    // From wherever the application is started, it is the same file.
    data.dbPaths = data.dbPaths.map(entry => ({ ...entry, filePath: resolve(folder, entry.filePath) }));
    data.activeDbPath = data.dbPaths.find(entry => entry.isActive)?.filePath ?? '';
    return data;
}

/**
 * What is known of a recent file, with its type, or nothing when it is gone. It may be on a disk that answers late or never, so the start
 * doesn't wait for it.
 */
export async function lookAtRecentFile(entry: RecentFile): Promise<RecentFile | undefined> {
    const { filePath } = entry;
    try {
        await stat(filePath);
        if (entry.projectType) return entry;
        const projectType = JSON.parse((await readForeignFile(filePath)).toString())?.settings?.general?.projectType;
        return typeof projectType === 'string' ? { ...entry, projectType } : entry;
    } catch (error) {
        return ['ENOENT', 'ENOTDIR'].includes((error as NodeJS.ErrnoException).code ?? '') ? undefined : entry;
    }
}
