import type { ObjectIndex } from './object-index.ts';

/** An object or a list, as the model sees it before it writes to it. */
interface Place {
    readonly _qel_parent?: object;
    /** On a project. */
    readonly _objectsMap?: ObjectIndex;
}

let depth = 0;

/** Runs a command, or a part of loading: the only times at which the objects of a project may be set directly. */
export function allowChanges<T>(change: () => T): T {
    depth++;
    try {
        return change();
    } finally {
        depth--;
    }
}

/** The index of the project in which the place stands; what stands nowhere has none. */
export function indexAround(place: object): ObjectIndex | undefined {
    let root: Place = place;
    while (root._qel_parent) root = root._qel_parent as Place;
    return root._objectsMap;
}

/** A direct change would be saved, and yet could neither be undone nor mark the project as modified. */
export function refuseDirectChange(place: object, name: string): void {
    if (depth === 0 && indexAround(place)) throw new Error(`"${name}" can't be set directly: change a project with the commands of its store.`);
}
