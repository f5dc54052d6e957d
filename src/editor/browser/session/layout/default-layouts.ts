import type { IJsonBorderNode, IJsonModel, IJsonRowNode, IJsonTabNode, IJsonTabSetNode } from 'flexlayout-react';
import { isRecord } from '../../../../base/common/is-record.ts';
import { GLOBAL_OPTIONS } from '../../../../ui/browser/docking/abstract-layout-models.ts';
import { getPanelTab } from './panel-registry.ts';
import { EDITORS, RUNTIME_EDITORS } from './tabs.ts';

/** Pixels of the columns beside the editors; a narrow window has less to give. */
const WIDE_WINDOW = 1280;
const BORDERS_AND_GAPS = 64;

/** A panel is named by the id of its tab. One that nobody has registered is left out. */
const panels = (ids: readonly string[]): IJsonTabNode[] => ids.flatMap(id => getPanelTab(id) ?? []);
const tabSet = (weight: number, ...ids: string[]): IJsonTabSetNode => ({ type: 'tabset', weight, children: panels(ids) });
const column = (weight: number, ...children: IJsonTabSetNode[]): IJsonRowNode => ({ type: 'row', weight, children });
const border = (location: 'top' | 'right' | 'bottom' | 'left', size: number, ...ids: string[]): IJsonBorderNode => ({
    type: 'border',
    location,
    size,
    children: panels(ids)
});
const editors = (id: string, weight: number): IJsonTabSetNode => ({ type: 'tabset', id, weight, enableDeleteWhenEmpty: false, enableClose: false, children: [] });

const outputBorder = () => border('bottom', 156, 'CHECKS', 'OUTPUT', 'SEARCH', 'REFERENCES');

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
        border('right', 240, 'styles', 'fonts', 'bitmaps', 'themes', 'lvgl-groups', 'BREAKPOINTS_PALETTE'),
        outputBorder(),
        border('left', 240, 'texts', 'scpi', 'instrument-commands', 'zidi', 'changes')
    ],
    layout: columns(
        column(0, tabSet(22, 'PAGES', 'WIDGETS', 'ACTIONS'), tabSet(33, 'VARIABLES', 'FLOW_STRUCTURE'), tabSet(45, 'COMPONENTS_PALETTE')),
        editors(EDITORS, 0),
        tabSet(0, 'PROPERTIES'),
        [264, 312],
        [232, 288]
    )
});

/** For the definitions of instruments, which have no screens. */
export const rootEditorForZIDI = (): IJsonModel => ({
    global: GLOBAL_OPTIONS,
    borders: [border('top', 240), border('right', 240), outputBorder(), border('left', 240, 'changes')],
    layout: columns(
        column(0, tabSet(40, 'zidi'), tabSet(60, 'scpi', 'instrument-commands')),
        editors(EDITORS, 0),
        tabSet(0, 'PROPERTIES'),
        [320, 340],
        [260, 288]
    )
});

export const rootRuntime = (): IJsonModel => ({
    global: GLOBAL_OPTIONS,
    borders: [{ ...border('bottom', 172, 'DEBUGGER_LOGS', 'OUTPUT', 'REFERENCES'), selected: 0 }],
    layout: columns(
        column(0, tabSet(40, 'PAGES', 'WIDGETS', 'ACTIONS'), tabSet(60, 'ACTIVE_FLOWS')),
        editors(RUNTIME_EDITORS, 0),
        column(0, tabSet(26, 'DEBUGGER', 'BREAKPOINTS_PALETTE'), tabSet(74, 'WATCH', 'PROPERTIES')),
        [264, 368],
        [232, 328]
    )
});

/** Of the window, in pixels: in a wider one the logs of the simulator stand beside the device, or at least beside each other. */
const LOGS_BESIDE_DEVICE = 1100;
const LOGS_BESIDE_EACH_OTHER = 640;

/** In a narrow window the device needs the whole width: what is logged stands below it. */
export const rootDockerSimulator = (width = globalThis.innerWidth || WIDE_WINDOW): IJsonModel => {
    const preview = (weight: number) => tabSet(weight, 'DOCKER_SIMULATOR_PREVIEW');
    const logs = tabSet(60, 'DOCKER_SIMULATOR_LOGS');
    const consoleLogs = tabSet(40, 'DOCKER_SIMULATOR_PREVIEW_LOGS');
    const isWide = width > LOGS_BESIDE_DEVICE;
    const row: IJsonRowNode = { type: 'row', weight: 45, children: [logs, consoleLogs] };
    const below = width > LOGS_BESIDE_EACH_OTHER ? row : tabSet(50, 'DOCKER_SIMULATOR_LOGS', 'DOCKER_SIMULATOR_PREVIEW_LOGS');
    const children = isWide ? [preview(60), column(40, logs, consoleLogs)] : [{ type: 'row', children: [preview(55), below] } satisfies IJsonRowNode];
    return { global: GLOBAL_OPTIONS, borders: [], layout: { type: 'row', children } };
};

/** The docking library keeps a place that can't be closed when its last panel is gone: older layouts would have grey gaps. Only that of the editors stays. */
export function letEmptyPlacesGo(saved: unknown): unknown {
    const isOld = (node: Record<string, unknown>) => node.type === 'tabset' && node.enableDeleteWhenEmpty !== false;
    return JSON.parse(JSON.stringify(saved ?? null), (_, node) => {
        if (isRecord(node) && isOld(node)) delete node.enableClose;
        return node;
    });
}

type Shape = string | (number | Shape)[];
const shapeOf = ({ type, id, weight = 100, children = [] }: { type?: string; id?: string; weight?: number; children?: object[] }): Shape =>
    type === 'tab' ? id! : [weight, ...children.map(shapeOf)];

/** Whether this is the layout for some width, as nobody has arranged it. */
export function isDefaultSimulatorLayout({ layout }: IJsonModel): boolean {
    const shape = JSON.stringify(shapeOf(layout));
    return [Infinity, LOGS_BESIDE_DEVICE, LOGS_BESIDE_EACH_OTHER].some(width => JSON.stringify(shapeOf(rootDockerSimulator(width).layout)) === shape);
}

/** A part of a feature's own layout, which only that feature draws. */
type Part = [name: string, component: string, id?: string];
const part = (weight: number, [name, component, id = component]: Part): IJsonTabSetNode => ({
    ...tabSet(weight),
    children: [{ type: 'tab', name, id, component, enableClose: false }]
});

/** The layout inside one feature's panel: its parts below each other. */
export const innerLayout = (...parts: Part[]): IJsonModel => ({
    global: GLOBAL_OPTIONS,
    borders: [],
    layout: { type: 'row', children: [column(100, ...parts.map(each => part(50, each)))] }
});

/** The layout of an editor with a list beside the chosen item. */
export const listAndItem = (list: Part, item: Part): IJsonModel => ({
    global: GLOBAL_OPTIONS,
    borders: [],
    layout: { type: 'row', children: [column(35, part(100, list)), column(65, part(100, item))] }
});
