import type { ClassInfo, PropertyInfo } from '../model/class-info.ts';
import { isObjectList, rawElements } from '../model/object-list.ts';
import { getClassInfo, type QelNode } from '../model/object-tree.ts';
import { isPropertySearchable } from '../model/property-flags.ts';
import { PropertyType } from '../model/property-type.ts';
import { QelObject } from '../model/qel-object.ts';
import { QelValueObject, type TextRange } from '../model/value-object.ts';
import { valueOf } from '../model/visit-objects.ts';

/** One plain value of an object. It becomes a value object only when it is a hit. */
export interface PropertyValue {
    object: QelObject;
    propertyInfo: PropertyInfo;
    value: unknown;
    /** Present when the class has made one, for a value inside a record. */
    valueObject?: QelValueObject;
}

/** What a search answers for a value: no hit, a hit, or a hit with the places in the value's text. */
export type Test = (value: PropertyValue) => boolean | TextRange[];

interface Walk {
    /** The properties of a class that matter; those that hold objects are among them. */
    propertiesOf(classInfo: ClassInfo): readonly PropertyInfo[];
    visit(value: PropertyValue): void;
}

const allProperties = ({ properties }: ClassInfo) => properties;

/**
 * Passes every value that searches look at to the test, depth first, in the order of the classes' properties, and yields the hits.
 * After each object it yields nothing: there the search can pause, and it goes on with the project as it then is.
 */
export function* searchValues(
    root: QelNode,
    test: Test,
    extraObjects: readonly QelObject[] = [],
    propertiesOf: Walk['propertiesOf'] = allProperties
): Generator<QelValueObject | undefined> {
    const hits: QelValueObject[] = [];
    const visit = (found: PropertyValue) => {
        const answer = test(found);
        if (!answer || (Array.isArray(answer) && !answer.length)) return;
        const valueObject = found.valueObject ?? QelValueObject.create(found.object, found.propertyInfo, found.value);
        if (Array.isArray(answer)) valueObject.foundPositions = answer;
        hits.push(valueObject);
    };
    for (const node of [root, ...extraObjects])
        for (const _pause of visitNode(node, { propertiesOf, visit })) {
            yield* hits.splice(0);
            yield undefined;
        }
}

function* visitNode(node: QelNode, walk: Walk): Generator<void> {
    if (Array.isArray(node)) return yield* visitList(rawElements(node), walk);
    for (const propertyInfo of walk.propertiesOf(getClassInfo(node))) {
        const value = valueOf(node, propertyInfo);
        if (value === undefined || value === null || !isPropertySearchable(node, propertyInfo)) continue;
        if (propertyInfo.type === PropertyType.Array || propertyInfo.type === PropertyType.Object) {
            if (value instanceof QelObject || isObjectList(value)) yield* visitNode(value, walk);
        } else if (propertyInfo.visitProperty) {
            for (const valueObject of propertyInfo.visitProperty(node) as QelValueObject[])
                walk.visit({ object: node, propertyInfo: valueObject.propertyInfo, value: valueObject.value, valueObject });
        } else walk.visit({ object: node, propertyInfo, value });
    }
    yield;
}

function* visitList(list: readonly QelObject[], walk: Walk): Generator<void> {
    const visited = new Set<QelObject>();
    for (let index = 0; index < list.length; index++) {
        const object = list[index];
        if (visited.has(object)) continue;
        visited.add(object);
        yield* visitNode(object, walk);
        // Objects have come or gone during a pause: once more from the start, for those that weren't visited.
        if (list[index] !== object) index = -1;
    }
}
