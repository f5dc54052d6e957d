import { isInPlace } from '../model/children.ts';
import { getHumanReadableObjectPath } from '../model/labels.ts';
import { insertElements, rawElements } from '../model/object-list.ts';
import {
    getClassInfo,
    getKey,
    getParentNotObservable,
    getPropertyInfo,
    setParent
} from '../model/object-tree.ts';
import type { QelObject } from '../model/qel-object.ts';
import { undoManagerFor } from './changed-store.ts';
import { refuseSecondPlace } from './refusals.ts';
import { ensureUniqueProperties } from './unique-values.ts';
import { linkToList, setValues, updateObject } from './update-command.ts';

/*
 * These and `updateObject` are the only ways to change a document. They work on live objects and can be undone. Objects that are
 * removed keep their links, so that they can come back.
 */

export function addObject<Element extends QelObject, T extends Element>(parent: Element[], object: T): T {
    append([object], receivingList(parent, object));
    return object;
}

export function addObjects<Element extends QelObject, T extends Element>(parent: Element[], objects: T[]): T[] {
    if (objects.length) append(objects, parent);
    return objects;
}

export function insertObject<Element extends QelObject, T extends Element>(parent: Element[], index: number, object: T): T {
    const list = receivingList(parent, object);
    fitAndInsert('Inserted', [object], list, Math.min(Math.max(index, 0), list.length));
    return object;
}

export function insertObjectBefore<T extends QelObject>(sibling: QelObject, object: T): T {
    const list = listOf(sibling);
    return insertObject(list, list.indexOf(sibling), object);
}

export function insertObjectAfter<T extends QelObject>(sibling: QelObject, object: T): T {
    const list = listOf(sibling);
    return insertObject(list, list.indexOf(sibling) + 1, object);
}

export function deleteObject(object: QelObject): void {
    if (Array.isArray(getParentNotObservable(object))) deleteObjects([object]);
    else if (isInPlace(object)) updateObject(getParentNotObservable(object) as QelObject, { [getKey(object)!]: undefined });
}

/** The objects may stand in different places. */
export function deleteObjects(objects: readonly QelObject[]): void {
    if (!objects.some(isInPlace)) return;
    let putBack = () => {};
    run(
        'Deleted',
        objects,
        () => (putBack = takeOut(objects)),
        () => putBack()
    );
}

/** `newParent` is the list inside the new object into which the caller has put the old one. */
export function replaceObject<T extends QelObject>(object: QelObject, newObject: T, newParent?: QelObject[]): T {
    return replaceObjects([object], newObject, newParent);
}

/** Replaces siblings by one object, which takes the place of the first. */
export function replaceObjects<T extends QelObject>(objects: readonly QelObject[], newObject: T, newParent?: QelObject[]): T {
    const [first, ...others] = objects;
    const parent = getParentNotObservable(first);
    if (!Array.isArray(parent)) {
        replaceInProperty(first, newObject, newParent);
        return newObject;
    }
    const moveTo = (list: QelObject[] | undefined) => {
        if (newParent) linkToList(objects, list);
    };
    let putBack = () => {};
    let place = 0;
    run(
        'Replaced',
        objects,
        () => {
            // The others go first and come back last: inside the new object they stand in the project all the same.
            putBack = takeOut(others);
            place = parent.indexOf(first);
            setParent(newObject, parent);
            parent[place] = newObject;
            moveTo(newParent);
        },
        () => {
            moveTo(parent);
            parent[place] = first;
            putBack();
        }
    );
    return newObject;
}

function replaceInProperty(object: QelObject, newObject: QelObject, newParent: QelObject[] | undefined): void {
    const parent = getParentNotObservable(object) as QelObject;
    const key = getKey(object)!;
    undoManagerFor(parent).inGroup(() => {
        // The way back is in the update: it tells the values that it sets where they are.
        if (newParent) run('Replaced', [object], () => linkToList([object], newParent), () => {});
        updateObject(parent, { [key]: newObject });
    });
}

const append = (objects: readonly QelObject[], list: QelObject[]): void => fitAndInsert('Added', objects, list, list.length);

function fitAndInsert(label: string, objects: readonly QelObject[], list: QelObject[], index: number): void {
    const undoManager = undoManagerFor(list);
    refuseSecondPlace(objects);
    for (const object of objects) setParent(object, list);
    undoManager.inGroup(() => {
        for (const object of objects) getClassInfo(object).addObjectHook?.(object, list);
        insert(label, objects, list, index);
    });
}

function insert(label: string, objects: readonly QelObject[], list: QelObject[], index: number): void {
    // An object that is moved has its old values again where it came from.
    const changes = ensureUniqueProperties(list, objects);
    run(
        label,
        objects,
        () => {
            for (const { object, name, value } of changes) setValues(object, { [name]: value });
            put(objects, list, index);
        },
        () => {
            list.splice(index, objects.length);
            for (const { object, name, oldValue } of changes.toReversed()) setValues(object, { [name]: oldValue });
        }
    );
}

/** What users and menus are told. */
const MOST_NAMED = 20;

function run(label: string, objects: readonly QelObject[], execute: () => void, undo: () => void): void {
    undoManagerFor(objects[0]).executeCommand({
        get description() {
            const others = objects.length - MOST_NAMED;
            return `${label}: ${objects.slice(0, MOST_NAMED).map(getHumanReadableObjectPath).join(', ')}${others > 0 ? ` and ${others} more` : ''}`;
        },
        objects,
        execute,
        undo
    });
}

/** Also says where the objects are now: a move takes an object out and puts it elsewhere, and each step back must know. */
function put(objects: readonly QelObject[], list: QelObject[], index: number): void {
    linkToList(objects, list);
    insertElements(list, index, objects);
}

/** Removes objects from their places and answers the way back. What has gone already is left alone. */
function takeOut(objects: readonly QelObject[]): () => void {
    const ways: (() => void)[] = [];
    const inLists = new Map<QelObject[], Set<QelObject>>();
    for (const object of objects) {
        const parent = getParentNotObservable(object)!;
        if (!Array.isArray(parent)) ways.push(takeOutOfProperty(object, parent));
        else if (inLists.has(parent)) inLists.get(parent)!.add(object);
        else inLists.set(parent, new Set([object]));
    }
    for (const [list, elements] of inLists) ways.push(takeOutOfList(list, elements));
    return () => ways.toReversed().forEach(putBack => putBack());
}

function takeOutOfProperty(object: QelObject, parent: QelObject): () => void {
    if (!isInPlace(object)) return () => {};
    const key = getKey(object)!;
    setValues(parent, { [key]: undefined });
    return () => setValues(parent, { [key]: object });
}

/** Neighbours go together, the last ones first: there may be tens of thousands. */
function takeOutOfList(list: QelObject[], objects: ReadonlySet<QelObject>): () => void {
    const removed: { place: number; neighbours: QelObject[] }[] = [];
    const elements = rawElements(list);
    for (let end = elements.length; end > 0; end--) {
        let place = end;
        while (place > 0 && objects.has(elements[place - 1]!)) place--;
        if (place === end) continue;
        removed.push({ place, neighbours: list.splice(place, end - place) });
        end = place;
    }
    return () => removed.toReversed().forEach(({ place, neighbours }) => put(neighbours, list, place));
}

function listOf(object: QelObject): QelObject[] {
    return getParentNotObservable(object) as QelObject[];
}

/** Some lists pass what is added to them on to another. */
function receivingList(parent: QelObject[], object: QelObject): QelObject[] {
    return getPropertyInfo(parent)?.redirectAddObject?.(parent, object) ?? parent;
}
