/*
 * Applies batches of engine messages to the runtime's queue, flow states, values, selected page
 * and component states. Messages name flows, components and variables by number; flowStateMap and
 * the run map turn these into objects, so a flow state has to be created before messages about it
 * have an effect. Variables and inputs are tied to addresses through register, after which a
 * changed value needs only its address. Log items are gathered during a batch and handed over once
 * at its end, with those of the user's steps last.
 */
import { DebuggerState, MessagesToDebugger as To } from '../../../engine/common/debugger/protocol.ts';
import type { Component } from '../../../pages/common/components/component.ts';
import { Action } from '../../../pages/common/pages/action.ts';
import type { Page } from '../../../pages/common/pages/page.ts';
import { FlowState } from '../flow-state.ts';
import { actionEndLogItem, actionStartLogItem, executeComponentLogItem, executionErrorLogItem, LOG_ITEM_TYPES, LogItem, outputValueLogItem } from '../logs/log-items.ts';
import type { DebuggedRuntime } from './debugged-runtime.ts';
import { readText } from './read-value.ts';

/** Higher numbers are pages of the engine's own. */
const FIRST_INTERNAL_PAGE_ID = 32_000;

/**
 * Only a text that begins with a quote is decoded; others are taken literally.
 */
const decodeText = (text: string) => (text.startsWith('"') ? readText(text) : text);

/** Turns what an engine tells into the state of the runtime, in the order in which it comes. */
export class EngineMessages {
    /** Flows may write thousands of lines between two frames, which then join the others at once. */
    private logItems: LogItem[] = [];
    /** What the steps that the user takes have led to, which is told behind them. */
    private readonly effects: (() => LogItem | false)[] = [];
    /** Where the values of each running flow are shown, which ends with the flow. */
    private readonly places = new WeakMap<FlowState, [address: number, place: (value: unknown) => void][]>();

    constructor(private readonly runtime: DebuggedRuntime) {}

    /** An instrument may send what makes no sense here: then the other messages still count. */
    handleAll(messages: Iterable<readonly string[]>): void {
        for (const message of messages) {
            const [code, ...fields] = message;
            try {
                // The catch surrounds a single message, so a failure costs that message alone and
                // the rest of the batch is still applied in order.
                this.handle(Number(code), fields);
            } catch (error) {
                console.error('UNEXPECTED!', message.join(' '), error);
            }
        }
        // The makers run only now, when the whole batch has been applied, so they see values that
        // came behind the message that added them. Splicing empties the list, and a maker that
        // returns false adds nothing.
        const items = this.logItems.concat(this.effects.splice(0).flatMap(makeItem => makeItem() || []));
        this.logItems = [];
        if (items.length > 0) this.runtime.logs.addLogItems(items);
    }

    private handle(code: To, fields: readonly string[]): void {
        const { runtime } = this;
        // This suits the decimal fields only. Addresses are hexadecimal, so the cases below take
        // those from the raw fields.
        const numbers = fields.map(Number);
        // The -1 stands in for a missing field and matches no flow or component.
        const [first = -1, second = -1] = numbers;
        switch (code) {
            case To.MESSAGE_TO_DEBUGGER_STATE_CHANGED:
                return runtime.onEngineStateChanged(first as DebuggerState);
            case To.MESSAGE_TO_DEBUGGER_ADD_TO_QUEUE:
                return this.addToQueue(numbers);
            case To.MESSAGE_TO_DEBUGGER_REMOVE_FROM_QUEUE: {
                // The front task is removed whatever the message's fields say, so the queue here
                // must keep the engine's order.
                const task = runtime.queue.shift();
                if (task && runtime.isHeld) this.logItems.push(executeComponentLogItem(task));
                return;
            }
            case To.MESSAGE_TO_DEBUGGER_GLOBAL_VARIABLE_INIT: {
                const { name } = runtime.runMap.assetMap.globalVariables[first]!;
                // No flow state is passed, so the place isn't released when a flow ends.
                return this.register(fields[1]!, fields[2]!, value => runtime.dataContext.set(name, value));
            }
            case To.MESSAGE_TO_DEBUGGER_LOCAL_VARIABLE_INIT: {
                const flowState = runtime.flowStateMap.get(first);
                const variable = flowState && runtime.runMap.getFlowEntry(runtime.getFlowIndex(flowState))?.localVariables[second];
                if (variable) this.register(fields[2]!, fields[3]!, value => flowState.dataContext.set(variable.name, value), flowState);
                return;
            }
            case To.MESSAGE_TO_DEBUGGER_COMPONENT_INPUT_INIT:
                return this.registerInput(first, second, fields[2]!, fields[3]!);
            case To.MESSAGE_TO_DEBUGGER_VALUE_CHANGED:
                // The address is hexadecimal: "1f" is 31. It has to be parsed as in register, or
                // the value would miss its place.
                return runtime.debuggerValues.set(parseInt(fields[0]!, 16), fields[1]!);
            case To.MESSAGE_TO_DEBUGGER_FLOW_STATE_CREATED:
                return this.createFlowState(numbers);
            case To.MESSAGE_TO_DEBUGGER_FLOW_STATE_TIMELINE_CHANGED: {
                const flowState = runtime.flowStateMap.get(first);
                if (flowState) flowState.timelinePosition = second;
                return;
            }
            case To.MESSAGE_TO_DEBUGGER_FLOW_STATE_DESTROYED:
                return this.finishFlowState(first);
            case To.MESSAGE_TO_DEBUGGER_FLOW_STATE_ERROR:
                // The text may be spread over several fields, so everything after the two numbers
                // is joined with tabs again.
                return this.reportError(first, second, decodeText(fields.slice(2).join('\t')));
            case To.MESSAGE_TO_DEBUGGER_LOG: {
                const flowState = runtime.flowStateMap.get(second);
                const component = this.findComponent(flowState, numbers[2]!);
                // An unknown log type falls back to 'info'. The flow state and component may be
                // undefined, and the text is logged all the same.
                const item = new LogItem(LOG_ITEM_TYPES[first] ?? 'info', decodeText(fields.slice(3).join('\t')), { flowState, component });
                return void this.logItems.push(item);
            }
            case To.MESSAGE_TO_DEBUGGER_PAGE_CHANGED:
                // Page numbers begin at 1 and flow indexes at 0, so page 1 is flow 0. From 32,000
                // on, the selected page stays as it was.
                if (first < FIRST_INTERNAL_PAGE_ID) runtime.selectedPage = runtime.runMap.getFlow(first - 1) as Page | undefined;
                return;
            case To.MESSAGE_TO_DEBUGGER_COMPONENT_EXECUTION_STATE_CHANGED:
            case To.MESSAGE_TO_DEBUGGER_COMPONENT_ASYNC_STATE_CHANGED: {
                const flowState = runtime.flowStateMap.get(first);
                const component = this.findComponent(flowState, second);
                if (!flowState || !component) return;
                const state = flowState.getComponentState(component);
                // Both messages name flow state and component alike and differ in the third field:
                // a flag where 1 means true, or the id of an engine object. Where getEngineObject
                // isn't overridden, that object is undefined.
                if (code === To.MESSAGE_TO_DEBUGGER_COMPONENT_ASYNC_STATE_CHANGED) state.asyncState = numbers[2] === 1;
                else state.executionState = runtime.getEngineObject(numbers[2]!);
                return;
            }
        }
    }

    private findComponent(flowState: FlowState | undefined, componentIndex: number): Component | undefined {
        return flowState && this.runtime.runMap.getComponent(this.runtime.getFlowIndex(flowState), componentIndex);
    }

    private register(address: string, text: string, set: (value: unknown) => void, flowState?: FlowState): void {
        const number = parseInt(address, 16);
        // The place is registered before the first value is set, so that this value reaches it
        // too.
        this.runtime.debuggerValues.register(number, set);
        this.runtime.debuggerValues.set(number, text);
        // Places tied to a flow state are remembered with their address, because finishFlowState
        // needs the same pair to release them.
        if (!flowState) return;
        const places = this.places.get(flowState);
        if (places) places.push([number, set]);
        else this.places.set(flowState, [[number, set]]);
    }

    private registerInput(flowStateIndex: number, inputIndex: number, address: string, text: string): void {
        const flowState = this.runtime.flowStateMap.get(flowStateIndex);
        const flow = flowState && this.runtime.runMap.getFlowEntry(this.runtime.getFlowIndex(flowState));
        // The input's number belongs to the flow as a whole. Its entry tells which component it is
        // on and under what name the value is kept.
        const input = flow?.componentInputs.find(entry => entry.inputIndex === inputIndex);
        const component = input && this.findComponent(flowState, input.componentIndex);
        if (!component) return;
        const state = flowState!.getComponentState(component);
        this.register(address, text, value => state.setInputData(input.inputName, value), flowState);
    }

    private addToQueue([flowStateIndex, sourceIndex, outputIndex, targetIndex, inputIndex]: number[]): void {
        const flowState = this.runtime.flowStateMap.get(flowStateIndex!);
        const component = this.findComponent(flowState, targetIndex!);
        if (!flowState || !component) return;
        const source = this.findComponent(flowState, sourceIndex!);
        const connectionLine = source && this.runtime.runMap.findLine(source, outputIndex!, component, inputIndex!);
        // The task is queued even when no line leads to it, as when the source index is -1. Only
        // the highlighting and the logged value depend on a line.
        this.runtime.pushTask({ flowState, component, connectionLine });
        if (!connectionLine) return;
        this.runtime.setActiveConnectionLine(connectionLine);
        // The value comes with the next messages, where there is one.
        this.addEffect(() => {
            // Undefined becomes null here, so the test below treats a missing value and null
            // alike.
            const value = flowState.getInputValue(component, connectionLine.input) ?? null;
            // A null that arrives at a sequence input is only a signal and isn't logged. Null at
            // another input is logged, and so is a real value, such as 5, at either kind.
            return (value !== null || !connectionLine.isValidTarget?.isSequenceInput) && outputValueLogItem(flowState, connectionLine, value);
        });
    }

    private createFlowState([index, flowIndex, parentIndex, componentIndex]: number[]): void {
        const { runtime } = this;
        const flow = runtime.runMap.getFlow(flowIndex!);
        // For an unknown flow no state is made, so later messages with this number find nothing
        // and are passed over.
        if (!flow) return;
        const parent = runtime.flowStateMap.get(parentIndex!);
        const flowState = new FlowState(runtime, flow, parent, this.findComponent(parent, componentIndex!));
        flowState.flowStateIndex = index;
        runtime.flowStateMap.set(index!, flowState);
        // An unknown parent index, such as -1, makes the flow state a root in the runtime's own
        // list.
        if (parent) parent.addChild(flowState);
        else runtime.flowStates.push(flowState);
        if (flow instanceof Action) this.addEffect(() => actionStartLogItem(flowState));
    }

    private addEffect(makeItem: () => LogItem | false): void {
        // Whether the run is held is decided when the message comes, not when the item is made at
        // the end of the batch.
        if (this.runtime.isHeld) this.effects.push(makeItem);
    }

    private finishFlowState(index: number): void {
        const flowState = this.runtime.flowStateMap.get(index);
        if (!flowState) return;
        // This is set before anything else, since continueStep ends a step out by it and the
        // runtime is told of the finished flow last.
        flowState.isFinished = true;
        if (flowState.flow instanceof Action) this.addEffect(() => actionEndLogItem(flowState));
        this.runtime.flowStateMap.delete(index);
        // Without the release, a value that comes to one of these addresses later would still be
        // written into the finished flow.
        for (const place of this.places.get(flowState) ?? []) this.runtime.debuggerValues.release(...place);
        this.places.delete(flowState);
        this.runtime.onFlowStateFinished(flowState);
    }

    private reportError(flowStateIndex: number, componentIndex: number, message: string): void {
        const { runtime } = this;
        const flowState = runtime.flowStateMap.get(flowStateIndex);
        const component = this.findComponent(flowState, componentIndex);
        // More may fail until the run has ended.
        runtime.error ??= message;
        // Without a known flow state the message is kept only as the runtime's error, and no log
        // item is made.
        if (!flowState) return;
        flowState.error = message;
        this.logItems.push(component ? executionErrorLogItem(flowState, component, message) : new LogItem('error', message, { flowState }));
    }
}
