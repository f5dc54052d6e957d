import { observer } from 'mobx-react-lite';
import { type CSSProperties, type FocusEventHandler, type HTMLAttributes, type KeyboardEvent, type MouseEvent, type ReactNode, type Ref, useImperativeHandle } from 'react';
import { classNames } from '../class-names.ts';
import { type Empty, showEmpty } from '../empty-state/empty-state.tsx';
import { useChosenRows } from '../list/choose-rows.ts';
import { drawRows } from '../list/draw-rows.tsx';
import { RenameField } from '../list/rename-field.tsx';
import { RowDropMark } from '../list/row-drop-mark.tsx';
import { type Dragging, draggingOf } from '../list/row-dragging.ts';
import type { RowKey } from '../list/row-heights.ts';
import { Triangle } from './triangle.tsx';
import '../list/list.css';
import './tree.css';
import { ROW_HEIGHT } from '../list/row-window.ts';

/** What the owner of rows can ask for. */
export interface LevelRowsHandle {
    /** Brings a row into view, if it is displayed. */
    reveal(key: RowKey): void;
    /** Lets the user type a new name for the row. */
    rename(key: RowKey): void;
}

export interface LevelRowsProps<Row> {
    ref?: Ref<LevelRowsHandle> | undefined;
    /** The name that assistive technology reads. */
    label?: string | undefined;
    /** The displayed rows in order, those of open branches after their own. */
    rows: readonly Row[];
    /** Shown while there are no rows. */
    empty?: Empty | undefined;
    /** Identity of a row among all. */
    keyOf: (row: Row) => RowKey;
    /** 0 for the top rows. */
    levelOf: (row: Row) => number;
    /** Whether the row's branch is open; nothing for a row that can't be opened. */
    isOpen: (row: Row) => boolean | undefined;
    isSelected: (row: Row) => boolean;
    /** The text of a row: what typing first letters finds, and what is renamed. */
    textOf: (row: Row) => string | undefined;
    /** What the row shows after its triangle. Without it, its text. */
    renderRow?: ((row: Row) => ReactNode) | undefined;
    /** Further attributes of the row's element. */
    attributesOf?: ((row: Row) => HTMLAttributes<HTMLElement>) | undefined;
    select: (row: Row) => void;
    /** Given: several rows can be selected. */
    selectAll?: ((rows: Row[]) => void) | undefined;
    /** Opens or closes the row's branch. */
    toggle?: ((row: Row) => void) | undefined;
    /** A double click, or Enter. */
    open?: ((row: Row) => void) | undefined;
    onContextMenu?: ((row: Row, event: MouseEvent) => void) | undefined;
    onKey?: ((event: KeyboardEvent, current: Row | undefined) => boolean | undefined) | undefined;
    dragging?: Dragging<Row> | undefined;
    /** Takes the new name of a row; F2 asks for one. A text that comes back says why the name can't be. */
    rename?: ((row: Row, name: string) => string | void) | undefined;
    /** Shows the selected row when the view opens too, not only when another one is selected elsewhere. */
    revealAtStart?: boolean | undefined;
    /** Pixels of a level. */
    indent?: number | undefined;
    className?: string | undefined;
    style?: CSSProperties | undefined;
    tabIndex?: number | undefined;
    onFocus?: FocusEventHandler | undefined;
}

/**
 * Rows with levels: what every tree is made of. The owner gives the displayed rows, and keeps which of them are selected
 * and open. Beside the keys of all rows, Left closes a branch or goes to the row that holds this one, and Right opens.
 */
function LevelRowsView<Row>(props: LevelRowsProps<Row>) {
    const { rows: data, keyOf, levelOf, isOpen, isSelected, textOf, select, selectAll, toggle, open, onContextMenu, rename, indent = 18 } = props;
    const at = <Result,>(use: ((row: Row) => Result) | undefined) => use && ((index: number) => use(data[index]!));
    const parentAt = (index: number): number => {
        let parent = index - 1;
        while (parent >= 0 && levelOf(data[parent]!) >= levelOf(data[index]!)) parent--;
        return parent;
    };
    const onKey = (event: KeyboardEvent, current: number): boolean | undefined => {
        const row = data[current];
        const taken = props.onKey?.(event, row);
        if (taken !== undefined || !row || event.ctrlKey || event.altKey || event.metaKey || event.shiftKey) return taken;
        if (event.key === 'ArrowLeft') {
            if (isOpen(row) && toggle) toggle(row);
            else select(data[Math.max(0, parentAt(current))]!);
            return true;
        }
        if (event.key !== 'ArrowRight') return undefined;
        if (isOpen(row) === false) toggle?.(row);
        return false;
    };
    const chosen = useChosenRows({
        count: data.length,
        keyAt: index => keyOf(data[index]!),
        rowHeight: ROW_HEIGHT,
        isSelected: index => isSelected(data[index]!),
        select: at(select),
        selectAll: selectAll && (indexes => selectAll(indexes.map(index => data[index]!))),
        open: at(open),
        textAt: at(textOf),
        onContextMenu: onContextMenu && ((index, event) => onContextMenu(data[index]!, event)),
        onKey,
        dragging: props.dragging && { ...draggingOf(props.dragging, (index: number) => data[index]!), parentAt, indent },
        rename: rename && ((index, name) => rename(data[index]!, name)),
        revealAtStart: props.revealAtStart
    });
    const { rows, holder, current, areaProps, rowProps, renamed, setRenamed } = chosen;
    useImperativeHandle(props.ref, () => ({
        reveal: key => rows.scrollTo(data.findIndex(row => keyOf(row) === key)),
        rename: key => setRenamed(key)
    }));
    return (
        <div
            role="tree"
            aria-label={props.label}
            className={classNames('tree', current === -1 && 'tree-unselected', props.className)}
            style={props.style}
            tabIndex={props.tabIndex ?? 0}
            onFocus={props.onFocus}
            {...areaProps}
        >
            <div ref={holder} role="presentation" className="row-holder">
                {drawRows(rows, index => {
                    const row = data[index]!;
                    const key = keyOf(row);
                    const { className, ...attributes } = props.attributesOf?.(row) ?? {};
                    return (
                        <div
                            key={key}
                            role="treeitem"
                            aria-level={levelOf(row) + 1}
                            aria-expanded={isOpen(row)}
                            className={classNames('row', className)}
                            style={{ paddingLeft: `calc(var(--space-2) + ${levelOf(row) * indent}px)` }}
                            {...attributes}
                            {...rowProps(index)}
                        >
                            <Triangle expanded={isOpen(row) === true} onClick={toggle && isOpen(row) !== undefined ? () => toggle(row) : undefined} />
                            {renamed === key ? (
                                <RenameField text={textOf(row) ?? ''} rename={name => rename!(row, name)} onEnd={() => setRenamed(undefined)} />
                            ) : (
                                <span className="row-text">{props.renderRow ? props.renderRow(row) : textOf(row)}</span>
                            )}
                        </div>
                    );
                })}
                <RowDropMark mark={chosen.dropMark} />
            </div>
            {data.length === 0 && showEmpty(props.empty)}
        </div>
    );
}

export const LevelRows = observer(LevelRowsView) as typeof LevelRowsView;
