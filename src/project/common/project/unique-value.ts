import { type ImmediateValidator, VALIDATION_MESSAGE_NOT_UNIQUE, validators } from '../../../base/common/validators.ts';
import type { PropertyInfo } from '../model/class-info.ts';
import { valueOf } from '../model/visit-objects.ts';
import { QelObject } from '../model/qel-object.ts';
import { getProject } from './project-helpers.ts';

/** The rule for a value that no other object of the list may have, or none of the project. For a new object pass `{}`. */
export function uniqueValue(object: object, list: QelObject[], propertyInfo: PropertyInfo | undefined): ImmediateValidator {
    if (!propertyInfo?.uniqueInProject) return validators.unique(object, Array.isArray(list) ? list : []);
    const taken = getProject(list)._objectsMap.getTakenValues(propertyInfo);
    const own = object instanceof QelObject ? valueOf(object, propertyInfo) : undefined;
    return ({ [propertyInfo.name]: value }) => (value !== own && taken.has(value) ? VALIDATION_MESSAGE_NOT_UNIQUE : null);
}
