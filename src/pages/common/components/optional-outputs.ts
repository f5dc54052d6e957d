import type { Component } from './component.ts';
import { getUsedOutputs } from './used-connectors.ts';

/** One line from any output of the component is enough. */
export function outputIsOptionalIfAtLeastOneOutputExists(component: Component): boolean {
    return getUsedOutputs(component).size > 0;
}
