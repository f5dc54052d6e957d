/*
 * Shows a table list as charts above an editable grid of its steps, with menus to insert and
 * delete rows. The charts, the menus and the grid share the selected cell, and the charts and
 * menus move the focus through the handle that the grid provides. A menu action computes its
 * change from the current data, hands it to `editListData` and then asks the grid to focus a cell.
 * Errors of the grid appear in the toolbar.
 */
import { observer } from 'mobx-react-lite';
import { type RefObject, useMemo, useRef, useState } from 'react';
import { DropdownButtonAction, DropdownItem } from '../../../ui/browser/action/dropdown-actions.tsx';
import { Body, Toolbar } from '../../../ui/browser/header/header.tsx';
import { Splitter } from '../../../ui/browser/splitter/splitter.tsx';
import type { TableData } from '../../common/list-data.ts';
import { displayOption } from '../charts/display-option.ts';
import { createListCharts } from '../charts/list-charts.tsx';
import { editListData, type ListOwner } from '../model/edit-list.ts';
import type { TableList } from '../model/instrument-list.ts';
import { selectedCell } from '../model/selected-cell.ts';
import { ListChartsView } from './list-charts-view.tsx';
import { clearColumnFromCursorDown, deleteAll, deleteAllFromCursorDown, deleteRow, insertRowAbove, insertRowBelow } from './table-changes.ts';
import { Table, type TableHandle } from './table-grid.tsx';
import './list-editor.css';

interface EditorProps {
    owner: ListOwner;
    list: TableList;
}

/** The charts of a table above its steps. */
export const TableDetailsView = observer(function TableDetailsView({ owner, list }: EditorProps) {
    // Filled by `Table` further down. It is empty until the grid is mounted, hence the optional
    // calls.
    const table = useRef<TableHandle>(null);
    const option = displayOption.value;
    const charts = useMemo(() => {
        // Reads the selected cell when it is called, not when the charts are built. So a new
        // selection needs no new controller, and the selection is no dependency of the memo.
        const onSelectRow = () => table.current?.focusCell(selectedCell.index, selectedCell.key);
        return createListCharts(list, { instrument: owner.instrument, displayOption: option, mode: 'editable', owner, onSelectRow });
    }, [owner, list, option]);
    return (
        <Splitter type="vertical" sizes="66%|34%" persistId="instrument/lists/table" childrenOverflow="hidden|hidden">
            <ListChartsView owner={owner} list={list} charts={charts} />
            <div className="vertical-layout">
                <Steps table={table} owner={owner} list={list} />
            </div>
        </Splitter>
    );
});

type Change = typeof deleteRow;

/**
 * Reads the list and the selected cell while rendering, so the menu items follow both. It also
 * keeps the error text, which the grid sets and the toolbar shows.
 */
const Steps = observer(function Steps({ table, owner, list }: EditorProps & { table: RefObject<TableHandle | null> }) {
    const [error, setError] = useState<string>();
    const { data, numPoints } = list;
    // At the maximum no row can be inserted, but deleting stays possible.
    const isFull = numPoints >= owner.instrument.listsMaxPointsProperty;
    const { index, key } = selectedCell;
    // Makes a menu item for one change. `target` is the row that gets the focus afterwards: the
    // selected one by default, the next one after inserting below, and the first one after
    // deleting all.
    const item = (text: string, change: Change, { target = index, isEnabled = true } = {}) => {
        // Tried out on each rendering: the result decides whether the item is enabled, and the
        // same result is applied on a click. This works because the changes return new data and
        // leave the list as it is.
        const changed: Partial<TableData> | undefined = change(data, { index, key });
        const run = () => {
            // The edit comes before the focus, since the target row may exist only after it.
            // `focusCell` itself waits until the change is drawn.
            if (changed) editListData(owner, list, changed);
            table.current?.focusCell(target, key);
        };
        // `deleteAll` stays enabled even when there is nothing to delete; a click then just moves
        // the focus to the first row.
        return <DropdownItem text={text} disabled={!isEnabled || (!changed && change !== deleteAll)} onClick={run} />;
    };
    return (
        <>
            <Toolbar className="list-tools">
                <DropdownButtonAction text="Insert" title="Insert rows">
                    {item('Insert row above', insertRowAbove, { isEnabled: !isFull })}
                    {item('Insert row below', insertRowBelow, { target: index + 1, isEnabled: !isFull })}
                </DropdownButtonAction>
                <DropdownButtonAction text="Delete" title="Delete cells">
                    {item('Delete row', deleteRow)}
                    {item('Clear column from cursor down', clearColumnFromCursorDown)}
                    {item('Delete all from cursor down', deleteAllFromCursorDown)}
                    {item('Delete all', deleteAll, { target: 0 })}
                </DropdownButtonAction>
                {isFull && <span>Max no. of points reached.</span>}
                {error !== undefined && (
                    <span role="alert" className="list-error">
                        {error}
                    </span>
                )}
            </Toolbar>
            <Body className="list-steps">
                <div>
                    <Table ref={table} owner={owner} list={list} setError={setError} />
                </div>
            </Body>
        </>
    );
});
