import { Memory, type SharedMemory, shareMemory } from '../../base/common/memory.ts';
import type { AssetMap } from '../../build/common/assets/asset-map.ts';
import { makeComponentFunctions } from './component-functions.ts';
import type { openDisplay } from '../../engine/common/display/open-display.ts';
import { makeDisplayFunctions } from './display-functions.ts';
import { getObjectIds } from './host-objects.ts';
import { HostedEngine } from './hosted-engine.ts';
import { makeRunFunctions } from './run-functions.ts';
import { makeValueFunctions, type ValueFunctions } from './value-functions.ts';

/** What an engine calls in its host. The first argument is always the number of the engine's instance. */
export interface EngineCallbacks {
    /** Runs a component that the engine doesn't know itself. The map that came with the image has the name of its type. */
    executeDashboardComponent(wasmModuleId: number, componentType: number, flowStateIndex: number, componentIndex: number): void;
    /** Lets go of what a component has kept under the handle. */
    freeComponentExecutionState(wasmModuleId: number, handle: number): void;
    /** The instrument is the address of its fields. `_onScpiResult` takes the answer. Times below 0: the instrument's own. */
    executeScpi(wasmModuleId: number, instrument: number, command: Uint8Array, isQuery: boolean, timeout: number, delay: number): void;
    startToDebuggerMessage(wasmModuleId: number): void;
    writeDebuggerBuffer(wasmModuleId: number, bytes: Uint8Array): void;
    finishToDebuggerMessage(wasmModuleId: number): void;
}

/** Takes messages of the engine to the application, and answers those that ask for something. */
type PostMessage = (message: any) => unknown;

type Functions = ValueFunctions & ReturnType<typeof makeRunFunctions> & ReturnType<typeof makeComponentFunctions>;

/** An engine as hosts see it that could drive a compiled one just as well: memory, and functions that take numbers. */
export interface FlowModule extends SharedMemory, Functions {
    readonly postWorkerToRendererMessage: PostMessage;
    /** Set by the host: the number of this instance, and before `_init` what belongs to the image. */
    wasmModuleId: number;
    assetsMap: AssetMap;
    _malloc(size: number): number;
    _free(address: number): void;
}

/**
 * Answers at once. The message `init` tells when the module can be used. Only for projects whose screens the engine draws the host loads
 * `openDisplay`.
 *
 * @contract
 */
export function createFlowModule(postWorkerToRendererMessage: PostMessage, callbacks: EngineCallbacks, open?: typeof openDisplay): FlowModule {
    const memory = new Memory();
    let run: HostedEngine | undefined;
    const getRun = () => {
        if (!run) throw new Error('Nothing runs yet: call _init first');
        return run;
    };
    let lastImage = new Uint8Array(0);
    const start = (image: Uint8Array<ArrayBuffer>) => (run = new HostedEngine(module, (lastImage = image), callbacks));
    const module: FlowModule = {
        postWorkerToRendererMessage,
        wasmModuleId: 0,
        assetsMap: undefined as unknown as AssetMap,
        ...shareMemory(memory),
        _malloc: size => memory.allocate(size),
        _free: address => memory.free(address),
        ...makeValueFunctions(memory, () => getObjectIds(module.wasmModuleId)),
        ...makeRunFunctions(memory, start, getRun),
        ...makeComponentFunctions(memory, getRun),
        ...(open && makeDisplayFunctions(memory, getRun, () => lastImage, open))
    };
    queueMicrotask(() => postWorkerToRendererMessage({ init: {} }));
    return module;
}
