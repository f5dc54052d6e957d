import type { Message } from '../model/message.ts';
import { propertyNotUniqueMessage } from '../messages/property-messages.ts';
import type { ClassInfo, PropertyInfo } from '../model/class-info.ts';
import { getClassInfo } from '../model/object-tree.ts';
import { isPropertyDisabled } from '../model/property-flags.ts';
import type { QelObject } from '../model/qel-object.ts';
import { TakenValues } from '../model/taken-values.ts';
import { valueOf } from '../model/visit-objects.ts';
import { getProject } from '../project/project-helpers.ts';

/** What the elements of a list hold, looked at once for all of them. */
export class Siblings {
    private readonly taken = new Map<PropertyInfo, TakenValues>();

    constructor(private readonly list: readonly QelObject[]) {}

    getTakenValues(propertyInfo: PropertyInfo): TakenValues {
        let taken = this.taken.get(propertyInfo);
        if (!taken) {
            const objects = propertyInfo.uniqueAmong?.(this.list) ?? this.list;
            taken = new TakenValues(objects.map(object => (object as unknown as Record<string, unknown>)[propertyInfo.name]));
            this.taken.set(propertyInfo, taken);
        }
        return taken;
    }
}

/** The editor keeps such values apart. Who merges two versions of a project, or edits its file, can have them twice. */
export function checkUnique(object: QelObject, siblings: Siblings | undefined, messages: Message[]): void {
    for (const propertyInfo of uniquePropertiesOf(getClassInfo(object))) {
        const value = valueOf(object, propertyInfo);
        // Most styles in widgets have no name: nobody needs to look through the project for them.
        if (value === undefined || value === null || value === '') continue;
        const taken = propertyInfo.uniqueInProject ? getProject(object)._objectsMap.getTakenValues(propertyInfo) : siblings?.getTakenValues(propertyInfo);
        if (!taken?.isShared(value) || isPropertyDisabled(object, propertyInfo)) continue;
        const message = propertyNotUniqueMessage(object, propertyInfo.name);
        if (!messages.some(({ id }) => id === message.id)) messages.push(message);
    }
}

const uniqueProperties = new WeakMap<ClassInfo, readonly PropertyInfo[]>();

function uniquePropertiesOf(classInfo: ClassInfo): readonly PropertyInfo[] {
    let properties = uniqueProperties.get(classInfo);
    if (!properties) {
        const isUnique = ({ unique, uniqueIdentifier, uniqueInProject }: PropertyInfo) => unique || uniqueIdentifier || uniqueInProject;
        properties = classInfo.properties.filter(propertyInfo => isUnique(propertyInfo) && !propertyInfo.isUniqueByOwnRule);
        uniqueProperties.set(classInfo, properties);
    }
    return properties;
}
