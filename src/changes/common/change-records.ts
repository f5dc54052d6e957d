import { ConnectionLine } from '../../pages/common/flows/connection-line.ts';
import { createObject } from '../../project/common/file/create-object.ts';
import { objectToJS, toPlainCopy } from '../../project/common/file/object-writer.ts';
import type { ClassInfo, PropertyInfo } from '../../project/common/model/class-info.ts';
import { getTypeClass } from '../../project/common/model/class-registry.ts';
import { getLabel } from '../../project/common/model/labels.ts';
import { isObjectList } from '../../project/common/model/object-list.ts';
import { getClass, getClassInfo, getParentNotObservable, isAncestor, type QelNode } from '../../project/common/model/object-tree.ts';
import type { QelObject } from '../../project/common/model/qel-object.ts';
import { isNode, valueOf, visitObjects } from '../../project/common/model/visit-objects.ts';
import { Project } from '../../project/common/project/project.ts';
import { getProjectStore } from '../../project/common/store/get-project-store.ts';
import { replaceObject } from '../../project/common/undo/commands.ts';

/*
 * What differs between two states of a project. The records hold the objects of both, and copy nothing. Each can take its difference back
 * in the open project: there it looks for the object by its `objID`, and refuses where that has gone.
 */

/** The differences between two states of an object. */
export interface ObjectChanges {
    /** Absent where there is nothing to compare with. */
    objectBefore: QelObject | undefined;
    objectAfter: QelObject;
    /** In the order of the class's properties. */
    changes: ObjectPropertyChange[];
}

/** The differences between two states of a list. */
export interface ArrayChanges {
    arrayBefore: QelObject[];
    arrayAfter: QelObject[];
    /** What was added or updated, in the order of the list after; then what was removed, in the order before. */
    changes: ArrayPropertyChange[];
    /** Present where the same elements stand in another order. */
    shuffled: ArrayShuffled | undefined;
}

export abstract class ProjectChange {
    constructor(readonly revertable: boolean) {}

    /** Takes the difference back, as one undo step of the open project. Throws when it can't. */
    abstract revert(project: Project): void;
}

export abstract class ObjectPropertyChange extends ProjectChange {
    constructor(
        readonly objectBefore: QelObject | undefined,
        readonly objectAfter: QelObject,
        readonly propertyInfo: PropertyInfo,
        // What only a placeholder holds is no property that could be set.
        revertable = getClass(objectAfter).classInfo.properties.includes(propertyInfo)
    ) {
        super(revertable);
    }

    get valueBefore(): unknown {
        return this.objectBefore && earlierValue(this.objectBefore, this.objectAfter, this.propertyInfo);
    }

    get valueAfter(): unknown {
        return storedValue(this.objectAfter, this.propertyInfo);
    }

    revert(project: Project): void {
        const { objectBefore, objectAfter, propertyInfo } = this;
        const object = findObject(project, objectAfter);
        const before = objectBefore && earlierValue(objectBefore, object, propertyInfo);
        const current = valueOf(object, propertyInfo);
        const value = isNode(before) ? rebuild(object, before, propertyInfo, isNode(current) ? current : undefined) : toPlainCopy(before);
        bringBack(project, before, () => getProjectStore(project).updateObject(object, { [propertyInfo.name]: value }));
    }
}

export class PropertyValueAdded extends ObjectPropertyChange {
    constructor(objectBefore: QelObject | undefined, objectAfter: QelObject, propertyInfo: PropertyInfo) {
        super(objectBefore, objectAfter, propertyInfo, objectAfter instanceof Project ? false : undefined);
    }
}

export class PropertyValueRemoved extends ObjectPropertyChange {}

export class PropertyValueUpdated extends ObjectPropertyChange {}

export class ObjectPropertyValueUpdated extends ObjectPropertyChange {
    constructor(
        objectBefore: QelObject,
        objectAfter: QelObject,
        propertyInfo: PropertyInfo,
        readonly objectChanges: ObjectChanges
    ) {
        super(objectBefore, objectAfter, propertyInfo);
    }
}

export class ArrayPropertyValueUpdated extends ObjectPropertyChange {
    constructor(
        objectBefore: QelObject,
        objectAfter: QelObject,
        propertyInfo: PropertyInfo,
        readonly arrayChanges: ArrayChanges
    ) {
        super(objectBefore, objectAfter, propertyInfo);
    }

    override revert(project: Project): void {
        const { changes, shuffled } = this.arrayChanges;
        if (shuffled && !changes.length) shuffled.revert(project);
        else super.revert(project);
    }
}

export abstract class ArrayPropertyChange extends ProjectChange {
    constructor(
        readonly arrayBefore: QelObject[],
        readonly arrayAfter: QelObject[],
        readonly propertyInfo: PropertyInfo,
        /** -1 where the element doesn't exist. */
        readonly elementIndexBefore: number,
        readonly elementIndexAfter: number,
        /** They stay what they are when the list of the open project changes. */
        readonly elementBefore: QelObject | undefined = arrayBefore[elementIndexBefore],
        readonly elementAfter: QelObject | undefined = arrayAfter[elementIndexAfter]
    ) {
        super(true);
    }
}

export class ArrayElementAdded extends ArrayPropertyChange {
    revert(project: Project): void {
        getProjectStore(project).deleteObject(findObject(project, this.elementAfter!));
    }
}

export class ArrayElementRemoved extends ArrayPropertyChange {
    /** The element comes back at the end of the list. */
    revert(project: Project): void {
        const list = findList(project, this.arrayAfter, this.propertyInfo);
        const element = this.elementBefore!;
        if (element instanceof ConnectionLine && !(project._objectsMap.has(element.source) && project._objectsMap.has(element.target)))
            throw new Error(`"${getLabel(element)}" joins a component that isn't there: take its removal back first.`);
        bringBack(project, element, () => getProjectStore(project).addObject(list, rebuild(list, element, this.propertyInfo)));
    }
}

export class ArrayElementUpdated extends ArrayPropertyChange {
    constructor(
        arrayBefore: QelObject[],
        arrayAfter: QelObject[],
        propertyInfo: PropertyInfo,
        elementIndexBefore: number,
        elementIndexAfter: number,
        readonly objectChanges: ObjectChanges
    ) {
        super(arrayBefore, arrayAfter, propertyInfo, elementIndexBefore, elementIndexAfter);
    }

    revert(project: Project): void {
        const element = findObject(project, this.elementAfter!);
        bringBack(project, this.elementBefore, () => replaceObject(element, rebuild(element, this.elementBefore!, this.propertyInfo, element)));
    }
}

/** The common elements of a list stand in another order. */
export class ArrayShuffled extends ProjectChange {
    constructor(
        readonly arrayBefore: QelObject[],
        readonly arrayAfter: QelObject[],
        readonly propertyInfo: PropertyInfo
    ) {
        super(true);
    }

    /** What has been added since then comes last. */
    revert(project: Project): void {
        const list = findList(project, this.arrayAfter, this.propertyInfo);
        const places = new Map(this.arrayBefore.map(({ objID }, index) => [objID, index]));
        const placeOf = ({ objID }: QelObject) => places.get(objID) ?? places.size;
        const elements = list.toSorted((a, b) => placeOf(a) - placeOf(b));
        getProjectStore(project).updateObject(getParentNotObservable(list) as QelObject, { [this.propertyInfo.name]: elements });
    }
}

/** As it stands in the file. */
export const storedValue = (object: QelObject, propertyInfo: PropertyInfo): unknown =>
    propertyInfo.valueFrom ? valueOf(object, propertyInfo) : object._qel_values[propertyInfo.name];

/** What a property held before, as it would stand in the object now. */
export const earlierValue = (objectBefore: QelObject, object: QelObject, propertyInfo: PropertyInfo): unknown =>
    propertyInfo.valueFrom ? propertyInfo.valueFrom(object, objectBefore) : storedValue(objectBefore, propertyInfo);

/** With what objects inside the value keep elsewhere in their project. */
function bringBack(project: Project, before: unknown, change: () => void): void {
    const store = getProjectStore(project);
    store.undoManager.inGroup(() => {
        change();
        for (const object of isNode(before) ? visitObjects(before, true) : [])
            for (const propertyInfo of getKeptElsewhere(object)) {
                const now = findObject(project, object);
                store.updateObject(now, { [propertyInfo.name]: earlierValue(object, now, propertyInfo) });
            }
    });
}

const keptElsewhere = new WeakMap<ClassInfo, PropertyInfo[]>();

/** The properties whose values aren't among those of the object. */
export function getKeptElsewhere(object: QelObject): readonly PropertyInfo[] {
    const classInfo = getClassInfo(object);
    let found = keptElsewhere.get(classInfo);
    if (!found) keptElsewhere.set(classInfo, (found = classInfo.properties.filter(({ valueFrom }) => valueFrom)));
    return found;
}

function findObject(project: Project, object: QelObject): QelObject {
    const found = project._objectsMap.get(object.objID);
    if (!found) throw new Error(`"${getLabel(object)}" is no longer in the project.`);
    return found;
}

function findList(project: Project, list: QelObject[], propertyInfo: PropertyInfo): QelObject[] {
    const found = valueOf(findObject(project, getParentNotObservable(list) as QelObject), propertyInfo);
    if (!isObjectList(found)) throw new Error('The list is no longer in the project.');
    return found;
}

/** Makes the value anew for the place, with the ids that it had. Nothing but what it replaces may have these by now. */
function rebuild<Value extends QelNode>(place: QelNode, value: Value, propertyInfo: PropertyInfo, replaced?: QelNode): Value {
    const store = getProjectStore(place);
    const typeClass = getTypeClass(propertyInfo)!;
    const made = createObject(store, objectToJS(value) as never, typeClass, propertyInfo.name, false) as unknown as Value;
    for (const { objID } of visitObjects(made, true)) {
        const rival = store.project!._objectsMap.get(objID);
        if (rival && !(replaced && isAncestor(rival, replaced))) throw new Error(`"${getLabel(rival)}" has moved to another place: take that back first.`);
    }
    return made;
}
