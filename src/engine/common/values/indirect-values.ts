import type { Converter } from '../../../flow/common/types/typed-values.ts';
import type { Place } from './places.ts';
import type { VariableList } from './variable-list.ts';

/** What stands in a variable for a value that is elsewhere. */
export abstract class Indirect {
    /** The value, to be kept by whoever asks. */
    abstract get(): unknown;
    /** For a look at it. */
    abstract peek(): unknown;
}

/** Stands in a variable that is another name for a place of the caller, such as an assignable property of an action. */
export class ReferredPlace extends Indirect {
    constructor(readonly place: Place) {
        super();
    }

    get(): unknown {
        return this.place.get();
    }

    peek(): unknown {
        return this.place.get();
    }
}

/**
 * A list of a variable as it was when it was passed on, in another variable, an input, or on its way. The variable goes on and lets the list
 * grow where it is; only who asks for this one after that gets a copy. Otherwise a list that a flow collects and passes on in each round
 * would take time with the square of its length.
 */
export class LentList extends Indirect {
    private readonly length: number;

    constructor(
        private readonly variables: VariableList,
        private readonly index: number,
        private list: readonly unknown[]
    ) {
        super();
        this.length = list.length;
    }

    get(): readonly unknown[] {
        const list = this.peek();
        this.variables.share(this.index, list);
        return list;
    }

    peek(): readonly unknown[] {
        if (this.list.length > this.length) this.list = this.list.slice(0, this.length);
        return this.list;
    }

    /** Whether all of its elements are of a type. Those that were found to be once aren't looked at again. */
    isOfType(convert: Converter): boolean {
        const list = this.peek();
        let known = knownElements.get(list);
        if (!known) knownElements.set(list, (known = new Map()));
        const first = known.get(convert) ?? 0;
        const others = first === 0 ? list : list.slice(first);
        if (others.length > 0 && convert(others) !== others) return false;
        known.set(convert, list.length);
        return true;
    }
}

/** Of lists that were lent, in which nothing changes: how many elements are of the type to which a function converts. */
const knownElements = new WeakMap<readonly unknown[], Map<Converter, number>>();

/** What has arrived at an input, to be kept by whoever asks. */
export function readInput(inputs: unknown[], index: number): unknown {
    const value = inputs[index];
    return typeof value === 'object' && value instanceof LentList ? (inputs[index] = value.get()) : value;
}

/** For a look at it. */
export function lookAtInput(inputs: readonly unknown[], index: number): unknown {
    const value = inputs[index];
    return typeof value === 'object' && value instanceof LentList ? value.peek() : value;
}

/** Brings a value that may be lent into the form of the place where it goes. */
export function convertPassed(value: unknown, convert: Converter): unknown {
    if (typeof value !== 'object' || !(value instanceof LentList)) return convert(value);
    return value.isOfType(convert) ? value : convert(value.get());
}
