import { getName, NamingConvention } from '../code/code-text.ts';
import { takeFree } from '../code/identifiers.ts';

/** Gives each thing a name that no other one of its kind has. */
export class UniqueNames<T> {
    private readonly names = new Map<T, string>();
    private readonly taken = new Set<string>();

    constructor(reserved: readonly string[] = []) {
        for (const name of reserved) this.taken.add(name);
    }

    get(thing: T, wanted: string): string {
        let name = this.names.get(thing);
        if (name === undefined) this.names.set(thing, (name = takeFree(this.taken, wanted)));
        return name;
    }
}

/** The constants of one enumeration. */
export function toConstants(prefix: string, names: readonly { name: string }[]): string[] {
    const taken = new Set<string>();
    return names.map(({ name }) => takeFree(taken, getName(prefix, name, NamingConvention.UnderscoreUpperCase)));
}
