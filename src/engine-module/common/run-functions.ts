import { bytesToCharacters } from '../../base/common/bytes.ts';
import type { Memory } from '../../base/common/memory.ts';
import type { HostedEngine } from './hosted-engine.ts';

/** The functions by which a host lets an engine run, and speaks for the user, the debugger and instruments. */
export function makeRunFunctions(memory: Memory, start: (image: Uint8Array<ArrayBuffer>) => HostedEngine, getRun: () => HostedEngine) {
    const copy = (address: number, length: number) => memory.bytes.slice(address, address + length);
    const setGlobalVariable = (index: number, value: number): void => {
        const { engine, values, module } = getRun();
        const variable = module.assetsMap.globalVariables.find(variable => variable.index === index);
        if (variable) engine.globals.set(index, engine.types.values.convert(values.take(value), variable.type));
    };

    return {
        /** What follows the image tells of displays, which this engine doesn't have. */
        _init: (_wasmModuleId: number, debuggerFilter: number, image: number, size: number, ..._display: number[]): void =>
            start(copy(image, size)).reporter.setFilter(debuggerFilter),
        _mainLoop: (): void => getRun().goOn(),
        _stopScript: (): void => getRun().stop(),
        /** The variables can still be read. */
        _flowCleanup: (): void => getRun().stop(),
        /** Pages are drawn by the host. */
        _getSyncedBuffer: () => 0,
        _isRTL: () => (getRun().isRTL ? 1 : 0),

        _onPointerEvent: (_x: number, _y: number, _pressed: number): void => {},
        _onMouseWheelEvent: (_delta: number, _pressed: number): void => {},
        _onKeyPressed: (_key: number): void => {},
        _onEvent: (flowStateIndex: number, event: number, value: number): void => {
            const { engine, values } = getRun();
            const state = engine.flows.states.get(flowStateIndex);
            if (state) engine.pages.sendEvent(state, event, values.take(value));
        },

        _setDebuggerMessageSubsciptionFilter: (filter: number): void => getRun().reporter.setFilter(filter),
        _onMessageFromDebugger: (address: number, length: number): void => getRun().control.receive(bytesToCharacters(copy(address, length))),

        /** Both texts pass to the engine. */
        _onScpiResult: (error: number, result: number, length: number, isBlob: number): void => {
            const bytes = copy(result, length);
            const answer = error ? new Error(memory.readText(error)) : isBlob ? bytes : bytesToCharacters(bytes);
            memory.free(error);
            memory.free(result);
            getRun().scpi.receive(answer);
        },

        /** Flows use MQTT through components that the host runs. */
        _onMqttEvent: (_handle: number, _event: number, _first: number, _second: number): void => {},

        _setGlobalVariable: setGlobalVariable,
        _updateGlobalVariable: setGlobalVariable,
        /** The value stays the engine's. */
        _getGlobalVariable: (index: number) => {
            const { engine, values, module } = getRun();
            const variable = module.assetsMap.globalVariables.find(variable => variable.index === index);
            return variable ? values.lend(engine.globals.get(index), variable.type) : 0;
        }
    };
}
