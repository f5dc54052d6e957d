import { getObjectVariableTypeFromType } from '../../../flow/common/types/project-value-types.ts';
import type { Variable } from '../../../flow/common/variables/variable.ts';
import { getClassName } from '../../../project/common/model/labels.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { findByLastingKey, getLastingKey, isLastingKey } from '../../../project/common/project/lasting-keys.ts';
import { isValidUrl } from '../../../project/common/store/file-paths.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { isKnownDashboard, letDashboardRun } from '../../../project/common/store/known-dashboards.ts';
import type { InstrumentSettings, ProjectStore } from '../../../project/common/store/project-store.ts';
import { KeptSettings } from './kept-settings.ts';
import { findEntry, MARK, readSettingsFile, type Table, writeSettings } from './settings-file.ts';

/** The parts that aren't written by flows. Their names stand in stored files. */
const VARIABLES = '__persistentVariables';
const LAYOUTS = '__dockingManagerContainerLayouts';
const DASHBOARDS = '__embeddedDashboards';

declare module '../../../project/common/store/project-store.ts' {
    interface ProjectStore {
        /** Absent where nothing is kept between runs. */
        runtimeSettings?: RuntimeSettings;
    }
}

/**
 * What a project keeps from one run to the next: in a file beside its own, with what runs inside of it, or with the instrument whose dashboard
 * it is. Variables go by their lasting keys, widgets by their place in the run.
 */
export class RuntimeSettings {
    private readonly kept: KeptSettings;
    /** Where it stands in there. */
    private readonly place: readonly string[];
    private loading: Promise<void> | undefined;

    constructor(private readonly store: ProjectStore) {
        const { context } = store;
        const { around, ofInstrument } = this;
        this.kept = around?.kept ?? new KeptSettings(() => this.getSettingsFilePath());
        if (context.type === 'run-embedded') this.place = [...(around?.place ?? []), DASHBOARDS, context.dashboardPath];
        else this.place = ofInstrument ? [DASHBOARDS, ofInstrument.dashboard] : [];
    }

    /** Those of the run in which this one is embedded. */
    private get around(): RuntimeSettings | undefined {
        const { context } = this.store;
        return context.type === 'run-embedded' ? context.parentProjectStore.runtimeSettings : undefined;
    }

    private get ofInstrument(): InstrumentSettings | undefined {
        const { context } = this.store;
        return context.type === 'instrument-dashboard' ? context.settings : undefined;
    }

    /** Reads the file while the project itself is still being read: `load` then has it at once, and tells when that has failed. */
    readAhead(): void {
        this.kept.load().catch(() => {});
    }

    /** Reads what is stored, the first time it is called. */
    load(): Promise<void> {
        return (this.loading ??= this.read());
    }

    /** To be called when a run begins: another one of the project may have ended since. */
    async loadForRun(): Promise<void> {
        await this.load();
        if (this.store.context.type !== 'run-embedded') await this.kept.refresh();
    }

    /** The file lies beside the project's, and comes from whom that comes: values in it can become arguments of programs. */
    async isWrittenHere(): Promise<boolean> {
        await this.load();
        return this.kept.isWrittenHere();
    }

    /** The user has agreed to run with them. */
    takeOver(): Promise<void> {
        return this.kept.takeOver();
    }

    save(): Promise<void> {
        return this.kept.save();
    }

    /** Nothing where no file can stand beside the project's own, as in a scrapbook: then all is kept as long as the project is open. */
    getSettingsFilePath(): string | undefined {
        const { filePath, context } = this.store;
        if (context.type === 'run-embedded') return undefined;
        if (this.ofInstrument) return this.ofInstrument.path;
        return filePath && !isValidUrl(filePath) ? getPathBeside(filePath) : undefined;
    }

    get settings(): Table {
        return (this.kept.get(this.place) ?? {}) as Table;
    }

    // Persistent variables

    /** As it is written: of an object, how it was made. */
    getStoredValue(variable: Variable): unknown {
        return this.get(VARIABLES, getLastingKey(variable)) ?? undefined;
    }

    getVariableValue(variable: Variable): unknown {
        const value = this.getStoredValue(variable);
        if (value === undefined) return undefined;
        const objectType = getObjectVariableTypeFromType(this.store, variable.type);
        if (objectType) return objectType.createValue(value, this.store.runtime !== undefined);
        return variable.type === 'date' ? new Date(value as string) : value;
    }

    setVariableValue(variable: Variable, value: unknown): void {
        this.change([VARIABLES, getLastingKey(variable)], value);
    }

    // What flows write

    readSettings(key: string): unknown {
        return this.get(checkKey(key));
    }

    writeSettings(key: string, value: unknown): void {
        this.change([checkKey(key)], value);
    }

    // How the user has arranged the panels of a running page

    readDockingManagerContainerLayout(placeInRun: string): unknown {
        this.moveFromWidget(LAYOUTS, placeInRun);
        return this.get(LAYOUTS, placeInRun);
    }

    writeDockingManagerContainerLayout(placeInRun: string, layout: unknown): void {
        this.change([LAYOUTS, placeInRun], layout);
    }

    /** Wherever it stands in a run. */
    forgetDockingManagerContainerLayouts(container: QelObject): void {
        const key = getLastingKey(container);
        for (const place of this.keysOf(LAYOUTS)) if (place.split(' ')[0] === key) this.change([LAYOUTS, place], undefined);
    }

    private get(...place: string[]): unknown {
        return this.kept.get([...this.place, ...place]);
    }

    private change(place: readonly string[], value: unknown): void {
        this.kept.change([...this.place, ...place], value);
    }

    private move(from: readonly string[], to: readonly string[] | undefined): void {
        this.kept.move([...this.place, ...from], to && [...this.place, ...to]);
    }

    private keysOf(table: string): string[] {
        return Object.keys((this.get(table) as Table | undefined) ?? {});
    }

    private async read(): Promise<void> {
        const { context, filePath } = this.store;
        const { around, ofInstrument } = this;
        if (ofInstrument)
            await takeFromExtension(getPathBeside(filePath!), ofInstrument).catch(error => console.warn('What the dashboard kept with its extension is missing:', error));
        await (around ?? this.kept).load();
        if (context.type === 'run-embedded') around?.moveFromWidget(DASHBOARDS, context.dashboardPath);
        this.replaceOldKeys();
    }

    // What earlier versions have stored

    /** Variables went by their names, and widgets by their positions, which can be another's by the next time. */
    private replaceOldKeys(): void {
        const { project } = this.store;
        if (!project) return;
        const findWidget = (className: string) => (path: string) =>
            getProjectStore(project).openProjectsManager.projects.map(used => findByLastingKey(used, path)).find(found => found && !Array.isArray(found) && getClassName(found) === className);
        const findVariable = (name: string) => (project.allGlobalVariables as readonly Variable[]).find(({ fullName }) => fullName === name);
        const finders = [[VARIABLES, findVariable], [LAYOUTS, findWidget('ContainerWidget')], [DASHBOARDS, findWidget('EmbeddedDashboardWidget')]] as const;
        for (const [table, find] of finders)
            for (const key of this.keysOf(table)) {
                if (isLastingKey(key)) continue;
                const found = find(key);
                // It may be that of an import that can't be read just now.
                if (!found && project.settings.general.imports.some(({ projectFilePath, project: imported }) => projectFilePath && !imported)) continue;
                this.move([table, key], found && [table, getLastingKey(found)]);
            }
    }

    /** What stood under the widget alone is that of the first of its places that asks for it. */
    private moveFromWidget(table: string, placeInRun: string): void {
        const key = placeInRun.split(' ')[0]!;
        const value = this.get(table, key);
        if (key === placeInRun || value === undefined || this.get(table, placeInRun) !== undefined) return;
        this.move([table, key], [table, placeInRun]);
    }
}

const getPathBeside = (projectPath: string): string => `${projectPath}-runtime-settings`;

/**
 * All instruments of a kind had one file, in the folder of their extension. Each that is there now goes on with what it has shown last; one
 * that comes later begins with nothing.
 */
async function takeFromExtension(shared: string, { dashboard, findPathsOfAll }: InstrumentSettings): Promise<void> {
    const stored = await readSettingsFile(shared);
    if (!stored?.isOwn || Object.keys(stored.settings).length === 0) return;
    const place = [DASHBOARDS, dashboard];
    for (const path of await findPathsOfAll()) {
        // An earlier attempt may have come that far.
        const own = await readSettingsFile(path);
        if (findEntry(own?.settings ?? {}, place) === undefined) await writeSettings(path, [[place, stored.settings]]);
    }
    await writeSettings(shared, { settings: {}, isOwn: true });
}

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
