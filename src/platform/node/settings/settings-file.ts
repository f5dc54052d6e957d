import { existsSync, readFileSync, renameSync } from 'node:fs';
import type { RecentFile } from '../../common/settings/settings-service.ts';
import type { Rectangle } from '../desktop/desktop-window.ts';

export interface SavedWindowState {
    /** The last bounds of the window when it was neither maximized, minimized nor full screen. */
    bounds: Rectangle;
    isMaximized: boolean;
    isFullScreen: boolean;
    /** The display that the window was on. */
    displayBounds: Rectangle;
}

export interface DatabaseEntry {
    filePath: string;
    /** The entry to use at the next start. */
    isActive: boolean;
    timeOfLastDatabaseCompactOperation: number;
}

/** The settings file, its fields in the order in which they are written. */
export interface SettingsData {
    mru: RecentFile[];
    windowStates: Record<string, SavedWindowState>;
    activeDbPath: string;
    dbPaths: DatabaseEntry[];
    locale: string;
    dateFormat: string;
    timeFormat: string;
    isDarkTheme: boolean;
    _loaded: true;
    showComponentsPaletteInProjectEditor: boolean;
    /** Absent when there is none. */
    catalogUrl?: string | undefined;
}

const defaultSettings = (): SettingsData => ({
    mru: [],
    windowStates: {},
    activeDbPath: '',
    dbPaths: [],
    locale: '',
    dateFormat: '',
    timeFormat: '',
    isDarkTheme: false,
    _loaded: true,
    showComponentsPaletteInProjectEditor: true
});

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
        const data = defaultSettings();
        applyStored(data, JSON.parse(readFileSync(path, 'utf8').replace(/^\uFEFF/, '')));
        return { data };
    } catch (error) {
        if ((error as NodeJS.ErrnoException).code === 'ENOENT') {
            console.info(`Settings file "${path}" doesn't exists.`);
            return { data: defaultSettings() };
        }
        console.error(`The settings file "${path}" can't be used:`, error);
        return { data: defaultSettings(), ...putAside(path) };
    }
}

function putAside(path: string): Omit<ReadSettings, 'data'> {
    const kept = `${path}.damaged-${new Date().toISOString().replace(/[:.]/g, '-')}`;
    try {
        renameSync(path, kept);
        return { problem: `The settings file was damaged, so the usual settings apply. The damaged file is kept as "${kept}".` };
    } catch {
        return {
            problem: `The settings file "${path}" can't be read or moved, so the usual settings apply and changes of them are not kept.`,
            isLocked: true
        };
    }
}

function applyStored(data: SettingsData, stored: unknown): void {
    if (!isRecord(stored)) throw new Error('The settings file holds no settings');

    data.mru = recordsOf(stored['mru'])
        .filter(({ filePath }) => typeof filePath === 'string' && existsSync(filePath))
        .map(entry => withProjectType(entry as unknown as RecentFile));
    if (isRecord(stored['windowStates'])) data.windowStates = stored['windowStates'] as SettingsData['windowStates'];
    data.dbPaths = readDatabaseEntries(stored);
    data.activeDbPath = data.dbPaths.find(entry => entry.isActive)?.filePath ?? '';

    if (typeof stored['locale'] === 'string') data.locale = stored['locale'];
    if (typeof stored['dateFormat'] === 'string') data.dateFormat = stored['dateFormat'];
    if (typeof stored['timeFormat'] === 'string') data.timeFormat = stored['timeFormat'];
    if (typeof stored['isDarkTheme'] === 'boolean') data.isDarkTheme = stored['isDarkTheme'];
    const showPalette = stored['showComponentsPaletteInProjectEditor'];
    if (typeof showPalette === 'boolean') data.showComponentsPaletteInProjectEditor = showPalette;
    if (typeof stored['catalogUrl'] === 'string' && /^https?:/i.test(stored['catalogUrl'])) data.catalogUrl = stored['catalogUrl'];
}

/** Older files name one database under `dbPath`. An entry without a path names nothing and is dropped. */
function readDatabaseEntries(stored: Record<string, unknown>): DatabaseEntry[] {
    const entries = stored['dbPaths'] === undefined ? [{ filePath: stored['dbPath'], isActive: true }] : recordsOf(stored['dbPaths']);
    return entries
        .filter(({ filePath }) => typeof filePath === 'string' && filePath !== '')
        .map((entry: Record<string, unknown>) => ({
            filePath: entry['filePath'] as string,
            isActive: Boolean(entry['isActive']),
            timeOfLastDatabaseCompactOperation: Number(entry['timeOfLastDatabaseCompactOperation']) || Date.now()
        }));
}

function withProjectType(entry: RecentFile): RecentFile {
    if (entry.projectType) return entry;
    try {
        const projectType = JSON.parse(readFileSync(entry.filePath, 'utf8'))?.settings?.general?.projectType;
        return typeof projectType === 'string' ? { ...entry, projectType } : entry;
    } catch {
        return entry;
    }
}

function recordsOf(value: unknown): Record<string, unknown>[] {
    return Array.isArray(value) ? value.filter(isRecord) : [];
}

function isRecord(value: unknown): value is Record<string, unknown> {
    return typeof value === 'object' && value !== null && !Array.isArray(value);
}
