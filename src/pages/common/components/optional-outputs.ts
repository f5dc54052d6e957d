import { getFlow } from '../../../flow/common/flow-of-object.ts';
import type { Flow } from '../flows/flow.ts';
import type { Component } from './component.ts';

/** One line from any output of the component is enough. */
export function outputIsOptionalIfAtLeastOneOutputExists(component: Component): boolean {
    const flow = getFlow(component) as Flow | undefined;
    return flow?.connectionLines.some(({ source }) => source === component.objID) ?? false;
}
