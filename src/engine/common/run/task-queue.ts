import type { Line } from './flow-component.ts';
import type { FlowState } from './flow-state.ts';

/** More waiting steps than this are the mark of a flow that starts more than it ends. */
export const MAX_TASKS = 1_000_000;
const FIRST_CAPACITY = 256;

/** The steps that wait, in the order in which they came. Rings of plain arrays, because most flows are short of nothing but time. */
export class TaskQueue {
    length = 0;
    private head = 0;
    private states: (FlowState | undefined)[] = new Array(FIRST_CAPACITY);
    private lines: (Line | undefined)[] = new Array(FIRST_CAPACITY);
    private values: unknown[] = new Array(FIRST_CAPACITY);

    /** Answers false when there is no room. */
    push(state: FlowState, line: Line, value: unknown): boolean {
        if (this.length === this.states.length && !this.grow()) return false;
        const position = (this.head + this.length) & (this.states.length - 1);
        this.states[position] = state;
        this.lines[position] = line;
        this.values[position] = value;
        this.length++;
        return true;
    }

    get firstState(): FlowState {
        return this.states[this.head]!;
    }

    get firstLine(): Line {
        return this.lines[this.head]!;
    }

    get firstValue(): unknown {
        return this.values[this.head];
    }

    removeFirst(): void {
        // What has been done must not be kept in memory.
        this.states[this.head] = this.lines[this.head] = this.values[this.head] = undefined;
        this.head = (this.head + 1) & (this.states.length - 1);
        this.length--;
    }

    /** The waiting steps from a position on. */
    *from(start: number): Generator<{ state: FlowState; line: Line }> {
        for (let i = start; i < this.length; i++) {
            const position = (this.head + i) & (this.states.length - 1);
            yield { state: this.states[position]!, line: this.lines[position]! };
        }
    }

    /** The values on their way. */
    get waitingValues(): readonly unknown[] {
        return this.values;
    }

    clear(): void {
        while (this.length > 0) this.removeFirst();
    }

    private grow(): boolean {
        if (this.length >= MAX_TASKS) return false;
        this.states = this.unroll(this.states);
        this.lines = this.unroll(this.lines);
        this.values = this.unroll(this.values);
        this.head = 0;
        return true;
    }

    private unroll<T>(ring: T[]): T[] {
        const straight = [...ring.slice(this.head), ...ring.slice(0, this.head)];
        straight.length *= 2;
        return straight;
    }
}
