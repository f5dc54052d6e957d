import { observer } from 'mobx-react-lite';
import { type KeyboardEvent, type ReactNode, useEffect, useRef } from 'react';
import { capitalize } from '../../../base/common/text.ts';
import { classNames } from '../class-names.ts';
import type { RowKey } from '../list/row-heights.ts';
import { rowForKey } from '../list/row-keys.ts';
import type { RowAnchor } from '../list/row-window.ts';
import { useVirtualRows } from '../list/use-virtual-rows.ts';
import './table.css';

/** By this class of header and body cells callers set the width of a column. */
export const columnClass = (columnName: string): string => `col${capitalize(columnName)}`;

interface VirtualTableProps {
    role: 'grid' | 'treegrid';
    label?: string | undefined;
    className?: string | undefined;
    /** The cells of the header row. */
    header: ReactNode;
    columnCount: number;
    count: number;
    keyAt: (index: number) => RowKey;
    /** Draws a row; it puts these attributes on its `tr`. */
    renderRow: (index: number, attributes: { 'data-row': number; 'aria-rowindex': number }) => ReactNode;
    anchor: RowAnchor;
    /** The row that keys start from, -1 for none. */
    current: number;
    /** A row to bring into view, once for each row that is named here; -1 for none. */
    revealed?: number | undefined;
    /** Moves to a row by key. */
    onMove: (index: number) => void;
    /** Gets the keys that do not move. */
    onKey?: ((event: KeyboardEvent) => void) | undefined;
}

/** A table that draws only the rows that can be seen, under a header that stays in place. */
export const VirtualTable = observer(function VirtualTable(props: VirtualTableProps) {
    const { role, label, className, header, columnCount, count, keyAt, renderRow, anchor, current, revealed = -1, onMove, onKey } = props;
    const head = useRef<HTMLTableSectionElement>(null);
    const { rows, holder } = useVirtualRows({
        count,
        keyAt,
        rowHeight: 27,
        anchor,
        coveredTop: () => head.current?.offsetHeight ?? 0
    });
    const revealedKey = revealed < 0 ? undefined : keyAt(revealed);
    useEffect(() => {
        if (revealedKey !== undefined) rows.scrollTo(revealed);
    }, [revealedKey]);
    const onKeyDown = (event: KeyboardEvent) => {
        if (event.target !== event.currentTarget || event.ctrlKey || event.altKey || event.metaKey) return;
        const index = rowForKey(event.key, current, count, rows.page);
        if (index === undefined) return onKey?.(event);
        event.preventDefault();
        event.stopPropagation();
        onMove(index);
        rows.scrollTo(index);
    };
    return (
        <table role={role} aria-label={label} aria-rowcount={count + 1} className={classNames('table', className)} tabIndex={0} onKeyDown={onKeyDown}>
            <thead ref={head}>
                <tr aria-rowindex={1}>{header}</tr>
            </thead>
            <tbody ref={holder}>
                <TableSpace height={rows.before} columnCount={columnCount} />
                {Array.from({ length: rows.end - rows.first }, (_, offset) =>
                    renderRow(rows.first + offset, { 'data-row': rows.first + offset, 'aria-rowindex': rows.first + offset + 2 })
                )}
                <TableSpace height={rows.after} columnCount={columnCount} />
            </tbody>
        </table>
    );
});

/** Stands for the rows before or after those that are drawn. */
export const TableSpace = ({ height, columnCount }: { height: number; columnCount: number }) =>
    height > 0 && (
        <tr aria-hidden className="table-space" style={{ height }}>
            <td colSpan={columnCount} />
        </tr>
    );
