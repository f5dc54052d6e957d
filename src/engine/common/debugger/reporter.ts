import type { EngineObserver, EngineTracer, LogType } from '../run/engine-observer.ts';
import type { Engine } from '../run/engine.ts';
import type { FlowComponent } from '../run/flow-component.ts';
import type { FlowState } from '../run/flow-state.ts';
import type { ObjectIds } from '../values/object-ids.ts';
import { type DebuggerState, MessagesToDebugger as To, writeMessage } from './protocol.ts';
import { StepReports } from './step-reports.ts';
import { ValueReports } from './value-reports.ts';
import { ValueTexts, writeBeginning, writeText } from './value-texts.ts';

/** Nobody reads more than the last of a flood of logs, nor sees more calls that have begun and ended in one moment. */
const MAX_LOGS = 1000;
const MAX_NEW_FLOWS = 1000;
/** Of so many of these calls the last values are told. */
const MAX_ENDED_FLOWS = 100;

/** The messages about single steps and values. */
const TRACING_CODES = 0b1111110;

/**
 * Tells a debugger what happens in an engine. A flow may take millions of steps a second, so nothing is written when it happens: what
 * has changed is noted, and `flush` says how things stand, as if it had come about step by step.
 */
export class Reporter implements EngineObserver {
    readonly texts: ValueTexts;
    onEngineStopped?: () => void;
    private filter = 0;
    private steps?: StepReports;
    private values?: ValueReports;
    private readonly knownFlows = new Set<FlowState>();
    private creations: string[] = [];
    private endedCount = 0;
    private events: string[] = [];
    private logs: string[] = [];

    constructor(
        private readonly engine: Engine,
        objectIds?: ObjectIds
    ) {
        this.texts = new ValueTexts(engine.types, objectIds);
        engine.observer = this;
    }

    /** Bit n lets messages of the code n through. Who asks for more hears first how things stand. */
    setFilter(filter: number): void {
        const isTracing = (filter & TRACING_CODES) !== 0;
        this.filter = filter;
        if (isTracing === (this.values !== undefined)) return;
        this.steps = isTracing ? new StepReports(this.engine.queue) : undefined;
        this.values = isTracing ? new ValueReports(this.texts, this.engine.globals) : undefined;
        this.engine.tracer = isTracing ? this.makeTracer(this.steps!, this.values!) : undefined;
        for (const state of this.knownFlows) this.values?.addFlow(state);
    }

    /** Everything that the debugger hasn't heard yet. */
    flush(): string {
        for (const state of this.steps?.states ?? []) if (!state.isFinished) this.introduce(state);
        for (const state of this.engine.flows.states.values()) this.introduce(state);
        // Logs speak of flows that may have ended meanwhile.
        const parts = [this.creations, this.steps?.flush() ?? [], this.values?.flush() ?? [], this.logs.slice(-MAX_LOGS), this.events];
        this.creations = [];
        this.endedCount = 0;
        this.events = [];
        this.logs = [];
        return parts.flat().filter(message => this.lets(parseInt(message, 10))).join('');
    }

    reportState(state: DebuggerState): void {
        this.events.push(writeMessage(To.MESSAGE_TO_DEBUGGER_STATE_CHANGED, state));
    }

    onPageShown(flowIndex: number): void {
        this.events.push(writeMessage(To.MESSAGE_TO_DEBUGGER_PAGE_CHANGED, flowIndex + 1));
    }

    onTimelineMoved({ index, timelinePosition }: FlowState): void {
        this.events.push(writeMessage(To.MESSAGE_TO_DEBUGGER_FLOW_STATE_TIMELINE_CHANGED, index, timelinePosition));
    }

    onFlowStarted(): void {}

    onFlowFinished(state: FlowState): void {
        if (!this.introduce(state)) return;
        this.events.push(writeMessage(To.MESSAGE_TO_DEBUGGER_FLOW_STATE_DESTROYED, state.index));
        this.values?.removeFlow(state);
        this.knownFlows.delete(state);
    }

    onFlowError(state: FlowState, component: FlowComponent, message: string): void {
        this.introduce(state, true);
        this.events.push(writeMessage(To.MESSAGE_TO_DEBUGGER_FLOW_STATE_ERROR, state.index, component.index, writeText(message)));
    }

    onLog(type: LogType, state: FlowState, component: FlowComponent, getMessage: () => string): void {
        if (!this.lets(To.MESSAGE_TO_DEBUGGER_LOG) || !this.introduce(state)) return;
        // Twice as many as are kept, so that the list isn't cut at every log.
        if (this.logs.length >= 2 * MAX_LOGS) this.logs = this.logs.slice(-MAX_LOGS);
        this.logs.push(writeMessage(To.MESSAGE_TO_DEBUGGER_LOG, type, state.index, component.index, writeBeginning(getMessage())));
    }

    onAsyncChanged(state: FlowState, component: FlowComponent, isAsync: boolean): void {
        if (!this.introduce(state)) return;
        this.events.push(
            writeMessage(To.MESSAGE_TO_DEBUGGER_COMPONENT_ASYNC_STATE_CHANGED, state.index, component.index, isAsync ? 1 : 0)
        );
    }

    onComponentStateChanged(state: FlowState, component: FlowComponent): void {
        if (!this.introduce(state)) return;
        const kept = state.componentStates.get(component);
        const id = typeof kept === 'object' && kept !== null ? this.texts.objectIds.getId(kept) : 0;
        this.events.push(writeMessage(To.MESSAGE_TO_DEBUGGER_COMPONENT_EXECUTION_STATE_CHANGED, state.index, component.index, id));
    }

    onStopped(): void {
        this.onEngineStopped?.();
    }

    /** Tells of a flow before anything is said about it, and of its parents before that. Answers false for one of too many. */
    private introduce(state: FlowState, isNeeded = false): boolean {
        if (this.knownFlows.has(state)) return true;
        const isFull = () => this.creations.length >= MAX_NEW_FLOWS && !isNeeded;
        if (isFull()) return false;
        const unknown: FlowState[] = [];
        for (let flow: FlowState | undefined = state; flow && !this.knownFlows.has(flow); flow = flow.parent) unknown.push(flow);
        for (const flow of unknown.reverse()) {
            if (isFull()) return false;
            this.addFlow(flow);
        }
        return true;
    }

    private addFlow(state: FlowState): void {
        const { index, flowIndex, parent, caller } = state;
        this.knownFlows.add(state);
        this.creations.push(writeMessage(To.MESSAGE_TO_DEBUGGER_FLOW_STATE_CREATED, index, flowIndex, parent?.index ?? -1, caller?.index ?? -1));
        if (!state.isFinished) return this.values?.addFlow(state);
        if (this.endedCount++ >= MAX_ENDED_FLOWS) return;
        this.values?.addFlow(state);
        this.values?.removeFlow(state);
    }

    private makeTracer(steps: StepReports, values: ValueReports): EngineTracer {
        return {
            onStepAdded: (state, line) => steps.onStepAdded(state, line),
            onStepRemoved: () => steps.onStepRemoved(),
            onInputChanged: (state, input) => values.onInputChanged(state, input),
            onVariableChanged: (variables, index) => values.onVariableChanged(variables, index),
            onElementChanged: (container, key) => values.onElementChanged(container, key)
        };
    }

    private lets(code: number): boolean {
        return ((this.filter >>> code) & 1) === 1;
    }
}
