import { guid } from '../../../base/common/guid.ts';
import type { PropertyInfo } from '../model/class-info.ts';
import { getClassInfo } from '../model/object-tree.ts';
import { PropertyType } from '../model/property-type.ts';
import type { QelObject } from '../model/qel-object.ts';
import { visitObjects } from '../model/visit-objects.ts';
import { getProject } from '../project/project-helpers.ts';

interface ChangedValue {
    object: QelObject;
    name: string;
    oldValue: unknown;
    value: unknown;
}

/** Gives objects that are about to be added the values of their own that their classes ask for. Answers what it has changed. */
export function ensureUniqueProperties(parent: readonly QelObject[], newObjects: readonly QelObject[]): ChangedValue[] {
    const changes: ChangedValue[] = [];
    const makeUnique = (object: QelObject, { name, type }: PropertyInfo, taken: TakenValues) => {
        const fields = fieldsOf(object);
        const oldValue = fields[name];
        const value = type === PropertyType.GUID ? guid() : taken.findFree(oldValue);
        taken.add(value);
        if (value === oldValue) return;
        fields[name] = value;
        changes.push({ object, name, oldValue, value });
    };

    const inList = new Map<string, TakenValues>();
    for (const object of newObjects)
        for (const propertyInfo of getClassInfo(object).properties) {
            const { name, unique, uniqueIdentifier } = propertyInfo;
            if (!unique && !uniqueIdentifier) continue;
            if (!inList.has(name)) inList.set(name, new TakenValues(parent, name));
            makeUnique(object, propertyInfo, inList.get(name)!);
        }

    const asked = newObjects.flatMap(object => [
        ...propertiesUniqueInProject(object, 'itself'),
        ...[...visitObjects(object)].flatMap(inner => propertiesUniqueInProject(inner, 'inside'))
    ]);
    if (asked.length) {
        const holders = [...visitObjects(getProject(parent as QelObject[]))];
        const inProject = new Map<PropertyInfo, TakenValues>();
        for (const { object, propertyInfo } of asked) {
            if (!inProject.has(propertyInfo)) {
                const isHolder = (holder: QelObject) => getClassInfo(holder).properties.includes(propertyInfo);
                inProject.set(propertyInfo, new TakenValues(holders.filter(isHolder), propertyInfo.name));
            }
            makeUnique(object, propertyInfo, inProject.get(propertyInfo)!);
        }
    }
    return changes;
}

/** A value that no object of the list holds under that name. */
export function getUniquePropertyValue(objects: readonly QelObject[], name: string, value: unknown): any {
    return new TakenValues(objects, name).findFree(value);
}

/** What objects hold under one name. The number 1 and the text "1" count as equal. */
class TakenValues {
    private readonly texts = new Set<string>();
    /** From a taken value to a later one, with only taken ones between them: many copies would search the same stretch. */
    private readonly jumps = new Map<unknown, unknown>();

    constructor(objects: readonly QelObject[], name: string) {
        for (const object of objects) this.add(fieldsOf(object)[name]);
    }

    add(value: unknown): void {
        if (hasValue(value)) this.texts.add(String(value));
    }

    findFree(value: unknown): unknown {
        if (!hasValue(value)) return value;
        const passed: unknown[] = [];
        let free = value;
        while (this.texts.has(String(free))) {
            passed.push(free);
            free = this.jumps.get(free) ?? (typeof free === 'number' ? nextNumber(free) : nextName(String(free)));
        }
        for (const taken of passed) this.jumps.set(taken, free);
        return free;
    }
}

const fieldsOf = (object: QelObject) => object as unknown as Record<string, unknown>;
const hasValue = (value: unknown) => value !== undefined && value !== null && value !== '';

/** A number too large to be counted on from is followed by 1. */
const nextNumber = (number: number) => (number + 1 > number ? number + 1 : 1);

/** "a" is followed by "a_1", "a_9" by "a_10". */
function nextName(name: string): string {
    const [, stem, digits] = /^(.+)_(\d+)$/s.exec(name) ?? [];
    return digits === undefined ? `${name}_1` : `${stem}_${BigInt(digits) + 1n}`;
}

function propertiesUniqueInProject(object: QelObject, kind: 'itself' | 'inside'): { object: QelObject; propertyInfo: PropertyInfo }[] {
    return getClassInfo(object)
        .properties.filter(propertyInfo => propertyInfo.uniqueInProject === kind)
        .map(propertyInfo => ({ object, propertyInfo }));
}
