/*
 * Hosts one engine module and plays the application's part for it. The constructor creates the
 * module, adds to it what the engine asks of a host, starts the image and sets the globals; run
 * then repeats the main loop until stop. Values go in as records that are lent for one call and
 * come back through getValue. Objects of the application stay here under their type and id, and
 * requests of the engine find them again by these. What the engine reports is collected in public
 * lists for tests to inspect.
 */
import { sendToInstrument } from '../../../actions/common/instruments/instrument-value.ts';
import { bytesToCharacters, charactersToBytes } from '../../../base/common/bytes.ts';
import { messageOf } from '../../../base/common/error-message.ts';
import type { ObjectVariableType } from '../../../flow/common/types/object-variable-types.ts';
import { getObjectVariableTypeFromType } from '../../../flow/common/types/project-value-types.ts';
import { getClassFromType } from '../../../pages/common/components/component-class.ts';
import { type ExecuteComponent, getExecution } from '../../../pages/common/running/component-execution.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';
import { MessageReader, MessagesToDebugger } from '../../../engine/common/debugger/protocol.ts';
import type { BuiltProject } from '../../../engine/common/host/create-engine.ts';
import { LogType } from '../../../engine/common/run/engine-observer.ts';
import { freeComponentExecutionState, releaseRuntimeDashboardStates } from '../component-execution-states.ts';
import { DashboardComponentContext, type WasmFlowRuntime } from '../dashboard-component-context.ts';
import { createFlowModule, type EngineCallbacks } from '../flow-module.ts';
import { clearJSObjects, initJSObjectsMap } from '../host-objects.ts';
import { createWasmValue } from '../make-value.ts';
import { getArrayValue, getValue } from '../read-value.ts';

/**
 * Gives each host a module id of its own, by which the objects, execution states and cleanup of
 * one instance are told from those of others.
 */
let lastInstance = 0;
const ALL = 0xffffffff;

/** Runs a built project as an application does that knows nothing of its engine but the module: no object of the engine is touched here. */
export class ModuleHost {
    readonly module: WasmFlowRuntime;
    /** Messages of the debugger by their names. */
    readonly messages: string[] = [];
    readonly logs: string[] = [];
    readonly scpi: string[] = [];
    /** What the engine has asked the application. */
    readonly requests: object[] = [];
    /**
     * Set by stop and checked after each turn of the main loop, so that a stop during that turn
     * doesn't start another timer.
     */
    isStopped = false;
    private readonly reader = new MessageReader();
    /**
     * Keyed by value type and id, parted by a space: an object with id 7 is found under
     * "object:Instrument 7".
     */
    private readonly objects = new Map<string, any>();
    /**
     * A widget's handle is its position plus 1, so the first one gets 1. Entries must not be
     * removed or moved, or handles given out earlier would point to others.
     */
    private readonly widgets: { flowStateIndex: number; componentIndex: number }[] = [];
    private timer: ReturnType<typeof setTimeout> | undefined;

    constructor(
        private readonly built: BuiltProject & { store: ProjectStore },
        private readonly executions: Record<string, ExecuteComponent> = {},
        globals: Record<string, unknown> = {}
    ) {
        const { widgets } = this;
        const isWidget = (flowStateIndex: number, componentIndex: number) => (widget: (typeof widgets)[number]) =>
            widget.flowStateIndex === flowStateIndex && widget.componentIndex === componentIndex;
        // Extends the module itself rather than a copy, so the functions of the engine and the
        // fields of the host are reached through one object.
        this.module = Object.assign(
            createFlowModule(message => this.answer(message), this.callbacks),
            {
                wasmModuleId: ++lastInstance,
                assetsMap: built.map,
                projectStore: built.store,
                getObjectVariableType: (valueType: string) => this.getObjectType(valueType),
                findObject: ({ valueType, fieldIndexes }: { valueType: string; fieldIndexes: Record<string, number> }, fields: readonly unknown[]) =>
                    this.objects.get(`${valueType} ${fields[fieldIndexes['id']!]}`),
                hasWidgetHandle: (...place: [number, number]) => widgets.some(isWidget(...place)),
                // push answers the new length, which serves as the handle. It adds an entry on
                // each call, without looking for an existing one.
                getWidgetHandle: (flowStateIndex: number, componentIndex: number) => widgets.push({ flowStateIndex, componentIndex }),
                getWidgetHandleInfo: (handle: number) => widgets[handle - 1],
                releases: new Set<() => void>()
            }
        );
        // Has to come before start, because globals that are objects get their ids under this
        // module id while they are written to memory.
        initJSObjectsMap(built.map, lastInstance);
        this.start(globals);
    }

    /**
     * The order matters: the image must be running before globals can be set, and the globals must
     * be set before the debugger's message lets the flow go on.
     */
    private start(globals: Record<string, unknown>): void {
        const { module, built } = this;
        this.lendBytes(built.image, (image, size) => module._init(module.wasmModuleId, ALL, image, size, 480, 272, 0, 0, 0));
        for (const [name, value] of Object.entries(globals)) this.setGlobal(name, value);
        // Goes on.
        this.tellDebugger('0\n');
    }

    /** Lets the engine work for as long as the test runs. */
    run(): this {
        this.module._mainLoop();
        // A timer instead of a loop gives promises and other timers their turn between two steps
        // of the engine, for instance the answers of instruments.
        if (!this.isStopped) this.timer = setTimeout(() => this.run(), 0);
        return this;
    }

    stop(): void {
        const { module } = this;
        this.isStopped = true;
        clearTimeout(this.timer);
        module._stopScript();
        module._flowCleanup();
        // A release may take itself out of the set while this loop runs; a Set allows that.
        for (const release of module.releases) release();
        releaseRuntimeDashboardStates(module.wasmModuleId);
        clearJSObjects(module.wasmModuleId);
    }

    // Values

    lend(value: unknown, valueType: string, use: (address: number) => void): void {
        // A type that the map doesn't list gives NaN here. No type is found under it, so a plain
        // object is then passed as JSON instead of as a structure.
        const address = createWasmValue(this.module, value, Number(this.built.map.typeIndexes[valueType]));
        use(address);
        // The record is gone once the callback returns, so the callback must not keep its address.
        this.module._valueFree(address);
    }

    setGlobal(name: string, value: unknown): void {
        const { index, type } = this.findGlobal(name);
        this.lend(value, type, address => this.module._setGlobalVariable(index, address));
    }

    getGlobal(name: string): unknown {
        // The record is merely lent by the engine and therefore isn't freed here.
        return getValue(this.module, this.module._getGlobalVariable(this.findGlobal(name).index)).value;
    }

    private findGlobal(name: string) {
        return this.built.map.globalVariables.find(variable => variable.name === name)!;
    }

    tellDebugger(text: string): void {
        this.lendBytes(charactersToBytes(text), (address, length) => this.module._onMessageFromDebugger(address, length));
    }

    /**
     * Frees the block as soon as the callback returns, so the receiver has to copy the bytes
     * during the call.
     */
    private lendBytes(bytes: Uint8Array, use: (address: number, length: number) => void): void {
        const address = this.copy(bytes);
        use(address, bytes.length);
        this.module._free(address);
    }

    /**
     * The block belongs to the caller, who frees it or passes it on to the engine.
     */
    private copy(bytes: Uint8Array): number {
        const address = this.module._malloc(bytes.length);
        this.module.HEAPU8.set(bytes, address);
        return address;
    }

    // What the engine asks for

    private readonly callbacks: EngineCallbacks = {
        executeDashboardComponent: (_id, componentType, flowStateIndex, componentIndex) => {
            const name = this.built.map.dashboardComponentTypeToNameMap[componentType]!;
            // An execution given to the constructor takes precedence over the one that belongs to
            // the component's class.
            const execute = this.executions[name] ?? getExecution(getClassFromType(this.built.store, name));
            const context = new DashboardComponentContext(this.module, flowStateIndex, componentIndex);
            if (execute) execute(context);
            else context.throwError(`Unknown component ${name}`);
        },
        freeComponentExecutionState,
        executeScpi: (_id, instrument, command, isQuery, timeout, delay) => {
            // Gives the instrument's plain fields, of which the id leads to the object of the
            // application. A value of another type gives no object.
            const { value, valueType } = getArrayValue(this.module, instrument, ['object:Instrument']);
            const object = this.objects.get(`${valueType} ${(value as { id?: unknown } | undefined)?.id}`);
            // Keeps a release until its owner calls the returned function; stop runs those still
            // in the set.
            const own = (release: () => void) => {
                this.module.releases.add(release);
                return () => this.module.releases.delete(release);
            };
            sendToInstrument(this.built.store, object, bytesToCharacters(command), { isQuery, timeout, delay, own }).then(
                answer => {
                    const bytes = answer instanceof Uint8Array ? answer : charactersToBytes(String(answer));
                    // The 0 says that there was no error, and the last argument tells bytes from
                    // text. The copied block isn't freed here because the engine takes it over.
                    this.module._onScpiResult(0, this.copy(bytes), bytes.length, answer instanceof Uint8Array ? 1 : 0);
                },
                error => this.module._onScpiResult(this.module.stringToNewUTF8(messageOf(error)), 0, 0, 0)
            );
        },
        startToDebuggerMessage: () => {},
        writeDebuggerBuffer: (_id, bytes) => {
            for (const [code, ...fields] of this.reader.read(bytesToCharacters(bytes))) {
                // Turns a code into its short name and appends the fields: MESSAGE_TO_DEBUGGER_LOG
                // becomes a line that begins with "LOG".
                this.messages.push([MessagesToDebugger[Number(code)]!.replace('MESSAGE_TO_DEBUGGER_', ''), ...fields].join(' '));
                // The last field of a log message is its text as a JSON string; the first one
                // decides which list gets it.
                if (Number(code) === MessagesToDebugger.MESSAGE_TO_DEBUGGER_LOG) (Number(fields[0]) === LogType.SCPI ? this.scpi : this.logs).push(JSON.parse(fields.at(-1)!));
            }
        },
        finishToDebuggerMessage: () => {}
    };

    /**
     * Records each request, then answers synchronously. Requests of a kind not handled here get
     * undefined.
     */
    private answer(message: any): unknown {
        this.requests.push(message);
        if (message.getObjectVariableMemberValue) {
            const { arrayValuePtr, memberIndex } = message.getObjectVariableMemberValue;
            // The record in memory serves to learn the type and id; the member is then read from
            // the application's own object, so it has its present value.
            const { value, valueType } = getValue(this.module, arrayValuePtr);
            const object = this.objects.get(`${valueType} ${(value as { id: unknown }).id}`);
            return object && this.getObjectType(valueType)?.valueFieldDescriptions[memberIndex]?.getFieldValue(object);
        }
        if (message.freeArrayValue) {
            const { valueType, value } = message.freeArrayValue;
            this.getObjectType(valueType)?.destroyValue(this.objects.get(`${valueType} ${value.id}`));
        }
        return undefined;
    }

    /** An object is known from the moment on when the engine hears of its id. */
    private getObjectType(valueType: string): ObjectVariableType | undefined {
        const type = getObjectVariableTypeFromType(this.built.store, valueType);
        // Answers the id unchanged, so that describing an object gives the same fields as without
        // this step.
        const remember = (object: unknown, id: unknown) => {
            this.objects.set(`${valueType} ${id}`, object);
            return id;
        };
        // Wraps the id field in a copy and leaves the store's type as it was. When lend describes
        // an object, createJsArrayValue reads this field and the object is thereby remembered
        // before the engine gets the record.
        const withMemory = type?.valueFieldDescriptions.map(field =>
            field.name === 'id' ? { ...field, getFieldValue: (object: unknown) => remember(object, field.getFieldValue(object)) } : field
        );
        return type && { ...type, valueFieldDescriptions: withMemory! };
    }
}
