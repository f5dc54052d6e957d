import { observer } from 'mobx-react-lite';
import { type CSSProperties, Fragment, type KeyboardEvent, type MouseEvent, useReducer, useRef, useState } from 'react';
import { classNames } from '../class-names.ts';
import type { Empty } from '../empty-state/empty-state.tsx';
import { type Dragging, draggingOf } from '../list/row-dragging.ts';
import { LevelRows } from './level-rows.tsx';
import { pathToSelected, treeRows, type TreeNode, type TreeRowData } from './tree-rows.ts';

export type { TreeNode };

export interface TreeProps<Node extends TreeNode> {
    /** The name that assistive technology reads. */
    label?: string | undefined;
    rootNode: Node;
    /** Shown while there are no rows. */
    empty?: Empty | undefined;
    selectNode: (node: Node) => void;
    /** Given: several nodes can be selected. */
    selectNodes?: ((nodes: Node[]) => void) | undefined;
    /** The node is the one that the click before has selected. */
    onDoubleClick?: (() => void) | undefined;
    /** The event says where the menu belongs: hand it to `showContextMenu`. */
    onContextMenu?: ((node: Node, event: MouseEvent) => void) | undefined;
    dragging?: Dragging<Node> | undefined;
    /** F2 renames the selected node. A text that comes back says why the name can't be. */
    renameNode?: ((node: Node, name: string) => string | void) | undefined;
    /** The root gets no row; its children are the top rows. */
    showOnlyChildren?: boolean | undefined;
    collapsable?: boolean | undefined;
    /** Pixels of indentation per level. */
    rowPadding?: number | undefined;
    /** Joins branches that hold one further branch alone into one row. */
    collapseSingleChild?: boolean | undefined;
    className?: string | undefined;
    style?: CSSProperties | undefined;
}

/** Which branches are open, by level and id. A branch not seen before is as its node says. */
class Expansion {
    private readonly states = new Map<string, boolean>();

    constructor(private readonly onChange: () => void) {}

    readonly isExpanded = (node: TreeNode, level: number): boolean => {
        const key = `${level}:${node.id}`;
        const known = this.states.get(key);
        if (known === undefined) this.states.set(key, node.expanded === true);
        return known ?? node.expanded === true;
    };

    open(node: TreeNode, level: number): void {
        this.states.set(`${level}:${node.id}`, true);
    }

    invert(node: TreeNode, level: number): void {
        this.states.set(`${level}:${node.id}`, !this.isExpanded(node, level));
        this.onChange();
    }
}

/** The displayed rows. When another node gets selected that none of them shows, the branches around it open. */
function useTreeRows<Node extends TreeNode>(props: TreeProps<Node>, expansion: Expansion): TreeRowData<Node>[] {
    const { rootNode, showOnlyChildren = false, collapseSingleChild = false } = props;
    const read = () => treeRows({ rootNode, showOnlyChildren, collapseSingleChild, isExpanded: expansion.isExpanded });
    let rows = read();
    const path = rows.some(row => row.node.selected) ? undefined : pathToSelected(rootNode);
    const selected = (path?.at(-1) ?? rows.find(row => row.node.selected)?.node)?.id;
    const before = useRef(selected);
    if (path && before.current !== selected) {
        const closed = (row: TreeRowData<Node>) => row.children.length > 0 && !row.expanded && [row.node, ...row.chain].some(node => path.includes(node));
        for (let branch = rows.find(closed); branch; branch = rows.find(closed)) {
            expansion.open(branch.node, branch.level);
            rows = read();
        }
    }
    before.current = selected;
    return rows;
}

/** A tree of labelled nodes. The caller keeps the selection; the tree keeps which branches are open. */
function TreeView<Node extends TreeNode>(props: TreeProps<Node>) {
    const { selectNode, selectNodes, onDoubleClick, onContextMenu, renameNode, dragging, collapsable = true, rowPadding = 20 } = props;
    const [, redraw] = useReducer((count: number) => count + 1, 0);
    const [expansion] = useState(() => new Expansion(redraw));
    const rows = useTreeRows(props, expansion);
    type Row = TreeRowData<Node>;
    /** Without a selected row only Enter does something, and Space: whoever comes by keyboard takes the first row. */
    const onKey = ({ key }: KeyboardEvent, current: Row | undefined) => {
        if (current) return undefined;
        if ((key !== 'Enter' && key !== ' ') || rows.length === 0) return false;
        selectNode(rows[0]!.node);
        return true;
    };
    return (
        <LevelRows<Row>
            label={props.label}
            className={props.className}
            style={props.style}
            indent={rowPadding}
            rows={rows}
            empty={props.empty}
            keyOf={row => `${row.level}:${row.node.id}:${row.parent === -1 ? '' : rows[row.parent]!.node.id}`}
            levelOf={row => row.level}
            isOpen={row => (row.children.length > 0 ? row.expanded : undefined)}
            isSelected={row => row.node.selected === true}
            textOf={({ node }) => node.text ?? (typeof node.label === 'string' ? node.label : undefined)}
            renderRow={row => <Label row={row} />}
            attributesOf={row => ({
                'aria-posinset': row.position,
                'aria-setsize': row.siblings,
                className: classNames(row.node.selectable !== false && 'tree-row-selectable', row.node.className)
            })}
            select={row => selectNode(row.node)}
            selectAll={selectNodes && (rows => selectNodes(rows.map(row => row.node)))}
            toggle={
                collapsable
                    ? row => {
                          selectNode(row.node);
                          expansion.invert(row.node, row.level);
                      }
                    : undefined
            }
            open={onDoubleClick && (() => onDoubleClick())}
            onContextMenu={onContextMenu && ((row, event) => onContextMenu(row.node, event))}
            onKey={onKey}
            dragging={dragging && draggingOf(dragging, (row: Row) => row.node)}
            rename={renameNode && ((row, name) => renameNode(row.node, name))}
        />
    );
}

export const Tree = observer(TreeView) as typeof TreeView;

const Label = observer(function Label({ row: { node, chain } }: { row: TreeRowData<any> }) {
    return (
        <>
            {node.label}
            {chain.map((each: TreeNode) => (
                <Fragment key={each.id}>
                    <b className="tree-chain">/</b>
                    {each.label}
                </Fragment>
            ))}
        </>
    );
});
