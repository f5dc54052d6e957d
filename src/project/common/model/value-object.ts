import { type ClassInfo, makeClassInfo, type PropertyInfo } from './class-info.ts';
import { registerClass } from './class-registry.ts';
import { getClassInfo, type QelNode } from './object-tree.ts';
import { PropertyType } from './property-type.ts';
import { QelObject } from './qel-object.ts';
import { isNode, valueOf } from './visit-objects.ts';

/** A part of a property's text; the end is exclusive. */
export interface TextRange {
    start: number;
    end: number;
}

/** Stands for one plain value of an object, so that a message or a search hit can point at it. Never part of the tree. */
export class QelValueObject extends QelObject {
    propertyInfo: PropertyInfo = { name: '', type: PropertyType.Null };
    value: unknown = undefined;
    /** What a search has found in the value's text. */
    foundPositions?: TextRange[] = undefined;

    static create(object: QelObject, propertyInfo: PropertyInfo, value: unknown): QelValueObject {
        const valueObject = new QelValueObject();
        valueObject.propertyInfo = propertyInfo;
        valueObject.value = value;
        valueObject._qel_parent = object;
        valueObject._qel_key = propertyInfo.name;
        return valueObject;
    }

    static override classInfo: ClassInfo<QelValueObject> = makeClassInfo({
        properties: [],
        label: ({ value }) => (value ? String(value) : '')
    });
}
registerClass('QelValueObject', QelValueObject);

export function isValue(value: unknown): value is QelValueObject {
    return value instanceof QelValueObject;
}

export function findPropertyByNameInObject(object: QelNode, name: string): PropertyInfo | undefined {
    return getClassInfo(object).properties.find(propertyInfo => propertyInfo.name === name);
}

export function getObjectPropertyAsObject(object: QelObject, propertyInfo: PropertyInfo): QelValueObject {
    return QelValueObject.create(object, propertyInfo, valueOf(object, propertyInfo));
}

/** An element of a list, or what an object holds in a property; a plain value comes as a value object. */
export function getChildOfObject(object: QelNode, key: PropertyInfo | string | number): QelNode | undefined {
    if (Array.isArray(object)) {
        const child = object[typeof key === 'object' ? NaN : Number.parseInt(String(key), 10)];
        if (!child) console.error('invalid array index');
        return child;
    }
    if (typeof key === 'number') {
        console.error('invalid key type');
        return undefined;
    }
    const propertyInfo = typeof key === 'string' ? findPropertyByNameInObject(object, key) : key;
    if (!propertyInfo) return undefined;
    if (!propertyInfo.typeClass) return getObjectPropertyAsObject(object, propertyInfo);
    const value = valueOf(object, propertyInfo);
    return isNode(value) ? value : undefined;
}
