import { join } from 'node:path';
import { writeFileSafely } from '../../../base/node/safe-write.ts';
import { type RecentFile, settingsMirror, settingsService, type SettingsState } from '../../common/settings/settings-service.ts';
import type { MirrorSource } from '../messages/mirrors.ts';
import type { Notices } from '../messages/notices.ts';
import type { Pages } from '../messages/pages.ts';
import { type DatabaseEntry, readSettingsFile, type SavedWindowState, type SettingsData } from './settings-file.ts';

/** After a failure, in milliseconds. */
const RETRY_INTERVAL = 10_000;

/** The one owner of the settings file: it reads it at start, and writes it whole after every change. */
export class Settings {
    /** What the user should hear about the file that was read. */
    readonly problem: string | undefined;
    #notices: Notices | undefined;
    #path: string;
    #data: SettingsData;
    #latest: string;
    #written: string;
    #saving: Promise<void> = Promise.resolve();
    #isLocked: boolean;
    #retry: NodeJS.Timeout | undefined;
    #mirror: MirrorSource<SettingsState> | undefined;

    constructor(userDataFolder: string) {
        this.#path = join(userDataFolder, '.brivon.json');
        const { data, problem, isLocked = false } = readSettingsFile(this.#path);
        this.#data = data;
        this.problem = problem;
        this.#isLocked = isLocked;
        this.#latest = this.#written = this.#text;
    }

    /** Lets pages read and change the settings. */
    serve(pages: Pages, notices: Notices): MirrorSource<SettingsState> {
        this.#notices = notices;
        if (this.problem) notices.tell('settings', 'warning', this.problem);
        this.#mirror = pages.mirror(settingsMirror);
        this.#mirror.change(this.#state);
        pages.serve(settingsService, {
            change: (_, values) => this.#change(values),
            setMRU: (_, mru) => {
                const isSame = mru.length === this.mru.length && mru.every((entry, i) => entry.filePath === this.mru[i]!.filePath);
                return isSame ? undefined : this.#change({ mru });
            },
            setMruFilePath: (_, entry) => this.setMruFilePath(entry)
        });
        return this.#mirror;
    }

    get mru(): readonly RecentFile[] {
        return this.#data.mru;
    }

    get isDarkTheme(): boolean {
        return this.#data.isDarkTheme;
    }

    /** The chosen locale; the system's when none is chosen, or the file names none that can exist. */
    getLocale(): string {
        try {
            return Intl.getCanonicalLocales(this.#data.locale)[0]!;
        } catch {
            return Intl.DateTimeFormat().resolvedOptions().locale;
        }
    }

    getDateFormat(): string {
        return this.#data.dateFormat || 'L';
    }

    getTimeFormat(): string {
        return this.#data.timeFormat || 'LTS';
    }

    /** The database that the file names for this run; changes of the list take effect at the next start. */
    get activeDbPath(): string {
        return this.#data.activeDbPath;
    }

    getDbPaths(): readonly DatabaseEntry[] {
        return this.#data.dbPaths;
    }

    setDbPaths(dbPaths: DatabaseEntry[]): Promise<void> {
        return this.#change({ dbPaths });
    }

    getWindowState(url: string): SavedWindowState | undefined {
        return this.#data.windowStates[url];
    }

    setWindowState(url: string, state: SavedWindowState): Promise<void> {
        return this.#change({ windowStates: { ...this.#data.windowStates, [url]: state } });
    }

    setMruFilePath(entry: RecentFile): Promise<void> {
        return this.#change({ mru: [entry, ...this.mru.filter(({ filePath }) => filePath !== entry.filePath)] });
    }

    removeFromMru(filePath: string): Promise<void> {
        return this.#change({ mru: this.mru.filter(entry => entry.filePath !== filePath) });
    }

    /** Completes when the file holds every change so far; what could not be written before is tried again. */
    saved(): Promise<void> {
        return (this.#saving = this.#saving.then(() => this.#save()));
    }

    /** Pages see the change at once; the result completes when the file holds it. */
    #change(patch: Partial<SettingsData>): Promise<void> {
        Object.assign(this.#data, patch);
        const text = this.#text;
        if (text !== this.#latest) {
            this.#latest = text;
            this.#mirror?.change(this.#state);
            void this.saved();
        }
        return this.#saving;
    }

    /** Changes that came while the file was being written are written together. */
    async #save(): Promise<void> {
        const text = this.#latest;
        if (text === this.#written || this.#isLocked) return;
        try {
            await writeFileSafely(this.#path, text, { mode: 0o600 });
            this.#written = text;
            this.#notices?.settle('unsaved settings');
        } catch (error) {
            console.error(`The settings file "${this.#path}" can't be written:`, error);
            const { message } = error as Error;
            this.#notices?.tell('unsaved settings', 'error', `Your settings can't be saved: ${message}. This is tried again until it succeeds.`);
            clearTimeout(this.#retry);
            this.#retry = setTimeout(() => void this.saved(), RETRY_INTERVAL).unref();
        }
    }

    get #text(): string {
        return JSON.stringify(this.#data, undefined, 2);
    }

    get #state(): SettingsState {
        const { initial } = settingsMirror;
        const data = Object.fromEntries(Object.entries(initial).map(([name, usual]) => [name, this.#data[name as keyof SettingsState] ?? usual]));
        return { ...initial, ...data, locale: this.getLocale(), dateFormat: this.getDateFormat(), timeFormat: this.getTimeFormat() };
    }
}
