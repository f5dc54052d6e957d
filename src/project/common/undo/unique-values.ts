import { guid } from '../../../base/common/guid.ts';
import type { PropertyInfo } from '../model/class-info.ts';
import { getClassInfo } from '../model/object-tree.ts';
import { PropertyType } from '../model/property-type.ts';
import type { QelObject } from '../model/qel-object.ts';
import { visitObjects } from '../model/visit-objects.ts';
import { getProject } from '../project/project-helpers.ts';

type Fields = Record<string, unknown>;
const fieldsOf = (object: QelObject) => object as unknown as Fields;

interface ChangedValue {
    object: QelObject;
    name: string;
    oldValue: unknown;
    value: unknown;
}

/** Gives objects that are about to be added the values of their own that their classes ask for. Answers what it has changed. */
export function ensureUniqueProperties(parent: readonly QelObject[], newObjects: readonly QelObject[]): ChangedValue[] {
    const changes: ChangedValue[] = [];
    const change = (object: QelObject, name: string, value: unknown) => {
        const fields = fieldsOf(object);
        if (fields[name] === value) return;
        changes.push({ object, name, oldValue: fields[name], value });
        fields[name] = value;
    };
    const taken = [...parent];
    for (const object of newObjects) {
        for (const { name, type, unique, uniqueIdentifier } of getClassInfo(object).properties) {
            if (!unique && !uniqueIdentifier) continue;
            change(object, name, type === PropertyType.GUID ? guid() : getUniquePropertyValue(taken, name, fieldsOf(object)[name]));
        }
        taken.push(object);
    }
    ensureUniqueInProject(parent, newObjects, change);
    return changes;
}

/** A value that no object of the list holds under that name. */
export function getUniquePropertyValue(objects: readonly QelObject[], name: string, value: unknown): any {
    if (value === undefined || value === null || value === '') return value;
    const taken = new Set(objects.map(object => String(fieldsOf(object)[name])));
    let free = value;
    while (taken.has(String(free))) free = typeof free === 'number' ? free + 1 : nextName(String(free));
    return free;
}

/** "a" is followed by "a_1", "a_9" by "a_10". */
function nextName(name: string): string {
    const [, stem, digits] = /^(.+)_(\d+)$/s.exec(name) ?? [];
    return digits === undefined ? `${name}_1` : `${stem}_${Number(digits) + 1}`;
}

function ensureUniqueInProject(
    parent: readonly QelObject[],
    newObjects: readonly QelObject[],
    change: (object: QelObject, name: string, value: unknown) => void
): void {
    const added = [
        ...newObjects.flatMap(object => uniqueInProject(object, 'itself')),
        ...newObjects.flatMap(object => [...visitObjects(object)].flatMap(inner => uniqueInProject(inner, 'inside')))
    ];
    if (!added.length) return;
    const holders = new Map<PropertyInfo, QelObject[]>();
    const holdersOf = (propertyInfo: PropertyInfo) => holders.get(propertyInfo) ?? holders.set(propertyInfo, []).get(propertyInfo)!;
    for (const object of visitObjects(getProject(parent as QelObject[])))
        for (const propertyInfo of getClassInfo(object).properties)
            if (propertyInfo.uniqueInProject) holdersOf(propertyInfo).push(object);
    for (const { object, propertyInfo } of added) {
        const taken = holdersOf(propertyInfo);
        const { name } = propertyInfo;
        change(object, name, getUniquePropertyValue(taken, name, fieldsOf(object)[name]));
        taken.push(object);
    }
}

function uniqueInProject(object: QelObject, kind: 'itself' | 'inside'): { object: QelObject; propertyInfo: PropertyInfo }[] {
    return getClassInfo(object)
        .properties.filter(propertyInfo => propertyInfo.uniqueInProject === kind)
        .map(propertyInfo => ({ object, propertyInfo }));
}
