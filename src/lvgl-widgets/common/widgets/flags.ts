import { LVGL_REACTIVE_FLAGS, LVGL_REACTIVE_STATES } from '../../../lvgl/common/constants/object-codes.ts';
import type { JsonObject, LvglClassInfo } from '../../../project/common/model/class-info.ts';
import { readLvglInfo } from '../lvgl-class-info.ts';
import { getClassInfo } from '../../../project/common/model/object-tree.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import type { Project } from '../../../project/common/project/project.ts';

/** Flags and states are stored by their names: "CLICKABLE|SCROLLABLE". */
export const splitNames = (text: string | undefined): string[] => (text?.trim() ? text.split('|').map(name => name.trim()) : []);
export const joinNames = (names: Iterable<string>): string => [...names].join('|');

/** Names that a table lacks add nothing. */
export const getCode = (names: readonly string[], codes: { readonly [name: string]: number }): number =>
    names.reduce((all, name) => all | (codes[name] ?? 0), 0) >>> 0;

/** The others belong to version 8, or to no LVGL at all. */
export const isVersion9 = ({ settings }: Project): boolean => Boolean(settings.general.lvglVersion?.startsWith('9.'));

/** The property that says whether a widget has the flag or state: "hiddenFlag", "checkedState". */
const propertyOf = (name: string, kind: 'Flag' | 'State') => name.toLowerCase() + kind;

/** Takes the names out of a list that widgets have properties for. */
function takeReactive(json: JsonObject, names: string[], reactive: readonly string[], kind: 'Flag' | 'State'): string[] {
    for (const name of reactive) {
        if (!names.includes(name)) continue;
        json[propertyOf(name, kind)] = true;
        json[`${propertyOf(name, kind)}Type`] = 'literal';
    }
    return names.filter(name => !reactive.includes(name));
}

/** One flag stood for both directions. */
const withBothChains = (names: string[]) =>
    names.includes('SCROLL_CHAIN') ? [...new Set([...names.filter(name => name !== 'SCROLL_CHAIN'), 'SCROLL_CHAIN_HOR', 'SCROLL_CHAIN_VER'])] : names;

/** Older files say which flags LVGL shall have added to those that it gave then: newer versions give others. */
function updateFlags(flags: string[], { defaultFlags, oldInitFlags, oldDefaultFlags }: LvglClassInfo): string[] {
    if (oldInitFlags === undefined || oldDefaultFlags === undefined) return flags;
    if (joinNames(flags) === oldInitFlags) return splitNames(defaultFlags);
    const before = withBothChains(splitNames(oldDefaultFlags));
    const added = splitNames(defaultFlags).filter(name => name !== 'CLICKABLE' && !before.includes(name));
    return [...new Set([...flags, ...added])];
}

/** Brings the JSON of a widget up to date. */
export function convertFlagsAndStates(widget: QelObject, json: JsonObject, project: Project | undefined): void {
    json.states = joinNames(takeReactive(json, splitNames(json.states), LVGL_REACTIVE_STATES, 'State'));
    if (json.flags !== undefined) {
        const flags = takeReactive(json, splitNames(json.flags), LVGL_REACTIVE_FLAGS, 'Flag');
        json.widgetFlags = joinNames(project ? updateFlags(flags, readLvglInfo(getClassInfo(widget), widget, project)) : flags);
        delete json.flags;
    }
    json.widgetFlags = joinNames(withBothChains(splitNames(json.widgetFlags)));
    for (const name of ['checkedState', 'disabledState', 'hiddenFlag', 'clickableFlag']) json[`${name}Type`] ??= 'literal';
}
