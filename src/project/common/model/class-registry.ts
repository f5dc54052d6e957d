import { reportChange, reportRead } from '../../../base/common/tracked-values.ts';
import type { ClassInfo, PropertyInfo } from './class-info.ts';
import { indexAround, refuseDirectChange } from './guarded-changes.ts';
import type { ObjectStore } from './object-store.ts';
import { NO_VALUES, QelObject, type QelObjectClass } from './qel-object.ts';

const classes = new Map<string, QelObjectClass>();

/** The name of each class that has one: those of extensions aren't registered, and go with the project that uses them. */
export const qelClassToClassNameMap = new WeakMap<QelObjectClass, string>();

const completeClasses = new WeakSet<QelObjectClass>();

/** Makes a class known to every part of the editor; its name is written to clipboard data. */
export function registerClass(name: string, objectClass: QelObjectClass): void {
    defineProperties(name, objectClass);
    classes.set(name, objectClass);
    qelClassToClassNameMap.set(objectClass, name);
}

export function findClass(name: string): QelObjectClass | undefined {
    return classes.get(name);
}

/** Also finds the classes that the extensions of the store's project bring. */
export function getClassByName(store: ObjectStore, name: string): QelObjectClass | undefined {
    return findClass(name) ?? store.importedActionComponentClasses.get(name);
}

export function getAllClasses(): QelObjectClass[] {
    return [...classes.values()];
}

export interface ClassEntry {
    id: string;
    name: string;
    objectClass: QelObjectClass;
}

export function getClassesDerivedFrom(store: ObjectStore | undefined, baseClass: QelObjectClass): ClassEntry[] {
    return [...classes, ...(store?.importedActionComponentClasses ?? [])]
        .filter(([, objectClass]) => isProperSubclassOf(objectClass.classInfo, baseClass.classInfo))
        .map(([name, objectClass]) => ({ id: name, name, objectClass }));
}

export function isSubclassOf(classInfo: ClassInfo | undefined, baseClassInfo: ClassInfo): boolean {
    for (let info = classInfo; info; info = info.parentClassInfo) if (info === baseClassInfo) return true;
    return false;
}

export function isProperSubclassOf(classInfo: ClassInfo, baseClassInfo: ClassInfo): boolean {
    return isSubclassOf(classInfo.parentClassInfo, baseClassInfo);
}

/** The class of an Object or Array property's values; nothing while no class of that name is registered. */
export function getTypeClass(propertyInfo: PropertyInfo): QelObjectClass | undefined {
    const { typeClass } = propertyInfo;
    return typeof typeClass === 'string' ? classes.get(typeClass) : typeClass;
}

/**
 * Makes an object; classes that extensions bring aren't registered and get their properties here. A field that the class declares
 * but doesn't name in its record would be lost on saving: setting it fails.
 */
export function construct(objectClass: QelObjectClass): QelObject {
    if (!completeClasses.has(objectClass)) defineProperties(objectClass.name, objectClass);
    return Object.preventExtensions(make(objectClass));
}

/** The loader makes only classes that aren't abstract; registering makes one of each. */
const make = (objectClass: QelObjectClass) => new (objectClass as unknown as new () => QelObject)();

/**
 * Turns every field that the class record names into an observable property of the class. What the class computes itself has a
 * getter already.
 */
function defineProperties(className: string, objectClass: QelObjectClass): void {
    const own = make(objectClass);
    const { properties, transient = [] } = objectClass.classInfo;
    const define = (name: string, defineIn: typeof defineProperty) => {
        if (Object.hasOwn(own, name)) throw new Error(`${className}.${name}: write "declare ${name}: …", without a value`);
        if (!(name in own)) defineIn(objectClass.prototype, name);
    };
    for (const { name } of properties) define(name, defineProperty);
    for (const name of transient) define(name, defineTransientField);
    completeClasses.add(objectClass);
}

function defineTransientField(prototype: QelObject, name: string): void {
    Object.defineProperty(prototype, name, {
        configurable: true,
        enumerable: true,
        get(this: QelObject) {
            reportRead(this, name);
            return this._qel_transient?.[name];
        },
        set(this: QelObject, value: unknown) {
            const values = (this._qel_transient ??= {});
            if (values[name] === value) return;
            values[name] = value;
            reportChange(this, name);
        }
    });
}

function defineProperty(prototype: QelObject, name: string): void {
    Object.defineProperty(prototype, name, {
        configurable: true,
        enumerable: true,
        get(this: QelObject) {
            reportRead(this, name);
            return this._qel_values[name];
        },
        set(this: QelObject, value: unknown) {
            const old: unknown = this._qel_values[name];
            if (old === value) return;
            refuseDirectChange(this, name);
            if (this._qel_values === NO_VALUES) this._qel_values = {};
            this._qel_values[name] = value;
            reportChange(this, name);
            const index = indexAround(this);
            if (typeof old === 'object' || typeof value === 'object') index?.changed(this, [old], [value]);
            else index?.valueChanged(this, name, old, value);
        }
    });
}

defineProperty(QelObject.prototype, 'objID');
