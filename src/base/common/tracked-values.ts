import { _isComputingDerivation, createAtom, type IAtom } from 'mobx';

/*
 * Where there are thousands of objects, their values are observable but cost nothing until a view or a derived value reads them:
 * only then is an atom made for a value, and it goes when the last observer goes. A project of 50,000 objects would not load in
 * time otherwise, nor would a history keep up with an instrument.
 */
export interface Tracked {
    _qel_atoms?: Map<string, IAtom>;
}

export function reportRead(owner: Tracked, name: string): void {
    if (_isComputingDerivation()) atomOf(owner, name).reportObserved();
}

export function reportChange(owner: Tracked, name: string): void {
    owner._qel_atoms?.get(name)?.reportChanged();
}

/** Makes fields of a class tracked that it only declares (`declare name: string`). */
export function trackFields<Owner extends object>(ownerClass: { prototype: Owner }, names: readonly string[]): void {
    for (const name of names) {
        const value = Symbol(name);
        Object.defineProperty(ownerClass.prototype, name, {
            get(this: Tracked & { [value]: unknown }) {
                reportRead(this, name);
                return this[value];
            },
            set(this: Tracked & { [value]: unknown }, changed: unknown) {
                if (this[value] === changed) return;
                this[value] = changed;
                reportChange(this, name);
            }
        });
    }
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
