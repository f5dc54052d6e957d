import { observer } from 'mobx-react-lite';
import { type CSSProperties, type KeyboardEvent, type MouseEvent, type ReactNode, useId, useRef } from 'react';
import { classNames } from '../class-names.ts';
import { Icon, type IconDescription } from '../icon/icon.tsx';
import { ownEvent } from './own-event.ts';
import { rowForKey, TypeAhead } from './row-keys.ts';
import { useVirtualRows } from './use-virtual-rows.ts';
import './list.css';

export interface ListNode {
    id: string | number;
    /** Shown when the list has no renderer. */
    label?: ReactNode;
    selected?: boolean | undefined;
}

export interface ListProps<Node extends ListNode> {
    nodes: readonly Node[];
    /** The name that assistive technology reads. */
    label?: string | undefined;
    renderNode?: ((node: Node) => ReactNode) | undefined;
    selectNode?: ((node: Node) => void) | undefined;
    onDoubleClick?: ((node: Node) => void) | undefined;
    /** The event says where the menu belongs. */
    onContextMenu?: ((node: Node, event: MouseEvent) => void) | undefined;
    className?: string | undefined;
    style?: CSSProperties | undefined;
    tabIndex?: number | undefined;
}

/**
 * A column of selectable items. The caller keeps the selection: it marks nodes as `selected`. Arrow keys, Page Up and
 * Down, Home, End and first letters move the selection; Enter does what a double click does.
 */
function ListView<Node extends ListNode>(props: ListProps<Node>) {
    const { nodes, renderNode, selectNode, onDoubleClick, onContextMenu } = props;
    const { rows, holder } = useVirtualRows({ count: nodes.length, keyAt: index => nodes[index].id, rowHeight: 26 });
    const typeAhead = useRef(new TypeAhead()).current;
    const list = useRef<HTMLDivElement>(null);
    const prefix = useId();

    const textAt = (index: number): string => {
        const { label } = nodes[index];
        return typeof label === 'string' ? label : (list.current!.querySelector(`[data-row="${index}"]`)?.textContent ?? '');
    };
    const onKeyDown = (event: KeyboardEvent) => {
        if (!selectNode || event.target !== event.currentTarget || event.ctrlKey || event.altKey || event.metaKey) return;
        const current = nodes.findIndex(node => node.selected);
        const index =
            rowForKey(event.key, current, nodes.length, rows.page) ??
            typeAhead.find(event.key, event.timeStamp, current, nodes.length, textAt);
        if (index !== undefined) {
            selectNode(nodes[index]);
            rows.scrollTo(index);
        } else if (event.key === 'Enter' && current !== -1 && onDoubleClick) onDoubleClick(nodes[current]);
        else return;
        event.preventDefault();
        event.stopPropagation();
    };

    const selected = nodes.find(node => node.selected);
    return (
        <div
            ref={list}
            role="listbox"
            aria-label={props.label}
            className={classNames('list', selectNode && 'list-selectable', props.className)}
            style={props.style}
            tabIndex={props.tabIndex ?? (selectNode ? 0 : undefined)}
            aria-activedescendant={selected && `${prefix}${selected.id}`}
            onKeyDown={onKeyDown}
        >
            <div ref={holder} role="presentation" className="row-holder" style={{ paddingTop: rows.before, paddingBottom: rows.after }}>
                {nodes.slice(rows.first, rows.end).map((node, index) => (
                    <div
                        key={node.id}
                        id={`${prefix}${node.id}`}
                        role="option"
                        aria-selected={node.selected === true}
                        aria-posinset={rows.first + index + 1}
                        aria-setsize={nodes.length}
                        data-row={rows.first + index}
                        className="row"
                        onClick={selectNode && ownEvent(() => selectNode(node))}
                        onDoubleClick={onDoubleClick && ownEvent(() => onDoubleClick(node))}
                        onContextMenu={onContextMenu && ownEvent(event => onContextMenu(node, event))}
                    >
                        {renderNode ? renderNode(node) : <span className="row-text">{node.label}</span>}
                    </div>
                ))}
            </div>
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
