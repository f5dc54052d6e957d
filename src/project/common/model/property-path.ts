import type { ClassInfo, PropertyInfo } from './class-info.ts';
import { getTypeClass } from './class-registry.ts';
import { PropertyType } from './property-type.ts';
import type { QelObject } from './qel-object.ts';

/** The record of the property at a path such as "style.conditionalStyles[2].condition"; nothing where the path leaves the records. */
export function findPropertyByNameInClassInfo(classInfo: ClassInfo, path: string): PropertyInfo | undefined {
    const bracket = path.indexOf('[');
    if (bracket >= 0) {
        const list = findPropertyByNameInClassInfo(classInfo, path.slice(0, bracket));
        return list?.type === PropertyType.Array ? findInTypeClass(list, path.slice(path.indexOf(']', bracket) + 2)) : undefined;
    }
    const dot = path.indexOf('.');
    const propertyInfo = classInfo.properties.find(({ name }) => name === (dot < 0 ? path : path.slice(0, dot)));
    return dot < 0 ? propertyInfo : propertyInfo && findInTypeClass(propertyInfo, path.slice(dot + 1));
}

function findInTypeClass(propertyInfo: PropertyInfo, path: string): PropertyInfo | undefined {
    const typeClass = getTypeClass(propertyInfo);
    return typeClass && findPropertyByNameInClassInfo(typeClass.classInfo, path);
}

/** The value at such a path, which may lead on into plain records. */
export function getProperty(object: QelObject, path: string): any {
    return path
        .split(/[.[\]]+/)
        .filter(Boolean)
        .reduce((value: any, step) => value?.[step], object);
}
