import type { Converter } from '../../../flow/common/types/typed-values.ts';
import { addElements, copyContainer, copyShell, getElement, type GetHostField, isCopied, isCopiedArray, ownElement, refuseLoop, setElement } from './containers.ts';

/** Where a value can be assigned to: a variable, an element of its value, an output, or what the host keeps. */
export interface Place {
    get(): unknown;
    set(value: unknown): void;
    /** The container in this place, to be changed as it stands: nobody else holds it then. Those inside it may still be shared. */
    own(): unknown;
}

/** Hears of changes, while a debugger listens. */
export interface VariableListener {
    onVariableChanged(variables: VariableList, index: number): void;
    /** The container stayed, one of its elements is another. */
    onElementChanged(container: unknown, key: unknown): void;
}

/** Flows change JSON values in place, for everybody who holds them. This tells that one of them may be another by now. */
export const jsonChanges = { count: 0 };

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

/** Shorter lists are copied as fast. */
const MANY_ELEMENTS = 64;

/** What stands in a variable for a value that is elsewhere. */
abstract class Indirect {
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

/** Brings what another flow assigns into the form that the place has. */
export class TypedPlace implements Place {
    constructor(
        private readonly place: Place,
        private readonly convert: (value: unknown) => unknown
    ) {}

    get(): unknown {
        return this.place.get();
    }

    set(value: unknown): void {
        this.place.set(this.convert(value));
    }

    own(): unknown {
        return this.place.own();
    }
}

export class VariablePlace implements Place {
    constructor(
        readonly variables: VariableList,
        readonly index: number
    ) {}

    get(): unknown {
        return this.variables.get(this.index);
    }

    set(value: unknown): void {
        this.variables.set(this.index, value);
    }

    own(): unknown {
        return this.variables.own(this.index);
    }
}

export class ElementPlace implements Place {
    constructor(
        private readonly container: Place,
        private readonly key: unknown,
        private readonly getHostField: GetHostField,
        private readonly listener?: VariableListener
    ) {}

    get(): unknown {
        return getElement(this.container.get(), this.key, this.getHostField);
    }

    /**
     * What a JSON value takes in becomes a part of it. Others share it with whoever holds it, until one of them changes it. Where nothing is
     * assigned the field stays, with null.
     */
    set(value: unknown = null): void {
        const container = this.container.own();
        setElement(container, this.key, isCopied(container) ? value : copyContainer(value));
        this.listener?.onElementChanged(container, this.key);
    }

    own(): unknown {
        return this.ownIn(this.container.own());
    }

    /** To the array in this place. */
    grow(elements: readonly unknown[], position?: number): void {
        const container = this.container.own();
        const list = this.ownIn(container) as unknown[];
        for (const element of elements) refuseLoop(list, element);
        addElements(list, elements, position);
        this.listener?.onElementChanged(container, this.key);
    }

    private ownIn(container: unknown): unknown {
        const element = getElement(container, this.key, this.getHostField);
        const copy = ownElement(container as object, this.key, element);
        if (copy) this.listener?.onElementChanged(container, this.key);
        return copy ?? element;
    }
}

/** An input of a component. */
export class InputPlace implements Place {
    constructor(
        private readonly inputs: unknown[],
        private readonly index: number
    ) {}

    get(): unknown {
        return readInput(this.inputs, this.index);
    }

    set(value: unknown): void {
        this.inputs[this.index] = value;
    }

    own(): unknown {
        const value = readInput(this.inputs, this.index);
        return isCopied(value) ? (this.inputs[this.index] = copyShell(value)) : value;
    }
}

/** An output: what is assigned leaves at once, and nothing can be read back. */
export class OutputPlace implements Place {
    constructor(private readonly send: (value: unknown) => void) {}

    get(): undefined {
        return undefined;
    }

    set(value: unknown): void {
        this.send(value);
    }

    own(): undefined {
        return undefined;
    }
}
