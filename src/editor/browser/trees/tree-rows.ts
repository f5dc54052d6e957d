import { stringCompare } from '../../../base/common/text.ts';
import { canContainChildren, isShowOnlyChildrenInTree } from '../../../project/common/model/children.ts';
import { getLabel, objectToString } from '../../../project/common/model/labels.ts';
import { getClassInfo, type QelNode } from '../../../project/common/model/object-tree.ts';
import { isPropertyEnumerable } from '../../../project/common/model/property-flags.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { getArrayAndObjectProperties, isNode, valueOf } from '../../../project/common/model/visit-objects.ts';

export type SortDirection = 'asc' | 'desc' | 'none';

export interface RowOptions {
    readonly root: QelNode;
    /** Leaves objects out, with what is inside them. */
    readonly filter?: (object: QelNode) => boolean;
    /** False shows every branch open and without a triangle. */
    readonly collapsable?: boolean;
    readonly sortDirection?: SortDirection;
    /** 0 gives a plain list. */
    readonly maxLevel?: number;
    readonly searchText?: string;
    /** Where the root holds one object alone, its children stand in its place. */
    readonly hideRootItem?: boolean;
}

export interface TreeRow {
    readonly object: QelNode;
    readonly level: number;
    /** Nothing for a row that can't be opened. */
    readonly isOpen: boolean | undefined;
}

/** What a tree shows below an object: the elements of its lists, or a node for each part where it has others too. */
export function getTreeChildren(object: QelNode): readonly QelNode[] {
    if (Array.isArray(object)) return object;
    const held: QelNode[] = [];
    for (const propertyInfo of getArrayAndObjectProperties(object)) {
        const value = valueOf(object, propertyInfo);
        if (isNode(value) && isPropertyEnumerable(object, propertyInfo)) held.push(value);
    }
    return held.every(part => Array.isArray(part) && isShowOnlyChildrenInTree(part)) ? (held as QelObject[][]).flat() : held;
}

/** The displayed rows in order. A search keeps what matches in open branches, with the rows around it. */
export function getTreeRows(options: RowOptions, isExpanded: (object: QelNode) => boolean): TreeRow[] {
    const { root, filter, collapsable, sortDirection, maxLevel, hideRootItem } = options;
    const searchText = options.searchText?.trim().toLowerCase();
    const rows: TreeRow[] = [];

    const childrenOf = (object: QelNode): readonly QelNode[] => {
        const all = getTreeChildren(object);
        const children = filter ? all.filter(filter) : all;
        return sortDirection === 'asc' || sortDirection === 'desc' ? sortByLabel(children, sortDirection) : children;
    };
    const add = (object: QelNode, level: number) => {
        if (Array.isArray(object) && object.length === 1 && isShowOnlyChildrenInTree(object)) {
            for (const child of childrenOf(object)) add(child, level);
            return;
        }
        const isLast = level === maxLevel;
        const isOpen = !isLast && (!collapsable || isExpanded(object));
        const count = rows.push({ object, level, isOpen: collapsable && !isLast && (filter ? childrenOf(object).length > 0 : canOpen(object)) ? isOpen : undefined });
        // A closed branch isn't looked into: whether it can hold anything is known from its class.
        if (isOpen) for (const child of childrenOf(object)) add(child, level + 1);
        if (searchText && rows.length === count && !objectToString(object).toLowerCase().includes(searchText)) rows.pop();
    };

    let top = childrenOf(root);
    if (hideRootItem && top.length === 1) top = childrenOf(top[0]!);
    for (const object of top) add(object, 0);
    return rows;
}

function canOpen(object: QelNode): boolean {
    const { showTreeCollapseIcon = 'always' } = getClassInfo(object);
    if (Array.isArray(object) || showTreeCollapseIcon === 'always') return canContainChildren(object);
    return showTreeCollapseIcon !== 'never' && getTreeChildren(object).length > 0;
}

function sortByLabel(objects: readonly QelNode[], direction: 'asc' | 'desc'): QelNode[] {
    const sign = direction === 'asc' ? 1 : -1;
    const labelled = objects.map(object => ({ object, label: getLabel(object) }));
    return labelled.sort((a, b) => sign * stringCompare(a.label, b.label)).map(({ object }) => object);
}
