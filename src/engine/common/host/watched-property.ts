import type { Evaluate } from '../expressions/expression-decoder.ts';
import { type ExpressionReads, findReads } from '../expressions/expression-reads.ts';
import type { Engine } from '../run/engine.ts';
import type { FlowComponent } from '../run/flow-component.ts';
import type { FlowState } from '../run/flow-state.ts';
import { isCopied, isJson } from '../values/containers.ts';
import { readInput } from '../values/indirect-values.ts';
import { jsonChanges } from '../values/variable-list.ts';

/** The value of a component's property for as long as somebody looks at it. It is evaluated again only when it may have changed. */
export class WatchedProperty {
    value: unknown = undefined;
    /** Why there is no value. */
    error: string | undefined;
    private readonly evaluate: Evaluate;
    private readonly readers: (() => unknown)[];
    /** It depends on the time or the like too. */
    private readonly isOpen: boolean;
    private lastReads: unknown[] = [];
    private lastJsonChange = 0;

    constructor(
        private readonly engine: Engine,
        private readonly state: FlowState,
        component: FlowComponent,
        property: number,
        /** Of the list and grid items around, the innermost first. */
        private readonly indexes: readonly number[]
    ) {
        const { evaluate, globals, locals, inputs, isOpen } = readProperty(engine, component, property);
        this.evaluate = evaluate;
        this.isOpen = isOpen;
        // Asked for in this way, a structure or array is another object after a change.
        this.readers = [
            ...globals.map(index => () => engine.globals.get(index)),
            ...locals.map(index => () => readLocal(state, index)),
            ...inputs.map(index => () => readInput(state.inputs, index))
        ];
        engine.context.withIndexes(indexes, () => this.update());
    }

    /** Whether the value may change while no flow does anything. */
    get isRestless(): boolean {
        return this.isOpen || this.lastReads.some(isHostObject);
    }

    /** Answers whether the value is another one now. */
    refresh(): boolean {
        return !this.state.isFinished && this.engine.context.withIndexes(this.indexes, () => (this.isRestless || this.readsAnother) && this.update());
    }

    private get readsAnother(): boolean {
        const hasJsonChanged = this.lastJsonChange !== jsonChanges.count;
        for (let i = 0; i < this.readers.length; i++) {
            const value = this.readers[i]!();
            if (!Object.is(value, this.lastReads[i]) || (hasJsonChanged && isJson(value))) return true;
        }
        return false;
    }

    private update(): boolean {
        const { value: old, error: oldError, lastJsonChange } = this;
        this.lastReads = this.readers.map(read => read());
        this.lastJsonChange = jsonChanges.count;
        try {
            this.value = this.evaluate(this.state);
            this.error = undefined;
        } catch (error) {
            this.value = undefined;
            this.error = (error as Error).message;
        }
        return !Object.is(old, this.value) || oldError !== this.error || (lastJsonChange !== this.lastJsonChange && isJson(this.value));
    }
}

/** Those of a user widget are computed outside of it, which can fail. Then so does the expression that needs them. */
function readLocal({ locals }: FlowState, index: number): unknown {
    try {
        return locals.get(index);
    } catch {
        return undefined;
    }
}

type ReadProperty = ExpressionReads & { evaluate: Evaluate };

const readProperties = new WeakMap<FlowComponent, ReadProperty[]>();

/** The items of a list share their properties, so each is read once. */
function readProperty(engine: Engine, component: FlowComponent, property: number): ReadProperty {
    let ofComponent = readProperties.get(component);
    if (!ofComponent) readProperties.set(component, (ofComponent = []));
    return (ofComponent[property] ??= {
        ...findReads(component.data.properties[property]?.words() ?? []),
        evaluate: engine.decodeProperty(component, property)
    });
}

/** Its fields tell how the object is doing at this moment. */
function isHostObject(value: unknown): boolean {
    if (typeof value !== 'object' || value === null || value instanceof Date || value instanceof Uint8Array) return false;
    return !isCopied(value) && !isJson(value);
}
