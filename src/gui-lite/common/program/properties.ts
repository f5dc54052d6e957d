import type { Code } from '../values/code.ts';

export type PropertyKind = 'string' | 'boolean' | 'integer';

/** What a widget shows and can change. */
export interface LiteProperty {
    readonly name: string;
    readonly kind: PropertyKind;
    readonly value: Code;
}

const PREFIXES = { string: 'PROP_STR', boolean: 'PROP_BOOL', integer: 'PROP_INT' };

/** The values that widgets ask for by number. Number 0 stands for none. Widgets that show the same share one. */
export class Properties {
    private readonly kinds: Record<PropertyKind, LiteProperty[]> = { string: [], boolean: [], integer: [] };
    private readonly known = new Map<string, LiteProperty>();

    add(kind: PropertyKind, value: Code): LiteProperty {
        // Variables of different flows may have the same name.
        const key = JSON.stringify([kind, value], (name, part) => (name === 'variable' ? `${part.flow?.objID} ${part.name}` : part));
        let property = this.known.get(key);
        if (!property) {
            const ofKind = this.kinds[kind];
            ofKind.push((property = { name: `${PREFIXES[kind]}_${ofKind.length + 1}`, kind, value }));
            this.known.set(key, property);
        }
        return property;
    }

    of(kind: PropertyKind): readonly LiteProperty[] {
        return this.kinds[kind];
    }

    get list(): readonly LiteProperty[] {
        return [...this.kinds.string, ...this.kinds.boolean, ...this.kinds.integer];
    }
}
