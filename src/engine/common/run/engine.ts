import '../components/all-components.ts';
import { messageOf } from '../../../base/common/error-message.ts';
import { prepareComponent, runsAtStart } from '../components/registry.ts';
import { startUserWidgets } from '../components/user-widget.ts';
import { FIRST_DASHBOARD_WIDGET_COMPONENT_TYPE } from '../../../flow/common/component-type-ids.ts';
import { FLOW_EVENT_CLOSE_PAGE, FLOW_EVENT_OPEN_PAGE } from '../../../flow/common/flow-events.ts';
import { type Evaluate, ExpressionDecoder, type Target } from '../expressions/expression-decoder.ts';
import type { FlowImage } from '../image/flow-image.ts';
import type { RecordReader } from '../image/record-reader.ts';
import type { GetHostField } from '../values/containers.ts';
import type { FlowTypes } from '../values/flow-types.ts';
import { HostObjects } from '../values/host-objects.ts';
import { type Place, VariableList } from '../values/places.ts';
import { type Clock, systemClock, Timers } from './clock.ts';
import { EngineContext } from './engine-context.ts';
import type { EngineHost, Gate } from './engine-host.ts';
import type { EngineObserver, EngineTracer, LogType } from './engine-observer.ts';
import type { FlowComponent, Line } from './flow-component.ts';
import { FlowDefinition } from './flow-definition.ts';
import { type FlowOrigin, FlowState } from './flow-state.ts';
import { MAX_TASKS, TaskQueue } from './task-queue.ts';

/** Deeper calls of actions are taken for endless ones. */
const MAX_DEPTH = 10_000;
/** After so many steps at most the time is looked at, which costs more than a step; earlier where steps take their time. */
const MAX_STEPS_BETWEEN_LOOKS = 256;
const SHORT_TIME = 0.2;
/** How often the objects of the host are looked through for free ones, in milliseconds. */
const RELEASE_INTERVAL = 100;
/** How often the expressions of watches are evaluated while nothing else happens. */
const WATCH_INTERVAL = 10;

/** A flow in this state can't be saved by handling its errors. */
class FatalFlowError extends Error {}

/** Runs the flows of a built project, one component after the other. */
export class Engine {
    readonly globals: VariableList;
    readonly context: EngineContext;
    readonly queue = new TaskQueue();
    /** The flows that run, by their numbers, which are never used again. */
    readonly states = new Map<number, FlowState>();
    /** Those that ran when the engine stopped. Views still show how they ended. */
    lastStates: ReadonlyMap<number, FlowState> = new Map();
    readonly hostObjects: HostObjects;
    readonly getHostField: GetHostField;
    isStopped = false;
    gate?: Gate;
    observer?: EngineObserver;
    /** Told when something outside has given the engine work. */
    onWork?: () => void;

    /** Called when the run ends: they close what components have opened outside. */
    readonly releases = new Set<() => void>();

    private readonly takers: { count: number; tell(): void }[] = [];
    private readonly flows: (FlowDefinition | undefined)[] = [];
    private readonly timers: Timers;
    private readonly decoder: ExpressionDecoder;
    private readonly pages = new Map<number, FlowState>();
    /** The page that the user sees. */
    shownPage: FlowState | undefined;
    private readonly watches = new Set<{ state: FlowState; component: FlowComponent; poll(): void }>();
    private readonly asyncCounts = new Map<FlowState, Map<FlowComponent, number>>();
    private currentTracer?: EngineTracer;
    private stateCount = 0;
    private lastRelease = 0;
    private currentState: FlowState | undefined;

    constructor(
        readonly image: FlowImage,
        readonly types: FlowTypes,
        readonly host: EngineHost,
        readonly clock: Clock = systemClock,
        /** The types that the inputs of a flow declare. */
        private readonly getInputTypes: (flowIndex: number) => readonly string[] = () => []
    ) {
        this.timers = new Timers(clock);
        this.globals = new VariableList([...image.globalVariables]);
        this.context = new EngineContext(image, types, host.getSystemConstant, () => this.currentState);
        this.hostObjects = new HostObjects(types);
        this.getHostField = (object, field) => {
            const valueType = this.hostObjects.getType(object);
            const value = host.getObjectField(object, valueType, field);
            // Expressions name the fields of what lies inside by number.
            const type = typeof field === 'number' && valueType ? types.getType(valueType) : undefined;
            return type?.kind === 'object' ? this.hostObjects.take(value, type.fields[field as number]!.valueType) : value;
        };
        this.decoder = new ExpressionDecoder({
            constants: image.constants,
            globals: this.globals,
            types,
            context: this.context,
            getHostField: this.getHostField
        });
    }

    /** Nothing for a number that no flow has. */
    getFlow(index: number): FlowDefinition | undefined {
        if (!this.flows[index] && index >= 0 && index < this.image.flowCount) this.flows[index] = this.makeFlow(index);
        return this.flows[index];
    }

    private makeFlow(index: number): FlowDefinition {
        const inputTypes = this.getInputTypes(index);
        // Expressions name the fields of structures by number, which only structures of the declared type have.
        const getConverter = (input: number) =>
            /struct:(?!any$)/.test(inputTypes[input] ?? '') ? this.types.values.getConverter(inputTypes[input]!) : undefined;
        const prepare = (component: FlowComponent) => prepareComponent(this, component);
        return new FlowDefinition(index, this.image.readFlow(index), prepare, getConverter, runsAtStart);
    }

    get tracer(): EngineTracer | undefined {
        return this.currentTracer;
    }

    set tracer(tracer: EngineTracer | undefined) {
        this.currentTracer = this.globals.listener = tracer;
        for (const { locals } of this.states.values()) locals.listener = tracer;
    }

    // Running

    /** Goes on for about so many milliseconds. Answers for how long there will be nothing to do; 0: there is more. */
    run(milliseconds: number): number {
        if (this.isStopped) return Infinity;
        this.timers.runDue();
        for (const { state, component, poll } of this.watches) this.guard(state, component, poll);
        const isHeld = !this.runSteps(Infinity, this.clock.now() + milliseconds);
        if (this.takers.length > 0) this.tellTakers();
        if (this.hostObjects.size > 0 && this.clock.now() >= this.lastRelease + RELEASE_INTERVAL) this.releaseObjects();
        if (this.isStopped) return Infinity;
        return this.queue.length > 0 && !isHeld ? 0 : Math.min(this.timers.remaining, this.watches.size > 0 ? WATCH_INTERVAL : Infinity);
    }

    /** Takes so many of the waiting steps, or those that can be begun until a moment. Answers false when a debugger holds the next. */
    runSteps(count: number, end = Infinity): boolean {
        let lastLook = end < Infinity ? this.clock.now() : 0;
        let interval = 1;
        while (count > 0 && this.queue.length > 0) {
            const isHeld = this.runSeries(Math.min(count, interval));
            if (isHeld) return false;
            count -= interval;
            if (end === Infinity) {
                interval = MAX_STEPS_BETWEEN_LOOKS;
                continue;
            }
            const now = this.clock.now();
            if (now >= end) return true;
            interval = now - lastLook < SHORT_TIME ? Math.min(interval * 2, MAX_STEPS_BETWEEN_LOOKS) : 1;
            lastLook = now;
        }
        return true;
    }

    /** This is where a flow spends its time. A component that fails ends the series early. */
    private runSeries(count: number): boolean {
        const { queue } = this;
        let line = queue.firstLine;
        try {
            for (let left = count; left > 0 && queue.length > 0; left--) {
                const state = (this.currentState = queue.firstState);
                line = queue.firstLine;
                if (this.gate !== undefined && !this.gate(state, line)) return true;
                const value = queue.firstValue;
                queue.removeFirst();
                if (this.currentTracer !== undefined) this.currentTracer.onStepRemoved();
                const { target } = line;
                if (line.isSequence && (target.readsSequence || this.currentTracer !== undefined)) this.setInput(state, line.input, value);
                if (!state.isFinished) target.execute(state, value, line.input);
                this.endStep(state, line);
            }
        } catch (error) {
            this.fail(this.currentState!, line.target, error);
            this.endStep(this.currentState!, line);
        }
        return false;
    }

    private endStep(state: FlowState, { target, isSequence }: Line): void {
        // What has waited for other inputs stands in its own until now.
        if (!isSequence || target.readsSequence || this.currentTracer !== undefined) {
            const { sequenceInputs } = target;
            for (let i = 0; i < sequenceInputs.length; i++) this.setInput(state, sequenceInputs[i]!, undefined);
        }
        if (--state.activity === 0 && state.isCall) this.endCalls(state);
    }

    /** Ends everything at once. */
    stop(): void {
        if (this.isStopped) return;
        this.isStopped = true;
        this.lastStates = new Map(this.states);
        this.queue.clear();
        this.timers.clear();
        this.watches.clear();
        for (const state of [...this.states.values()].reverse()) this.finish(state);
        for (const [object, valueType] of this.hostObjects.removeAll()) this.host.releaseObject(object, valueType);
        for (const release of this.releases) release();
        this.tellTakers();
        this.observer?.onStopped();
    }

    /** Completes when every step that waits now has been taken. */
    waitForSteps(): Promise<void> {
        const count = this.queue.removedCount + this.queue.length;
        return new Promise(tell => this.takers.push({ count, tell }));
    }

    private tellTakers(): void {
        while (this.takers.length > 0 && this.takers[0]!.count <= this.queue.removedCount) this.takers.shift()!.tell();
    }

    /** Everything that holds values. */
    private listPlaces(): (readonly unknown[])[] {
        const inFlows = [...this.states.values()].flatMap(({ inputs, locals, callArguments }) => [inputs, locals.values, callArguments]);
        return [this.globals.values, this.queue.waitingValues, ...inFlows];
    }

    private releaseObjects(): void {
        this.lastRelease = this.clock.now();
        for (const [object, valueType] of this.hostObjects.removeFree(this.listPlaces())) this.host.releaseObject(object, valueType);
    }

    // Flows

    /** Starts a page or an action. */
    startFlow(flowIndex: number, origin: FlowOrigin): FlowState {
        const flow = this.getFlow(flowIndex);
        if (!flow) throw new Error(`There is no flow ${flowIndex} in the project`);
        const locals = new VariableList([...flow.data.localVariables]);
        const state = new FlowState(this.stateCount++, flowIndex, flow.inputCount, locals, origin);
        if (state.depth > MAX_DEPTH) throw new FatalFlowError(`The action has called itself ${MAX_DEPTH.toLocaleString('en')} times without an end`);
        this.states.set(state.index, state);
        if (state.parent && state.isCall) state.parent.activity++;
        locals.listener = this.currentTracer;
        this.observer?.onFlowStarted(state);
        return state;
    }

    /** Shows a page. It keeps running when another one is shown, and is the same when it comes back. */
    showPage(flowIndex: number): FlowState {
        let state = this.pages.get(flowIndex);
        if (state && state === this.shownPage) return state;
        if (this.shownPage) this.sendEvent(this.shownPage, FLOW_EVENT_CLOSE_PAGE, null);
        if (!state) {
            state = this.startFlow(flowIndex, { isCall: false });
            this.pages.set(flowIndex, state);
            this.runStarters(state);
        }
        this.shownPage = state;
        this.sendEvent(state, FLOW_EVENT_OPEN_PAGE, null);
        this.observer?.onPageShown(flowIndex);
        return state;
    }

    /** The flow of a page; nothing before the page is first shown. */
    getPageState(flowIndex: number): FlowState | undefined {
        return this.pages.get(flowIndex);
    }

    /** Ends the flow of a page that isn't there any more: when it is shown again, it begins anew. */
    endPage(flowIndex: number): void {
        const state = this.pages.get(flowIndex);
        if (!state || state === this.shownPage) return;
        this.pages.delete(flowIndex);
        this.finish(state, true);
    }

    /** Tells the flow of something that happens to its page. */
    sendEvent(state: FlowState, event: number, value: unknown): void {
        for (const component of this.getFlow(state.flowIndex)!.listeners)
            if (component.data.specific.uint8(0) === event) this.push(state, component.start, value);
    }

    moveTimeline(state: FlowState, position: number): void {
        state.timelinePosition = position;
        this.observer?.onTimelineMoved(state);
    }

    /** Lets the components run that wait for nothing. */
    runStarters(state: FlowState, isWanted: (component: FlowComponent) => boolean = () => true): void {
        const { starters } = this.getFlow(state.flowIndex)!;
        state.activity++;
        for (const component of starters) {
            if (!isWanted(component)) continue;
            // What widgets do by themselves is no step of the flow.
            if (component.data.type >= FIRST_DASHBOARD_WIDGET_COMPONENT_TYPE) this.guard(state, component, () => component.execute(state, undefined, -1));
            else this.push(state, component.start, undefined);
        }
        startUserWidgets(this, state);
        this.release(state);
    }

    /** Notes that something in the flow has come to an end; a call ends with the last. */
    private release(state: FlowState): void {
        if (--state.activity === 0 && state.isCall) this.endCalls(state);
    }

    /** Ends a call in which nothing is left to do, and its callers if they have waited for nothing else. */
    private endCalls(state: FlowState): void {
        for (let flow: FlowState | undefined = state; flow && !flow.isFinished; ) {
            this.finish(flow);
            flow = flow.parent;
            if (!flow || --flow.activity > 0 || !flow.isCall) return;
        }
    }

    /** Forgets a flow with all that it has started. */
    private finish(state: FlowState, isFromOutside = state.activity > 0): void {
        if (state.isFinished) return;
        const ended = new Set([state]);
        // A flow that ends by itself has nothing left that it has started. Whatever was started stands behind its starter.
        if (isFromOutside) for (const other of this.states.values()) if (other.parent && ended.has(other.parent)) ended.add(other);
        for (const flow of [...ended].reverse()) if (!flow.isFinished) this.forget(flow);
    }

    private forget(state: FlowState): void {
        state.isFinished = true;
        this.endWatches(state);
        for (const kept of state.componentStates.values()) this.host.releaseComponentState(kept);
        this.asyncCounts.delete(state);
        this.states.delete(state.index);
        this.observer?.onFlowFinished(state);
    }

    // Values on their way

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
        if (line.convert !== undefined) value = line.convert(value);
        if (isSequence) {
            if (hasValues(state, requiredInputs)) this.push(state, line, value);
            else this.setInput(state, line.input, value);
            return;
        }
        this.setInput(state, line.input, value);
        if ((sequenceInputs.length === 0 || hasAnyValue(state, sequenceInputs)) && hasValues(state, requiredInputs)) this.push(state, line, value);
    }

    /** Lets a component run when its turn comes. */
    push(state: FlowState, line: Line, value: unknown): void {
        if (!this.queue.push(state, line, value))
            throw new FatalFlowError(`${MAX_TASKS.toLocaleString('en')} steps are waiting: the flow starts more than it can end`);
        state.activity++;
        if (this.currentTracer !== undefined) this.currentTracer.onStepAdded(state, line);
    }

    setInput(state: FlowState, input: number, value: unknown): void {
        state.inputs[input] = value;
        if (this.currentTracer !== undefined) this.currentTracer.onInputChanged(state, input);
    }

    /** Does something as for one item of a list or grid: `$index` and `$indexes` speak of it. */
    withIndexes<T>(indexes: readonly number[], work: () => T): T {
        const before = this.context.indexes;
        this.context.indexes = indexes;
        try {
            return work();
        } finally {
            this.context.indexes = before;
        }
    }

    // What components use

    decode(record: RecordReader): Evaluate {
        return this.decoder.decode(record.words());
    }

    decodeTarget(component: FlowComponent, record: RecordReader): Target {
        return this.decoder.decodeTarget(record.words(), 0, (state, output, value) => this.send(state as FlowState, component, output, value));
    }

    /** The expression of a property. Components without the property have no value there. */
    decodeProperty(component: FlowComponent, property: number): Evaluate {
        const record = component.data.properties[property];
        return record ? this.decode(record) : () => undefined;
    }

    /** Where the value of a property stands, so that a widget can change it; nothing for one that is computed. */
    decodePlace(component: FlowComponent, property: number): ((state: FlowState) => Place | undefined) | undefined {
        const record = component.data.properties[property];
        return record && this.decoder.decodePlace(record.words());
    }

    /** Runs something later for a component, which counts as busy until then. */
    delay(state: FlowState, component: FlowComponent, milliseconds: number, run: () => void): void {
        this.startAsync(state, component);
        this.timers.add(milliseconds, () => {
            if (state.isFinished) return;
            this.guard(state, component, run);
            this.endAsync(state, component);
        });
    }

    /** Calls a function again and again for as long as the flow runs. */
    watch(state: FlowState, component: FlowComponent, poll: () => void): void {
        this.watches.add({ state, component, poll });
        state.activity++;
    }

    /** A flow that is over waits for no further change. */
    endWatches(state: FlowState): void {
        for (const watch of this.watches) {
            if (watch.state !== state) continue;
            this.watches.delete(watch);
            state.activity--;
        }
    }

    startAsync(state: FlowState, component: FlowComponent): void {
        let counts = this.asyncCounts.get(state);
        if (!counts) this.asyncCounts.set(state, (counts = new Map()));
        const count = counts.get(component) ?? 0;
        counts.set(component, count + 1);
        state.activity++;
        if (count === 0) this.observer?.onAsyncChanged(state, component, true);
    }

    endAsync(state: FlowState, component: FlowComponent): void {
        const counts = this.asyncCounts.get(state);
        const count = counts?.get(component);
        if (!count) return;
        counts!.set(component, count - 1);
        if (count === 1) this.observer?.onAsyncChanged(state, component, false);
        this.release(state);
    }

    setComponentState(state: FlowState, component: FlowComponent, kept: unknown): void {
        const old = state.componentStates.get(component);
        if (old === kept) return;
        if (kept === undefined) state.componentStates.delete(component);
        else state.componentStates.set(component, kept);
        if (old !== undefined) this.host.releaseComponentState(old);
        this.observer?.onComponentStateChanged(state, component);
    }

    log(type: LogType, state: FlowState, component: FlowComponent, message: string): void {
        this.observer?.onLog(type, state, component, message);
    }

    // Errors

    /** Does something for a component outside of its turn. */
    guard(state: FlowState, component: FlowComponent, work: () => void): void {
        try {
            work();
        } catch (error) {
            this.fail(state, component, error);
        }
    }

    /**
     * An error goes out of the component's own output for errors. Without one the flow's CatchError receives it, or else it is an error of
     * the component that has called the flow. One that nobody takes ends the run.
     */
    fail(state: FlowState, component: FlowComponent, error: unknown): void {
        let message = messageOf(error);
        try {
            if (!(error instanceof FatalFlowError) && this.handOver(state, component, message)) return;
        } catch (another) {
            message = messageOf(another);
        }
        this.observer?.onFlowError(state, component, message);
        this.stop();
    }

    /** Gives an error to whoever takes it. */
    private handOver(state: FlowState, component: FlowComponent, message: string): boolean {
        const failedCalls: FlowState[] = [];
        for (let flow: FlowState | undefined = state, failed: FlowComponent | undefined = component; flow; ) {
            const errorOutput = failed?.data.errorOutput ?? -1;
            const { errorCatcher } = this.getFlow(flow.flowIndex)!;
            if (errorOutput >= 0 || errorCatcher) {
                if (errorOutput >= 0) this.send(flow, failed!, errorOutput, message);
                else this.push(flow, errorCatcher!.start, message);
                for (const call of failedCalls) this.abandon(call);
                return true;
            }
            if (flow.isCall) failedCalls.push(flow);
            [flow, failed] = [flow.parent, flow.caller];
        }
        return false;
    }

    /** Ends a call before its time. */
    private abandon(state: FlowState): void {
        this.finish(state);
        if (state.parent) this.release(state.parent);
    }
}

function hasAnyValue({ inputs }: FlowState, numbers: readonly number[]): boolean {
    for (let i = 0; i < numbers.length; i++) if (inputs[numbers[i]!] !== undefined) return true;
    return false;
}

function hasValues({ inputs }: FlowState, required: readonly number[]): boolean {
    for (let i = 0; i < required.length; i++) if (inputs[required[i]!] === undefined) return false;
    return true;
}
