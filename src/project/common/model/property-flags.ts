import { humanize } from '../../../base/common/text.ts';
import type { FlowProperty, PropertyInfo, Rule } from './class-info.ts';
import type { QelObject } from './qel-object.ts';

/** A flag of a property record, asked for one object where it is a rule. */
function answer(flag: Rule<QelObject, boolean> | undefined, object: QelObject, propertyInfo: PropertyInfo, absent = false): boolean {
    return typeof flag === 'function' ? flag(object, propertyInfo) : (flag ?? absent);
}

/** What kind of expression the property holds in this object; nothing when it is an ordinary one. */
export function getFlowPropertyKind(object: QelObject, { flowProperty }: PropertyInfo): FlowProperty | undefined {
    return typeof flowProperty === 'function' ? flowProperty(object) : flowProperty;
}

/** What the property holds now: some hold a value that is written out or an expression, as the user chooses. */
export function getPresentInfo(object: QelObject, propertyInfo: PropertyInfo): PropertyInfo {
    const { literal, flowProperty: _flow, referencedObjectCollectionPath: _path, ...rest } = propertyInfo;
    return !literal || getFlowPropertyKind(object, propertyInfo) ? propertyInfo : { ...rest, ...literal(object) };
}

export function isPropertyDisabled(object: QelObject, propertyInfo: PropertyInfo): boolean {
    return answer(propertyInfo.disabled, object, propertyInfo);
}

export function isPropertyHidden(object: QelObject, propertyInfo: PropertyInfo): boolean {
    return isPropertyDisabled(object, propertyInfo) || answer(propertyInfo.hideInPropertyGrid, object, propertyInfo);
}

export function isPropertyReadOnly(object: QelObject, propertyInfo: PropertyInfo): boolean {
    return answer(propertyInfo.readOnlyInPropertyGrid, object, propertyInfo);
}

export function isAnyPropertyReadOnly(objects: QelObject[], propertyInfo: PropertyInfo): boolean {
    return objects.some(object => isPropertyReadOnly(object, propertyInfo));
}

export function isPropertyEnumerable(object: QelObject, propertyInfo: PropertyInfo): boolean {
    return answer(propertyInfo.enumerable, object, propertyInfo, true);
}

export function isPropertyOptional(object: QelObject, propertyInfo: PropertyInfo): boolean {
    return answer(propertyInfo.isOptional, object, propertyInfo);
}

/** Whether an image that is chosen goes into the project itself. */
export function isImageEmbedded(object: QelObject, propertyInfo: PropertyInfo): boolean {
    return answer(propertyInfo.embeddedImage, object, propertyInfo);
}

export function isFlowPropertyBuildable(object: QelObject, propertyInfo: PropertyInfo): boolean {
    return answer(propertyInfo.isFlowPropertyBuildable, object, propertyInfo, true);
}

/** Whether a search looks at the property and what it holds. */
export function isPropertySearchable(object: QelObject, propertyInfo: PropertyInfo): boolean {
    return !propertyInfo.skipSearch && !isPropertyDisabled(object, propertyInfo);
}

export function getObjectPropertyDisplayName(object: QelObject, { displayName, name }: PropertyInfo): string {
    return typeof displayName === 'function' ? displayName(object) : (displayName ?? humanize(name));
}
