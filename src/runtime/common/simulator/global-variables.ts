import type { AssetMap } from '../../../build/common/assets/asset-map.ts';
import type { Engine } from '../../../engine/common/run/engine.ts';
import { isJson } from '../../../engine/common/values/containers.ts';
import { jsonChanges } from '../../../engine/common/values/variable-list.ts';
import type { DataContext } from '../../../flow/common/data-context.ts';
import { constructorParamsOf } from '../../../flow/common/types/object-variable-types.ts';
import { getObjectVariableTypeFromType } from '../../../flow/common/types/project-value-types.ts';
import { isObjectType } from '../../../flow/common/types/value-type-names.ts';
import type { Variable } from '../../../flow/common/variables/variable.ts';
import { getClassInfo } from '../../../project/common/model/object-tree.ts';
import { getFlowPropertyKind } from '../../../project/common/model/property-flags.ts';
import { valueOf, visitObjects } from '../../../project/common/model/visit-objects.ts';
import type { Project } from '../../../project/common/project/project.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';
import type { RuntimeSettings } from '../settings/runtime-settings.ts';

/** What changes is kept while the run goes on: nobody is asked before a computer fails. So long after a change, in milliseconds. */
const SAVE_DELAY = 1000;
/** Some change all the time. */
const SAVE_INTERVAL = 10_000;

/** Whether a step names the variable as the place for what it makes: then the user need not make it. */
function isSetByFlow(project: Project, { fullName }: Variable): boolean {
    for (const object of visitObjects(project))
        for (const propertyInfo of getClassInfo(object).properties)
            if (getFlowPropertyKind(object, propertyInfo) === 'assignable' && String(valueOf(object, propertyInfo)).trim() === fullName) return true;
    return false;
}

interface TrackedVariable {
    variable: Variable;
    /** Its number in the engine. */
    index: number;
    /** As last seen by the application. */
    value: unknown;
    /** What is stored, or the value with which the run has begun: another run may have stored a newer one. */
    kept: string | undefined;
}

/** Gives a global variable of the engine a value of the application. */
export function setGlobal({ hostObjects, types, globals }: Engine, { index, type }: { index: number; type: string }, value: unknown): void {
    const taken = hostObjects.take(value, type);
    globals.set(index, isObjectType(type) ? taken : types.values.convert(taken, type));
}

/** The program of a device isn't here, so the variables that it keeps begin as the project says. The image ends before them. */
export function startDeviceVariables(engine: Engine, { globalVariables }: AssetMap, dataContext: DataContext): void {
    for (const variable of globalVariables)
        if (variable.index >= engine.image.globalVariables.length) setGlobal(engine, variable, dataContext.get(variable.name));
}

/**
 * The variables of a dashboard that matter beyond its run: persistent ones, and those with objects of the application, such as
 * instruments. Everybody knows them by their full names, which are unique over all projects that take part.
 */
export class GlobalVariables {
    private tracked: TrackedVariable[] = [];
    private lastJsonChange = jsonChanges.count;
    private saveTimer: ReturnType<typeof setTimeout> | undefined;
    private lastSave = -Infinity;

    constructor(
        private readonly store: ProjectStore,
        private readonly dataContext: DataContext,
        private readonly storedValues: RuntimeSettings | undefined
    ) {}

    /** Finds the values to start with. The user is asked how to make an object that has none yet. */
    async load(map: AssetMap): Promise<void> {
        await this.storedValues?.loadForRun();
        const indexes = new Map(map.globalVariables.map(({ name, index }) => [name, index]));
        let instrument = this.store.context.type === 'instrument-dashboard' ? this.store.context.instrument : undefined;
        for (const variable of this.store.project!.allGlobalVariables as readonly Variable[]) {
            const index = indexes.get(variable.fullName);
            if (index === undefined || !(variable.persistent || isObjectType(variable.type))) continue;
            // The first variable for one holds the instrument whose dashboard it is.
            const own = variable.type === 'object:Instrument' ? instrument : undefined;
            if (own) instrument = undefined;
            const value = (await this.findFirstValue(variable, own)) ?? null;
            this.dataContext.set(variable.fullName, value);
            const tracked: TrackedVariable = { variable, index, value, kept: undefined };
            tracked.kept = JSON.stringify(this.toStore(tracked));
            this.tracked.push(tracked);
        }
    }

    /** What is stored, unless it is given; where that is gone or missing, what the user chooses. */
    private async findFirstValue(variable: Variable, given: unknown): Promise<unknown> {
        const type = getObjectVariableTypeFromType(this.store, variable.type);
        await type?.ready?.();
        const value = given ?? (variable.persistent ? this.storedValues?.getVariableValue(variable) : undefined);
        if (!isObjectType(variable.type)) return value ?? this.dataContext.get(variable.fullName);
        const isThere = value !== undefined && value !== null && type?.getValue?.(value) !== null;
        return isThere ? value : ((await this.makeObject(variable, value)) ?? value);
    }

    private async makeObject(variable: Variable, former: unknown): Promise<unknown> {
        const type = getObjectVariableTypeFromType(this.store, variable.type);
        if (!type?.editConstructorParams || !variable.persistent) return undefined;
        const stored = this.storedValues?.getStoredValue(variable);
        // A flow that sets it asks when it likes, but doesn't know of a choice of which too little was kept.
        const isLost = stored !== undefined && former === undefined;
        if (!isLost && (this.store.context.type === 'run-embedded' || isSetByFlow(this.store.project!, variable))) return undefined;
        const params = await type.editConstructorParams(variable, stored, true);
        if (!params) return undefined;
        // What the user has chosen stays, however the run goes.
        this.storedValues?.setVariableValue(variable, params);
        return type.createValue(params, true);
    }

    /** Gives the engine the values, before anything runs. */
    start(engine: Engine): void {
        for (const { variable, index, value } of this.tracked) setGlobal(engine, { index, type: variable.type }, value);
    }

    /** Shows the application what the flows have changed. */
    refresh(engine: Engine): void {
        const hasJsonChanged = this.lastJsonChange !== jsonChanges.count;
        this.lastJsonChange = jsonChanges.count;
        for (const tracked of this.tracked) {
            const value = engine.globals.get(tracked.index);
            if (Object.is(value, tracked.value) && !(hasJsonChanged && isJson(value))) continue;
            tracked.value = value;
            this.dataContext.set(tracked.variable.fullName, value);
            if (tracked.variable.persistent) this.saveSoon();
        }
        // Whether the last values count is decided by whoever ends the run.
        if (engine.isStopped) this.stopSaving();
    }

    /** The application replaces an object, for example by one with other parameters. */
    setObject(engine: Engine, fullName: string, object: unknown): void {
        const tracked = this.tracked.find(({ variable }) => variable.fullName === fullName);
        if (tracked) setGlobal(engine, { index: tracked.index, type: tracked.variable.type }, object);
    }

    /** Keeps the values for the next run. Of an object the way to make it again is kept. */
    async save(): Promise<void> {
        this.stopSaving();
        this.lastSave = performance.now();
        for (const tracked of this.tracked) {
            const value = this.toStore(tracked);
            const text = JSON.stringify(value);
            if (text === undefined || text === tracked.kept) continue;
            tracked.kept = text;
            this.storedValues?.setVariableValue(tracked.variable, value);
        }
        await this.storedValues?.save();
    }

    /** Nothing for what isn't kept. */
    private toStore({ variable, value }: TrackedVariable): unknown {
        if (!variable.persistent || value === null || value === undefined) return undefined;
        const type = getObjectVariableTypeFromType(this.store, variable.type);
        return type ? (constructorParamsOf(type, value) ?? null) : value;
    }

    private saveSoon(): void {
        this.saveTimer ??= setTimeout(() => void this.save(), Math.max(SAVE_DELAY, this.lastSave + SAVE_INTERVAL - performance.now()));
    }

    private stopSaving(): void {
        clearTimeout(this.saveTimer);
        this.saveTimer = undefined;
    }
}
