import { action, makeObservable, observable, observableRef, observableShallow } from 'mobx';
import { DataContext } from '../../flow/common/data-context.ts';
import { evalExpression } from '../../flow/common/expression/expression.ts';
import type { Component } from '../../pages/common/components/component.ts';
import type { FlowContext } from '../../pages/common/components/flow-context.ts';
import type { TypedValue } from '../../pages/common/drawing/property-values.ts';
import type { ConnectionLine } from '../../pages/common/flows/connection-line.ts';
import type { Flow } from '../../pages/common/flows/flow.ts';
import type { Page } from '../../pages/common/pages/page.ts';
import { getProperty } from '../../project/common/model/property-path.ts';
import type { ProjectStore } from '../../project/common/store/project-store.ts';
import type { RunningDisplay } from './display/running-display.ts';
import type { FlowState } from './flow-state.ts';
import { LogItem } from './logs/log-items.ts';
import { RuntimeLogs } from './logs/runtime-logs.ts';
import type { QueueTask } from './queue-task.ts';

export enum StateMachineAction {
    RUN,
    PAUSE,
    SINGLE_STEP
}

type RunState = 'starting' | 'running' | 'paused' | 'single-step' | 'stopped';
export type SingleStepMode = 'step-into' | 'step-over' | 'step-out';

/** What a request changes; in every other state it changes nothing. */
const TRANSITIONS: Record<RunState, Partial<Record<StateMachineAction, RunState>>> = {
    starting: { [StateMachineAction.RUN]: 'running', [StateMachineAction.PAUSE]: 'paused' },
    running: { [StateMachineAction.PAUSE]: 'paused' },
    paused: { [StateMachineAction.RUN]: 'running', [StateMachineAction.SINGLE_STEP]: 'single-step' },
    'single-step': { [StateMachineAction.PAUSE]: 'paused', [StateMachineAction.RUN]: 'running' },
    stopped: {}
};

const CALLS_BETWEEN_CLEANUPS = 100;

/** Runs a project, wherever that happens, and shows how it is going. */
export abstract class RuntimeBase {
    isDebuggerActive = false;
    error: string | undefined = undefined;
    queue: QueueTask[] = [];
    flowStates: FlowState[] = [];
    selectedPage: Page | undefined = undefined;
    selectedFlowState: FlowState | undefined = undefined;
    selectedQueueTask: QueueTask | undefined = undefined;
    isRTL = false;
    /** Absent until a flow has chosen one. */
    theme: ProjectStore['selectedTheme'] = undefined;
    /** Nothing when the page itself draws the widgets, or when they are drawn elsewhere. */
    display: RunningDisplay | undefined = undefined;
    totalMemory = 0;
    freeMemory = 0;
    readonly logs = new RuntimeLogs();
    /** The values of the global variables, as the application sees them. */
    readonly dataContext: DataContext;
    /** Takes the project back to edit mode: set by whoever has started the run. */
    leave: () => void = () => {};
    /** Lets the user read what the build of the project has said: set like the one before. */
    showOutput: () => void = () => {};
    /** A run of the past: nothing can be changed in it. */
    readonly isRecorded: boolean = false;
    /** They hear of each line on which something travels. */
    readonly lineListeners = new Set<(line: ConnectionLine) => void>();

    protected singleStepMode: SingleStepMode = 'step-into';
    protected singleStepQueueTask: QueueTask | undefined;
    private state: RunState = 'starting';
    private lastTaskId = 0;
    private lastFlowStateId = 0;
    private finishedSinceCleanup = 0;

    constructor(readonly projectStore: ProjectStore) {
        this.dataContext = new DataContext(projectStore.project!);
        makeObservable<this, 'state'>(this, {
            isDebuggerActive: observable,
            error: observable,
            queue: observableShallow,
            flowStates: observableShallow,
            selectedPage: observableRef,
            selectedFlowState: observableRef,
            selectedQueueTask: observableRef,
            isRTL: observable,
            theme: observableRef,
            display: observableRef,
            totalMemory: observable,
            freeMemory: observable,
            state: observable,
            transition: action,
            pushTask: action,
            unshiftTask: action,
            cleanupFlowStates: action,
            selectQueueTask: action,
            selectFlowStateForFlow: action,
            stopRuntimeWithError: action
        });
    }

    get isRunning(): boolean {
        return this.state === 'running';
    }

    /** @contract */
    get isResumed(): boolean {
        return this.state === 'running';
    }

    get isPaused(): boolean {
        return this.state === 'paused';
    }

    get isSingleStep(): boolean {
        return this.state === 'single-step';
    }

    get isStopped(): boolean {
        return this.state === 'stopped';
    }

    startRuntime(isDebuggerActive: boolean): void | Promise<void> {
        action(() => (this.isDebuggerActive = isDebuggerActive))();
        return this.doStartRuntime(isDebuggerActive);
    }

    async stopRuntime(notifyUser: boolean): Promise<void> {
        this.end();
        await this.doStopRuntime(notifyUser);
    }

    stopRuntimeWithError(message: string): void {
        this.error = message;
        this.logs.addLogItem(new LogItem('error', message));
        this.end();
    }

    protected end(): void {
        action(() => (this.state = 'stopped'))();
    }

    transition(request: StateMachineAction): void {
        this.state = TRANSITIONS[this.state][request] ?? this.state;
    }

    pushTask(task: Omit<QueueTask, 'id'>): void {
        this.queue.push({ ...task, id: ++this.lastTaskId });
    }

    unshiftTask(task: Omit<QueueTask, 'id'>): void {
        this.queue.unshift({ ...task, id: ++this.lastTaskId });
    }

    makeFlowStateId(): string {
        return String(++this.lastFlowStateId);
    }

    setActiveConnectionLine(line: ConnectionLine): void {
        for (const tell of this.lineListeners) tell(line);
    }

    getTick(): number {
        return Date.now();
    }

    /**
     * Called when a call has ended. Forgets those that have ended long ago, so that a long run doesn't fill the memory: not each time, as it
     * looks through all.
     */
    cleanupFlowStates(maxFinished = 1000): void {
        if (++this.finishedSinceCleanup < CALLS_BETWEEN_CLEANUPS) return;
        this.finishedSinceCleanup = 0;
        const clean = (flowStates: FlowState[]) => {
            const finished = flowStates.filter(({ isFinished }) => isFinished);
            const forgotten = new Set(finished.slice(0, Math.max(finished.length - maxFinished, 0)));
            return forgotten.size > 0 ? flowStates.filter(flowState => !forgotten.has(flowState)) : flowStates;
        };
        this.flowStates = clean(this.flowStates);
        for (const flowState of this.flowStates) flowState.flowStates = clean(flowState.flowStates);
    }

    /** Each before those that it has started. Actions that call themselves may go thousands of levels deep. */
    *eachFlowState(flowStates: readonly FlowState[] = this.flowStates): Generator<FlowState> {
        const waiting = flowStates.toReversed();
        for (let flowState = waiting.pop(); flowState; flowState = waiting.pop()) {
            yield flowState;
            for (const started of flowState.flowStates.toReversed()) waiting.push(started);
        }
    }

    /** The one whose values an editor of the flow shows: the selected one if it can, else one that still runs. */
    getFlowState(flow: Flow): FlowState | undefined {
        if (this.selectedFlowState?.flow === flow) return this.selectedFlowState;
        const all = [...this.eachFlowState()].filter(flowState => flowState.flow === flow);
        return all.find(({ isFinished }) => !isFinished) ?? all.at(-1);
    }

    findFlowStateById(id: string): FlowState | undefined {
        return [...this.eachFlowState()].find(flowState => flowState.id === id);
    }

    selectFlowStateForFlow(flow: Flow): void {
        this.selectedFlowState = this.getFlowState(flow) ?? this.selectedFlowState;
    }

    showSelectedFlowState(): void {
        if (this.selectedFlowState) this.showComponent(this.selectedFlowState.flow);
    }

    showComponent(object: Component | Flow): void {
        this.projectStore.navigation?.showObjects([object]);
    }

    selectQueueTask(task: QueueTask | undefined): void {
        this.selectedQueueTask = task;
        if (!task) return;
        this.selectedFlowState = task.flowState;
        this.showComponent(task.component);
    }

    /** Whether the project does something at its end. */
    get hasFarewell(): boolean {
        return false;
    }

    /** Completes when the project has done what it does at its end. */
    async sayFarewell(): Promise<void> {}

    /** The same without a way to wait: no answer comes any more. */
    sayFarewellAtOnce(): void {}

    /** Keeps what the next run begins with, as it is now. */
    async saveVariables(): Promise<void> {}

    /** The user leaves run mode while the project runs. */
    abstract stop(): void;
    abstract toggleDebugger(): void;
    abstract resume(): void;
    abstract pause(): void;
    abstract runSingleStep(mode?: SingleStepMode): void;

    /** Where no engine in this page draws the widgets, they are only pictured, from the values that are known. */
    evalPropertyWithType({ flowState }: FlowContext, component: Component, propertyName: string): TypedValue | undefined {
        return { value: evalExpression(flowState as FlowState, component, getProperty(component, propertyName)), valueType: 'any' };
    }

    evalProperty(flowContext: FlowContext, component: Component, propertyName: string): unknown {
        return this.evalPropertyWithType(flowContext, component, propertyName)?.value;
    }

    assignProperty(_flowContext: FlowContext, _component: Component, _propertyName: string, _value: unknown): boolean {
        return true;
    }
    executeWidgetAction(_flowContext: FlowContext, _widget: Component, _outputName: string, _value: unknown, _valueType: string): void {}
    /** Answers whether there is such a variable. */
    setGlobalVariable(_fullName: string, _value: unknown): boolean {
        return false;
    }

    /** Counted from 1. */
    getBitmapName(_number: number): string | undefined {
        return undefined;
    }

    /** A key that the running project may use, such as "ControlShiftTab" or "a". */
    onKeyDown(_key: string): void {}
    onBreakpointAdded(_component: Component): void {}
    onBreakpointRemoved(_component: Component): void {}
    onBreakpointEnabled(_component: Component): void {}
    onBreakpointDisabled(_component: Component): void {}

    protected abstract doStartRuntime(isDebuggerActive: boolean): void | Promise<void>;
    protected abstract doStopRuntime(notifyUser: boolean): void | Promise<void>;
}
