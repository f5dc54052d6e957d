import type { ComponentExecution, HostState } from '../../../pages/common/running/component-execution.ts';

/** What the widget that the property names lets flows do with it. */
export function readWidgetState<T extends HostState>(context: ComponentExecution): T {
    const handle: unknown = context.evalProperty('widget');
    if (!handle) throw new Error('Invalid Widget property');
    if (!context.getWidgetHandleInfo(handle as number)) throw new Error('Invalid Widget handle');
    const state = context.getWidgetState<T>(handle as number);
    if (!state) throw new Error('Widget not initialized');
    return state;
}
