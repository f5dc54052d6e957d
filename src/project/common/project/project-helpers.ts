import { getRootObject, type QelNode } from '../model/object-tree.ts';
import type { Project } from './project.ts';

/** The project that contains the object, or for which it was made when it isn't placed yet. */
export function getProject(object: QelNode): Project {
    const root = getRootObject(object);
    return ((root as Project)._objectsMap ? root : (root._store?.project ?? root)) as Project;
}

/** The whole path of a file that an object names. Those of an imported project lie in its own folder. */
export function getWholeFilePath(object: QelNode, path: string): string {
    const { _store, _folder } = getProject(object);
    return _store!.getAbsoluteFilePath(path, _folder);
}

/** True inside master and imported projects. */
export function isObjectReadOnly(object: QelNode): boolean {
    return Boolean(getProject(object)._isReadOnly);
}

export function isAnyObjectReadOnly(objects: QelNode[]): boolean {
    return objects.some(isObjectReadOnly);
}
