import type { Line } from './flow-component.ts';
import type { FlowState } from './flow-state.ts';

/** More waiting steps than this are the mark of a flow that starts more than it ends. */
export const MAX_TASKS = 1_000_000;
export const NO_INDEXES: readonly number[] = [];
/** How many places in the ring a step takes. */
const WIDTH = 4;

/**
 * The steps that wait, in the order in which they came. Mostly there is one, so the first stands in fields of its own, and only the
 * others in a ring.
 */
export class TaskQueue {
    length = 0;
    /** How many steps have left the queue so far. */
    removedCount = 0;
    firstState!: FlowState;
    firstLine!: Line;
    firstValue: unknown = undefined;
    /** Of the list and grid items in which the step began, and of those around what happens now: what is added belongs to them. */
    firstIndexes = NO_INDEXES;
    indexes = NO_INDEXES;
    private readonly waiting: { count: number; tell(): void }[] = [];
    private head = 0;
    private readonly ring: (FlowState | Line | unknown)[] = new Array(WIDTH * 64);

    /** Answers false when there is no room. */
    push(state: FlowState, line: Line, value: unknown): boolean {
        if (this.length === 0) {
            this.firstState = state;
            this.firstLine = line;
            this.firstValue = value;
            if (this.firstIndexes !== this.indexes) this.firstIndexes = this.indexes;
        } else {
            if (this.length * WIDTH > this.ring.length && !this.grow()) return false;
            const position = this.positionOf(this.length);
            this.ring[position] = state;
            this.ring[position + 1] = line;
            this.ring[position + 2] = value;
            this.ring[position + 3] = this.indexes;
        }
        this.length++;
        return true;
    }

    removeFirst(): void {
        // What has been sent must not be kept in memory.
        this.firstValue = undefined;
        this.removedCount++;
        if (--this.length === 0) return;
        const { head, ring } = this;
        this.firstState = ring[head] as FlowState;
        this.firstLine = ring[head + 1] as Line;
        this.firstValue = ring[head + 2];
        this.firstIndexes = ring[head + 3] as readonly number[];
        ring[head] = ring[head + 1] = ring[head + 2] = ring[head + 3] = undefined;
        this.head = (head + WIDTH) % ring.length;
    }

    /** The waiting steps between two positions. */
    *from(start: number, end: number): Generator<{ state: FlowState; line: Line }> {
        if (start === 0 && this.length > 0) yield { state: this.firstState, line: this.firstLine };
        for (let i = Math.max(start, 1); i < Math.min(end, this.length); i++) {
            const position = this.positionOf(i);
            yield { state: this.ring[position] as FlowState, line: this.ring[position + 1] as Line };
        }
    }

    /** The values on their way. */
    get waitingValues(): readonly unknown[] {
        return [this.firstValue, ...Array.from({ length: Math.max(this.length - 1, 0) }, (_, i) => this.ring[this.positionOf(i + 1) + 2])];
    }

    clear(): void {
        while (this.length > 0) this.removeFirst();
        this.tellWaiting();
    }

    /** Completes when every step that waits now has been taken. */
    waitForSteps(): Promise<void> {
        const count = this.removedCount + this.length;
        return new Promise(tell => this.waiting.push({ count, tell }));
    }

    /** To be called from time to time: a look at each step would cost too much. */
    tellWaiting(): void {
        while (this.waiting.length > 0 && this.waiting[0]!.count <= this.removedCount) this.waiting.shift()!.tell();
    }

    private positionOf(index: number): number {
        return (this.head + (index - 1) * WIDTH) % this.ring.length;
    }

    private grow(): boolean {
        if (this.length >= MAX_TASKS) return false;
        const { head, ring } = this;
        const straight = [...ring.slice(head), ...ring.slice(0, head)];
        for (let i = 0; i < straight.length; i++) ring[i] = straight[i];
        ring.length *= 2;
        this.head = 0;
        return true;
    }
}
