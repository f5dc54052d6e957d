import type { Line } from '../run/flow-component.ts';
import type { FlowState } from '../run/flow-state.ts';
import type { TaskQueue } from '../run/task-queue.ts';
import { MessagesToDebugger as To, writeMessage } from './protocol.ts';

/** Lines over which so many values have travelled in one moment are enough to see where the traffic is. */
const MAX_USED_LINES = 200;

/** Of a queue that grows without an end, those that come next. */
const MAX_WAITING = 200;

/**
 * Tells of the queue as it is now, in few messages, whatever happened meanwhile. Steps that have come and gone are told once for each
 * line, so that the traffic on it can be seen.
 */
export class StepReports {
    /** So many of the waiting steps are known to the debugger. */
    private known = 0;
    private removed = 0;
    private readonly usedLines = new Map<Line, FlowState>();

    constructor(private readonly queue: TaskQueue) {}

    onStepAdded(state: FlowState, line: Line): void {
        if (this.usedLines.size < MAX_USED_LINES) this.usedLines.set(line, state);
    }

    onStepRemoved(): void {
        this.removed++;
    }

    /** The states of the flows whose steps are told. */
    get states(): ReadonlySet<FlowState> {
        return new Set([...this.usedLines.values(), ...this.listNew().map(({ state }) => state)]);
    }

    flush(): string[] {
        const { known, removed, usedLines } = this;
        const messages = Array.from({ length: Math.min(known, removed) }, () => REMOVE);
        const added = this.listNew();
        // The queue is first in, first out: something new is gone already only when all that was known is gone too.
        if (removed > known) {
            const waiting = new Set(added.map(({ line }) => line));
            const gone = [...usedLines].filter(([line]) => !waiting.has(line));
            messages.push(...gone.map(([line, state]) => writeStep(state, line)), ...gone.map(() => REMOVE));
        }
        messages.push(...added.map(({ state, line }) => writeStep(state, line)));
        this.known = Math.min(this.queue.length, MAX_WAITING);
        this.removed = 0;
        usedLines.clear();
        return messages;
    }

    private listNew(): { state: FlowState; line: Line }[] {
        return [...this.queue.from(Math.max(this.known - this.removed, 0), MAX_WAITING)];
    }
}

const REMOVE = writeMessage(To.MESSAGE_TO_DEBUGGER_REMOVE_FROM_QUEUE);

function writeStep({ index }: FlowState, { source, output, target, input }: Line): string {
    return writeMessage(To.MESSAGE_TO_DEBUGGER_ADD_TO_QUEUE, index, source?.index ?? -1, output, target.index, input);
}
