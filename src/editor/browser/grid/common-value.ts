import { createAtom, type IAtom, reaction, untracked } from 'mobx';
import type { EnumItem, PropertyInfo } from '../../../project/common/model/class-info.ts';
import { getInheritedValue } from '../../../project/common/model/common-properties.ts';
import { getClassInfo } from '../../../project/common/model/object-tree.ts';
import { getProperty } from '../../../project/common/model/property-path.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { valueOf } from '../../../project/common/model/visit-objects.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';

/** The value that all objects share; nothing when they differ. No value at all is a value too. */
export function getPropertyValue(objects: readonly QelObject[], propertyInfo: PropertyInfo, isBeingEdited = false): { value: unknown } | undefined {
    const read = () => {
        if (!objects.length) return undefined;
        const value = getObjectPropertyValue(objects[0]!, propertyInfo);
        return objects.every(object => getObjectPropertyValue(object, propertyInfo) === value) ? { value } : undefined;
    };
    return readTogether(objects, read, isBeingEdited);
}

/** So many objects are observed one by one. */
const FEW = 20;

/**
 * To read values of a thousand objects again after a change of the project costs less than to observe each of them. While a
 * gesture changes them in every frame, only what is being edited is read again; the rest follows at its end.
 */
export function readTogether<T>(objects: readonly QelObject[], read: () => T, isBeingEdited = false): T {
    if (objects.length <= FEW) return read();
    const store = getProjectStore(objects[0]);
    if (isBeingEdited) void store.lastRevision;
    else if (objects.length <= MANY) void store.lastRevisionStable;
    else laterRevisionOf(store).reportObserved();
    return untracked(read);
}

/** The change of more takes its time, so they are read in the turn after it. */
const MANY = 500;
const laterRevisions = new WeakMap<ProjectStore, IAtom>();

function laterRevisionOf(store: ProjectStore): IAtom {
    let revision = laterRevisions.get(store);
    if (!revision) {
        let stop = () => {};
        const follow = () => void (stop = reaction(() => store.lastRevisionStable, () => revision!.reportChanged(), { scheduler: run => void setTimeout(run) }));
        laterRevisions.set(store, (revision = createAtom('a revision that many objects had', follow, () => stop())));
    }
    return revision;
}

/** The object's own value, else what it inherits. */
export function getObjectPropertyValue(object: QelObject, propertyInfo: PropertyInfo): unknown {
    // The values of user properties stand in a record of their object: "values.a1".
    const own = propertyInfo.name.includes('.') ? getProperty(object, propertyInfo.name) : valueOf(object, propertyInfo);
    return own === undefined && propertyInfo.inheritable ? getInheritedValue(object, propertyInfo.name)?.value : own;
}

/** The choices that all objects have. */
export function getEnumItems(objects: readonly QelObject[], { enumItems = [] }: PropertyInfo): readonly EnumItem[] {
    if (Array.isArray(enumItems)) return enumItems;
    const [first = [], ...others] = objects.map(object => enumItems(object));
    const isEverywhere = ({ id }: EnumItem) => others.every(items => items.some(item => String(item.id) === String(id)));
    return first.filter((item, index) => isEverywhere(item) && first.findIndex(({ id }) => id === item.id) === index);
}

/** How many properties the objects set themselves that they could inherit. */
export function getNumModifications(objects: readonly QelObject[]): number {
    const isModified = (object: QelObject) => (info: PropertyInfo) => (info.inheritable || info.nonInheritable) && valueOf(object, info) !== undefined;
    return readTogether(objects, () => new Set(objects.flatMap(object => getClassInfo(object).properties.filter(isModified(object)))).size);
}

/** Changes with the selection. A view with a state of its own, such as a text that isn't written yet, takes it as its `key`. */
export const keyOfSelection = (objects: readonly QelObject[]): string => `${objects.length} ${objects[0]!.objID} ${objects.at(-1)!.objID}`;
