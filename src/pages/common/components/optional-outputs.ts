import { getLinesFrom } from '../flows/line-ends.ts';
import type { Component } from './component.ts';

/** One line from any output of the component is enough. */
export function outputIsOptionalIfAtLeastOneOutputExists(component: Component): boolean {
    return getLinesFrom(component).length > 0;
}
