import type { MirrorContract } from '../../common/messages/contract.ts';

/** State of the main process that every page holds a current copy of. */
export interface MirrorSource<State extends object> {
    readonly state: Readonly<State>;
    /** Changes the given fields here and in every page; equal values are left alone. */
    change(patch: Partial<State>): void;
    subscribe(listener: (patch: Partial<State>) => void): () => void;
}

/** All mirrors, with the revision at which each last changed: a page that starts asks for what came after its start record. */
export class Mirrors {
    #mirrors = new Map<string, { state: object; revision: number }>();
    #revision = 0;
    #publish: (name: string, patch: object, state: object) => void;

    constructor(publish: (name: string, patch: object, state: object) => void) {
        this.#publish = publish;
    }

    create<State extends object>(contract: MirrorContract<State>): MirrorSource<State> {
        if (this.#mirrors.has(contract.mirror)) throw new Error(`The mirror "${contract.mirror}" has two sources`);
        const mirror = { state: { ...contract.initial }, revision: 0 };
        this.#mirrors.set(contract.mirror, mirror);
        const listeners = new Set<(patch: Partial<State>) => void>();
        return {
            state: mirror.state,
            change: patch => {
                const changed = changedFields(mirror.state, patch);
                if (!changed) return;
                Object.assign(mirror.state, changed);
                mirror.revision = ++this.#revision;
                this.#publish(contract.mirror, changed, mirror.state);
                for (const listener of listeners) listener(changed);
            },
            subscribe: listener => {
                listeners.add(listener);
                return () => listeners.delete(listener);
            }
        };
    }

    /** Everything as it stands now, for the start record of a page. */
    snapshot(): { revision: number; states: Record<string, object> } {
        return {
            revision: this.#revision,
            states: Object.fromEntries([...this.#mirrors].map(([name, { state }]) => [name, state]))
        };
    }

    changedSince(revision: number): [name: string, state: object][] {
        return [...this.#mirrors].filter(([, mirror]) => mirror.revision > revision).map(([name, { state }]) => [name, state]);
    }
}

function changedFields<State extends object>(state: State, patch: Partial<State>): Partial<State> | undefined {
    const changed = Object.entries(patch).filter(([key, value]) => !isSame(state[key as keyof State], value));
    return changed.length ? (Object.fromEntries(changed) as Partial<State>) : undefined;
}

/** Plain values are compared; records and lists count as changed, since their owner may have changed them in place. */
function isSame(before: unknown, after: unknown): boolean {
    return before === after && (typeof after !== 'object' || after === null);
}
