import { _isComputingDerivation, createAtom, type IAtom } from 'mobx';

/*
 * Project objects are observable, but a value costs nothing until a view or a derived value reads it: only then is an atom made
 * for it, and it goes when the last observer goes. A project of 50,000 objects would not load in time otherwise.
 */
export interface Tracked {
    _qel_atoms?: Map<string, IAtom>;
    readonly _qel_parent?: object;
}

export function reportRead(owner: Tracked, name: string): void {
    if (_isComputingDerivation()) atomOf(owner, name).reportObserved();
}

export function reportChange(owner: Tracked, name: string): void {
    owner._qel_atoms?.get(name)?.reportChanged();
}

const STRUCTURE = '_structure';

/**
 * For values worked out from all objects below a root. They hear of every object that comes, goes or moves there, without
 * observing each place.
 */
export function reportStructureRead(root: Tracked): void {
    reportRead(root, STRUCTURE);
}

export function reportStructureChange(place: Tracked): void {
    let root = place;
    while (root._qel_parent) root = root._qel_parent as Tracked;
    reportChange(root, STRUCTURE);
}

function atomOf(owner: Tracked, name: string): IAtom {
    const atoms = (owner._qel_atoms ??= new Map());
    let atom = atoms.get(name);
    if (!atom) {
        atom = createAtom(name, undefined, () => atoms.delete(name));
        atoms.set(name, atom);
    }
    return atom;
}
