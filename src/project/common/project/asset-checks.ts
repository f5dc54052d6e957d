/*
 * Checks references and ids of project objects against the cached maps of assets by name and by
 * id, and pushes what it finds into the caller's message list. A reference is resolved in the
 * project of the object that holds it, an id in the store's main project. Bad data gives messages,
 * while a property that can't hold a reference throws.
 */
import { Message, MessageType } from '../model/message.ts';
import {
    propertyMessage,
    propertyNotFoundMessage,
    propertyNotSetMessage,
    propertyNotUniqueMessage
} from '../messages/property-messages.ts';
import { getClassInfo } from '../model/object-tree.ts';
import { findPropertyByNameInClassInfo, getProperty } from '../model/property-path.ts';
import { QelObject } from '../model/qel-object.ts';
import type { ProjectSurroundings } from './project-surroundings.ts';
import { getProject } from './project-helpers.ts';
import type { Asset } from '../model/collections.ts';
import type { Project } from './project.ts';

/** What a reference can mean: several things when the name is ambiguous. */
export function findAllReferencedObjects(project: Project, collectionPath: string, name: string): readonly Asset[] | undefined {
    return project._assets.maps.name.find(collectionPath, name);
}

/** Reports a reference that names nothing, or several things. The name may be a path such as "style.useStyle". */
export function checkObjectReference(object: QelObject, propertyName: string, messages: Message[], isMandatory = false): void {
    const name: unknown = getProperty(object, propertyName);
    // An empty string counts as unset too, so an optional reference that was cleared gives no
    // message.
    if (!name) {
        if (isMandatory) messages.push(propertyNotSetMessage(object, propertyName));
        return;
    }
    // Reached only with a value set: a wrong property name goes unnoticed while the reference is
    // empty.
    const propertyInfo = findPropertyByNameInClassInfo(getClassInfo(object), propertyName);
    if (!propertyInfo) throw new Error(`unknow object property: ${propertyName}`);
    const { referencedObjectCollectionPath } = propertyInfo;
    if (!referencedObjectCollectionPath) throw new Error(`no referencedObjectCollectionPath for property: ${propertyName}`);

    const found = findAllReferencedObjects(getProject(object), referencedObjectCollectionPath, String(name)) ?? [];
    if (!found.length) messages.push(propertyNotFoundMessage(object, propertyName));
    else if (found.length > 1) {
        // Holds one project name for each asset found, repeats included, so its length is the
        // number of assets. Two assets in one project give "2 have the name …"; assets from
        // differently named projects list those names instead.
        const names = found.map(asset => (asset instanceof QelObject ? getProject(asset) : getProject(object)).projectName);
        const where = new Set(names).size > 1 ? `found in multiple projects: ${names.join(', ')}` : `${names.length} have the name "${String(name)}"`;
        messages.push(propertyMessage(object, propertyName, `Ambiguous, ${where}`));
    }
}

/** Reports an asset whose number can't be used, or is another's too. */
export function checkAssetId(
    store: ProjectSurroundings,
    collectionPath: string,
    object: QelObject & { id?: number },
    messages: Message[],
    lowest = 1,
    highest = 1000
): void {
    const { id } = object;
    // Having no id is allowed, but 0 isn't the same as none: with the default limits it is
    // reported as out of range.
    if (id === undefined || id === null) return;
    if (id >= lowest && id <= highest) {
        // The list normally includes the object itself, so only a second entry means a duplicate.
        // Without a loaded project this check is skipped.
        const sameId = store.project?._assets.maps.id.find(collectionPath, id);
        if (sameId && sameId.length > 1) messages.push(propertyNotUniqueMessage(object, 'id'));
    } else {
        const text = `"Id": invalid value, should be between ${lowest} and ${highest}.`;
        messages.push(propertyMessage(object, 'id', text, MessageType.ERROR));
    }
}
