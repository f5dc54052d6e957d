/*
 * Carries out what a component asks for by passing it on to the engine, together with the flow
 * state and the component it belongs to. Names are resolved in the base class, which then calls
 * the methods here with numbers. Evaluating and sending take place under the list indexes that
 * were in force when the host was made, and sending stops once the flow state is finished. A
 * component that goes on working later does so through a second host from startAsyncExecution,
 * which endAsyncExecution closes.
 */
import type { AssetMap, ComponentEntry } from '../../../build/common/assets/asset-map.ts';
import { isObjectType } from '../../../flow/common/types/value-type-names.ts';
import type { ComponentExecution, HostState } from '../../../pages/common/running/component-execution.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';
import { callAction } from '../components/call-action.ts';
import type { RecordReader } from '../image/record-reader.ts';
import { LogType } from '../run/engine-observer.ts';
import type { Engine } from '../run/engine.ts';
import type { FlowComponent } from '../run/flow-component.ts';
import type { FlowState } from '../run/flow-state.ts';
import { setElement } from '../values/containers.ts';
import { readInput } from '../values/indirect-values.ts';
import { decodeOnce } from './decode-once.ts';
import type { ExpectedTypes } from './expected-types.ts';
import { NamedExecution, type ObjectType } from './named-execution.ts';
import { passOnEvent } from './pass-on-event.ts';
import { findWidget, newWidgetHandle } from './widget-handles.ts';

/** What a component that the host runs can do in its flow. */
export class ComponentHost extends NamedExecution implements ComponentExecution {
    protected readonly entry: ComponentEntry;
    /**
     * True only between startAsyncExecution and endAsyncExecution, and only on the host that the
     * former returns.
     */
    private isAsync = false;
    /** What the component has read: it may work with it until its end. */
    private readonly seen = new Set<unknown>();
    /** Of the list and grid items in which it has begun: what follows knows them too. */
    private readonly indexes: readonly number[];

    constructor(
        private readonly engine: Engine,
        protected readonly map: AssetMap,
        private readonly state: FlowState,
        private readonly component: FlowComponent
    ) {
        super();
        this.entry = map.flows[component.flowIndex]!.components[component.index]!;
        // Taken over at construction, so a host has to be made while the indexes of its item are
        // in force.
        this.indexes = engine.context.indexes;
    }

    get projectStore(): ProjectStore {
        return this.engine.host.projectStore!;
    }

    get flowStateIndex(): number {
        return this.state.index;
    }

    getFlowIndex(): number {
        return this.component.flowIndex;
    }

    getComponentIndex(): number {
        return this.component.index;
    }

    getComponentExecutionState<T extends HostState>(): T | undefined {
        return this.state.componentStates.get(this.component) as T | undefined;
    }

    /**
     * A state that arrives after the end of the flow is not stored but destroyed at once, so that
     * what it holds is let go.
     */
    setComponentExecutionState(state: HostState | undefined): void {
        if (!this.state.isFinished) this.engine.setComponentState(this.state, this.component, state);
        else state?.onDestroy?.();
    }

    // What the component's class has written

    getUint8Param(offset: number): number {
        return this.component.data.specific.uint8(offset);
    }

    getUint32Param(offset: number): number {
        return this.component.data.specific.uint32(offset);
    }

    getStringParam(offset: number): string {
        return this.component.data.specific.textAt(offset);
    }

    getExpressionListParam(offset: number): unknown[] {
        return this.component.data.specific.list(offset).map(record => this.evaluate(record));
    }

    getListParamSize(offset: number): number {
        // The size stands at the offset of the list itself, so it is read without going through
        // the elements.
        return this.component.data.specific.uint32(offset);
    }

    evalListParamElementExpression(
        listOffset: number,
        elementIndex: number,
        expressionOffset: number,
        errorMessage: string,
        expectedTypes?: ExpectedTypes
    ): unknown {
        // An element index beyond the list and an element without this expression both give
        // undefined instead of an error.
        const expression = this.component.data.specific.list(listOffset)[elementIndex]?.reference(expressionOffset);
        if (!expression) return undefined;
        try {
            return this.expect(this.evaluate(expression), expectedTypes);
        } catch (error) {
            // The message of the caller goes in front, so that the text tells which parameter
            // failed as well as why.
            throw new Error(`${errorMessage}: ${(error as Error).message}`);
        }
    }

    private evaluate(record: RecordReader): unknown {
        // Decoding is remembered for each component and record, so a repeated evaluation only runs
        // the function on the current state.
        return this.within(() => decodeOnce(this.engine, this.component, record)(this.state));
    }

    private within<T>(work: () => T): T {
        // By the time an asynchronous component calls back, the engine may be working on another
        // item, so the indexes in force at that moment can't be relied on.
        return this.engine.context.withIndexes(this.indexes, work);
    }

    // Inputs, properties and outputs by their numbers

    protected readInput(input: number): unknown {
        return readInput(this.state.inputs, input);
    }

    protected clearInput(input: number): void {
        this.engine.setInput(this.state, input, undefined);
    }

    protected readProperty(property: number): unknown {
        return this.evaluate(this.component.data.properties[property]!);
    }

    /**
     * Changes one field in the record that the property points to instead of assigning a whole new
     * record. The value is converted to the declared type of the field.
     */
    protected writeField(property: number, { fields }: ObjectType, field: number, value: unknown): void {
        const { name, valueType } = fields[field]!;
        setElement(this.decodeTarget(property).locate(this.state).own(), name, this.engine.types.values.convert(value, valueType));
    }

    protected writeProperty(property: number, value: unknown, iterators: readonly number[] = []): void {
        const type = this.map.types[this.entry.properties[property]!.valueTypeIndex];
        const taken = type ? this.engine.hostObjects.take(value, type.valueType) : value;
        // The target is located with the iterators of the caller, not with the component's own
        // indexes. Without iterators the list is empty.
        this.engine.context.withIndexes(iterators, () => this.decodeTarget(property).assign(this.state, taken));
    }

    private decodeTarget(property: number) {
        return this.engine.decodeTarget(this.component, this.component.data.properties[property]!);
    }

    /**
     * The base class has checked that the output has a type before it calls this, so the type is
     * taken for granted here.
     */
    protected send(output: number, value: unknown): void {
        const { valueType } = this.map.types[this.entry.outputs[output]!.valueTypeIndex]!;
        if (this.state.isFinished) return this.refuse(value, valueType);
        // The value is taken over inside the guarded function, so that a failure in doing so is
        // handled like a failure in sending.
        const send = () => this.engine.send(this.state, this.component, output, this.engine.hostObjects.take(value, valueType));
        this.within(() => this.engine.guard(this.state, this.component, send));
        this.engine.onWork?.();
    }

    /**
     * Treats a part of a value as send treats a whole one, by the type of the output. If that type
     * is unknown, the part comes back unchanged.
     */
    preparePart(outputName: string, part: unknown): unknown {
        const type = this.getOutputType(outputName);
        return type ? this.engine.hostObjects.take(part, type.valueType) : part;
    }

    /** A connection that is made when its flow is over already has nobody who could ever close it. */
    private refuse(value: unknown, valueType: string): void {
        // Only a real object of an object type has something to release. Plain values and null are
        // simply dropped.
        if (isObjectType(valueType) && typeof value === 'object' && value !== null) this.engine.host.releaseObject(value, valueType);
    }

    async passOn(outputName: string, value: unknown): Promise<void> {
        this.propagateValue(outputName, value);
        // Lets the flow work on the value before the component goes on, so that values sent in a
        // loop don't pile up. Once the engine is stopped there is no waiting.
        if (!this.engine.isStopped) await this.engine.queue.waitForSteps();
    }

    propagateValueThroughSeqout(): void {
        if (!this.state.isFinished) this.within(() => this.engine.sendSequence(this.state, this.component));
        this.engine.onWork?.();
    }

    // Time

    startAsyncExecution(): ComponentExecution {
        // The constructor reads the indexes from the engine, so it has to run within those of this
        // host for the new one to get the same.
        const later = this.within(() => new ComponentHost(this.engine, this.map, this.state, this.component));
        later.isAsync = true;
        // The new host gets its own copy of what was seen so far. That set itself is handed to the
        // engine's host objects, and expect adds to it what the new host reads later.
        for (const value of this.seen) later.seen.add(value);
        this.engine.hostObjects.use(later, later.seen);
        this.engine.background.start(this.state, this.component);
        return later;
    }

    endAsyncExecution(): void {
        // A second call, or a call on a host that was never asynchronous, does nothing, so use and
        // background work are not ended twice.
        if (!this.isAsync) return;
        this.isAsync = false;
        // The use of objects ends even if the flow is already over, whereas the background work is
        // only reported as ended while the flow still runs.
        this.engine.hostObjects.endUse(this);
        if (!this.state.isFinished) this.engine.background.end(this.state, this.component);
    }

    own(release: () => void): () => void {
        return this.engine.own(release);
    }

    executeCallAction(flowIndex: number): void {
        if (!this.state.isFinished) this.within(() => callAction(this.engine, this.state, this.component, flowIndex));
        this.engine.onWork?.();
    }

    async callHandler(flowIndex: number, value: unknown, valueType: string): Promise<void> {
        if (this.state.isFinished) return;
        // The indexes travel with the event here, whereas executeCallAction puts them in force
        // around the call.
        passOnEvent(this.engine, this.state, this.component, { actionFlow: flowIndex }, { value, valueType, indexes: this.indexes });
        this.engine.onWork?.();
        if (!this.engine.isStopped) await this.engine.queue.waitForSteps();
    }

    newWidgetHandle(): number | undefined {
        return newWidgetHandle(this.engine, this.state, this.component);
    }

    getWidgetHandleInfo(handle: number): { flowStateIndex: number; componentIndex: number } | undefined {
        const widget = findWidget(this.engine, handle);
        return widget && { flowStateIndex: widget.state.index, componentIndex: widget.component.index };
    }

    /**
     * The state is looked up in the flow state of the widget, which can be another one than that
     * of this host. An unknown handle gives undefined.
     */
    getWidgetState<T extends HostState>(handle: number): T | undefined {
        const widget = findWidget(this.engine, handle);
        return widget?.state.componentStates.get(widget.component) as T | undefined;
    }

    /**
     * Unlike sending and failing, logging still works when the flow is over.
     */
    logInfo(text: string): void {
        this.engine.log(LogType.INFO, this.state, this.component, text);
    }

    throwError(text: string): void {
        if (!this.state.isFinished) this.within(() => this.engine.fail(this.state, this.component, text));
        this.engine.onWork?.();
    }

    protected override expect(value: unknown, expectedTypes?: ExpectedTypes): unknown {
        // Objects are noted before their type is checked, so one that is then turned away counts
        // as seen too. Plain values need no such record.
        if (typeof value === 'object' && value !== null) this.seen.add(value);
        return super.expect(value, expectedTypes);
    }
}
