import { observer } from 'mobx-react-lite';
import { type CSSProperties, Fragment, type KeyboardEvent, useId, useReducer, useRef, useState } from 'react';
import { classNames } from '../class-names.ts';
import { ownEvent } from '../list/own-event.ts';
import { rowForKey, TypeAhead } from '../list/row-keys.ts';
import { useVirtualRows } from '../list/use-virtual-rows.ts';
import { Triangle } from './triangle.tsx';
import { treeRows, type TreeNode, type TreeRowData } from './tree-rows.ts';
import '../list/list.css';
import './tree.css';

export type { TreeNode };

export interface TreeProps<Node extends TreeNode> {
    /** The name that assistive technology reads. */
    label?: string | undefined;
    rootNode: Node;
    selectNode: (node: Node) => void;
    /** The node is the one that the click before has selected. */
    onDoubleClick?: (() => void) | undefined;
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
    private readonly open = new Map<string, boolean>();

    constructor(private readonly onChange: () => void) {}

    readonly isExpanded = (node: TreeNode, level: number): boolean => {
        const key = `${level}:${node.id}`;
        const known = this.open.get(key);
        if (known === undefined) this.open.set(key, node.expanded === true);
        return known ?? node.expanded === true;
    };

    invert(node: TreeNode, level: number): void {
        this.open.set(`${level}:${node.id}`, !this.isExpanded(node, level));
        this.onChange();
    }
}

/** A tree of labelled nodes. The caller keeps the selection; the tree keeps which branches are open. */
function TreeView<Node extends TreeNode>(props: TreeProps<Node>) {
    const { rootNode, showOnlyChildren = false, collapsable = true, collapseSingleChild = false } = props;
    const [, redraw] = useReducer((count: number) => count + 1, 0);
    const [expansion] = useState(() => new Expansion(redraw));
    const rows = treeRows({ rootNode, showOnlyChildren, collapseSingleChild, isExpanded: expansion.isExpanded });
    return <TreeRows {...props} collapsable={collapsable} data={rows} invert={row => expansion.invert(row.node, row.level)} />;
}

export const Tree = observer(TreeView) as typeof TreeView;

interface TreeRowsProps<Node extends TreeNode> extends TreeProps<Node> {
    data: TreeRowData<Node>[];
    invert: (row: TreeRowData<Node>) => void;
}

/** Apart from the tree, so that scrolling draws rows without walking through all nodes. */
const TreeRows = observer(function TreeRows(props: TreeRowsProps<any>) {
    const { data, selectNode, onDoubleClick, collapsable, rowPadding = 20, className, style } = props;
    const area = useRef<HTMLDivElement>(null);
    const prefix = useId();
    const { rows, holder } = useVirtualRows({
        count: data.length,
        keyAt: index => `${data[index].level}:${data[index].node.id}`,
        rowHeight: 26
    });
    const invert = (row: TreeRowData<TreeNode>) => {
        selectNode(row.node);
        props.invert(row);
    };
    const select = (index: number) => {
        selectNode(data[index].node);
        rows.scrollTo(index);
    };
    const selected = data.findIndex(row => row.node.selected);
    const onKeyDown = useTreeKeys({ area, data, selected, collapsable, select, invert, onDoubleClick, page: () => rows.page });

    return (
        <div
            ref={area}
            role="tree"
            aria-label={props.label}
            className={classNames('tree', selected === -1 && 'tree-unselected', className)}
            style={style}
            tabIndex={0}
            aria-activedescendant={selected === -1 ? undefined : `${prefix}${selected}`}
            onKeyDown={onKeyDown}
        >
            <div ref={holder} role="presentation" className="row-holder" style={{ paddingTop: rows.before, paddingBottom: rows.after }}>
                {data.slice(rows.first, rows.end).map((row, offset) => {
                    const index = rows.first + offset;
                    return (
                        <TreeRow
                            key={`${row.level}:${row.node.id}:${row.parent === -1 ? '' : data[row.parent].node.id}`}
                            id={`${prefix}${index}`}
                            index={index}
                            row={row}
                            indent={row.level * rowPadding}
                            onSelect={() => selectNode(row.node)}
                            onInvert={collapsable && row.children.length > 0 ? () => invert(row) : undefined}
                            onDoubleClick={onDoubleClick}
                        />
                    );
                })}
            </div>
        </div>
    );
});

interface TreeKeys {
    area: React.RefObject<HTMLDivElement | null>;
    data: TreeRowData<TreeNode>[];
    selected: number;
    collapsable: boolean | undefined;
    select: (index: number) => void;
    invert: (row: TreeRowData<TreeNode>) => void;
    onDoubleClick: (() => void) | undefined;
    page: () => number;
}

function useTreeKeys({ area, data, selected, collapsable, select, invert, onDoubleClick, page }: TreeKeys) {
    const typeAhead = useRef(new TypeAhead()).current;
    const textAt = (index: number): string => {
        const { label } = data[index].node;
        return typeof label === 'string' ? label : (area.current!.querySelector(`[data-row="${index}"]`)?.textContent ?? '');
    };
    const act = (event: KeyboardEvent): boolean => {
        const { key } = event;
        if (selected === -1) {
            // Whoever comes by keyboard takes the first row, and moves on from there.
            if ((key === 'Enter' || key === ' ') && data.length > 0) select(0);
            return key === 'Enter' || key === ' ';
        }
        const row = data[selected];
        if (key === 'ArrowRight') {
            if (collapsable && row.children.length > 0 && !row.expanded) invert(row);
            return false;
        }
        if (key === 'ArrowLeft') {
            if (!row.expanded) select(Math.max(0, row.parent));
            else if (collapsable) invert(row);
            return true;
        }
        if (key === 'Enter') {
            onDoubleClick?.();
            return onDoubleClick !== undefined;
        }
        const next =
            rowForKey(key, selected, data.length, page()) ?? typeAhead.find(key, event.timeStamp, selected, data.length, textAt);
        if (next !== undefined) select(next);
        return next !== undefined;
    };
    return (event: KeyboardEvent) => {
        if (event.target !== event.currentTarget || event.ctrlKey || event.altKey || event.metaKey) return;
        if (act(event)) event.preventDefault();
    };
}

interface TreeRowProps {
    id: string;
    index: number;
    row: TreeRowData<TreeNode>;
    indent: number;
    onSelect: () => void;
    /** Absent: the row has no triangle. */
    onInvert: (() => void) | undefined;
    onDoubleClick: (() => void) | undefined;
}

const TreeRow = observer(function TreeRow({ id, index, row, indent, onSelect, onInvert, onDoubleClick }: TreeRowProps) {
    const { node } = row;
    return (
        <div
            id={id}
            role="treeitem"
            aria-selected={node.selected === true}
            aria-level={row.level + 1}
            aria-posinset={row.position}
            aria-setsize={row.siblings}
            aria-expanded={row.children.length > 0 ? row.expanded : undefined}
            data-row={index}
            className={classNames('row', node.selectable !== false && 'tree-row-selectable', node.className)}
            style={{ paddingLeft: `calc(var(--space-2) + ${indent}px)` }}
            onClick={ownEvent(onSelect)}
            onDoubleClick={onDoubleClick && ownEvent(onDoubleClick)}
        >
            <Triangle expanded={row.expanded} onClick={onInvert} />
            <span className="row-text">
                {node.label}
                {row.chain.map(each => (
                    <Fragment key={each.id}>
                        <b className="tree-chain">/</b>
                        {each.label}
                    </Fragment>
                ))}
            </span>
        </div>
    );
});
