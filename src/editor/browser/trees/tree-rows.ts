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

/** Answers the rows of an open branch, made or known from before. */
type GetBranch = (object: QelNode, level: number, make: () => readonly TreeRow[]) => readonly TreeRow[];

/** The displayed rows in order. A search keeps what matches in open branches, with the rows around it. */
export function getTreeRows(options: RowOptions, isExpanded: (object: QelNode) => boolean, getBranch: GetBranch): readonly TreeRow[] {
    const { root, filter, collapsable, sortDirection, maxLevel, hideRootItem } = options;
    const searchText = options.searchText?.trim().toLowerCase();

    const childrenOf = (object: QelNode): readonly QelNode[] => {
        const all = getTreeChildren(object);
        const children = filter ? all.filter(filter) : all;
        return sortDirection === 'asc' || sortDirection === 'desc' ? sortByLabel(children, sortDirection) : children;
    };
    const isOpenable = (object: QelNode): boolean => (filter ? childrenOf(object).length > 0 : canOpen(object));
    const rowsOf = (objects: readonly QelNode[], level: number): TreeRow[] => {
        const rows: TreeRow[] = [];
        for (const object of objects) {
            if (Array.isArray(object) && object.length === 1 && isShowOnlyChildrenInTree(object)) {
                rows.push(...rowsOf(childrenOf(object), level));
                continue;
            }
            const isLast = level === maxLevel;
            const isOpen = !isLast && (!collapsable || isExpanded(object));
            // A closed branch isn't looked into: whether it can hold anything is known from its class.
            const below = isOpen ? getBranch(object, level, () => rowsOf(childrenOf(object), level + 1)) : [];
            if (!searchText || below.length > 0 || objectToString(object).toLowerCase().includes(searchText))
                rows.push({ object, level, isOpen: collapsable && !isLast && isOpenable(object) ? isOpen : undefined });
            for (const row of below) rows.push(row);
        }
        return rows;
    };

    const top = childrenOf(root);
    return rowsOf(hideRootItem && top.length === 1 ? childrenOf(top[0]!) : top, 0);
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
