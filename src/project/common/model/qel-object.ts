import type { IAtom, IComputedValue } from 'mobx';
import type { Tracked } from '../../../base/common/tracked-values.ts';
import type { ClassInfo, JsonObject } from './class-info.ts';
import type { Links } from './object-list.ts';
import type { ObjectStore } from './object-store.ts';

/** A class of project objects; the base of others may be abstract. */
export type QelObjectClass<T extends QelObject = QelObject> = (abstract new () => T) & { classInfo: ClassInfo };

/** What new objects share until they are filled, or get a first value: a project has many, and most are filled at once. */
export const NO_VALUES: JsonObject = Object.freeze({});

/**
 * The base of everything in a project document. A subclass describes itself in its `classInfo` and declares its fields without
 * creating them (`declare name: string`): `registerClass` makes each an observable property.
 */
export class QelObject implements Links, Tracked {
    /** The identity that is kept in the project file. */
    declare objID: string;

    declare _qel_parent?: QelObject | QelObject[];
    declare _qel_key?: string;
    declare _qel_id?: string;
    declare _qel_atoms?: Map<string, IAtom>;
    /** What the properties hold, and what the file held under keys that the class doesn't know. */
    declare _qel_values: JsonObject;
    declare _qel_transient?: Record<string, unknown>;
    declare _qel_computed?: Map<symbol, IComputedValue<unknown>>;

    /** On a project, and on what was made for a project and isn't placed in it yet. */
    declare _store?: ObjectStore;

    /** Sets all fields, always in this order; half as dear as fields with values, and a project has many objects. */
    constructor() {
        this._qel_parent = undefined;
        this._qel_key = undefined;
        this._qel_id = undefined;
        this._qel_atoms = undefined;
        this._qel_values = NO_VALUES;
        this._qel_transient = undefined;
        this._qel_computed = undefined;
        this._store = undefined;
    }

    static classInfo: ClassInfo = { properties: [] };
}

/** A project object or a list of them; not a plain value. */
export function isQelObject(value: unknown): value is QelObject | QelObject[] {
    return value instanceof QelObject || (Array.isArray(value) && (value.length === 0 || isQelObject(value[0])));
}
