import type { JsonObject } from '../model/class-info.ts';
import { construct } from '../model/class-registry.ts';
import { allowChanges, indexAround } from '../model/guarded-changes.ts';
import { getDefaultValue } from './default-value.ts';
import type { NewValues } from '../model/new-values.ts';
import type { ObjectStore } from '../model/object-store.ts';
import type { QelNode } from '../model/object-tree.ts';
import { PropertyType } from '../model/property-type.ts';
import { QelObject, type QelObjectClass } from '../model/qel-object.ts';
import { ObjectLoader } from './object-loader.ts';
import { toPlainCopy } from './object-writer.ts';
import { Rewiring } from './rewiring.ts';

/** Present while ids are collected, and while an object is made. */
let rewiring: Rewiring | undefined;
let loadingProject: QelObject | undefined;

/**
 * For copies that are made in several calls: starts to collect the ids that they get. To be closed with `rewireEnd` when the
 * copies are complete, without waiting for anything in between.
 */
export function rewireBegin(): void {
    const begun = (rewiring = new Rewiring());
    // When the caller fails before the end, later copies must not wait for it.
    queueMicrotask(() => {
        if (rewiring === begun) rewiring = undefined;
    });
}

/** What names the one parameter of a flow is to name the other, which stands in the project already. */
export function rewireParameter(from: string, to: string): void {
    rewiring?.parameterChanged(from, to);
}

/** Lets everything inside the copies that names another copy by its id name the new one. */
export function rewireEnd(copies: QelNode): void {
    rewiring?.apply(copies);
    rewiring = undefined;
}

/** For load hooks that rename a component's outputs: the lines that leave it follow at the end of the load. */
export function wireSourceChanged(component: QelObject, from: string, to: string): void {
    rewiring?.outputRenamed(component, from, to);
}

/** The project that is being loaded, for load hooks. */
export function getSerializationProject(): QelObject | undefined {
    return loadingProject;
}

/** Makes an object, or a list of them, that no place in the project holds yet. The JSON given stays as it is. */
export function createObject<T extends QelObject>(
    store: ObjectStore,
    json: unknown[],
    objectClass: QelObjectClass<T>,
    key?: string,
    freshIds?: boolean
): T[];
export function createObject<T extends QelObject>(
    store: ObjectStore,
    json: string | JsonObject,
    objectClass: QelObjectClass<T>,
    key?: string,
    freshIds?: boolean
): T;
export function createObject(
    store: ObjectStore,
    json: string | JsonObject | unknown[],
    objectClass: QelObjectClass,
    key?: string,
    freshIds = true
): QelObject | QelObject[] {
    const value: unknown = typeof json === 'string' ? JSON.parse(json) : toPlainCopy(json);
    return make(store, freshIds, loader => {
        if (Array.isArray(value))
            return loader.loadList(value, { name: key ?? '', type: PropertyType.Array, typeClass: objectClass }, objectClass);
        const object = loader.load(value, objectClass, undefined, key);
        if (!(object instanceof objectClass)) throw new Error(`This makes no ${objectClass.name}.`);
        return object;
    });
}

/** A new object with the default values of its class, which stands nowhere until it is added. */
export function newObject<T extends QelObject>(store: ObjectStore, objectClass: QelObjectClass<T>, values: NewValues<NoInfer<T>> = {}): T {
    const value = toPlainCopy({ ...defaultsOf(store, objectClass), ...values }) as JsonObject;
    return make(store, true, loader => loader.fill(construct(objectClass), value)) as T;
}

/** The same for one that holds thousands of others, with pauses between them. The values are taken over. */
export function* newObjectInSteps<T extends QelObject>(store: ObjectStore, objectClass: QelObjectClass<T>, values: NewValues<NoInfer<T>>): Generator<void, T> {
    const current = new Rewiring();
    const inStep = stepsOf(current, () => loadingProject);
    const json = { ...(toPlainCopy(defaultsOf(store, objectClass)) as JsonObject), ...values };
    const made = (yield* inPauses(new ObjectLoader({ store, freshIds: true, rewiring: current }).loadInSteps(json, objectClass, 1), inStep)) as T;
    inStep(() => current.apply(made));
    return made;
}

function defaultsOf(store: ObjectStore, { classInfo }: QelObjectClass): JsonObject {
    const defaults = classInfo.properties.filter(({ defaultValue, inheritable }) => defaultValue !== undefined && !inheritable);
    return { ...Object.fromEntries(defaults.map(({ name, defaultValue }) => [name, defaultValue])), ...getDefaultValue(store, classInfo) };
}

type RunStep = <Result>(step: () => Result) => Result;

/** Runs the steps of one load. Between two of them others may copy objects, or load a project too. */
function stepsOf(current: Rewiring, getProject: () => QelObject | undefined): RunStep {
    return step => {
        const outer = { rewiring, loadingProject };
        rewiring = current;
        loadingProject = getProject();
        try {
            return allowChanges(step);
        } finally {
            ({ rewiring, loadingProject } = outer);
        }
    };
}

function* inPauses<Result>(work: Generator<void, Result>, inStep: RunStep): Generator<void, Result> {
    for (;;) {
        const { done, value } = inStep(() => work.next());
        if (done) return value;
        yield;
    }
}

function make<T extends QelNode>(store: ObjectStore, freshIds: boolean, load: (loader: ObjectLoader) => T): T {
    const outer = rewiring;
    const current = (rewiring ??= new Rewiring());
    try {
        return allowChanges(() => {
            const made = load(new ObjectLoader({ store, freshIds, rewiring: current }));
            if (!outer) current.apply(made);
            return made;
        });
    } finally {
        rewiring = outer;
    }
}

interface LoadSteps<T> {
    /** Runs before anything but the settings is read. */
    afterSettings(project: T): void;
    /** Runs when everything is there, before it is rewired. */
    afterLoad(project: T): void;
}

/** Elements of lists by their places in the file, with what their load hooks threw. */
export type Unreadable = Map<string, unknown>;

/**
 * Loads a whole project's JSON, which it takes over, with pauses between the elements of lists down to that depth. Elements that are known as unreadable stay as they are. When there are
 * more of them, it adds these and answers nothing: the JSON has to be read again, for their hooks may have changed it.
 */
export function* loadRoot<T extends QelObject>(
    store: ObjectStore,
    json: JsonObject,
    projectClass: QelObjectClass<T>,
    unreadable: Unreadable,
    { afterSettings, afterLoad }: LoadSteps<T>,
    depth: number
): Generator<void, T | undefined> {
    const current = new Rewiring();
    const failures: Unreadable = new Map();
    let root: QelObject | undefined;
    const work = new ObjectLoader({
        store,
        freshIds: false,
        rewiring: current,
        wholeProject: {
            unreadable,
            begin: project => {
                loadingProject = root = project;
                indexAround(project)?.beginLoading(current.objects);
            },
            propertyLoaded: (object, { name }) => {
                if (object === root && name === 'settings') afterSettings(object as T);
            },
            hookFailed: (place, error) => failures.set(place, error)
        }
    }).loadInSteps(json, projectClass, depth);
    const inStep = stepsOf(current, () => root);
    try {
        const project = (yield* inPauses(work, inStep)) as T;
        if (failures.size) return undefined;
        return inStep(() => {
            indexAround(project)?.endLoading();
            afterLoad(project);
            current.apply(project);
            return project;
        });
    } finally {
        for (const [place, error] of failures) if (!holdsAnother(place, failures)) unreadable.set(place, error);
    }
}

/** The hook of an object may fail only because something inside it could not be read. */
function holdsAnother(place: string, failures: Unreadable): boolean {
    return [...failures.keys()].some(other => other.startsWith(`${place}/`));
}
