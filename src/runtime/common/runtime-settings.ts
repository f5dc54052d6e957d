import { bytesToHex } from '../../base/common/bytes.ts';
import { sha256 } from '../../flow/common/expression/functions/sha-256.ts';
import { getObjectVariableTypeFromType } from '../../flow/common/types/project-value-types.ts';
import type { Variable } from '../../flow/common/variables/variable.ts';
import { reportError } from '../../project/common/dialogs/project-dialogs.ts';
import { isValidUrl } from '../../project/common/store/file-paths.ts';
import { getSecret, isKnownDashboard, letDashboardRun } from '../../project/common/store/known-dashboards.ts';
import type { ProjectStore } from '../../project/common/store/project-store.ts';
import { readSideFile, writeSideFile } from '../../project/common/store/side-file.ts';

/** The parts that aren't written by flows. Their names stand in stored files. */
const VARIABLES = '__persistentVariables';
const LAYOUTS = '__dockingManagerContainerLayouts';
const DASHBOARDS = '__embeddedDashboards';
/** Who can't write it has written none of the rest. */
const MARK = '__mark';

/** Changes that come together are written together, this long after the first, in milliseconds. */
const SAVE_DELAY = 500;

type Table = Record<string, unknown>;

declare module '../../project/common/store/project-store.ts' {
    interface ProjectStore {
        /** Absent where nothing is kept between runs. */
        runtimeSettings?: RuntimeSettings;
    }
}

/** What a project keeps from one run to the next, in a file beside its own. */
export class RuntimeSettings {
    settings: Table = {};
    private modified = false;
    /** The file that holds them: "Save As" gives the project another one. */
    private keptIn: string | undefined;
    private hasFailed = false;
    private loading: Promise<void> | undefined;
    private lastSave: Promise<void> = Promise.resolve();
    private secret: string | undefined;
    /** There is nothing, or an application of this user has written it. */
    private isOwn = true;
    private timer: ReturnType<typeof setTimeout> | undefined;

    constructor(private readonly store: ProjectStore) {}

    /** Reads what is stored, the first time it is called. */
    load(): Promise<void> {
        return (this.loading ??= this.read());
    }

    /** The file lies beside the project's, and comes from whom that comes: values in it can become arguments of programs. */
    async isWrittenHere(): Promise<boolean> {
        await this.load();
        return this.isOwn;
    }

    /** The user has agreed to run with them. */
    async takeOver(): Promise<void> {
        if (await this.isWrittenHere()) return;
        this.isOwn = this.modified = true;
        await this.save();
    }

    /** Writes what has changed, behind what is being written. It is on its way at once: the page may be about to go. */
    save(): Promise<void> {
        clearTimeout(this.timer);
        this.timer = undefined;
        const hasMoved = this.keptIn !== undefined && this.keptIn !== this.getSettingsFilePath();
        if (this.modified || hasMoved) this.lastSave = this.write();
        return this.lastSave;
    }

    /** Nothing where no file can stand beside the project's own, as in a scrapbook: then all is kept as long as the project is open. */
    getSettingsFilePath(): string | undefined {
        const { filePath } = this.store;
        return filePath && !isValidUrl(filePath) ? `${filePath}-runtime-settings` : undefined;
    }

    // Persistent variables

    getVariableValue(variable: Variable): unknown {
        const value = (this.settings[VARIABLES] as Table | undefined)?.[variable.fullName];
        if (value === undefined || value === null) return undefined;
        const objectType = getObjectVariableTypeFromType(this.store, variable.type);
        if (objectType) return objectType.createValue(value, this.store.runtime !== undefined);
        return variable.type === 'date' ? new Date(value as string) : value;
    }

    setVariableValue(variable: Variable, value: unknown): void {
        this.change(VARIABLES, variable.fullName, value);
    }

    // What flows write

    readSettings(key: string): unknown {
        return this.settings[checkKey(key)];
    }

    writeSettings(key: string, value: unknown): void {
        this.settings[checkKey(key)] = copy(value);
        this.noteChange();
    }

    // How the user has arranged the panels of a running page

    readDockingManagerContainerLayout(path: string): unknown {
        return (this.settings[LAYOUTS] as Table | undefined)?.[path];
    }

    writeDockingManagerContainerLayout(path: string, layout: unknown): void {
        this.change(LAYOUTS, path, layout);
    }

    private change(table: string, key: string, value: unknown): void {
        const entries = (this.settings[table] ??= {}) as Table;
        if (value === undefined) delete entries[key];
        else entries[key] = copy(value);
        this.noteChange();
    }

    private noteChange(): void {
        this.modified = true;
        this.timer ??= setTimeout(() => void this.save(), SAVE_DELAY);
    }

    private async read(): Promise<void> {
        const { context } = this.store;
        if (context.type === 'run-embedded') {
            const parent = context.parentProjectStore.runtimeSettings;
            await parent?.load();
            this.settings = copy((parent?.settings[DASHBOARDS] as Table | undefined)?.[context.dashboardPath] ?? {}) as Table;
            return;
        }
        const path = this.getSettingsFilePath();
        this.secret = await getSecret();
        const stored = path && (await readSideFile<Table>(path));
        if (!stored || Array.isArray(stored)) return;
        this.keptIn = path;
        const { [MARK]: mark, ...settings } = stored;
        this.settings = settings;
        this.isOwn = mark === this.makeMark();
    }

    /** Made at once: the page may be about to go. */
    private makeMark(): string | undefined {
        const { secret } = this;
        return secret && bytesToHex(sha256(new TextEncoder().encode(secret + JSON.stringify(this.settings) + secret)));
    }

    private async write(): Promise<void> {
        this.modified = false;
        const { context } = this.store;
        if (context.type === 'run-embedded') {
            const parent = context.parentProjectStore.runtimeSettings;
            parent?.change(DASHBOARDS, context.dashboardPath, this.settings);
            return parent?.save();
        }
        const path = this.getSettingsFilePath();
        if (!path) return;
        try {
            await writeSideFile(path, JSON.stringify({ ...this.settings, [MARK]: this.isOwn ? this.makeMark() : undefined }, undefined, 2));
            this.keptIn = path;
            this.hasFailed = false;
        } catch (error) {
            this.modified = true;
            // Runs save again and again.
            if (!this.hasFailed) reportError(`Failed to save runtime settings: ${(error as Error).message}`);
            this.hasFailed = true;
        }
    }
}

/** What a file can hold: dates become texts. */
const copy = (value: unknown): unknown => JSON.parse(JSON.stringify(value ?? null));

function checkKey(key: unknown): string {
    const name = typeof key === 'string' ? key.trim() : '';
    if (!name || [VARIABLES, LAYOUTS, DASHBOARDS, MARK].includes(name)) throw new Error('Invalid key property');
    return name;
}

/** Whether the user has agreed to all that a run would begin with: the project, what it imports, and the values that it finds. */
export const mayRunUnasked = async (store: ProjectStore): Promise<boolean> =>
    (await isKnownDashboard(store)) && (store.project?._fileDigest === undefined || (await store.runtimeSettings?.isWrittenHere()) !== false);

export async function letRunUnasked(store: ProjectStore): Promise<void> {
    await letDashboardRun(store);
    await store.runtimeSettings?.takeOver();
}
