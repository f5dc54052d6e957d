import { charactersToBytes } from '../../base/common/bytes.ts';
import { makeBuiltInConstants } from '../../flow/common/expression/built-in-constants.ts';
import { getHostSystem } from '../../flow/common/expression/host-system.ts';
import { EngineDebugger } from '../../engine/common/debugger/debugger.ts';
import { Reporter } from '../../engine/common/debugger/reporter.ts';
import { createEngine } from '../../engine/common/host/create-engine.ts';
import { LogType } from '../../engine/common/run/engine-observer.ts';
import type { EngineHost } from '../../engine/common/run/engine-host.ts';
import type { Engine } from '../../engine/common/run/engine.ts';
import type { FlowComponent } from '../../engine/common/run/flow-component.ts';
import type { FlowState } from '../../engine/common/run/flow-state.ts';
import { whyUnsendable } from '../../instrument/common/scpi/command-line.ts';
import { DescribedObject, EngineValues } from './engine-values.ts';
import type { EngineCallbacks, FlowModule } from './flow-module.ts';
import { getObjectIds } from './host-objects.ts';
import { ScpiRequests } from './scpi-requests.ts';

/** How long the engine works at a time, and how often at most the debugger hears of it, in milliseconds. */
const SLICE = 5;
const FRAME = 16;

/** A component that the host runs at this moment. */
interface Execution {
    readonly state: FlowState;
    readonly component: FlowComponent;
    /** What it has read, and may work with until its end. */
    readonly seen: Set<unknown>;
    error?: unknown;
}

/** An engine whose host lives on the other side of the memory. */
export class HostedEngine {
    readonly engine: Engine;
    readonly values: EngineValues;
    readonly reporter: Reporter;
    readonly control: EngineDebugger;
    readonly scpi: ScpiRequests;
    isRTL = false;
    private readonly unfinished: Execution[] = [];
    /** Errors of the properties that views look at. */
    private readonly told = new Map<string, string>();
    private executing: Execution | undefined;
    private isWorking = false;
    private lastReport = -Infinity;

    constructor(
        readonly module: FlowModule,
        image: Uint8Array<ArrayBuffer>,
        private readonly callbacks: EngineCallbacks
    ) {
        const ids = getObjectIds(module.wasmModuleId);
        this.engine = createEngine({ image, map: module.assetsMap }, this.makeHost());
        this.values = new EngineValues(module, this.engine);
        this.reporter = new Reporter(this.engine, ids);
        this.control = new EngineDebugger(this.engine, this.reporter);
        this.scpi = new ScpiRequests((instrument, line, { isQuery, timeout = -1, delay = -1 }) => {
            const problem = whyUnsendable(line);
            if (problem) throw new Error(problem);
            callbacks.executeScpi(this.id, this.values.lendElements(instrument), charactersToBytes(line), isQuery, timeout, delay);
        });
    }

    get id(): number {
        return this.module.wasmModuleId;
    }

    private makeHost(): EngineHost {
        const { module, callbacks } = this;
        const post = (message: object) => module.postWorkerToRendererMessage(message);
        const constants = makeBuiltInConstants({ ...getHostSystem(), projectFolder: '', projectFile: '' }, { isLVGL: false });
        return {
            executeComponent: (state, component, className) => {
                // The host finds the class by this.
                if (className) module.assetsMap.dashboardComponentTypeToNameMap[component.data.type] ??= className;
                this.execute(state, component);
            },
            getObjectField: (object, _valueType, field) => {
                if (!(object instanceof DescribedObject)) return undefined;
                const memberIndex = typeof field === 'number' ? field : object.type.fieldIndexes[field]!;
                const arrayValuePtr = this.values.give(object);
                const value = post({ getObjectVariableMemberValue: { arrayValuePtr, memberIndex } });
                module._valueFree(arrayValuePtr);
                // A host that doesn't answer has told the fields before.
                return value ?? object.fields[memberIndex];
            },
            getSystemConstant: name => constants[name]?.value,
            setDirection: isRTL => void (this.isRTL = isRTL),
            setColorTheme: themeName => void post({ setDashboardColorTheme: { themeName } }),
            sendToInstrument: (instrument, line, options) => this.scpi.ask(instrument, line, options),
            releaseComponentState: state => callbacks.freeComponentExecutionState(this.id, getObjectIds(this.id).getId(state as object)),
            releaseObject: (object, valueType) => {
                if (!(object instanceof DescribedObject)) return;
                // The host reads the variables after the end, and ends what is in them.
                if (this.engine.isStopped && this.engine.globals.values.includes(object)) return;
                this.values.forget(object);
                const value = Object.fromEntries(object.type.fields.map(({ name }, index) => [name, object.fields[index]]));
                post({ freeArrayValue: { valueType, value } });
            }
        };
    }

    // Time

    goOn(): void {
        // Components ask for it when they have finished. One that does so while the engine works has nothing to wait for.
        if (this.isWorking) return;
        this.isWorking = true;
        const { engine } = this;
        try {
            this.values.takeBack();
            if (!engine.isStopped && !engine.pages.shown && engine.getFlow(0)) engine.pages.show(0);
            const wait = engine.run(SLICE);
            if (wait > 0 || engine.clock.now() >= this.lastReport + FRAME) this.report();
        } finally {
            this.isWorking = false;
        }
    }

    stop(): void {
        this.engine.stop();
        this.report();
    }

    private report(): void {
        this.lastReport = this.engine.clock.now();
        const text = this.reporter.flush();
        if (!text) return;
        this.callbacks.startToDebuggerMessage(this.id);
        this.callbacks.writeDebuggerBuffer(this.id, charactersToBytes(text));
        this.callbacks.finishToDebuggerMessage(this.id);
    }

    // Components that the host runs

    /** One execution fails once, however often its component says so. */
    private execute(state: FlowState, component: FlowComponent): void {
        const outer = this.executing;
        const execution: Execution = { state, component, seen: new Set() };
        this.executing = execution;
        try {
            this.callbacks.executeDashboardComponent(this.id, component.data.type, state.index, component.index);
        } finally {
            this.executing = outer;
        }
        if (execution.error !== undefined) throw execution.error;
    }

    /** Does something for a component of a flow that runs; otherwise nothing, and the answer is 0. What goes wrong is the component's error. */
    serve(flowStateIndex: number, componentIndex: number, work: (state: FlowState, component: FlowComponent) => number | void): number {
        const state = this.engine.flows.states.get(flowStateIndex);
        const component = state && this.engine.getFlow(state.flowIndex)!.components[componentIndex];
        if (!component) return 0;
        try {
            return work(state, component) ?? 0;
        } catch (error) {
            this.fail(state, component, error);
            return 0;
        }
    }

    fail(state: FlowState, component: FlowComponent, error: unknown): void {
        const { executing } = this;
        if (executing?.state === state && executing.component === component) executing.error ??= error;
        else this.engine.fail(state, component, error);
    }

    /** Notes what a component gets to see, and answers it. */
    show(value: unknown): unknown {
        this.executing?.seen.add(value);
        return value;
    }

    startAsync(state: FlowState, component: FlowComponent): void {
        const execution = { state, component, seen: this.executing?.seen ?? new Set() };
        this.unfinished.push(execution);
        this.engine.hostObjects.use(execution, execution.seen);
        this.engine.background.start(state, component);
    }

    /** The flow may be over by now. */
    endAsync(flowStateIndex: number, componentIndex: number): void {
        const index = this.unfinished.findIndex(({ state, component }) => state.index === flowStateIndex && component.index === componentIndex);
        if (index < 0) return;
        const [execution] = this.unfinished.splice(index, 1) as [Execution];
        this.engine.hostObjects.endUse(execution);
        this.engine.background.end(execution.state, execution.component);
    }

    /** The value of a widget's property has an error: told once, for as long as it stays the same. */
    tellOnce(state: FlowState, component: FlowComponent, property: number, error: string | undefined): void {
        const key = `${state.index}/${component.index}/${property}`;
        if (error !== undefined && this.told.get(key) !== error) this.engine.log(LogType.ERROR, state, component, error);
        if (error === undefined) this.told.delete(key);
        else this.told.set(key, error);
    }
}
