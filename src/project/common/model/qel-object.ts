import type { IAtom, IComputedValue } from 'mobx';
import type { ProjectStore } from '../store/project-store.ts';
import type { ClassInfo, JsonObject } from './class-info.ts';
import type { Links } from './object-list.ts';
import type { Tracked } from './tracked-values.ts';

/** A class of project objects; the base of others may be abstract. */
export type QelObjectClass<T extends QelObject = QelObject> = (abstract new () => T) & { classInfo: ClassInfo };

/**
 * The base of everything in a project document. A subclass describes itself in its `classInfo` and declares its fields without
 * creating them (`declare name: string`): `registerClass` makes each an observable property.
 */
export class QelObject implements Links, Tracked {
    /** The identity that is kept in the project file. */
    declare objID: string;

    _qel_parent?: QelObject | QelObject[] = undefined;
    _qel_key?: string = undefined;
    _qel_id?: string = undefined;
    _qel_atoms?: Map<string, IAtom> = undefined;
    /** What the properties hold, and what the file held under keys that the class doesn't know. */
    _qel_values: JsonObject = {};
    _qel_transient?: Record<string, unknown> = undefined;
    _qel_computed?: Map<symbol, IComputedValue<unknown>> = undefined;

    /** On a project, and on what was made for a project and isn't placed in it yet. */
    _store?: ProjectStore = undefined;

    static classInfo: ClassInfo = { properties: [] };
}

/** A project object or a list of them; not a plain value. */
export function isQelObject(value: unknown): value is QelObject | QelObject[] {
    return value instanceof QelObject || (Array.isArray(value) && (value.length === 0 || isQelObject(value[0])));
}
