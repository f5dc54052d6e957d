import type { ReactNode } from 'react';

export interface TreeNode {
    id: string | number;
    /** Text or view shown in the row. */
    label: ReactNode;
    /** What typing first letters finds, and what is renamed: needed where the label is a view. */
    text?: string | undefined;
    /** Empty for a leaf. */
    children: readonly this[];
    selected?: boolean | undefined;
    /** Only `false` takes the look of a selectable row away. */
    selectable?: boolean | undefined;
    className?: string | undefined;
    /** Whether the branch is open until the user has changed that. */
    expanded?: boolean | undefined;
}

/** One displayed row. */
export interface TreeRowData<Node extends TreeNode> {
    node: Node;
    level: number;
    /** Single children whose labels follow the node's own in the same row. */
    chain: readonly Node[];
    /** The children shown below the row while it is expanded. */
    children: readonly Node[];
    expanded: boolean;
    /** Index of the row of the branch that holds this one, -1 for none. */
    parent: number;
    /** Place among the rows of its branch, from 1, and how many there are. */
    position: number;
    siblings: number;
}

export interface TreeOptions<Node extends TreeNode> {
    rootNode: Node;
    showOnlyChildren: boolean;
    collapseSingleChild: boolean;
    isExpanded: (node: Node, level: number) => boolean;
}

/** The displayed rows in order: those of the root and of every branch that is open. */
export function treeRows<Node extends TreeNode>(options: TreeOptions<Node>): TreeRowData<Node>[] {
    const rows: TreeRowData<Node>[] = [];
    const addChildren = (children: readonly Node[], level: number, parent: number) =>
        children.forEach((child, index) => add(child, level, parent, index + 1, children.length));
    const add = (node: Node, level: number, parent: number, position: number, siblings: number) => {
        const chain: Node[] = [];
        let { children } = node;
        while (options.collapseSingleChild && children.length === 1 && children[0].children.length > 0) {
            chain.push(children[0]);
            children = children[0].children;
        }
        const expanded = children.length > 0 && options.isExpanded(node, level);
        const index = rows.push({ node, level, chain, children, expanded, parent, position, siblings }) - 1;
        if (expanded) addChildren(children, level + 1, index);
    };
    if (options.showOnlyChildren) addChildren(options.rootNode.children, 0, -1);
    else add(options.rootNode, 0, -1, 1, 1);
    return rows;
}

/** The first selected node with all that hold it, from the root on. */
export function pathToSelected<Node extends TreeNode>(node: Node): Node[] | undefined {
    if (node.selected) return [node];
    for (const child of node.children) {
        const path = pathToSelected(child);
        if (path) return [node, ...path];
    }
    return undefined;
}
