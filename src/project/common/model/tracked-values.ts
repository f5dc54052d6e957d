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

function atomOf(owner: Tracked, name: string): IAtom {
    const atoms = (owner._qel_atoms ??= new Map());
    let atom = atoms.get(name);
    if (!atom) {
        atom = createAtom(name, undefined, () => atoms.delete(name));
        atoms.set(name, atom);
    }
    return atom;
}
