import type { HostState } from '../../pages/common/running/component-execution.ts';

/** What components keep in the application while a flow runs, by the handles that each engine instance gives. */
const instances = new Map<number, Map<number, HostState>>();

export function registerDashboardState(wasmModuleId: number, handle: number, state: HostState): void {
    let states = instances.get(wasmModuleId);
    if (!states) instances.set(wasmModuleId, (states = new Map()));
    states.set(handle, state);
}

export const getDashboardState = (wasmModuleId: number, handle: number): HostState | undefined => instances.get(wasmModuleId)?.get(handle);

export function freeComponentExecutionState(wasmModuleId: number, handle: number): void {
    const state = getDashboardState(wasmModuleId, handle);
    instances.get(wasmModuleId)?.delete(handle);
    state?.onDestroy?.();
}

/** The run is over, whether its engine has let go of everything or not. @contract */
export function releaseRuntimeDashboardStates(wasmModuleId: number): void {
    for (const handle of instances.get(wasmModuleId)?.keys() ?? []) freeComponentExecutionState(wasmModuleId, handle);
    instances.delete(wasmModuleId);
}
