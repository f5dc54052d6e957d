import type { IJsonBorderNode, IJsonModel, IJsonRowNode, IJsonTabNode, IJsonTabSetNode } from 'flexlayout-react';
import { GLOBAL_OPTIONS } from '../../../../ui/browser/docking/abstract-layout-models.ts';
import { EDITORS, RUNTIME_EDITORS, TABS } from './tabs.ts';

/** Pixels of the columns beside the editors; a narrow window has less to give. */
const WIDE_WINDOW = 1280;
const BORDERS_AND_GAPS = 64;

const tabSet = (weight: number, ...children: IJsonTabNode[]): IJsonTabSetNode => ({ type: 'tabset', weight, enableClose: false, children });
const column = (weight: number, ...children: IJsonTabSetNode[]): IJsonRowNode => ({ type: 'row', weight, children });
const border = (location: 'top' | 'right' | 'bottom' | 'left', size: number, ...children: IJsonTabNode[]): IJsonBorderNode => ({ type: 'border', location, size, children });
const editors = (id: string, weight: number): IJsonTabSetNode => ({ type: 'tabset', id, weight, enableDeleteWhenEmpty: false, enableClose: false, children: [] });

const { CHECKS, OUTPUT, SEARCH, REFERENCES } = TABS;
const OUTPUT_BORDER = border('bottom', 156, CHECKS, OUTPUT, SEARCH, REFERENCES);

/** Three columns, of which the editors get what the others leave. */
function columns(left: IJsonRowNode, middle: IJsonTabSetNode, right: IJsonRowNode | IJsonTabSetNode, wide: [number, number], narrow: [number, number]): IJsonRowNode {
    const width = globalThis.innerWidth || WIDE_WINDOW;
    const [leftWidth, rightWidth] = width > WIDE_WINDOW ? wide : narrow;
    const rest = Math.max(width - BORDERS_AND_GAPS - leftWidth - rightWidth, 300);
    return { type: 'row', children: [{ ...left, weight: leftWidth }, { ...middle, weight: rest }, { ...right, weight: rightWidth }] };
}

export const rootEditor = (): IJsonModel => ({
    global: GLOBAL_OPTIONS,
    borders: [
        border('top', 240),
        border('right', 240, TABS.STYLES, TABS.FONTS, TABS.BITMAPS, TABS.THEMES, TABS.LVGL_GROUPS, TABS.BREAKPOINTS),
        OUTPUT_BORDER,
        border('left', 240, TABS.TEXTS, TABS.SCPI, TABS.INSTRUMENT_COMMANDS, TABS.EXTENSION_DEFINITIONS, TABS.CHANGES)
    ],
    layout: columns(
        column(0, tabSet(22, TABS.PAGES, TABS.WIDGETS, TABS.ACTIONS), tabSet(33, TABS.VARIABLES, TABS.FLOW_STRUCTURE), tabSet(45, TABS.COMPONENTS_PALETTE)),
        editors(EDITORS, 0),
        tabSet(0, TABS.PROPERTIES),
        [264, 312],
        [232, 288]
    )
});

/** For the definitions of instruments, which have no screens. */
export const rootEditorForZIDI = (): IJsonModel => ({
    global: GLOBAL_OPTIONS,
    borders: [border('top', 240), border('right', 240), OUTPUT_BORDER, border('left', 240, TABS.CHANGES)],
    layout: columns(
        column(0, tabSet(40, TABS.EXTENSION_DEFINITIONS), tabSet(60, TABS.SCPI, TABS.INSTRUMENT_COMMANDS)),
        editors(EDITORS, 0),
        tabSet(0, TABS.PROPERTIES),
        [320, 340],
        [260, 288]
    )
});

export const rootRuntime = (): IJsonModel => ({
    global: GLOBAL_OPTIONS,
    borders: [{ ...border('bottom', 172, TABS.DEBUGGER_LOGS, OUTPUT, REFERENCES), selected: 0 }],
    layout: columns(
        column(0, tabSet(40, TABS.PAGES, TABS.WIDGETS, TABS.ACTIONS), tabSet(60, TABS.ACTIVE_FLOWS)),
        editors(RUNTIME_EDITORS, 0),
        column(0, tabSet(26, TABS.DEBUGGER, TABS.BREAKPOINTS), tabSet(74, TABS.WATCH, TABS.PROPERTIES)),
        [264, 368],
        [232, 328]
    )
});

export const rootDockerSimulator = (): IJsonModel => ({
    global: GLOBAL_OPTIONS,
    borders: [],
    layout: {
        type: 'row',
        children: [tabSet(60, TABS.SIMULATOR_PREVIEW), column(40, tabSet(50, TABS.SIMULATOR_LOGS), tabSet(50, TABS.SIMULATOR_PREVIEW_LOGS))]
    }
});

/** The layout inside one feature's panel: its parts below each other. */
export function innerLayout(...parts: [name: string, component: string, id?: string][]): IJsonModel {
    const tabs = parts.map(([name, component, id = component]) => tabSet(50, { type: 'tab', name, id, component, enableClose: false }));
    return { global: GLOBAL_OPTIONS, borders: [], layout: { type: 'row', children: [column(100, ...tabs)] } };
}

/** The layout of an editor with a list beside the chosen item. */
export const listAndItem = (list: [name: string, component: string], item: [name: string, component: string]): IJsonModel => {
    const part = (width: number, [name, component]: [string, string]) => column(width, tabSet(100, { type: 'tab', name, id: component, component, enableClose: false }));
    return { global: GLOBAL_OPTIONS, borders: [], layout: { type: 'row', children: [part(35, list), part(65, item)] } };
};
