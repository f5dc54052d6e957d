import { messageOf } from '../../../base/common/error-message.ts';
import { humanize } from '../../../base/common/text.ts';
import { confirm, reportError } from '../dialogs/project-dialogs.ts';
import type { ClassInfo, ClipboardCheck, PropertyInfo } from '../model/class-info.ts';
import { getAllClasses, getClassByName, getTypeClass } from '../model/class-registry.ts';
import { listFor } from '../model/children.ts';
import { getClassName } from '../model/labels.ts';
import { getClassInfo, getKey, getParent, getRootObject, isArrayElement, type QelNode } from '../model/object-tree.ts';
import { findPropertyByNameInClassInfo } from '../model/property-path.ts';
import { QelObject } from '../model/qel-object.ts';
import { findPropertyByNameInObject } from '../model/value-object.ts';
import { Project } from '../project/project.ts';
import { isAnyReferenced } from '../search/reference-search.ts';
import { getProjectStore } from './get-project-store.ts';

/* What users do with the items of a project's lists and trees. */

/** A dialog that was closed gives no reason. */
export function reportNotAdded(className: string, reason: unknown): void {
    if (reason) reportError(`Adding ${className} failed: ${messageOf(reason).replace(/!$/, '')}!`);
}

/** Asks for a new item, mostly through a dialog, and adds it. */
export async function addItem(object: QelNode): Promise<QelObject | undefined> {
    const list = listFor(object);
    const newItem = list && getClassInfo(list).newItem;
    if (!newItem) return undefined;
    const className = getClassName(list);
    let item: QelObject | undefined;
    try {
        item = await newItem(list);
    } catch (reason) {
        reportNotAdded(className, reason);
        return undefined;
    }
    if (!item) {
        console.log(`Canceled adding ${className}`);
        return undefined;
    }
    const store = getProjectStore(list);
    const added = store.addObject(list, item);
    store.navigation?.navigateTo(added);
    return added;
}

/** Puts what was read from the clipboard into its place. Never throws: what can't be pasted is told on the console. */
export function pasteItem(target: QelNode, clipboard: ClipboardCheck | undefined): QelObject | QelObject[] | undefined {
    try {
        return clipboard && paste(target, clipboard);
    } catch (error) {
        console.error(error);
        return undefined;
    }
}

/** A single object goes behind a sibling that was the target. */
function paste(target: QelNode, clipboard: ClipboardCheck): QelObject | QelObject[] | undefined {
    const { serializedData, pastePlace } = clipboard;
    const { object, objects, objectClassName } = serializedData;
    const store = getProjectStore(target);
    const { pasteItemHook, beforePaste } = getClassByName(store, objectClassName)?.classInfo ?? ({} as ClassInfo);
    if (pasteItemHook) return pasteItemHook(target, clipboard);
    if (!(pastePlace instanceof QelObject) && !Array.isArray(pastePlace)) {
        store.updateObject(target as QelObject, { [pastePlace.name]: object });
        return object;
    }
    const list = pastePlace as QelObject[];
    beforePaste?.(objects ?? [object!], list);
    if (!object) return objects && store.addObjects(list, objects);
    return list === getParent(target) ? store.insertObjectAfter(target as QelObject, object) : store.addObject(list, object);
}

/** Deletes the objects; asks first when others refer to any of them. */
export function deleteItems(objects: QelObject[], callback?: () => void): void {
    const run = () => {
        if (objects.length) getProjectStore(objects[0]).deleteObjects(objects);
        callback?.();
    };
    if (!isAnyReferenced(objects)) run();
    else if (objects.length === 1) confirm('Are you sure you want to delete this item?', 'It is used in other parts.', run);
    else confirm('Are you sure you want to delete these items?', 'Some of them are used in other parts.', run);
}

/** Whether users can take the object out of its place, in whatever view. What belongs to a master or imported project stays. */
export function canDelete(object: QelNode): boolean {
    if ((getRootObject(object) as Project)._isReadOnly || (!Array.isArray(object) && getClassInfo(object).isInseparable?.(object))) return false;
    return isArrayElement(object) || isOptionalValue(object);
}

/** What a list repeats, for example: it can have another item instead. */
function isOptionalValue(object: QelNode): boolean {
    const parent = getParent(object);
    return parent !== undefined && findPropertyByNameInObject(parent, getKey(object)!)?.isOptional === true;
}

const ITEM_NAMES: Record<string, string> = {
    userWidgets: 'User Widget',
    actions: 'User Action',
    'LVGLStyles/styles': 'Style',
    'LVGLStyle/childStyles': 'Style',
    'LVGLGroups/groups': 'Group'
};

/** What "Add …" offers for a list or for the list that holds the object. */
export function getAddItemName(object: QelNode): string | undefined {
    const list = listFor(object);
    const owner = list && getParent(list);
    if (!owner) return undefined;
    const key = getKey(list)!;
    return ITEM_NAMES[owner instanceof Project ? key : `${getClassName(owner)}/${key}`] ?? humanize(getClassName(list));
}

const ALWAYS_REFERENCABLE = ['Style', 'LVGLStyle', 'Enum', 'TextResource'];

/** Whether properties can name objects of this class. */
export function isObjectReferencable(object: QelObject): boolean {
    const classInfo = getClassInfo(object);
    if (ALWAYS_REFERENCABLE.includes(getClassName(object))) return true;
    const paths = getAllClasses().flatMap(({ classInfo }) =>
        classInfo.properties.flatMap(({ referencedObjectCollectionPath }) => referencedObjectCollectionPath ?? [])
    );
    return [...new Set(paths)].some(path => classAt(path) === classInfo);
}

/** The class of the objects at a path such as "variables/structures". */
function classAt(path: string): ClassInfo | undefined {
    let classInfo: ClassInfo | undefined = Project.classInfo;
    for (const name of path.split('/')) {
        const propertyInfo: PropertyInfo | undefined = classInfo && findPropertyByNameInClassInfo(classInfo, name);
        classInfo = propertyInfo && getTypeClass(propertyInfo)?.classInfo;
    }
    return classInfo;
}
