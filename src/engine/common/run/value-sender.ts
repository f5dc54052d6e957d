/*
 * Takes a value from an output to the components at the ends of its lines and queues those that
 * can run. A direct line queues its target at once, with the value in the step; on others the
 * value may first be stored in an input of the flow's state, until the target has what it needs.
 * Undefined marks an empty input, which is why null is sent in its place.
 */
import type { EngineTracer } from './engine-observer.ts';
import type { FlowComponent, Line } from './flow-component.ts';
import { FatalFlowError } from './flow-errors.ts';
import type { FlowState } from './flow-state.ts';
import { convertPassed } from '../values/indirect-values.ts';
import { MAX_TASKS, TaskQueue } from './task-queue.ts';

/** Brings values along the lines of flows, and lets a component run when all has arrived that it waits for. */
export class ValueSender {
    readonly queue = new TaskQueue();
    protected currentTracer?: EngineTracer;

    /** Sends a value out of an output, along all of its lines. */
    send(state: FlowState, component: FlowComponent, output: number, value: unknown): void {
        const lines = component.lines[output]!;
        // Nothing is a value too: what waits for it must go on.
        const sent = value === undefined ? null : value;
        for (let i = 0; i < lines.length; i++) {
            const line = lines[i]!;
            if (line.isDirect) this.push(state, line, sent);
            else this.receive(state, line, sent);
        }
    }

    /**
     * Without a prepared next line this falls back on the sequence output, if there is one. When
     * required inputs are still empty, null is left in the sequence input, where receive can find
     * it once the last value arrives.
     */
    sendSequence(state: FlowState, component: FlowComponent): void {
        const { next } = component;
        if (next === undefined) {
            if (component.sequenceOutput >= 0) this.send(state, component, component.sequenceOutput, null);
        } else if (next.isDirect || hasValues(state, next.target.requiredInputs)) this.push(state, next, null);
        else this.setInput(state, next.input, null);
    }

    private receive(state: FlowState, line: Line, value: unknown): void {
        const { target, isSequence } = line;
        const { requiredInputs, sequenceInputs } = target;
        if (line.convert !== undefined) value = convertPassed(value, line.convert);
        if (isSequence) {
            if (hasValues(state, requiredInputs)) this.push(state, line, value);
            else this.setInput(state, line.input, value);
            return;
        }
        // Stored before the check, as this may be the very value that was missing: with inputs 4
        // and 7 required, a value at 4 just waits, and the one at 7 queues the step.
        this.setInput(state, line.input, value);
        if ((sequenceInputs.length === 0 || hasAnyValue(state, sequenceInputs)) && hasValues(state, requiredInputs)) this.push(state, line, value);
    }

    /** Lets a component run when its turn comes. */
    push(state: FlowState, line: Line, value: unknown): void {
        if (!this.queue.push(state, line, value))
            throw new FatalFlowError(`${MAX_TASKS.toLocaleString('en')} steps are waiting: the flow starts more than it can end`);
        // Counted only once the step is in the queue; a call ends when its activity is back at 0.
        state.activity++;
        if (this.currentTracer !== undefined) this.currentTracer.onStepAdded(state, line);
    }

    setInput(state: FlowState, input: number, value: unknown): void {
        state.inputs[input] = value;
        if (this.currentTracer !== undefined) this.currentTracer.onInputChanged(state, input);
    }
}

/**
 * False for an empty list, so receive asks separately whether there are sequence inputs at all.
 */
function hasAnyValue({ inputs }: FlowState, numbers: readonly number[]): boolean {
    for (let i = 0; i < numbers.length; i++) if (inputs[numbers[i]!] !== undefined) return true;
    return false;
}

/**
 * True for an empty list: a component that requires nothing is ready at once.
 */
function hasValues({ inputs }: FlowState, required: readonly number[]): boolean {
    for (let i = 0; i < required.length; i++) if (inputs[required[i]!] === undefined) return false;
    return true;
}
