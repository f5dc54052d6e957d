import { observer } from 'mobx-react-lite';
import { type RefObject, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { formatDateTimeLong } from '../../../../base/common/dates.ts';
import { classNames } from '../../../../ui/browser/class-names.ts';
import { Icon } from '../../../../ui/browser/icon/icon.tsx';
import { tellFailure } from '../../../../ui/browser/toast/tell-failure.ts';
import { readViewText, writeViewText } from '../../../../ui/browser/view-state.ts';
import { type HistorySession, SESSION_FREE_ID } from '../../../common/history-sessions-store.ts';
import type { HistoryAppStore } from '../../model/history-owner.ts';
import { historySessions } from '../../model/history-sessions.ts';
import { SessionTools } from './session-tools.tsx';
import { SESSION_ORDERS, type SessionOrder, sortSessions } from './sort-sessions.ts';
import { useLastActivities } from './use-last-activities.ts';
import '../../../../ui/browser/table/table.css';
import './session-list.css';

const ORDER_KEY = 'session-list-sort';

const readOrder = (): SessionOrder => SESSION_ORDERS.find(order => order === readViewText(ORDER_KEY)) ?? 'name-asc';

/** All sessions; a click makes one the active one. Or the deleted ones, to restore or to delete for good. */
export const SessionList = observer(function SessionList({ appStore }: { appStore: HistoryAppStore }) {
    const { showDeleted, selectedSession } = historySessions;
    const sessions = showDeleted ? historySessions.deletedSessions : historySessions.sessions;
    const lastActivity = useLastActivities(sessions, appStore);
    const [sortBy, setSortBy] = useState(readOrder);
    const sorted = sortSessions(sessions, sortBy, lastActivity);
    const list = useRevealed(sorted.findIndex(({ id }) => id === selectedSession.id));
    const sort = (column: 'name' | 'last-activity') => {
        const order: SessionOrder = sortBy === `${column}-asc` ? `${column}-desc` : `${column}-asc`;
        writeViewText(ORDER_KEY, order);
        setSortBy(order);
    };
    const select = (session: HistorySession) =>
        showDeleted ? historySessions.selectSession(session) : void tellFailure(() => historySessions.activateSession(session.id));
    return (
        <div className="vertical-layout">
            <SessionTools />
            <div ref={list} className="session-list">
                <table className="table">
                    <thead>
                        <tr>
                            <SortHeader title="Name" column="name" sortBy={sortBy} onClick={() => sort('name')} />
                            <SortHeader title="Last Activity" column="last-activity" sortBy={sortBy} onClick={() => sort('last-activity')} />
                        </tr>
                    </thead>
                    <tbody>
                        {sorted.map(session => (
                            <SessionListItem
                                key={session.id}
                                session={session}
                                lastActivity={lastActivity(session.id)}
                                isSelected={session.id === selectedSession.id}
                                onSelect={() => select(session)}
                            />
                        ))}
                    </tbody>
                </table>
            </div>
        </div>
    );
});

/** Keeps the selected row in view, wherever it moves, from when the list is first seen. */
function useRevealed(place: number): RefObject<HTMLDivElement | null> {
    const list = useRef<HTMLDivElement>(null);
    const reveal = () => void list.current!.querySelector('[aria-selected=true]')?.scrollIntoView({ block: 'nearest' });
    useLayoutEffect(reveal, [place]);
    useEffect(() => {
        const observer = new ResizeObserver(reveal);
        observer.observe(list.current!);
        return () => observer.disconnect();
    }, []);
    return list;
}

interface SortHeaderProps {
    title: string;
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
    session: HistorySession;
    lastActivity: Date | null | undefined;
    isSelected: boolean;
    onSelect: () => void;
}

export function SessionListItem({ session, lastActivity, isSelected, onSelect }: SessionListItemProps) {
    return (
        <tr aria-selected={isSelected} className={classNames('session', session.id === SESSION_FREE_ID && 'session-free')} onClick={onSelect}>
            <td>
                <button type="button" title={session.name}>
                    {session.name}
                </button>
            </td>
            <td>{lastActivity ? formatDateTimeLong(lastActivity) : ''}</td>
        </tr>
    );
}
