import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect, useRef } from 'react';
import { capitalize } from '../../../base/common/text.ts';
import { classNames } from '../class-names.ts';
import { type Empty, showEmpty } from '../empty-state/empty-state.tsx';
import { type ChosenRowsOptions, useChosenRows } from '../list/choose-rows.ts';
import { drawRows } from '../list/draw-rows.tsx';
import './table.css';
import { ROW_HEIGHT } from '../list/row-window.ts';

/** By this class of header and body cells callers set the width of a column. */
export const columnClass = (columnName: string): string => `col${capitalize(columnName)}`;

interface VirtualTableProps extends Omit<ChosenRowsOptions, 'rowHeight' | 'coveredTop'> {
    role: 'grid' | 'treegrid';
    label?: string | undefined;
    className?: string | undefined;
    /** The cells of the header row. */
    header: ReactNode;
    columnCount: number;
    /** Shown while there are no rows. */
    empty?: Empty | undefined;
    /** Draws a row; it puts these attributes on its `tr`. */
    renderRow: (index: number, attributes: object) => ReactNode;
    /** A row to bring into view, once for each row that is named here; -1 for none. */
    revealed?: number | undefined;
}

/** A table that draws only the rows that can be seen, under a header that stays in place. */
export const VirtualTable = observer(function VirtualTable(props: VirtualTableProps) {
    const { role, label, className, header, columnCount, empty, renderRow, revealed = -1, ...options } = props;
    const { count, keyAt } = options;
    const head = useRef<HTMLTableSectionElement>(null);
    const { rows, holder, areaProps, rowProps } = useChosenRows({
        ...options,
        rowHeight: ROW_HEIGHT,
        coveredTop: () => head.current?.offsetHeight ?? 0
    });
    const revealedKey = revealed < 0 ? undefined : keyAt(revealed);
    useEffect(() => {
        if (revealedKey !== undefined) rows.scrollTo(revealed);
    }, [revealedKey]);
    return (
        <table role={role} aria-label={label} aria-rowcount={count + 1} className={classNames('table', className)} tabIndex={0} {...areaProps}>
            <thead ref={head}>
                <tr aria-rowindex={1}>{header}</tr>
            </thead>
            <tbody ref={holder}>
                {drawRows(
                    rows,
                    index => renderRow(index, { ...rowProps(index), 'aria-rowindex': index + 2 }),
                    (height, key) => (
                        <TableSpace key={key} height={height} columnCount={columnCount} />
                    )
                )}
            </tbody>
            {count === 0 && empty && (
                <tfoot className="table-empty">
                    <tr>
                        <td colSpan={columnCount}>{showEmpty(empty)}</td>
                    </tr>
                </tfoot>
            )}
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
