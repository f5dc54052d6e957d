import type { ObjectIndex } from './object-index.ts';
import type { QelNode } from './object-tree.ts';
import type { QelObject, QelObjectClass } from './qel-object.ts';

/** The project, as its objects know it: the root, which finds them all. */
export interface ProjectRoot extends QelObject {
    readonly _objectsMap: ObjectIndex;
}

/** What the objects of a project know of the store in which it is open. Whoever needs more of it asks for that where he stands. */
export interface ObjectStore {
    readonly project: ProjectRoot | undefined;
    /** Objects by the short ids that views hold. */
    readonly objects: Map<string, QelNode>;
    getChildId(): string;
    /** Classes that the extensions of the project bring. */
    readonly importedActionComponentClasses: ReadonlyMap<string, QelObjectClass>;
}
