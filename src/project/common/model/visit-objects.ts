import type { PropertyInfo } from './class-info.ts';
import { isObjectList, readElements } from './object-list.ts';
import { getClassInfo, type QelNode } from './object-tree.ts';
import { PropertyType } from './property-type.ts';
import { QelObject } from './qel-object.ts';

/** The value of a property by its record. */
export function valueOf(object: QelObject, propertyInfo: PropertyInfo): unknown {
    return (object as unknown as Record<string, unknown>)[propertyInfo.name];
}

/** The properties that hold further objects, worked out once for each class. */
export function getArrayAndObjectProperties(object: QelObject): PropertyInfo[] {
    const classInfo = getClassInfo(object);
    return (classInfo._arrayAndObjectProperties ??= classInfo.properties.filter(
        ({ type }) => type === PropertyType.Array || type === PropertyType.Object
    ));
}

/** Whether a value is part of the document's tree; parts whose classes aren't known are plain JSON. */
export function isNode(value: unknown): value is QelNode {
    return value instanceof QelObject || isObjectList(value);
}

/** The object and every object inside it, depth first; lists themselves are left out, and what `skipSearch` marks unless all are wanted. */
export function* visitObjects(root: QelNode, all = false): Generator<QelObject> {
    // A stack of its own: nested generators would cost as much as the depth at every step.
    const waiting: QelObject[] = [];
    const add = (list: QelObject[]) => {
        const elements = readElements(list);
        for (let i = elements.length - 1; i >= 0; i--) waiting.push(elements[i]!);
    };
    if (Array.isArray(root)) add(root);
    else waiting.push(root);
    for (let object = waiting.pop(); object; object = waiting.pop()) {
        yield object;
        const properties = getArrayAndObjectProperties(object);
        for (let i = properties.length - 1; i >= 0; i--) {
            if (properties[i].skipSearch && !all) continue;
            const value = valueOf(object, properties[i]);
            if (value instanceof QelObject) waiting.push(value);
            else if (isObjectList(value)) add(value);
        }
    }
}
