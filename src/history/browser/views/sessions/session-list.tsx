/*
 * Draws the sessions as a table with two sortable columns, of which only some rows are in the page
 * at a time. The shared session model supplies either the present or the deleted sessions; these
 * are sorted with their last activities, and the virtual rows then address them by their index in
 * the sorted array. A click on a header changes the order and saves it for the next time, and a
 * click on a row goes back to the model, which decides through its selected session what is
 * highlighted and scrolled to.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useRef, useState } from 'react';
import { formatDateTimeLong } from '../../../../base/common/dates.ts';
import { classNames } from '../../../../ui/browser/class-names.ts';
import { Icon } from '../../../../ui/browser/icon/icon.tsx';
import { drawRows } from '../../../../ui/browser/list/draw-rows.tsx';
import { useVirtualRows } from '../../../../ui/browser/list/use-virtual-rows.ts';
import { TableSpace } from '../../../../ui/browser/table/virtual-table.tsx';
import { tellFailure } from '../../../../ui/browser/toast/tell-failure.ts';
import { readViewText, writeViewText } from '../../../../ui/browser/view-state.ts';
import { type HistorySession, SESSION_FREE_ID } from '../../../common/history-sessions-store.ts';
import type { HistoryAppStore } from '../../model/history-owner.ts';
import { historySessions } from '../../model/history-sessions.ts';
import { SessionTools } from './session-tools.tsx';
import { SESSION_ORDERS, type SessionOrder, sortSessions } from './sort-sessions.ts';
import { useLastActivities } from './use-last-activities.ts';
import './session-list.css';

const ORDER_KEY = 'session-list-sort';

/**
 * Also the unit of the margin passed to the virtual rows, 2 * 27 = 54. It has to agree with the
 * height that the style sheet gives a row.
 */
const ROW_HEIGHT = 27;

/**
 * Stored text that is missing or isn't one of the known orders matches nothing, so the list falls
 * back to names ascending.
 */
const readOrder = (): SessionOrder => SESSION_ORDERS.find(order => order === readViewText(ORDER_KEY)) ?? 'name-asc';

/** All sessions; a click makes one the active one. Or the deleted ones, to restore or to delete for good. */
export const SessionList = observer(function SessionList({ appStore }: { appStore: HistoryAppStore }) {
    const { showDeleted, selectedSession } = historySessions;
    const sessions = showDeleted ? historySessions.deletedSessions : historySessions.sessions;
    const lastActivity = useLastActivities(sessions, appStore);
    // The function itself is passed, so the stored order is read for the first render only; later
    // changes come from `sort`.
    const [sortBy, setSortBy] = useState(readOrder);
    // Row indexes, keys and the place of the selection below all refer to this array, not to
    // `sessions`, so they must not be mixed.
    const sorted = sortSessions(sessions, sortBy, lastActivity);
    const head = useRef<HTMLTableSectionElement>(null);
    const { rows, holder } = useVirtualRows({
        count: sorted.length,
        keyAt: index => sorted[index]!.id,
        rowHeight: ROW_HEIGHT,
        anchor: 'position',
        margin: 2 * ROW_HEIGHT,
        // The header's height is measured when asked for, and is 0 while the header isn't mounted.
        coveredTop: () => head.current?.offsetHeight ?? 0
    });
    // The selected row is in view from when the list is first seen, wherever it moves.
    const place = sorted.findIndex(({ id }) => id === selectedSession.id);
    // Runs again only when the place changes, for instance after sorting, so the user can
    // otherwise scroll away from the selected row. The place is -1 when the selected session isn't
    // among those shown.
    useEffect(() => rows.scrollTo(place), [rows, place]);
    // A column that isn't sorted yet starts ascending, and one that is ascending turns: from
    // `name-asc`, Name gives `name-desc`, while Last Activity gives `last-activity-asc`.
    const sort = (column: 'name' | 'last-activity') => {
        const order: SessionOrder = sortBy === `${column}-asc` ? `${column}-desc` : `${column}-asc`;
        writeViewText(ORDER_KEY, order);
        setSortBy(order);
    };
    // A deleted session is only selected, for the tools above the list to act on. A present one is
    // activated, and a failure of that is told to the user.
    const select = (session: HistorySession) =>
        showDeleted ? historySessions.selectSession(session) : void tellFailure(() => historySessions.activateSession(session.id));
    return (
        <div className="vertical-layout">
            <SessionTools />
            <div className="session-list">
                <table className="table" aria-rowcount={sorted.length + 1}>
                    <thead ref={head}>
                        <tr aria-rowindex={1}>
                            <SortHeader title="Name" column="name" sortBy={sortBy} onClick={() => sort('name')} />
                            <SortHeader title="Last Activity" column="last-activity" sortBy={sortBy} onClick={() => sort('last-activity')} />
                        </tr>
                    </thead>
                    <tbody ref={holder}>
                        {drawRows(
                            rows,
                            index => (
                                <SessionListItem
                                    key={sorted[index]!.id}
                                    index={index}
                                    session={sorted[index]!}
                                    lastActivity={lastActivity(sorted[index]!.id)}
                                    isSelected={sorted[index]!.id === selectedSession.id}
                                    onSelect={() => select(sorted[index]!)}
                                />
                            ),
                            (height, key) => (
                                <TableSpace key={key} height={height} columnCount={2} />
                            )
                        )}
                    </tbody>
                </table>
            </div>
        </div>
    );
});

interface SortHeaderProps {
    title: string;
    /**
     * The order without its direction, such as `last-activity`; `-asc` or `-desc` is added to
     * compare it with `sortBy`.
     */
    column: string;
    sortBy: SessionOrder;
    onClick: () => void;
}

function SortHeader({ title, column, sortBy, onClick }: SortHeaderProps) {
    const isAscending = sortBy === `${column}-asc`;
    const isSorted = isAscending || sortBy === `${column}-desc`;
    const icon = !isSorted ? 'unfold_more' : isAscending ? 'arrow_drop_up' : 'arrow_drop_down';
    return (
        <th aria-sort={!isSorted ? 'none' : isAscending ? 'ascending' : 'descending'}>
            <button type="button" className={classNames('table-sorter', isSorted && 'table-sorter-first')} onClick={onClick}>
                <span>{title}</span>
                <Icon icon={`material:${icon}`} size={isSorted ? 18 : 14} />
            </button>
        </th>
    );
}

interface SessionListItemProps {
    /** Place in the list, which draws only some of its rows. */
    index: number;
    session: HistorySession;
    /**
     * Null or undefined leaves the cell empty.
     */
    lastActivity: Date | null | undefined;
    isSelected: boolean;
    onSelect: () => void;
}

/**
 * The name's button has no handler of its own: its click, also when made with the keyboard,
 * bubbles to the row. `aria-rowindex` counts from 1 and the header has 1, so the row at index 0
 * gets 2.
 */
export function SessionListItem({ index, session, lastActivity, isSelected, onSelect }: SessionListItemProps) {
    return (
        <tr
            data-row={index}
            aria-rowindex={index + 2}
            aria-selected={isSelected}
            className={classNames('session', session.id === SESSION_FREE_ID && 'session-free')}
            onClick={onSelect}
        >
            <td>
                <button type="button" title={session.name}>
                    {session.name}
                </button>
            </td>
            <td>{lastActivity && <bdi>{formatDateTimeLong(lastActivity)}</bdi>}</td>
        </tr>
    );
}
