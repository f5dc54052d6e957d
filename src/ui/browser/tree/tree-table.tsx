/*
 * Turns a tree of nodes into a flat list of rows and shows them as a table whose first column
 * carries the indentation and the triangles. Each render walks the tree afresh and reads the
 * `expanded` cells on its way, so opening or closing a branch renders the table again. The
 * selection is the caller's: rows and keys report a node through `selectNode`, and the highlight
 * comes from the node's own `selected`. Rows refer to their parents by index, which holds only
 * within the list of one render.
 */
import { observer } from 'mobx-react-lite';
import type { KeyboardEvent, ReactNode } from 'react';
import { classNames } from '../class-names.ts';
import type { Empty } from '../empty-state/empty-state.tsx';
import { columnClass, VirtualTable } from '../table/virtual-table.tsx';
import { Triangle } from './triangle.tsx';

export interface TreeTableColumn {
    /**
     * Serves as the property name in the nodes and as the React key, so two columns can't share
     * it.
     */
    name: string;
    title: ReactNode;
}

/**
 * Beside these, a node has per column a value under the column's name, and optionally a view under that name and
 * "Component" (not for the first column) and a tooltip under that name and "Title".
 */
export interface TreeTableNode {
    /**
     * Has to differ among siblings, because the path that is the row's key is built from it.
     */
    id: string | number;
    /** Absent for a leaf. Called only while the node is open. */
    children?: (() => readonly TreeTableNode[]) | undefined;
    /** An observable cell that the node owns, such as `observable.box(false)`. */
    expanded: { get(): boolean; set(expanded: boolean): void };
    selected?: boolean | undefined;
    className?: string | undefined;
}

export interface TreeTableProps<Node extends TreeTableNode> {
    /** The name that assistive technology reads. */
    label?: string | undefined;
    columns: readonly TreeTableColumn[];
    rootNode: Node;
    /** Shown while there are no rows. */
    empty?: Empty | undefined;
    showOnlyChildren?: boolean | undefined;
    selectNode: (node: Node) => void;
    className?: string | undefined;
}

interface Row {
    node: TreeTableNode;
    level: number;
    /**
     * Index of the parent's row in the same list, or -1 for a top row.
     */
    parent: number;
    /** Tells apart rows whose nodes have the same id in different branches. */
    path: string;
}

/**
 * Lists the displayed rows depth first, a parent before its children. If an open root R holds an
 * open A with the leaf A1, and then a leaf B, the rows are R, A, A1, B with levels 0, 1, 2, 1 and
 * parents -1, 0, 1, 0; the path of A1 is "/R/A/A1".
 */
function tableRows(root: TreeTableNode, showOnlyChildren: boolean): Row[] {
    const rows: Row[] = [];
    const addChildren = (node: TreeTableNode, level: number, parent: number, path: string) => {
        for (const child of node.children?.() ?? []) add(child, level, parent, path);
    };
    const add = (node: TreeTableNode, level: number, parent: number, above: string) => {
        const path = `${above}/${node.id}`;
        const index = rows.push({ node, level, parent, path }) - 1;
        if (node.children && node.expanded.get()) addChildren(node, level + 1, index, path);
    };
    // The root's `expanded` isn't asked here: its children are listed even when it is closed.
    if (showOnlyChildren) addChildren(root, 0, -1, '');
    else add(root, 0, -1, '');
    return rows;
}

/** A tree in the first column, and values of its nodes in the others. The nodes keep whether they are open. */
function TreeTableView<Node extends TreeTableNode>(props: TreeTableProps<Node>) {
    const { columns, rootNode, showOnlyChildren = false, className } = props;
    const selectNode = props.selectNode as (node: TreeTableNode) => void;
    const rows = tableRows(rootNode, showOnlyChildren);
    const invert = (node: TreeTableNode) => {
        selectNode(node);
        node.expanded.set(!node.expanded.get());
    };
    const onKey = ({ key }: KeyboardEvent, current: number) => {
        const row = rows[current];
        if (!row || (key !== 'ArrowLeft' && key !== 'ArrowRight')) return undefined;
        const isOpen = row.node.children !== undefined && row.node.expanded.get();
        // ArrowRight opens a closed branch and changes nothing on an open one or a leaf. ArrowLeft
        // closes an open branch; on a closed one or a leaf it selects the parent, if that has a
        // row.
        if (key === 'ArrowRight' ? row.node.children && !isOpen : isOpen) invert(row.node);
        else if (key === 'ArrowLeft' && row.parent !== -1) selectNode(rows[row.parent].node);
        return true;
    };
    return (
        <VirtualTable
            role="treegrid"
            label={props.label}
            className={classNames('tree-table', className)}
            anchor="row"
            columnCount={columns.length}
            header={columns.map(column => (
                <th key={column.name} className={columnClass(column.name)}>
                    {column.title}
                </th>
            ))}
            count={rows.length}
            empty={props.empty}
            keyAt={index => rows[index].path}
            isSelected={index => rows[index].node.selected === true}
            select={index => selectNode(rows[index].node)}
            onKey={onKey}
            renderRow={(index, attributes) => (
                <TreeTableRow
                    key={rows[index].path}
                    row={rows[index]}
                    columns={columns}
                    attributes={attributes}
                    onInvert={() => invert(rows[index].node)}
                />
            )}
        />
    );
}

export const TreeTable = observer(TreeTableView) as typeof TreeTableView;

interface TreeTableRowProps {
    row: Row;
    columns: readonly TreeTableColumn[];
    attributes: object;
    onInvert: () => void;
}

const TreeTableRow = observer(function TreeTableRow({ row, columns, attributes, onInvert }: TreeTableRowProps) {
    const { node, level } = row;
    // The cast lets column names serve as keys, so the compiler doesn't check what they find. A
    // "Component" key that is present wins over the plain value, even if it holds undefined.
    const members = node as unknown as Record<string, ReactNode>;
    // Stays undefined for a leaf, so that React leaves out `aria-expanded`, while a closed branch
    // gets "false".
    const expanded = node.children && node.expanded.get();
    return (
        <tr {...attributes} aria-level={level + 1} aria-expanded={expanded}>
            {columns.map(({ name }, index) => (
                <td key={name} className={classNames(columnClass(name), node.className)} title={members[`${name}Title`] as string | undefined}>
                    {index === 0 ? (
                        <span className="tree-table-cell" style={{ paddingLeft: level * 20 }}>
                            <Triangle expanded={expanded === true} onClick={node.children && onInvert} />
                            <span className="row-text">{members[name]}</span>
                        </span>
                    ) : `${name}Component` in node ? (
                        members[`${name}Component`]
                    ) : (
                        members[name]
                    )}
                </td>
            ))}
        </tr>
    );
});
