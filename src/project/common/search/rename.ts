import { transaction } from 'mobx';
import { getHumanReadableObjectPath } from '../model/labels.ts';
import { getKey, getParentNotObservable, getRootObject } from '../model/object-tree.ts';
import { getProperty } from '../model/property-path.ts';
import type { QelObject } from '../model/qel-object.ts';
import type { QelValueObject } from '../model/value-object.ts';
import { updateInProject } from '../undo/edits.ts';
import { undoManagerFor } from '../undo/changed-store.ts';
import { findNamedObjects } from './named-objects.ts';
import { type NamingPlace, replaceNames, replaceObjectReferences, searchForText } from './reference-search.ts';

/** Asked before an object gets a new name. What it answers is called after that, in the same undo step. */
type Follower = (object: QelObject) => (() => void) | undefined;
const followers: Follower[] = [];

/** For names that are made of others by a rule of their own, such as identifiers. */
export const followRenames = (follower: Follower): void => void followers.push(follower);

/** Gives an object a new name, and lets everything that names it follow, in one undo step. */
export const renameObject = (object: QelObject, newName: string, propertyName = 'name'): void => renameObjects(new Map([[object, newName]]), propertyName);

/** The same for many objects of a project. */
export const renameObjects = (newNames: ReadonlyMap<QelObject, string>, propertyName = 'name'): void =>
    renameWith(newNames, propertyName, () => replaceObjectReferences(newNames));

function renameWith(newNames: ReadonlyMap<QelObject, string>, propertyName: string, replaceReferences: () => void): void {
    const objects = [...newNames.keys()];
    if (!objects.length) return;
    undoManagerFor(objects[0]!).inGroup(() => {
        const follow = objects.flatMap(object => followers.map(follower => follower(object)));
        replaceReferences();
        for (const [object, name] of newNames) updateInProject(object, { [propertyName]: name });
        for (const change of follow) change?.();
    });
}

/**
 * Gives an object a name that a user has chosen. Where something nearer has that name already, or where it stands for something else, what
 * is calculated would change without a word: then nothing is renamed, and the answer says why.
 */
export function tryToRename(object: QelObject, newName: string, propertyName = 'name'): string | undefined {
    const oldName = String(getProperty(object, propertyName) ?? '');
    return transaction(() => {
        const names = [oldName, newName].filter(Boolean);
        const places = Array.from(searchForText(getRootObject(object), names), readPlace);
        const step = undoManagerFor(object).openGroup();
        try {
            const newNames = new Map([[object, newName]]);
            // What names the object is among them: one walk through the project does for both.
            renameWith(newNames, propertyName, () => replaceNames(places, newNames));
            const changed = places.find(({ place, named }) => isChanged(objectsOf(named), whatIsNamed(place)));
            if (!changed) return undefined;
            step.cancel();
            return describeOtherMeaning(newName, changed.place);
        } finally {
            step.close();
        }
    });
}

const describeOtherMeaning = (name: string, place: QelValueObject): string => `"${name}" means something else already in ${getHumanReadableObjectPath(place)}`;

/** Why nothing new inside the root can have the name: something there means one of these objects by it. */
export function findOtherMeaning(root: QelObject, name: string, isMeant: (named: unknown) => boolean): string | undefined {
    for (const place of searchForText(root, [name])) if (whatIsNamed(place).some(isMeant)) return describeOtherMeaning(name, place);
    return undefined;
}

/** What the value names now, which may have changed since it was found. */
function readPlace(place: QelValueObject): NamingPlace {
    const object = getParentNotObservable(place) as QelObject;
    const value: unknown = getProperty(object, getKey(place)!);
    return { place, value, named: findNamedObjects({ object, propertyInfo: place.propertyInfo, value }) };
}

const objectsOf = (named: NamingPlace['named']): unknown[] => named.map(({ object }) => object);
const whatIsNamed = (place: QelValueObject): unknown[] => objectsOf(readPlace(place).named);

/** A name that has led nowhere may begin to mean something. */
const isChanged = (before: readonly unknown[], after: readonly unknown[]): boolean =>
    before.some(Boolean) && (before.length !== after.length || before.some((object, index) => object && object !== after[index]));
