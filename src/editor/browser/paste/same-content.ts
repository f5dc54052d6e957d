/*
 * Compares two object trees by turning each into plain nested arrays and matching their JSON
 * texts. Ids of objects inside a tree are first swapped for the place at which the walk meets
 * them, so a copy under new ids can still match. Objects are described recursively, other values
 * become text or drop out when empty. Order counts, both in lists and in properties.
 */
import { getInputDisplayName, getOutputDisplayName } from '../../../pages/common/components/connectors.ts';
import { ComponentGroup } from '../../../pages/common/flows/component-group.ts';
import { ConnectionLine } from '../../../pages/common/flows/connection-line.ts';
import { objectToJS } from '../../../project/common/file/object-writer.ts';
import { getClassName } from '../../../project/common/model/labels.ts';
import { getClassInfo } from '../../../project/common/model/object-tree.ts';
import { isPropertyDisabled } from '../../../project/common/model/property-flags.ts';
import { QelObject } from '../../../project/common/model/qel-object.ts';
import { isNode, valueOf, visitObjects } from '../../../project/common/model/visit-objects.ts';

/**
 * Whether two objects say the same, whatever the ids are under which they say it. What isn't there counts as empty or off. Child styles
 * are objects of their own.
 */
export const haveSameContent = (one: QelObject, other: QelObject): boolean => JSON.stringify(describe(one)) === JSON.stringify(describe(other));

function describe(root: QelObject): unknown {
    // Trees with the ids a, b and c, d both give #0, #1 if the walk meets their objects in the
    // same order.
    const places = new Map(Array.from(visitObjects(root, true), ({ objID }, place) => [objID, `#${place}`]));
    // An id from outside the tree has no place and stays as it is, so references to different
    // outside objects still differ.
    const placeOf = (id: string) => places.get(id) ?? id;
    const describeValue = (value: unknown) => {
        if (value === undefined || value === null || value === false || value === '') return undefined;
        // Zero passes the check above and gives '0'; the number 5 and the text '5' come out alike.
        if (typeof value !== 'object') return String(value);
        return JSON.stringify(value, (key, part: unknown) => (key === 'objID' ? undefined : typeof part === 'string' ? placeOf(part) : part));
    };
    const describeObject = (object: QelObject): unknown => {
        if (object instanceof ConnectionLine) {
            const { source, sourceComponent, output, target, targetComponent, input, disabled } = object;
            const ends = [placeOf(source), getOutputDisplayName(sourceComponent, output), placeOf(target), getInputDisplayName(targetComponent, input)];
            return [...ends, Boolean(disabled)];
        }
        if (object instanceof ComponentGroup) return [object.description, object.components.map(placeOf)];
        const { properties, isPlaceholder } = getClassInfo(object);
        if (isPlaceholder) return describeValue(objectToJS(object));
        // flatMap strips one level of brackets, so an empty list drops the property and the
        // doubled brackets keep name and value together as a pair.
        const values = properties.flatMap(propertyInfo => {
            if (propertyInfo.computed || propertyInfo.name === 'childStyles' || isPropertyDisabled(object, propertyInfo)) return [];
            const value = valueOf(object, propertyInfo);
            const described = Array.isArray(value) && isNode(value) ? value.map(describeObject) : value instanceof QelObject ? describeObject(value) : describeValue(value);
            return described === undefined ? [] : [[propertyInfo.name, described]];
        });
        return [getClassName(object), values];
    };
    return describeObject(root);
}
