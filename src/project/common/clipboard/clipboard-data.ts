import { createObject, rewireBegin, rewireEnd } from '../file/create-object.ts';
import { objectToJson } from '../file/object-writer.ts';
import type { ClassInfo, JsonObject } from '../model/class-info.ts';
import { findClass } from '../model/class-registry.ts';
import { getClassName } from '../model/labels.ts';
import { getParent, type QelNode } from '../model/object-tree.ts';
import { getObjectPathAsString } from '../model/object-path.ts';
import type { QelObject, QelObjectClass } from '../model/qel-object.ts';
import type { ProjectStore } from '../store/project-store.ts';
import { followFiles } from '../store/follow-files.ts';
import { getProjectStore } from '../store/get-project-store.ts';

/*
 * The text in which project objects lie on the clipboard and travel with a drag. Objects keep their ids in it and get new ones when
 * it is read, so that each paste makes objects of its own.
 */

/** Names such a text among the data of a drag. */
export const PROJECT_EDITOR_DATA_TYPE = 'application/brivon-project-editor-data';

interface ClipboardText {
    originProjectFilePath?: string;
    objectClassName: string;
    object?: string;
    objects?: string[];
    objectParentPath?: string;
    objectsParentPath?: string[];
    originProjectType?: string;
}

export interface ClipboardData extends Omit<ClipboardText, 'object' | 'objects'> {
    /** Absent when the class isn't known: such data can't be pasted. */
    classInfo?: ClassInfo;
    object?: QelObject;
    objects?: QelObject[];
}

export const objectsOf = ({ object, objects = [] }: ClipboardData): readonly QelObject[] => (object ? [object] : objects);

const pathOfParent = (object: QelNode): string | undefined => {
    const parent = getParent(object);
    return parent && getObjectPathAsString(parent);
};

const write = (store: ProjectStore, data: ClipboardText): string =>
    JSON.stringify({ originProjectFilePath: store.filePath, ...data, originProjectType: store.project?.settings.general.projectType });

export function objectToClipboardData(store: ProjectStore, object: QelObject): string {
    return write(store, { objectClassName: getClassName(object), object: objectToJson(object), objectParentPath: pathOfParent(object) });
}

/** For an object of this class that stands nowhere, and was copied at the parent. */
export function recordToClipboardData(parent: QelNode, objectClassName: string, record: JsonObject): string {
    return write(getProjectStore(parent), { objectClassName, object: JSON.stringify(record), objectParentPath: getObjectPathAsString(parent) });
}

export function objectsToClipboardData(store: ProjectStore, objects: readonly QelObject[]): string {
    return write(store, {
        objectClassName: getClassName(objects[0]),
        objects: objects.map(object => objectToJson(object)),
        objectsParentPath: objects.map(object => pathOfParent(object) ?? '')
    });
}

/** Makes new objects of the text, for the project of the store. Throws when the text is no such data. */
export function clipboardDataToObject(store: ProjectStore, text: string): ClipboardData {
    const { object, objects, ...data } = JSON.parse(text) as ClipboardText;
    const objectClass = findClass(data.objectClassName);
    if (!objectClass) return data;
    const { classInfo } = objectClass;
    const declaredClass = familyOf(objectClass);
    rewireBegin();
    const created = (objects ?? [object!]).map(json => createObject(store, json, declaredClass));
    rewireEnd(created);
    followFiles(created, data.originProjectFilePath, store);
    return { ...data, classInfo, ...(objects ? { objects: created } : { object: created[0]! }) };
}

/** The class whose record picks the class of each object: a selection holds different widgets, under the name of the first. */
function familyOf(objectClass: QelObjectClass): QelObjectClass {
    const { getClass } = objectClass.classInfo;
    const base = Object.getPrototypeOf(objectClass) as QelObjectClass;
    return getClass && base.classInfo.getClass === getClass ? familyOf(base) : objectClass;
}
