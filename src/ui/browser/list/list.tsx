import { observer } from 'mobx-react-lite';
import type { CSSProperties, MouseEvent, ReactNode } from 'react';
import { classNames } from '../class-names.ts';
import { type Empty, showEmpty } from '../empty-state/empty-state.tsx';
import { Icon, type IconDescription } from '../icon/icon.tsx';
import { useChosenRows } from './choose-rows.ts';
import { drawRows } from './draw-rows.tsx';
import { RenameField } from './rename-field.tsx';
import { RowDropMark } from './row-drop-mark.tsx';
import { type Dragging, draggingOf } from './row-dragging.ts';
import './list.css';
import { ROW_HEIGHT } from './row-window.ts';

export interface ListNode {
    id: string | number;
    /** Shown when the list has no renderer. */
    label?: ReactNode;
    /** What typing first letters finds, and what is renamed: needed where the label is a view. */
    text?: string | undefined;
    selected?: boolean | undefined;
}

export interface ListProps<Node extends ListNode> {
    nodes: readonly Node[];
    /** Shown while there are no nodes. */
    empty?: Empty | undefined;
    /** The name that assistive technology reads. */
    label?: string | undefined;
    renderNode?: ((node: Node) => ReactNode) | undefined;
    selectNode?: ((node: Node) => void) | undefined;
    /** Given: several nodes can be selected. */
    selectNodes?: ((nodes: Node[]) => void) | undefined;
    onDoubleClick?: ((node: Node) => void) | undefined;
    /** The event says where the menu belongs. */
    onContextMenu?: ((node: Node, event: MouseEvent) => void) | undefined;
    dragging?: Dragging<Node> | undefined;
    /** F2 renames the selected node. A text that comes back says why the name can't be. */
    renameNode?: ((node: Node, name: string) => string | void) | undefined;
    className?: string | undefined;
    style?: CSSProperties | undefined;
    tabIndex?: number | undefined;
}

/**
 * A column of selectable items. The caller keeps the selection: it marks nodes as `selected`. Arrow keys, Page Up and
 * Down, Home, End and first letters move the selection; Enter does what a double click does.
 */
function ListView<Node extends ListNode>(props: ListProps<Node>) {
    const { nodes, renderNode, selectNode, selectNodes, onDoubleClick, onContextMenu, renameNode } = props;
    const nameOf = ({ text, label }: Node) => text ?? (typeof label === 'string' ? label : undefined);
    const chosen = useChosenRows({
        count: nodes.length,
        keyAt: index => nodes[index].id,
        rowHeight: ROW_HEIGHT,
        isSelected: index => nodes[index].selected === true,
        select: selectNode && (index => selectNode(nodes[index])),
        selectAll: selectNodes && (indexes => selectNodes(indexes.map(index => nodes[index]))),
        open: onDoubleClick && (index => onDoubleClick(nodes[index])),
        textAt: index => nameOf(nodes[index]),
        onContextMenu: onContextMenu && ((index, event) => onContextMenu(nodes[index], event)),
        dragging: props.dragging && draggingOf(props.dragging, (index: number) => nodes[index]),
        rename: renameNode && ((index, name) => renameNode(nodes[index], name))
    });
    const { rows, holder, areaProps, rowProps, renamed, setRenamed } = chosen;
    return (
        <div
            role="listbox"
            aria-label={props.label}
            className={classNames('list', selectNode && 'list-selectable', props.className)}
            style={props.style}
            tabIndex={props.tabIndex ?? (selectNode ? 0 : undefined)}
            {...areaProps}
        >
            <div ref={holder} role="presentation" className="row-holder">
                {drawRows(rows, index => {
                    const node = nodes[index];
                    return (
                        <div key={node.id} role="option" aria-posinset={index + 1} aria-setsize={nodes.length} className="row" {...rowProps(index)}>
                            {renamed === node.id ? (
                                <RenameField text={nameOf(node) ?? ''} rename={name => renameNode!(node, name)} onEnd={() => setRenamed(undefined)} />
                            ) : renderNode ? (
                                renderNode(node)
                            ) : (
                                <span className="row-text">{node.label}</span>
                            )}
                        </div>
                    );
                })}
                <RowDropMark mark={chosen.dropMark} />
            </div>
            {nodes.length === 0 && showEmpty(props.empty)}
        </div>
    );
}

export const List = observer(ListView) as typeof ListView;

export interface ListItemProps {
    label: ReactNode;
    leftIcon?: IconDescription | undefined;
    leftIconSize?: number | undefined;
    leftIconClassName?: string | undefined;
    rightIcon?: IconDescription | undefined;
    rightIconSize?: number | undefined;
    rightIconClassName?: string | undefined;
}

/** The content of a row: an icon, the label on one line, and an icon at the end if one is given. */
export function ListItem(props: ListItemProps) {
    const icon = (description: IconDescription, size: number | undefined, className: string | undefined) =>
        typeof description === 'string' ? <Icon icon={description} size={size} className={className} /> : description;
    return (
        <div className="list-item">
            <span className="list-item-icon">{props.leftIcon && icon(props.leftIcon, props.leftIconSize, props.leftIconClassName)}</span>
            <span className="row-text">{props.label}</span>
            {props.rightIcon && (
                <span className="list-item-icon">{icon(props.rightIcon, props.rightIconSize, props.rightIconClassName)}</span>
            )}
        </div>
    );
}

export interface ListContainerProps {
    minHeight?: number | undefined;
    maxHeight?: number | undefined;
    maxWidth?: number | undefined;
    tabIndex?: number | undefined;
    className?: string | undefined;
    children?: ReactNode;
}

/** A framed box that scrolls the list inside it. */
export function ListContainer({ minHeight, maxHeight = 240, maxWidth, tabIndex, className, children }: ListContainerProps) {
    return (
        <div className={classNames('list-container', className)} tabIndex={tabIndex} style={{ minHeight, maxHeight, maxWidth }}>
            {children}
        </div>
    );
}
