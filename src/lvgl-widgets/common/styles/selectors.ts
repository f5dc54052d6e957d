import { LVGL_PARTS_9, lvglStates, lvglStates_V9_5_0 } from '../../../lvgl/common/constants/object-codes.ts';
import { getLvglParts, getLvglVersion } from '../../../lvgl/common/versions/lvgl-versions.ts';
import type { QelNode } from '../../../project/common/model/object-tree.ts';

function find(codes: { readonly [name: string]: number }, name: string): number {
    const code = codes[name];
    if (code === undefined) console.error('UNEXPECTED!', name);
    return code ?? 0;
}

/** "custom2" is the second part that a widget has for itself. */
export function getPartCode(object: QelNode, part: string): number {
    const parts = getLvglParts(object);
    const [, own] = /^custom(\d+)$/.exec(part) ?? [];
    return own ? (parts.CUSTOM1 ?? LVGL_PARTS_9.CUSTOM1!) + Number(own) - 1 : find(parts, part);
}

/** One state, or several joined by "|". */
export function getStateCode(object: QelNode, states: string): number {
    const codes: { readonly [name: string]: number } = getLvglVersion(object) === '9.5.0' ? lvglStates_V9_5_0 : lvglStates;
    return states.trim() ? states.split('|').reduce((all, state) => all | find(codes, state), 0) : 0;
}

export const getSelectorCode = (object: QelNode, part: string, states: string): number => getPartCode(object, part) | getStateCode(object, states);
