/*
 * Keeps track of which variables, inputs and container elements have changed and turns them into
 * messages for the debugger. A change notes only an index or a key; the value is read when
 * messages are written, so a thousand changes between two flushes cost one message with the latest
 * value. Adding a flow writes all its values at once and starts watching them, and removing it
 * writes what is still noted. These messages wait in one list, which a flush hands over followed
 * by the changes noted since.
 */
import type { FlowState } from '../run/flow-state.ts';
import { lookAtInput } from '../values/indirect-values.ts';
import type { VariableList, VariableListener } from '../values/variable-list.ts';
import { MessagesToDebugger as To, writeMessage } from './protocol.ts';
import type { ValueTexts } from './value-texts.ts';

/** Variables or inputs side by side: where their addresses begin, and which have changed since the debugger was told. */
class WatchedList {
    /**
     * The value at index i has the address firstAddress + i for as long as the list is watched.
     */
    private readonly firstAddress: number;
    private readonly isChanged: boolean[];
    /**
     * Indices in the order of their first change; isChanged keeps an index from being listed
     * twice.
     */
    private changed: number[] = [];
    /**
     * What was last written for each index, so that a value that is back where it was needs no
     * message.
     */
    private readonly told: unknown[] = [];

    constructor(
        private readonly texts: ValueTexts,
        private readonly count: number,
        private readonly read: (index: number) => unknown
    ) {
        this.firstAddress = texts.reserve(count);
        this.isChanged = new Array<boolean>(count).fill(false);
    }

    note(index: number): void {
        if (this.isChanged[index]) return;
        this.isChanged[index] = true;
        this.changed.push(index);
    }

    /** The first message about each value says which one it is; the others name its address. */
    writeAll(introduce: (index: number, address: string, text: string) => string): string[] {
        return Array.from({ length: this.count }, (_, index) => this.writeOne(index, (address, text) => introduce(index, address, text))).flat();
    }

    writeChanges(): string[] {
        const { changed } = this;
        // A fresh list is put in place before values are read, so a change noted meanwhile is kept
        // for the next time.
        this.changed = [];
        return changed.flatMap(index => {
            this.isChanged[index] = false;
            const value = this.read(index);
            // A number that went from 5 to 7 and back to 5 is dropped here. Objects are written
            // even if the reference is the same, because their contents may differ; null counts as
            // an object too. Object.is takes NaN as equal to itself.
            if (typeof value !== 'object' && Object.is(value, this.told[index])) return [];
            return this.writeOne(index, (address, text) => writeMessage(To.MESSAGE_TO_DEBUGGER_VALUE_CHANGED, address, text));
        });
    }

    private writeOne(index: number, write: (address: string, text: string) => string): string[] {
        const value = (this.told[index] = this.read(index));
        // Addresses are written in hexadecimal without a prefix: with a first address of 32, index
        // 10 gives 42, written as 2a.
        const line = write((this.firstAddress + index).toString(16), this.texts.write(value));
        return [line, ...writeElementsOf(this.texts, value)];
    }
}

/** What a user widget in a list gets from outside has a value for each item, and none outside of them. */
function look(variables: VariableList, index: number): unknown {
    try {
        return variables.peek(index);
    } catch {
        return undefined;
    }
}

const writeElement = (texts: ValueTexts, address: number, value: unknown) =>
    writeMessage(To.MESSAGE_TO_DEBUGGER_VALUE_CHANGED, address.toString(16), texts.write(value));

const writeElementsOf = (texts: ValueTexts, container: unknown) =>
    Array.from(texts.listElements(container), ({ address, value }) => writeElement(texts, address, value));

/** What the values of all flows are, told as changes since the last time. */
export class ValueReports implements VariableListener {
    private readonly variables = new Map<VariableList, WatchedList>();
    private readonly inputs = new Map<FlowState, WatchedList>();
    /**
     * Keyed by the container itself, not by the variable that holds it, so these notes outlast the
     * removal of a flow and are dropped only by a flush.
     */
    private readonly elements = new Map<object, Set<unknown>>();
    private messages: string[] = [];

    constructor(
        private readonly texts: ValueTexts,
        globals: VariableList
    ) {
        this.addVariables(globals, (index, address, text) =>
            writeMessage(To.MESSAGE_TO_DEBUGGER_GLOBAL_VARIABLE_INIT, index, address, text)
        );
    }

    addFlow(state: FlowState): void {
        this.addVariables(state.locals, (index, address, text) =>
            writeMessage(To.MESSAGE_TO_DEBUGGER_LOCAL_VARIABLE_INIT, state.index, index, address, text)
        );
        const inputs = new WatchedList(this.texts, state.inputs.length, index => lookAtInput(state.inputs, index));
        this.inputs.set(state, inputs);
        this.messages.push(
            ...inputs.writeAll((index, address, text) =>
                writeMessage(To.MESSAGE_TO_DEBUGGER_COMPONENT_INPUT_INIT, state.index, index, address, text)
            )
        );
    }

    /** What has changed last is still told. */
    removeFlow(state: FlowState): void {
        // This must come before the lists are deleted, since a flush goes only through lists that
        // are still watched.
        for (const list of [this.variables.get(state.locals), this.inputs.get(state)]) if (list) this.messages.push(...list.writeChanges());
        this.variables.delete(state.locals);
        this.inputs.delete(state);
    }

    onVariableChanged(variables: VariableList, index: number): void {
        // Changes in a list that isn't watched, such as that of a removed flow, are ignored.
        this.variables.get(variables)?.note(index);
    }

    onInputChanged(state: FlowState, input: number): void {
        this.inputs.get(state)?.note(input);
    }

    onElementChanged(container: unknown, key: unknown): void {
        const keys = this.elements.get(container as object);
        if (keys) keys.add(key);
        else this.elements.set(container as object, new Set([key]));
    }

    flush(): string[] {
        const { messages } = this;
        // Introductions are already in the list taken here, so they come before any change to the
        // same address.
        this.messages = [];
        for (const list of this.variables.values()) messages.push(...list.writeChanges());
        for (const list of this.inputs.values()) messages.push(...list.writeChanges());
        for (const [container, keys] of this.elements)
            for (const key of keys) {
                // The element is looked up only now, so a key that changed several times yields
                // its present value, and one that yields no element is passed over.
                const element = this.texts.findElement(container, key);
                if (element) messages.push(writeElement(this.texts, element.address, element.value), ...writeElementsOf(this.texts, element.value));
            }
        this.elements.clear();
        return messages;
    }

    private addVariables(variables: VariableList, introduce: Parameters<WatchedList['writeAll']>[0]): void {
        const list = new WatchedList(this.texts, variables.values.length, index => look(variables, index));
        this.variables.set(variables, list);
        this.messages.push(...list.writeAll(introduce));
    }
}
