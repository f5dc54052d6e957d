import { addElements, copyShell, isCopied, isCopiedArray } from './containers.ts';
import { Indirect, LentList, ReferredPlace } from './indirect-values.ts';

/** Hears of changes, while a debugger listens. */
export interface VariableListener {
    onVariableChanged(variables: VariableList, index: number): void;
    /** The container stayed, one of its elements is another. */
    onElementChanged(container: unknown, key: unknown): void;
}

/** Flows change JSON values in place, for everybody who holds them. This tells that one of them may be another by now. */
export const jsonChanges = { count: 0 };

/** Shorter lists are not lent: they are copied as fast. */
const MANY_ELEMENTS = 64;

/**
 * The variables of the project or of one running flow. Structures and arrays are shared between places until one of them is changed:
 * the place where that happens makes a copy, unless it has one of its own already.
 */
export class VariableList {
    /** The containers that are held here alone. */
    private readonly owned: unknown[] = [];
    /** Those of them that were passed on as they were at that moment. They may grow, but nothing in them may change. */
    private readonly lent: unknown[] = [];
    listener?: VariableListener;

    /** What stands in the variables, which may be an `Indirect`: see `peek`. */
    constructor(readonly values: unknown[]) {}

    /** The value, to be kept by whoever asks. */
    get(index: number): unknown {
        const value = this.values[index];
        if (typeof value !== 'object' || value === null) return value;
        if (value instanceof Indirect) return value instanceof LentList ? (this.values[index] = value.get()) : value.get();
        if (this.owned[index] !== undefined) this.owned[index] = undefined;
        return value;
    }

    /** The value to be passed on to where a `LentList` may stand. */
    lend(index: number): unknown {
        const value = this.values[index];
        if (!Array.isArray(value) || value.length < MANY_ELEMENTS || this.owned[index] !== value || this.listener !== undefined) return this.get(index);
        this.lent[index] = value;
        return new LentList(this, index, value);
    }

    /** Somebody keeps the container. */
    share(index: number, container: unknown): void {
        if (this.owned[index] === container) this.owned[index] = undefined;
    }

    /** The value for a look at it, after which it isn't kept. */
    peek(index: number): unknown {
        const value = this.values[index];
        return value instanceof Indirect ? value.peek() : value;
    }

    set(index: number, value: unknown): void {
        const old = this.values[index];
        if (typeof old === 'object' && old instanceof ReferredPlace) return old.place.set(value instanceof LentList ? value.get() : value);
        this.values[index] = value;
        if (this.listener !== undefined) this.listener.onVariableChanged(this, index);
    }

    /** Whether the variable has an array of its own. */
    canGrow(index: number): boolean {
        const value = this.values[index];
        return value instanceof LentList || isCopiedArray(value);
    }

    grow(index: number, elements: readonly unknown[], position?: number): void {
        const value = this.values[index];
        const list = this.owned[index] === value ? (value as unknown[]) : undefined;
        addElements(list && (position === undefined || position >= list.length) ? list : (this.own(index) as unknown[]), elements, position);
        this.listener?.onVariableChanged(this, index);
    }

    own(index: number): unknown {
        let value = this.values[index];
        if (value instanceof ReferredPlace) return value.place.own();
        if (value instanceof LentList) value = value.get();
        if (this.owned[index] === value && this.lent[index] !== value) return value;
        if (!isCopied(value)) {
            jsonChanges.count++;
            return value;
        }
        this.owned[index] = this.values[index] = copyShell(value);
        this.listener?.onVariableChanged(this, index);
        return this.values[index];
    }
}
