import { reportError } from '../../../project/common/dialogs/project-dialogs.ts';
import { type Change, changeEntry, findEntry, readSettingsFile, type Table, writeSettings } from './settings-file.ts';

/** Changes that come together are written together, this long after the first, in milliseconds. */
const SAVE_DELAY = 500;

/** The content of one file of settings, as far as this page knows it, and what has changed here. */
export class KeptSettings {
    settings: Table = {};
    /** The places of what isn't written yet: other runs may have changed the rest meanwhile. */
    private changed = new Map<string, readonly string[]>();
    /** The file that holds them: "Save As" gives the project another one. */
    private keptIn: string | undefined;
    /** Some of that is new to the user, who is told when it can't be written. */
    private hasNews = false;
    private hasFailed = false;
    private loading: Promise<void> | undefined;
    private lastSave: Promise<void> = Promise.resolve();
    /** There is nothing, or an application of this user has written it. */
    private isOwn = true;
    private timer: ReturnType<typeof setTimeout> | undefined;

    /** Without a file all is kept as long as the project is open. */
    constructor(private readonly getPath: () => string | undefined) {}

    /** Reads what is stored, the first time it is called. */
    load(): Promise<void> {
        return (this.loading ??= this.read());
    }

    /** Reads again what others have written since. */
    async refresh(): Promise<void> {
        await this.load();
        await this.save();
        await this.read(true).catch(error => console.warn('What other runs have kept is missing:', error));
    }

    async isWrittenHere(): Promise<boolean> {
        await this.load();
        return this.isOwn;
    }

    /** The user has agreed to run with them. */
    async takeOver(): Promise<void> {
        if (await this.isWrittenHere()) return;
        this.isOwn = true;
        await (this.lastSave = this.writeAll());
    }

    get(place: readonly string[]): unknown {
        return findEntry(this.settings, place);
    }

    /** Without a value the entry goes. */
    change(place: readonly string[], value: unknown): void {
        this.hasNews = true;
        this.note(place, value);
    }

    /** Gives an entry another place, or none. */
    move(from: readonly string[], to?: readonly string[]): void {
        if (to) this.note(to, this.get(from));
        this.note(from, undefined);
    }

    private note(place: readonly string[], value: unknown): void {
        changeEntry(this.settings, [place, value === undefined ? value : JSON.parse(JSON.stringify(value ?? null))]);
        this.changed.set(JSON.stringify(place), place);
        this.timer ??= setTimeout(() => void this.save(), SAVE_DELAY);
    }

    /** Writes what has changed, behind what is being written. It is on its way at once: the page may be about to go. */
    save(): Promise<void> {
        clearTimeout(this.timer);
        this.timer = undefined;
        const hasMoved = this.keptIn !== undefined && this.keptIn !== this.getPath();
        if (hasMoved) this.lastSave = this.writeAll();
        else if (this.changed.size > 0) this.lastSave = this.write(this.changes);
        return this.lastSave;
    }

    private get changes(): Change[] {
        return Array.from(this.changed.values(), place => [place, this.get(place)]);
    }

    private writeAll(): Promise<void> {
        return this.write({ settings: this.settings, isOwn: this.isOwn });
    }

    private async read(isAgain = false): Promise<void> {
        const path = this.getPath();
        const { lastSave } = this;
        const stored = path && (await readSettingsFile(path));
        if (lastSave !== this.lastSave) return this.read(isAgain);
        // Nobody asks the user again whether to run with what somebody else has put there.
        if (!stored || (isAgain && this.isOwn && !stored.isOwn)) return;
        this.keptIn = path;
        this.isOwn = stored.isOwn;
        const { changes } = this;
        this.settings = stored.settings;
        // What was changed before it came counts.
        for (const change of changes) changeEntry(this.settings, change);
    }

    private async write(content: Parameters<typeof writeSettings>[1]): Promise<void> {
        const path = this.getPath();
        if (!path) return;
        const { changed, hasNews, keptIn } = this;
        this.changed = new Map();
        this.hasNews = false;
        this.keptIn = path;
        try {
            await writeSettings(path, content);
            this.hasFailed = false;
        } catch (error) {
            this.changed = new Map([...changed, ...this.changed]);
            this.keptIn = keptIn;
            if (!hasNews) return;
            this.hasNews = true;
            // Runs save again and again.
            if (!this.hasFailed) reportError(`Failed to save runtime settings: ${(error as Error).message}`);
            this.hasFailed = true;
        }
    }
}
