/*
 * Turns the names of parts and states into the numbers of the project's LVGL version and joins
 * both into one selector with a bitwise or.
 */
import { getLvglParts, getLvglStates } from '../../../lvgl/common/versions/lvgl-versions.ts';
import type { QelNode } from '../../../project/common/model/object-tree.ts';

function find(codes: { readonly [name: string]: number }, name: string): number {
    const code = codes[name];
    if (code === undefined) console.error('UNEXPECTED!', name);
    // An unknown name is logged and counts as 0, which leaves the other bits of a selector
    // unchanged.
    return code ?? 0;
}

/** "custom2" is the second part that a widget has for itself. */
export function getPartCode(object: QelNode, part: string): number {
    const [, own] = /^custom(\d+)$/.exec(part) ?? [];
    // Own parts are numbered from 1, so "custom2" gives CUSTOM1 + 2 - 1, one above CUSTOM1.
    return own ? getLvglParts(object).CUSTOM1! + Number(own) - 1 : find(getLvglParts(object), part);
}

/** One state, or several joined by "|". */
export function getStateCode(object: QelNode, states: string): number {
    const codes = getLvglStates(object);
    return states.trim() ? states.split('|').reduce((all, state) => all | find(codes, state), 0) : 0;
}

export const getSelectorCode = (object: QelNode, part: string, states: string): number => getPartCode(object, part) | getStateCode(object, states);
