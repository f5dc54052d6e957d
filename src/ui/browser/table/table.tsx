import { observer } from 'mobx-react-lite';
import { type PointerEvent, type ReactNode, useRef, useState } from 'react';
import { humanize } from '../../../base/common/text.ts';
import { classNames } from '../class-names.ts';
import type { Empty } from '../empty-state/empty-state.tsx';
import { GuardShown } from '../guard-shown/guard-shown.tsx';
import { Icon } from '../icon/icon.tsx';
import { readViewState, writeViewState } from '../view-state.ts';
import { defaultSortOrder, firstSorting, isSortOrder, sortBy, RowSorter, type SortOrderEntry } from './sort-order.ts';
import { columnClass, VirtualTable } from './virtual-table.tsx';

export interface TableColumn {
    /** The member of the rows that the column shows, and its identity. */
    name: string;
    title: ReactNode;
    sortEnabled?: boolean | undefined;
}

/** Beside these, a row has per column a value under the column's name, or a view under that name and "Component". */
export interface TableRow {
    id: string | number;
    className?: string | undefined;
    /** Whether the row is the selected one, for assistive technology and the highlight. */
    selected?: boolean | undefined;
    onClick?: (() => void) | undefined;
    onDoubleClick?: (() => void) | undefined;
    /** For rows that others may have written: if the window stands still with one, only its last column, "actions", is drawn from then on. */
    guard?: { id: string; name: string } | undefined;
}

export interface TableProps {
    /** The name that assistive technology reads. */
    label?: string | undefined;
    columns: readonly TableColumn[];
    rows: readonly TableRow[];
    /** Shown while there are no rows. */
    empty?: Empty | undefined;
    /** Where the sort order is kept. Tables with the same one share it. */
    persistId: string;
    defaultSortColumn?: string | undefined;
    /** The id of a row that was just added: it is brought into view as soon as it is there. */
    addedRow?: string | number | undefined;
    className?: string | undefined;
}

/** The sort order: read with every new set of properties, and stored when the user changes it. */
function useSortOrder(props: TableProps) {
    const { columns, persistId, defaultSortColumn } = props;
    const key = `${persistId}/sort-order`;
    const read = () => readViewState(key, isSortOrder, defaultSortOrder(columns, defaultSortColumn));
    const [, redraw] = useState<object>();
    const state = useRef<{ props?: TableProps; order: SortOrderEntry[] }>({ order: [] }).current;
    if (state.props !== props) Object.assign(state, { props, order: read() });
    const click = (columnName: string) => {
        const order = sortBy(state.order, columns, columnName);
        if (JSON.stringify(order) === JSON.stringify(state.order)) return;
        state.order = order;
        writeViewState(key, order);
        redraw({});
    };
    return { order: state.order, click };
}

/** Rows under column headers that sort them. Up, Down, Home and End choose a row as a click does, Enter opens it. */
export const Table = observer(function Table(props: TableProps) {
    const { columns, rows, className, addedRow } = props;
    const { order, click } = useSortOrder(props);
    const [sorter] = useState(() => new RowSorter());
    sorter.sort(rows, order, columns);
    const rowAt = (place: number) => rows[sorter.at(place)];
    const [chosen, choose] = useState<string | number>();
    const marked = rows.findIndex(row => row.selected);
    const current = sorter.find(marked === -1 ? rows.findIndex(row => row.id === chosen) : marked);
    const first = firstSorting(order, columns);
    return (
        <VirtualTable
            role="grid"
            label={props.label}
            className={className}
            anchor="position"
            columnCount={columns.length}
            header={columns.map(column => (
                <HeaderCell
                    key={column.name}
                    column={column}
                    sorting={first?.columnName === column.name ? first : undefined}
                    onClick={() => click(column.name)}
                />
            ))}
            count={rows.length}
            empty={props.empty}
            keyAt={index => rowAt(index).id}
            isSelected={index => index === current}
            revealed={addedRow === undefined ? -1 : sorter.find(rows.findIndex(row => row.id === addedRow))}
            select={index => {
                choose(rowAt(index).id);
                rowAt(index).onClick?.();
            }}
            open={rows.some(row => row.onDoubleClick) ? index => rowAt(index).onDoubleClick?.() : undefined}
            renderRow={(index, attributes) => (
                <BodyRow key={rowAt(index).id} row={rowAt(index)} columns={columns} attributes={attributes} />
            )}
        />
    );
});

interface HeaderCellProps {
    column: TableColumn;
    /** Given for the column that the rows are sorted by. */
    sorting: SortOrderEntry | undefined;
    onClick: () => void;
}

function HeaderCell({ column, sorting, onClick }: HeaderCellProps) {
    if (!column.sortEnabled) return <th className={columnClass(column.name)}>{column.title}</th>;
    const icon = !sorting ? 'unfold_more' : sorting.asc ? 'arrow_drop_up' : 'arrow_drop_down';
    return (
        <th className={columnClass(column.name)} aria-sort={!sorting ? 'none' : sorting.asc ? 'ascending' : 'descending'}>
            <button
                type="button"
                className={classNames('table-sorter', sorting && 'table-sorter-first')}
                aria-label={column.title ? undefined : humanize(column.name)}
                onClick={onClick}
            >
                <span>{column.title}</span>
                <Icon icon={`material:${icon}`} size={sorting ? 18 : 14} />
            </button>
        </th>
    );
}

interface BodyRowProps {
    row: TableRow;
    columns: readonly TableColumn[];
    attributes: object;
}

/** What is cut off can be read where the pointer is. */
function tellWhole({ currentTarget: cell }: PointerEvent<HTMLElement>): void {
    cell.title = cell.scrollWidth > cell.clientWidth ? cell.innerText : '';
}

const BodyRow = observer(function BodyRow({ row, columns, attributes }: BodyRowProps) {
    const members = row as unknown as Record<string, ReactNode>;
    const renderCell = ({ name }: TableColumn) => (
        <td key={name} className={columnClass(name)} onPointerEnter={tellWhole}>
            {`${name}Component` in row ? members[`${name}Component`] : members[name]}
        </td>
    );
    const guarded = row.guard ? columns.filter(({ name }) => name !== 'actions') : [];
    return (
        <tr {...attributes} className={row.className}>
            {row.guard && (
                <GuardShown {...row.guard} frame={passedOver => <td colSpan={guarded.length}>{passedOver}</td>}>
                    {guarded.map(renderCell)}
                </GuardShown>
            )}
            {columns.slice(guarded.length).map(renderCell)}
        </tr>
    );
});
