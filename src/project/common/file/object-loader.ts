/*
 * Builds a tree of project objects out of parsed JSON. `load` checks the record, makes the object,
 * gives it its place and id, then reads the properties that hold objects, which leads back to
 * `load` for each child; `loadInSteps` goes the same way but pauses between elements. Parent, key
 * and id are set before the children are read, because derived ids and the places in error
 * messages are found by climbing from child to parent. The rewiring in the options is told of ids
 * that change, so that references can follow.
 */
import { guid } from '../../../base/common/guid.ts';
import { isRecord } from '../../../base/common/is-record.ts';
import { reportChange } from '../../../base/common/tracked-values.ts';
import type { ClassInfo, JsonObject, PropertyInfo } from '../model/class-info.ts';
import { construct, getTypeClass } from '../model/class-registry.ts';
import { createObjectList, rawElements, type Links } from '../model/object-list.ts';
import type { ObjectStore, ProjectRoot } from '../model/object-store.ts';
import { getClassInfo, type QelNode } from '../model/object-tree.ts';
import { isPropertyOptional } from '../model/property-flags.ts';
import { PropertyType } from '../model/property-type.ts';
import type { QelObject, QelObjectClass } from '../model/qel-object.ts';
import { derivedId } from './derived-id.ts';
import { type FileForm, getFileForm } from './file-form.ts';
import { elementAround, placeOf } from './place-in-file.ts';
import type { Rewiring } from './rewiring.ts';
import { makeUnknownObject, UnknownObject } from './unknown-object.ts';

/**
 * What one run of the loader works with; whether `wholeProject` is present decides how duplicate
 * ids and failing hooks are treated.
 */
export interface LoadOptions {
    store: ObjectStore;
    /** Copies get new ids. */
    freshIds: boolean;
    /**
     * Hears of changed ids, wire ids and the beginning of each flow while objects are read.
     */
    rewiring: Rewiring;
    /** Present when the object is a whole project, absent when it is made for one. */
    wholeProject?: {
        /**
         * Called once, for the first object that gets a place, before its id is settled and its
         * children are read.
         */
        begin(project: QelObject): void;
        propertyLoaded(object: QelObject, propertyInfo: PropertyInfo): void;
        /** Elements of lists that stay as they are in the file, by their places, with what their load hooks threw. */
        unreadable: ReadonlyMap<string, unknown>;
        /** Told of further ones; then the whole load has to be done again, for hooks may have changed the JSON. */
        hookFailed(place: string, error: unknown): void;
    };
}

/** Each pause costs a little. */
const ELEMENTS_OF_A_STEP = 10;

/**
 * Turns JSON into project objects. The JSON is taken over, not copied: an object keeps the record that was parsed as the place of
 * its values, so only what holds further objects costs anything.
 */
export class ObjectLoader {
    /** Handed to the load hooks. */
    private project: ProjectRoot | undefined;

    /**
     * While a whole project is read there is none to hand to hooks yet: `place` sets it to the
     * first object it meets, the root.
     */
    constructor(private readonly options: LoadOptions) {
        this.project = options.wholeProject ? undefined : options.store.project;
    }

    /**
     * Throws with the place in the file when the value is no object. The class that is made may
     * differ from the declared one.
     */
    load(json: unknown, declaredClass: QelObjectClass, parent?: QelNode, key?: string): QelObject {
        if (!isJsonObject(json)) throw new Error(`${placeOf(parent, key)}: an object is expected, not ${describe(json)}.`);
        return this.fill(this.makeObject(json, declaredClass, parent, key), json, parent, key);
    }

    /** The same, with pauses between the elements of lists that stand so deep or less. */
    *loadInSteps(json: unknown, declaredClass: QelObjectClass, depth: number, parent?: QelNode, key?: string): Generator<void, QelObject> {
        // Values that are no objects go to `load` too, which throws the error that names their
        // place.
        if (depth === 0 || !isJsonObject(json)) return this.load(json, declaredClass, parent, key);
        const object = this.makeObject(json, declaredClass, parent, key);
        const values = this.place(object, json, parent, key);
        // An unknown object keeps its JSON as it is, so there are no properties to read.
        if (object instanceof UnknownObject) return object;
        const classInfo = getClassInfo(object);
        const form = getFileForm(classInfo);
        // The load hook has failed and been reported. Reading on would be wasted, since the whole
        // load is repeated.
        if (!this.begin(object, classInfo, form, values)) return object;
        for (const propertyInfo of form.holders) {
            // With a depth of 2, the lists of the root and those of their elements are read with
            // pauses; the elements of the latter go through `load` in one go.
            yield* this.loadPropertyInSteps(object, values, propertyInfo, depth - 1);
            this.propertyLoaded(object, propertyInfo);
        }
        this.end(object, classInfo);
        return object;
    }

    private *loadPropertyInSteps(object: QelObject, json: JsonObject, propertyInfo: PropertyInfo, depth: number): Generator<void> {
        const { name, type } = propertyInfo;
        const typeClass = getTypeClass(propertyInfo);
        const value: unknown = json[name];
        if (typeClass && type === PropertyType.Array && Array.isArray(value)) {
            const list = this.makeList(propertyInfo, object);
            const elements = rawElements(list);
            for (const item of value) {
                if (item === null) continue;
                // An element is added only once it is complete, even across pauses: until then the
                // length of the list is its index, on which derived ids and places rest.
                elements.push(depth === 0 ? this.load(item, typeClass, list) : yield* this.loadInSteps(item, typeClass, depth, list));
                // A list of 25 elements pauses after the 10th and the 20th.
                if (elements.length % ELEMENTS_OF_A_STEP === 0) yield;
            }
            json[name] = list;
        } else if (depth > 0 && typeClass && type === PropertyType.Object && isJsonObject(value)) json[name] = yield* this.loadInSteps(value, typeClass, depth, object, name);
        else this.loadProperty(object, json, propertyInfo);
    }

    /** Gives a new object its place and what the JSON holds. */
    fill(object: QelObject, json: JsonObject, parent?: QelNode, key?: string): QelObject {
        // Go on with the record that `place` answers: for a copy it may be another one than
        // `json`.
        const values = this.place(object, json, parent, key);
        if (!(object instanceof UnknownObject)) this.loadProperties(object, getClassInfo(object), values);
        return object;
    }

    /** Answers the record that now holds the object's values. */
    private place(object: QelObject, json: JsonObject, parent?: QelNode, key?: string): JsonObject {
        // The links come first, because settling the id may climb through them to derive a path.
        object._qel_parent = parent;
        object._qel_key = key;
        // Only an object without a parent carries the store; the others have a parent through
        // which to reach it.
        if (!parent) object._store = this.options.store;
        if (this.options.wholeProject && !this.project) this.options.wholeProject.begin((this.project = object as ProjectRoot));
        object._qel_values = json;
        if (object instanceof UnknownObject) this.settleIdsOfUnknown(object, json);
        else {
            // Copies of placeholders have the ids in their raw JSON replaced as a whole, before
            // their own id is settled.
            const needsOwnIds = this.options.freshIds && getClassInfo(object).isPlaceholder;
            if (needsOwnIds) object._qel_values = this.options.rewiring.withFreshIds(json);
            this.settleId(object, object._qel_values);
        }
        return object._qel_values;
    }

    /**
     * Reads a whole list without pauses. Nulls are skipped and don't count for the index, so
     * `[null, {}]` gives one element at index 0.
     */
    loadList(json: unknown, propertyInfo: PropertyInfo, elementClass: QelObjectClass, parent?: QelObject): QelObject[] {
        if (!Array.isArray(json)) throw new Error(`${placeOf(parent, propertyInfo.name)}: a list is expected, not ${describe(json)}.`);
        const list = this.makeList(propertyInfo, parent);
        // Most lists of a project are empty.
        if (!json.length) return list;
        const elements = rawElements(list);
        for (const item of json) if (item !== null) elements.push(this.load(item, elementClass, list));
        return list;
    }

    private makeList(propertyInfo: PropertyInfo, parent?: QelObject): QelObject[] {
        const list = createObjectList(parent, propertyInfo.name, propertyInfo);
        // A list made for no object is the top of its tree, so its elements can reach the store
        // only through it.
        if (!parent) (list as Links)._store = this.options.store;
        return list;
    }

    private makeObject(json: JsonObject, declaredClass: QelObjectClass, parent?: QelNode, key?: string): QelObject {
        const { store, wholeProject } = this.options;
        // Working out a place costs a climb to the root, so it is done only when some element is
        // known to be unreadable.
        const place = wholeProject?.unreadable.size && Array.isArray(parent) ? placeOf(parent, key) : undefined;
        // An earlier round of the load has failed here; the element now stays raw and carries the
        // error of that round.
        if (place !== undefined && wholeProject!.unreadable.has(place)) return makeUnknownObject(wholeProject!.unreadable.get(place));
        const { getClass } = declaredClass.classInfo;
        try {
            // No class means a type that this program doesn't know. Its JSON is kept, not refused.
            const objectClass = getClass ? getClass(store, json, declaredClass) : declaredClass;
            return objectClass ? construct(objectClass) : makeUnknownObject();
        } catch (error) {
            console.error(error);
            // Needs no second round, unlike a failing load hook: the error becomes part of the
            // unknown object at once.
            return makeUnknownObject(error);
        }
    }

    /**
     * Decides the id of an object and writes it into the record. Without fresh ids the order is
     * `objID`, then the id that belongs to `wireID`, then one derived from the place. An empty
     * `objID` counts as none.
     */
    private settleId(object: QelObject, json: JsonObject): void {
        const { rewiring, freshIds } = this.options;
        const { objID, wireID } = json;
        const fromFile: string | undefined =
            objID || (wireID === undefined ? undefined : rewiring.idOfWire(wireID, () => derivedId(object, json)));
        const id = freshIds ? guid() : (fromFile ?? derivedId(object, json));
        // In a whole project two objects may bring the same id, so each one is claimed and the
        // answer may be another id.
        const own = this.options.wholeProject ? rewiring.claimId(object, id) : id;
        if (own !== objID) json.objID = own;
        // The wire id has done its work once the rewiring has turned it into an id; it is not
        // saved again.
        if (wireID !== undefined) delete json.wireID;
        if (!freshIds || !fromFile) return;
        // A copy of 'a' with the new id 'n' is recorded as 'a' to 'n', so a line from 'a' can be
        // led to 'n'. Without an old id there is nothing that could refer to it.
        rewiring.idChanged(fromFile, json.objID);
        if (getClassInfo(object).isParameter) rewiring.parameterChanged(fromFile, json.objID);
    }

    /** What is inside needs ids of its own too once its classes are known. */
    private settleIdsOfUnknown(object: QelObject, json: JsonObject): void {
        const { rewiring, freshIds } = this.options;
        if (freshIds) object._qel_values = rewiring.withFreshIds(json);
        // Otherwise nothing is written into the JSON, not even a missing id, so that the object is
        // saved as it was read.
        if (freshIds || json.wireID !== undefined) this.settleId(object, object._qel_values);
        else if (json.objID && !rewiring.objects.has(json.objID)) rewiring.objects.set(json.objID, object);
    }

    /**
     * The way without pauses; its steps and their order must match those of `loadInSteps`.
     */
    private loadProperties(object: QelObject, classInfo: ClassInfo, json: JsonObject): void {
        const form = getFileForm(classInfo);
        if (!this.begin(object, classInfo, form, json)) return;
        for (const propertyInfo of form.holders) {
            this.loadProperty(object, json, propertyInfo);
            this.propertyLoaded(object, propertyInfo);
        }
        this.end(object, classInfo);
    }

    /** Prepares the JSON. False: it can't be read. */
    private begin(object: QelObject, classInfo: ClassInfo, { computed, computedInCopies, holders }: FileForm, json: JsonObject): boolean {
        const { beforeLoadHook } = classInfo;
        // Goes before the hook, which may walk through these lists.
        removeNulls(json, holders);
        if (beforeLoadHook && !this.runHook(object, beforeLoadHook, json, this.project)) return false;
        // Has to come before the children are read: the same wire id may stand for different parts
        // in different flows.
        if (classInfo.isFlow) this.options.rewiring.beginFlow(object);
        // Computed keys go only after the hook, so it can still read them, and what it may add
        // under such a key goes too.
        for (const name of computed) if (name in json) delete json[name];
        if (!this.options.wholeProject) for (const name of computedInCopies) delete json[name];
        return true;
    }

    private propertyLoaded(object: QelObject, propertyInfo: PropertyInfo): void {
        // Load hooks may have looked at the value already.
        reportChange(object, propertyInfo.name);
        this.options.wholeProject?.propertyLoaded(object, propertyInfo);
    }

    private end(object: QelObject, { afterLoadHook }: ClassInfo): void {
        // The answer isn't needed: nothing follows for this object, and a failure has been
        // reported already.
        if (afterLoadHook) this.runHook(object, afterLoadHook, this.project);
    }

    /** One object that can't be read must not keep the whole project from opening. Answers whether the hook has succeeded. */
    private runHook<First, Second>(object: QelObject, hook: (object: QelObject, first: First, second: Second) => void, first: First, second?: Second): boolean {
        try {
            hook(object, first, second as Second);
            return true;
        } catch (error) {
            const element = elementAround(object);
            // In a copy, or where no list element surrounds the object, nothing can be left out,
            // so the error ends the load.
            if (!this.options.wholeProject || !element) throw error;
            this.options.wholeProject.hookFailed(element, error);
            return false;
        }
    }

    private loadProperty(object: QelObject, json: JsonObject, propertyInfo: PropertyInfo): void {
        const { name, type } = propertyInfo;
        const typeClass = getTypeClass(propertyInfo);
        // The class isn't known, so the value stays plain JSON.
        if (!typeClass) return;
        if (type === PropertyType.Array) {
            // A list that is missing becomes an empty one, unless it is optional; then the key
            // goes altogether.
            if (json[name] || !isPropertyOptional(object, propertyInfo)) json[name] = this.loadList(json[name] || [], propertyInfo, typeClass, object);
            else delete json[name];
        } else {
            // The default is cloned because the loader takes over what it reads: otherwise all
            // objects made from it would share one record.
            const value = json[name] || (isPropertyOptional(object, propertyInfo) ? undefined : structuredClone(typeClass.classInfo.defaultValue));
            if (value) json[name] = this.load(value, typeClass, object, name);
            else delete json[name];
        }
    }
}

/** Some programs that edit files leave one where an object was. It says nothing, and load hooks don't expect it. */
function removeNulls(json: JsonObject, holders: readonly PropertyInfo[]): void {
    // Only lists that hold objects are touched; a null anywhere else, such as a number without a
    // value, stays.
    for (const { name } of holders) {
        const value: unknown = json[name];
        if (Array.isArray(value) && value.includes(null)) json[name] = value.filter(item => item !== null);
    }
}

export function isJsonObject(value: unknown): value is JsonObject {
    return isRecord(value);
}

function describe(value: unknown): string {
    // Null and lists come first, since `typeof` calls both 'object'. The number 7 gives 'a
    // number'.
    return value === null ? 'null' : Array.isArray(value) ? 'a list' : typeof value === 'object' ? 'an object' : `a ${typeof value}`;
}
