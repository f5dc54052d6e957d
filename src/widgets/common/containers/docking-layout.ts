import { objectClone } from '../../../base/common/objects.ts';

/*
 * How the children of a container are arranged as tabs, in the docking layout manager's own form. Tabs are named by the place of their
 * child, "child0". Beside that each remembers the child's id, so that it keeps showing the same child when others come, go or change places.
 */

interface LayoutNode {
    type?: string;
    weight?: number;
    selected?: number;
    children?: LayoutNode[];
    id?: string;
    component?: string;
    name?: string;
    config?: { child?: string };
    enableClose?: boolean;
    [key: string]: unknown;
}

export interface DockingLayout {
    global?: Record<string, unknown>;
    borders?: LayoutNode[];
    layout: LayoutNode;
}

export interface DockedChild {
    id: string;
    title: string;
}

const PREFIX = 'child';

const GLOBAL = { borderEnableAutoHide: true, splitterSize: 4, splitterExtra: 4, legacyOverflowMenu: false, tabEnableRename: false };

export const getTabId = (index: number): string => PREFIX + index;

/** The place of the child that a tab shows. */
export const getChildIndex = (component = ''): number => parseInt(component.slice(PREFIX.length), 10);

const makeTab = ({ id, title }: DockedChild, index: number): LayoutNode => ({
    type: 'tab',
    enableClose: false,
    name: title,
    id: getTabId(index),
    component: getTabId(index),
    config: { child: id }
});

const makeTabSet = (tab: LayoutNode, weight?: number): LayoutNode => ({ type: 'tabset', ...(weight !== undefined && { weight }), children: [tab] });

/** The stored arrangement, or all children side by side; with a tab for every child and none for others. */
export function arrangeChildren(stored: DockingLayout | undefined, children: readonly DockedChild[]): DockingLayout {
    const known = stored?.layout ? objectClone(stored) : undefined;
    if (!known) return { global: GLOBAL, borders: [], layout: { type: 'row', children: children.map((child, index) => makeTabSet(makeTab(child, index))) } };
    const shown = new Set<number>();
    for (const root of [known.layout, ...(known.borders ?? [])]) keepTabs(root, children, shown);
    for (const [index, child] of children.entries()) if (!shown.has(index)) addBelow(known, makeTab(child, index));
    return known;
}

/** The same arrangement of other children, such as the copies of these. */
export function renameChildren(stored: DockingLayout, rename: (id: string) => string): DockingLayout {
    const copy = objectClone(stored);
    const visit = ({ config, children = [] }: LayoutNode): void => {
        if (config?.child) config.child = rename(config.child);
        children.forEach(visit);
    };
    [copy.layout, ...(copy.borders ?? [])].forEach(visit);
    return copy;
}

/** Older arrangements know only the places of the children, which change when one is deleted. */
export function rememberChildren({ layout, borders = [] }: DockingLayout, ids: readonly (string | undefined)[]): void {
    const visit = (node: LayoutNode): void => {
        const child = node.type === 'tab' && !node.config?.child ? ids[getChildIndex(node.component)] : undefined;
        if (child) node.config = { ...node.config, child };
        node.children?.forEach(visit);
    };
    [layout, ...borders].forEach(visit);
}

/** Ties the tabs to the children that they show, and removes those without a child. */
function keepTabs(node: LayoutNode, children: readonly DockedChild[], shown: Set<number>): void {
    const chosen = node.children?.[node.selected ?? 0];
    node.children = node.children?.filter(inside => {
        if (inside.type !== 'tab') {
            keepTabs(inside, children, shown);
            return inside.children?.length;
        }
        const remembered = inside.config?.child;
        const index = remembered === undefined ? getChildIndex(inside.component) : children.findIndex(({ id }) => id === remembered);
        const child = children[index];
        if (!child || shown.has(index)) return false;
        shown.add(index);
        Object.assign(inside, makeTab(child, index), { config: { ...inside.config, child: child.id } });
        return true;
    });
    if (node.selected !== undefined && node.selected >= 0) node.selected = Math.max(node.children?.indexOf(chosen!) ?? 0, 0);
}

/** Puts a tab into a set of its own below the one that holds the last child. */
function addBelow({ layout, global }: DockingLayout, tab: LayoutNode): void {
    layout.children ??= [];
    const last = findLastTabSet(layout, Boolean(global?.['rootOrientationVertical']));
    if (!last) return void layout.children.push(makeTabSet(tab));
    const { row, tabSet, isVertical } = last;
    const place = row.children!.indexOf(tabSet);
    const { weight = 100 } = tabSet;
    if (isVertical) {
        tabSet.weight = weight / 2;
        row.children!.splice(place + 1, 0, makeTabSet(tab, weight / 2));
    } else {
        row.children![place] = { type: 'row', weight, children: [{ ...tabSet, weight: 50 }, makeTabSet(tab, 50)] };
    }
}

interface TabSetPlace {
    row: LayoutNode;
    tabSet: LayoutNode;
    isVertical: boolean;
    highest: number;
}

function findLastTabSet(row: LayoutNode, isVertical: boolean): TabSetPlace | undefined {
    const places = (row.children ?? []).map((node): TabSetPlace | undefined => {
        if (node.type === 'row') return findLastTabSet(node, !isVertical);
        const indexes = (node.children ?? []).map(({ component }) => getChildIndex(component));
        return { row, tabSet: node, isVertical, highest: Math.max(-1, ...indexes.filter(Number.isFinite)) };
    });
    return places.reduce((last, place) => (place && place.highest > (last?.highest ?? -2) ? place : last), undefined);
}
