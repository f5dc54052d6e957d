import { addElement, copyContainer, copyShell, getElement, type GetHostField, isCopied, isCopiedArray, ownElement, setElement } from './containers.ts';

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
    listener?: VariableListener;

    constructor(readonly values: unknown[]) {}

    /** The value, to be kept by whoever asks. */
    get(index: number): unknown {
        const value = this.values[index];
        if (typeof value !== 'object' || value === null) return value;
        if (value instanceof ReferredPlace) return value.place.get();
        if (this.owned[index] !== undefined) this.owned[index] = undefined;
        return value;
    }

    /** The value for a look at it, after which it isn't kept. */
    peek(index: number): unknown {
        const value = this.values[index];
        return value instanceof ReferredPlace ? value.place.get() : value;
    }

    set(index: number, value: unknown): void {
        const old = this.values[index];
        if (typeof old === 'object' && old instanceof ReferredPlace) return old.place.set(value);
        this.values[index] = value;
        if (this.listener !== undefined) this.listener.onVariableChanged(this, index);
    }

    /** Whether the variable has an array of its own. */
    canGrow(index: number): boolean {
        return isCopiedArray(this.values[index]);
    }

    grow(index: number, element: unknown): void {
        (this.own(index) as unknown[]).push(element);
        this.listener?.onVariableChanged(this, index);
    }

    own(index: number): unknown {
        const value = this.values[index];
        if (value instanceof ReferredPlace) return value.place.own();
        if (this.owned[index] === value) return value;
        if (!isCopied(value)) {
            jsonChanges.count++;
            return value;
        }
        this.owned[index] = this.values[index] = copyShell(value);
        this.listener?.onVariableChanged(this, index);
        return this.values[index];
    }
}

/** Stands in a variable that is another name for a place of the caller, such as an assignable property of an action. */
export class ReferredPlace {
    constructor(readonly place: Place) {}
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
    grow(element: unknown): void {
        const container = this.container.own();
        addElement(this.ownIn(container) as unknown[], element);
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
        return this.inputs[this.index];
    }

    set(value: unknown): void {
        this.inputs[this.index] = value;
    }

    own(): unknown {
        const value = this.inputs[this.index];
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
