/*
 * Walks the project twice: first over its own array and object properties, giving the names of
 * those without a type class, then over its objects, giving path and label of the unknown ones and
 * placeholders.
 */
import { UnknownObject } from '../file/unknown-object.ts';
import { getTypeClass } from '../model/class-registry.ts';
import { getLabel } from '../model/labels.ts';
import { getObjectPathAsString } from '../model/object-path.ts';
import { getClassInfo } from '../model/object-tree.ts';
import { getArrayAndObjectProperties, valueOf, visitObjects } from '../model/visit-objects.ts';
import type { Project } from '../project/project.ts';

/** What a check can't look at, because its class isn't known: whole parts of the project, and single objects. */
export function findUncheckedParts(project: Project): string[] {
    const parts = getArrayAndObjectProperties(project).filter(propertyInfo => {
        const value = valueOf(project, propertyInfo);
        // An empty list or an undefined value is left out, as nothing in it goes unchecked; null
        // still counts.
        return !getTypeClass(propertyInfo) && (Array.isArray(value) ? value.length > 0 : value !== undefined);
    });
    const objects = [...visitObjects(project)].filter(object => object instanceof UnknownObject || getClassInfo(object).isPlaceholder);
    return [...parts.map(({ name }) => name), ...objects.map(object => `${getObjectPathAsString(object)} (${getLabel(object)})`)];
}
