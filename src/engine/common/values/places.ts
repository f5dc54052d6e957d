import { addElements, copyContainer, copyShell, getElement, type GetHostField, isCopied, ownElement, refuseLoop, setElement } from './containers.ts';
import { readInput } from './indirect-values.ts';
import type { VariableList, VariableListener } from './variable-list.ts';

/** Where a value can be assigned to: a variable, an element of its value, an output, or what the host keeps. */
export interface Place {
    get(): unknown;
    set(value: unknown): void;
    /** The container in this place, to be changed as it stands: nobody else holds it then. Those inside it may still be shared. */
    own(): unknown;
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
