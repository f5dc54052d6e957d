import { findReads } from '../expressions/expression-reads.ts';
import type { Evaluate } from '../expressions/expression-decoder.ts';
import type { Engine } from '../run/engine.ts';
import type { FlowComponent } from '../run/flow-component.ts';
import type { FlowState } from '../run/flow-state.ts';
import { isCopied } from '../values/containers.ts';

/** The value of a component's property for as long as somebody looks at it. It is evaluated again only when it may have changed. */
export class WatchedProperty {
    value: unknown = undefined;
    /** Why there is no value. */
    error: string | undefined;
    private readonly evaluate: Evaluate;
    private readonly readers: (() => unknown)[];
    private readonly isOpen: boolean;
    private lastReads: unknown[] = [];

    constructor(
        private readonly engine: Engine,
        private readonly state: FlowState,
        component: FlowComponent,
        property: number,
        /** Of the list and grid items around, the innermost first. */
        private readonly indexes: readonly number[]
    ) {
        const { globals, locals, inputs, isOpen } = findReads(component.data.properties[property]?.words() ?? []);
        this.evaluate = engine.decodeProperty(component, property);
        this.isOpen = isOpen;
        // Asked for in this way, a structure or array is another object after a change.
        this.readers = [
            ...globals.map(index => () => engine.globals.get(index)),
            ...locals.map(index => () => state.locals.get(index)),
            ...inputs.map(index => () => state.inputs[index])
        ];
        this.update();
    }

    /** Answers whether the value is another one now. */
    refresh(): boolean {
        return this.mayHaveChanged() && this.update();
    }

    private mayHaveChanged(): boolean {
        if (this.isOpen) return true;
        for (let i = 0; i < this.readers.length; i++) {
            const value = this.readers[i]!();
            // What is inside JSON values and objects of the host may change at any time.
            if (!Object.is(value, this.lastReads[i]) || (typeof value === 'object' && value !== null && !isCopied(value))) return true;
        }
        return false;
    }

    private update(): boolean {
        const { value: old, error: oldError } = this;
        this.lastReads = this.readers.map(read => read());
        try {
            this.value = this.engine.withIndexes(this.indexes, () => this.evaluate(this.state));
            this.error = undefined;
        } catch (error) {
            this.value = undefined;
            this.error = (error as Error).message;
        }
        const isInsideOpen = typeof this.value === 'object' && this.value !== null && !isCopied(this.value);
        return isInsideOpen || !Object.is(old, this.value) || oldError !== this.error;
    }
}
