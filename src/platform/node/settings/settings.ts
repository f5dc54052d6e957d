import { join } from 'node:path';
import { type RecentFile, settingsMirror, settingsService, type SettingsState } from '../../common/settings/settings-service.ts';
import type { MirrorSource } from '../messages/mirrors.ts';
import type { Notices } from '../messages/notices.ts';
import type { Pages } from '../messages/pages.ts';
import { KeptFile } from './kept-file.ts';
import { type DatabaseEntry, lookAtRecentFile, readSettingsFile, type SavedWindowState, type SettingsData } from './settings-file.ts';

/** The one owner of the settings file: it reads it at start, and writes it whole after every change. */
export class Settings {
    /** What the user should hear about the file that was read. */
    readonly problem: string | undefined;
    readonly #file: KeptFile;
    readonly #isLocked: boolean;
    #data: SettingsData;
    #mirror: MirrorSource<SettingsState> | undefined;

    constructor(userDataFolder: string) {
        const path = join(userDataFolder, '.brivon.json');
        const { data, problem, isLocked = false } = readSettingsFile(path);
        this.#data = data;
        this.problem = problem;
        this.#isLocked = isLocked;
        this.#file = new KeptFile(path, () => this.#text, {
            matter: 'unsaved settings',
            kind: 'error',
            text: "Your settings can't be saved. This is tried again until it succeeds."
        });
    }

    /** Lets pages read and change the settings. */
    serve(pages: Pages, notices: Notices): MirrorSource<SettingsState> {
        this.#file.notices = notices;
        if (this.problem) notices.tell('settings', 'warning', this.problem);
        this.#mirror = pages.mirror(settingsMirror);
        this.#mirror.change(this.#state);
        void this.#lookAtRecentFiles();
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
        return this.#isLocked ? Promise.resolve() : this.#file.save();
    }

    /** What is gone leaves the list. The file follows when it is written next. */
    async #lookAtRecentFiles(): Promise<void> {
        for (const entry of this.mru) {
            const found = await lookAtRecentFile(entry);
            if (found === entry) continue;
            this.#data.mru = this.mru.flatMap(known => (known === entry ? (found ?? []) : known));
            this.#mirror?.change(this.#state);
        }
    }

    /** Pages see the change at once; the result completes when the file holds it. */
    #change(patch: Partial<SettingsData>): Promise<void> {
        const before = this.#text;
        Object.assign(this.#data, patch);
        if (this.#text !== before) this.#mirror?.change(this.#state);
        return this.saved();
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
