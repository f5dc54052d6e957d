/*
 * Lets a component written for the host act in its flow through the engine's functions, holding no
 * more than the runtime and two numbers. Named access comes from the base class, which calls the
 * protected methods here with the numbers of inputs, properties and outputs. Outgoing values are
 * written to memory, used and freed by lend; incoming ones are read by takeOver, which frees them,
 * or by read when they are only lent. Component states stay in the host's registry, and the engine
 * knows just their handles. Methods that bring in values from outside an execution also run the
 * engine's main loop.
 */
import type { AssetMap, ComponentEntry } from '../../build/common/assets/asset-map.ts';
import { isObjectType } from '../../flow/common/types/value-type-names.ts';
import type { FieldsType } from '../../flow/common/types/flow-value-types.ts';
import type { ComponentExecution, HostState } from '../../pages/common/running/component-execution.ts';
import type { ProjectStore } from '../../project/common/store/project-store.ts';
import { type ExpectedTypes, keepExpected } from '../../engine/common/host/expected-types.ts';
import { NamedExecution, type ObjectType } from '../../engine/common/host/named-execution.ts';
import { getDashboardState, registerDashboardState } from './component-execution-states.ts';
import type { FlowModule } from './flow-module.ts';
import { createWasmValue, withText, type WritableEngine } from './make-value.ts';
import { ELEMENTS, RECORD_SIZE } from './value-functions.ts';
import { getValue, makePlain } from './read-value.ts';

/** An engine with what its host knows of the project that runs. */
export interface WasmFlowRuntime extends FlowModule, Pick<WritableEngine, 'getObjectVariableType'> {
    readonly projectStore: ProjectStore;
    /** The object of the application that has these fields. */
    findObject(type: FieldsType, fields: readonly unknown[]): unknown;
    hasWidgetHandle(flowStateIndex: number, componentIndex: number): boolean;
    getWidgetHandle(flowStateIndex: number, componentIndex: number): number;
    /**
     * The way back from a handle to the widget's flow state and component, which getWidgetState
     * relies on.
     */
    getWidgetHandleInfo(handle: number): { flowStateIndex: number; componentIndex: number } | undefined;
    /** Called when the run ends. */
    readonly releases: Set<() => void>;
}

/** What a component that the host runs can do in its flow, by nothing but the functions of the engine. */
export class DashboardComponentContext extends NamedExecution implements ComponentExecution {
    constructor(
        readonly WasmFlowRuntime: WasmFlowRuntime,
        readonly flowStateIndex: number,
        readonly componentIndex: number
    ) {
        super();
    }

    get projectStore(): ProjectStore {
        return this.WasmFlowRuntime.projectStore;
    }

    getFlowIndex(): number {
        return this.WasmFlowRuntime._getFlowIndex(this.flowStateIndex);
    }

    getComponentIndex(): number {
        return this.componentIndex;
    }

    getComponentExecutionState<T extends HostState>(): T | undefined {
        return this.findState(this.flowStateIndex, this.componentIndex);
    }

    private findState<T extends HostState>(flowStateIndex: number, componentIndex: number): T | undefined {
        const { WasmFlowRuntime } = this;
        // The engine is asked for the handle first, then the registry for the state under it.
        // Handles are told apart by engine instance, so the module's id is part of the search.
        const handle = WasmFlowRuntime._getComponentExecutionState(flowStateIndex, componentIndex);
        return getDashboardState(WasmFlowRuntime.wasmModuleId, handle) as T | undefined;
    }

    setComponentExecutionState(state: HostState | undefined): void {
        const { WasmFlowRuntime, flowStateIndex, componentIndex } = this;
        // No state means that the component gives up its handle, so a later search finds nothing
        // for it.
        if (!state) return void WasmFlowRuntime._deallocateDashboardComponentExecutionState(flowStateIndex, componentIndex);
        const handle = WasmFlowRuntime._allocateDashboardComponentExecutionState(flowStateIndex, componentIndex);
        // A missing handle means that the engine didn't accept the component, as when its flow is
        // over. Nothing would hold the state then, so it is destroyed at once and what it has
        // opened is released.
        if (handle) registerDashboardState(WasmFlowRuntime.wasmModuleId, handle, state);
        else state.onDestroy?.();
    }

    // What the component's class has written

    getUint8Param(offset: number): number {
        return this.WasmFlowRuntime._getUint8Param(this.flowStateIndex, this.componentIndex, offset);
    }

    getUint32Param(offset: number): number {
        return this.WasmFlowRuntime._getUint32Param(this.flowStateIndex, this.componentIndex, offset);
    }

    getStringParam(offset: number): string {
        // The text is only lent by the engine, so it is made into a string right away and its
        // address isn't kept.
        return this.WasmFlowRuntime.UTF8ToString(this.WasmFlowRuntime._getStringParam(this.flowStateIndex, this.componentIndex, offset));
    }

    getExpressionListParam(offset: number): unknown[] {
        const { WasmFlowRuntime } = this;
        const list = WasmFlowRuntime._getExpressionListParam(this.flowStateIndex, this.componentIndex, offset);
        // No list came back, as for a flow that is over, and the component sees an empty one.
        if (!list) return [];
        // The count is a 32-bit word at the start, so a list at address 4096 has it in element
        // 1024 of the heap view.
        const length = WasmFlowRuntime.HEAPU32[list >> 2]!;
        // The values lie in a row after the head: the third one is at list + ELEMENTS + 2 *
        // RECORD_SIZE. They have to be read before the list is handed back below.
        const values = Array.from({ length }, (_, index) => this.read(list + ELEMENTS + index * RECORD_SIZE));
        WasmFlowRuntime._freeExpressionListParam(list);
        return values;
    }

    getListParamSize(offset: number): number {
        return this.WasmFlowRuntime._getListParamSize(this.flowStateIndex, this.componentIndex, offset);
    }

    evalListParamElementExpression(
        listOffset: number,
        elementIndex: number,
        expressionOffset: number,
        errorMessage: string,
        expectedTypes?: ExpectedTypes
    ): unknown {
        const { WasmFlowRuntime, flowStateIndex, componentIndex } = this;
        // The message is in memory only during the call, which is long enough, because the engine
        // reads it there if the evaluation fails.
        const value = withText(WasmFlowRuntime, errorMessage, message =>
            WasmFlowRuntime._evalListParamElementExpression(flowStateIndex, componentIndex, listOffset, elementIndex, expressionOffset, message)
        );
        return this.takeOver(value, expectedTypes);
    }

    // Inputs, properties and outputs by their numbers

    protected readInput(input: number): unknown {
        // The engine keeps this value, so it is read without being freed. Using takeOver here
        // would free what the input still holds.
        const address = this.WasmFlowRuntime._getInputValue(this.flowStateIndex, input);
        return address ? this.read(address) : undefined;
    }

    protected clearInput(input: number): void {
        this.WasmFlowRuntime._clearInputValue(this.flowStateIndex, input);
    }

    protected readProperty(property: number): unknown {
        // Passes no indexes and says that this isn't for a view, so a failing expression counts as
        // an error of the component. The value was made for this call and is freed after reading.
        return this.takeOver(this.WasmFlowRuntime._evalProperty(this.flowStateIndex, this.componentIndex, property, 0, false));
    }

    protected writeField(property: number, { fields }: ObjectType, field: number, value: unknown): void {
        const { WasmFlowRuntime, flowStateIndex, componentIndex } = this;
        // The value is written with the type of the field and not with that of the whole object.
        this.lend(value, this.getTypeIndex(fields[field]!.valueType), address =>
            WasmFlowRuntime._setPropertyField(flowStateIndex, componentIndex, property, field, address)
        );
    }

    protected writeProperty(property: number, value: unknown, iterators: readonly number[] | undefined): void {
        const { WasmFlowRuntime, flowStateIndex, componentIndex } = this;
        // Each index takes 4 bytes, so 3 iterators need 12. Address 0 tells the engine that there
        // are none.
        const indexes = iterators ? WasmFlowRuntime._malloc(iterators.length * 4) : 0;
        // The heap view is taken from the runtime after the allocation, since growing WebAssembly
        // memory replaces its views. The address is divided by 4 because the view counts in words.
        if (iterators) WasmFlowRuntime.HEAP32.set(iterators, indexes >> 2);
        this.lend(value, this.entry!.properties[property]!.valueTypeIndex, address =>
            WasmFlowRuntime._assignProperty(flowStateIndex, componentIndex, property, indexes, address)
        );
        // The engine has copied the indexes by the time the assignment returns, so the memory can
        // go.
        WasmFlowRuntime._free(indexes);
    }

    protected send(output: number, value: unknown): void {
        const { WasmFlowRuntime, flowStateIndex, componentIndex } = this;
        this.lend(value, this.entry!.outputs[output]!.valueTypeIndex, address => {
            // Address 0 means that no room was found for the value. The component then fails with
            // an error instead of sending nothing without a word.
            if (address) WasmFlowRuntime._propagateValue(flowStateIndex, componentIndex, output, address);
            else this.throwError('Out of memory');
        });
    }

    /**
     * Parts need no preparation here, because sending writes the value into the engine's memory
     * anyway.
     */
    preparePart(_outputName: string, part: unknown): unknown {
        return part;
    }

    propagateValueThroughSeqout(): void {
        this.WasmFlowRuntime._propagateValueThroughSeqout(this.flowStateIndex, this.componentIndex);
    }

    /** The engine takes the value at once, before the next can replace it. */
    async passOn(outputName: string, value: unknown): Promise<void> {
        this.propagateValue(outputName, value);
        // Runs the engine right after sending, so the components behind the output can work on
        // this value before the caller passes on another.
        this.WasmFlowRuntime._mainLoop();
    }

    // Time

    startAsyncExecution(): DashboardComponentContext {
        const { WasmFlowRuntime, flowStateIndex, componentIndex } = this;
        WasmFlowRuntime._startAsyncExecution(flowStateIndex, componentIndex);
        // The asynchronous work gets a context of its own with the same numbers. It stays usable
        // after the execution has returned, because each call finds the flow state anew.
        return new DashboardComponentContext(WasmFlowRuntime, flowStateIndex, componentIndex);
    }

    endAsyncExecution(): void {
        this.WasmFlowRuntime._endAsyncExecution(this.flowStateIndex, this.componentIndex);
    }

    /**
     * Registers something to be released when the run ends. The function that comes back only
     * takes it off the list and doesn't call it, so whoever releases early has to do both.
     */
    own(release: () => void): () => void {
        const { releases } = this.WasmFlowRuntime;
        releases.add(release);
        return () => releases.delete(release);
    }

    executeCallAction(flowIndex: number): void {
        this.WasmFlowRuntime._executeCallAction(this.flowStateIndex, this.componentIndex, flowIndex);
    }

    async callHandler(flowIndex: number, value: unknown, valueType: string): Promise<void> {
        // Component -1 makes the engine read the output number as the flow to start, with the
        // value as its argument. The type is given by name, as there is no output to take it from.
        this.lend(value, this.getTypeIndex(valueType), address => this.WasmFlowRuntime._propagateValue(this.flowStateIndex, -1, flowIndex, address));
        // The call above only starts the flow; the main loop lets it run without waiting for the
        // next turn.
        this.WasmFlowRuntime._mainLoop();
    }

    newWidgetHandle(): number | undefined {
        const { WasmFlowRuntime, flowStateIndex, componentIndex } = this;
        // Asked first, because undefined tells the caller that this widget already had a handle,
        // and so sets a first call apart from a repeated one.
        if (WasmFlowRuntime.hasWidgetHandle(flowStateIndex, componentIndex)) return undefined;
        return WasmFlowRuntime.getWidgetHandle(flowStateIndex, componentIndex);
    }

    getWidgetHandleInfo(handle: number): { flowStateIndex: number; componentIndex: number } | undefined {
        return this.WasmFlowRuntime.getWidgetHandleInfo(handle);
    }

    getWidgetState<T extends HostState>(handle: number): T | undefined {
        const widget = this.getWidgetHandleInfo(handle);
        // Reaches the state of another component: the handle leads to its two numbers, and these
        // to its state. An unknown handle gives undefined.
        return widget && this.findState(widget.flowStateIndex, widget.componentIndex);
    }

    logInfo(text: string): void {
        const { WasmFlowRuntime, flowStateIndex, componentIndex } = this;
        // The text is put into memory for the length of the call, and the engine reads it before
        // returning.
        withText(WasmFlowRuntime, text, address => WasmFlowRuntime._logInfo(flowStateIndex, componentIndex, address));
    }

    throwError(text: string): void {
        const { WasmFlowRuntime, flowStateIndex, componentIndex } = this;
        // Reports the failure to the engine and returns, so code after this call in the component
        // still runs.
        withText(WasmFlowRuntime, text, address => WasmFlowRuntime._throwError(flowStateIndex, componentIndex, address));
    }

    // From values to addresses

    protected get map(): AssetMap {
        return this.WasmFlowRuntime.assetsMap;
    }

    protected get entry(): ComponentEntry | undefined {
        // For a flow that is over the index is -1, which finds no flow, so the entry is undefined.
        return this.WasmFlowRuntime.assetsMap.flows[this.getFlowIndex()]?.components[this.componentIndex];
    }

    private getTypeIndex(valueType: string): number {
        return Number(this.WasmFlowRuntime.assetsMap.typeIndexes[valueType]);
    }

    private lend(value: unknown, typeIndex: number, use: (address: number) => void): void {
        // The type index decides how the value is laid out in memory, so it has to be that of the
        // place the value goes to.
        const address = createWasmValue(this.WasmFlowRuntime, value, typeIndex);
        // The address is good only until this returns, so the callback must not keep it or use it
        // later. The engine takes over the value within the call.
        use(address);
        this.WasmFlowRuntime._valueFree(address);
    }

    /** Reads a value that was made for the component. */
    private takeOver(address: number, expectedTypes?: ExpectedTypes): unknown {
        if (!address) return undefined;
        // Read before it is freed, since the memory may be used again afterwards.
        const value = this.read(address, expectedTypes);
        this.WasmFlowRuntime._valueFree(address);
        return value;
    }

    private read(address: number, expectedTypes?: ExpectedTypes): unknown {
        const { WasmFlowRuntime } = this;
        // Object types are matched with the application's own objects by their fields, so a
        // component gets the object itself. Other structures become plain objects.
        const { value } = getValue(WasmFlowRuntime, address, (type, fields) =>
            isObjectType(type.valueType) ? WasmFlowRuntime.findObject(type, fields) : makePlain(type, fields)
        );
        return keepExpected(value, expectedTypes);
    }
}
