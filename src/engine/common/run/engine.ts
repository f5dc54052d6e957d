import '../components/all-components.ts';
import { messageOf } from '../../../base/common/error-message.ts';
import { prepareComponent } from '../components/registry.ts';
import { type Evaluate, ExpressionDecoder, type Target } from '../expressions/expression-decoder.ts';
import type { FlowImage } from '../image/flow-image.ts';
import type { RecordReader } from '../image/record-reader.ts';
import type { Converter } from '../../../flow/common/types/typed-values.ts';
import type { GetHostField } from '../values/containers.ts';
import type { FlowTypes } from '../values/flow-types.ts';
import { HostObjects } from '../values/host-objects.ts';
import type { Place } from '../values/places.ts';
import { VariableList } from '../values/variable-list.ts';
import { BackgroundWork } from './background-work.ts';
import { type Clock, systemClock } from './clock.ts';
import { EngineContext } from './engine-context.ts';
import type { EngineHost, Gate } from './engine-host.ts';
import type { EngineObserver, EngineTracer, LogType } from './engine-observer.ts';
import type { FlowComponent, Line } from './flow-component.ts';
import { FlowDefinition } from './flow-definition.ts';
import { FatalFlowError, handOverError } from './flow-errors.ts';
import type { FlowState } from './flow-state.ts';
import { Pages } from './pages.ts';
import { RunningFlows } from './running-flows.ts';
import { NO_INDEXES } from './task-queue.ts';
import { ValueSender } from './value-sender.ts';

/** After so many steps at most the time is looked at, which costs more than a step; earlier where steps take their time. */
const MAX_STEPS_BETWEEN_LOOKS = 256;
const SHORT_TIME = 0.2;
/** How often the objects of the host are looked through for free ones, in milliseconds. */
const RELEASE_INTERVAL = 100;

/** What the project declares, and its image doesn't hold. */
export interface Declarations {
    /** By the numbers of the inputs in their flow. */
    getInputTypes(flowIndex: number): readonly string[];
    /** Of the place that a property of a widget names. */
    getPlaceType(component: FlowComponent, property: number): string | undefined;
    getPropertyType(component: FlowComponent, property: number): string | undefined;
    getOutputType(component: FlowComponent, output: number): string | undefined;
    /** How many lists and grids lie around a widget in its page. */
    getListCount(component: FlowComponent): number;
}

/** Runs the flows of a built project, one component after the other. */
export class Engine extends ValueSender {
    readonly globals: VariableList;
    readonly context: EngineContext;
    readonly flows: RunningFlows;
    readonly pages: Pages;
    readonly background: BackgroundWork;
    readonly hostObjects: HostObjects;
    readonly getHostField: GetHostField;
    isStopped = false;
    /** What is around the engine goes at this moment: no answer comes any more. */
    isLeaving = false;
    gate?: Gate;
    observer?: EngineObserver;
    /** Told when something outside has given the engine work. */
    onWork?: () => void;
    /** Told of an error that ends the run. Answers true when it stops the engine itself, a little later. */
    onFailure?: () => boolean;
    private readonly releases = new Set<() => void>();
    private readonly definitions: (FlowDefinition | undefined)[] = [];
    private readonly decoder: ExpressionDecoder;
    private lastRelease = 0;
    private currentState: FlowState | undefined;

    constructor(
        readonly image: FlowImage,
        readonly types: FlowTypes,
        readonly host: EngineHost,
        readonly clock: Clock = systemClock,
        private readonly declared: Declarations = { getInputTypes: () => [], getPlaceType: () => undefined, getPropertyType: () => undefined, getOutputType: () => undefined, getListCount: () => 0 }
    ) {
        super();
        this.flows = new RunningFlows(this);
        this.pages = new Pages(this);
        this.background = new BackgroundWork(this);
        this.globals = new VariableList([...image.globalVariables]);
        this.context = new EngineContext(image, types, host.getSystemConstant, this.queue);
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
        if (!this.definitions[index] && index >= 0 && index < this.image.flowCount) this.definitions[index] = this.makeFlow(index);
        return this.definitions[index];
    }

    private makeFlow(index: number): FlowDefinition {
        const inputTypes = this.declared.getInputTypes(index);
        const getConverter = (input: number) => this.types.values.getParameterConverter(inputTypes[input] ?? 'any');
        const prepare = (component: FlowComponent) => prepareComponent(this, component);
        return new FlowDefinition(index, this.image.readFlow(index), prepare, getConverter);
    }

    get tracer(): EngineTracer | undefined {
        return this.currentTracer;
    }

    set tracer(tracer: EngineTracer | undefined) {
        this.currentTracer = this.globals.listener = tracer;
        for (const { locals } of this.flows.states.values()) locals.listener = tracer;
    }

    // Running

    /** Goes on for about so many milliseconds. Answers for how long there will be nothing to do; 0: there is more. */
    run(milliseconds: number): number {
        if (this.isStopped) return Infinity;
        this.background.runDue();
        const isHeld = !this.runSteps(Infinity, this.clock.now() + milliseconds);
        this.queue.tellWaiting();
        if (this.hostObjects.size > 0 && this.clock.now() >= this.lastRelease + RELEASE_INTERVAL) this.releaseObjects();
        if (this.isStopped) return Infinity;
        return this.queue.length > 0 && !isHeld ? 0 : this.background.remaining;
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
                if (queue.indexes !== queue.firstIndexes) queue.indexes = queue.firstIndexes;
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
        } finally {
            queue.indexes = NO_INDEXES;
        }
        return false;
    }

    private endStep(state: FlowState, { target, isSequence }: Line): void {
        // What has waited for other inputs stands in its own until now.
        if (!isSequence || target.readsSequence || this.currentTracer !== undefined) {
            const { sequenceInputs } = target;
            for (let i = 0; i < sequenceInputs.length; i++) this.setInput(state, sequenceInputs[i]!, undefined);
        }
        if (--state.activity === 0 && state.isCall) this.flows.endCalls(state);
    }

    /** Ends everything at once. */
    stop(): void {
        if (this.isStopped) return;
        this.isStopped = true;
        this.queue.clear();
        this.background.clear();
        this.flows.finishAll();
        for (const [object, valueType] of this.hostObjects.removeAll()) this.host.releaseObject(object, valueType);
        for (const release of this.releases) release();
        this.observer?.onStopped();
    }

    /** Closes what a component has opened outside when the run ends, unless the answer is called before. */
    own(release: () => void): () => void {
        if (this.isStopped) release();
        else this.releases.add(release);
        return () => this.releases.delete(release);
    }

    /** Everything that holds values. */
    private listPlaces(): (readonly unknown[])[] {
        const inFlows = [...this.flows.states.values()].flatMap(({ inputs, locals, callArguments }) => [inputs, locals.values, callArguments]);
        return [this.globals.values, this.queue.waitingValues, ...inFlows];
    }

    private releaseObjects(): void {
        this.lastRelease = this.clock.now();
        for (const [object, valueType] of this.hostObjects.removeFree(this.listPlaces())) this.host.releaseObject(object, valueType);
    }

    // What components use

    decode(record: RecordReader): Evaluate {
        return this.decoder.decode(record.words());
    }

    /** The same for a value that the component only sends on. */
    decodePassed(record: RecordReader): Evaluate {
        return this.decoder.decodePassed(record.words());
    }

    decodeTarget(component: FlowComponent, record: RecordReader): Target {
        return this.decoder.decodeTarget(record.words(), 0, (state, output, value) => this.send(state as FlowState, component, output, value));
    }

    decodeAssignment(component: FlowComponent, target: RecordReader, value: RecordReader): (state: FlowState) => void {
        const { length } = this.getFlow(component.flowIndex)!.data.assignableProperties;
        return this.decoder.decodeAssignment(target.words(), value.words(), (state, output, sent) => this.send(state as FlowState, component, output, sent), length);
    }

    /** The expression of a property. Components without the property have no value there. */
    decodeProperty(component: FlowComponent, property: number): Evaluate {
        const record = component.data.properties[property];
        return record ? this.decode(record) : () => undefined;
    }

    /** The same for a value that becomes a property of the flow which the component starts. */
    decodeParameter(component: FlowComponent, property: number): Evaluate {
        const record = component.data.properties[property];
        return record ? this.decoder.decodeParameter(record.words(), this.declared.getPropertyType(component, property) ?? 'any') : () => undefined;
    }

    /** Brings a value into the form that an output declares; nothing where all stays as it is. */
    getOutputConverter(component: FlowComponent, output: number): Converter | undefined {
        return this.types.values.getParameterConverter(this.declared.getOutputType(component, output) ?? 'any');
    }

    /** Lets a widget change what its property shows, in an item of the lists around it. A value that is computed stays as it is. */
    changePlace(state: FlowState, component: FlowComponent, property: number, indexes: readonly number[], change: (place: Place) => void): void {
        const record = component.data.properties[property];
        this.guard(state, component, () =>
            this.context.withIndexes(indexes, () => {
                const place = record && this.decoder.decodePlace(record.words())?.(state);
                if (place) change(place);
            })
        );
    }

    /** What a user has entered, in the type of the place that the property names; nothing for what can't be of that type. */
    convertEntry(component: FlowComponent, property: number, value: unknown): unknown {
        try {
            const valueType = this.declared.getPlaceType(component, property) ?? 'any';
            return this.types.values.convert(this.hostObjects.take(value, valueType), valueType);
        } catch {
            return undefined;
        }
    }

    /** How many lists and grids lie around a widget, also outside of the user widget that it belongs to. */
    countLists({ parent, caller }: FlowState, component: FlowComponent): number {
        return this.declared.getListCount(component) + (parent && caller ? this.countLists(parent, caller) : 0);
    }

    setComponentState(state: FlowState, component: FlowComponent, kept: unknown): void {
        const old = state.componentStates.get(component);
        if (old === kept) return;
        if (kept === undefined) state.componentStates.delete(component);
        else state.componentStates.set(component, kept);
        if (old !== undefined) this.host.releaseComponentState(old);
        this.observer?.onComponentStateChanged(state, component);
    }

    moveTimeline(state: FlowState, position: number): void {
        state.timelinePosition = position;
        this.observer?.onTimelineMoved(state);
    }

    /** A message that takes time to make is a function: it is called only when somebody takes the log. */
    log(type: LogType, state: FlowState, component: FlowComponent, message: string | (() => string)): void {
        this.observer?.onLog(type, state, component, typeof message === 'string' ? () => message : message);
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

    /** Gives an error to whoever takes it. One that nobody takes ends the run. */
    fail(state: FlowState, component: FlowComponent, error: unknown): void {
        let message = messageOf(error);
        const isFatal = error instanceof FatalFlowError;
        try {
            if (!isFatal && handOverError(this, state, component, message)) return;
        } catch (another) {
            message = messageOf(another);
        }
        this.observer?.onFlowError(state, component, message);
        if (isFatal || !this.onFailure?.()) this.stop();
    }
}
