import { computed } from 'mobx';
import { observer } from 'mobx-react-lite';
import { Fragment, memo, useLayoutEffect, useMemo, useRef } from 'react';
import { formatDate } from '../../../../base/common/dates.ts';
import { getDayOfWeek, getWeekNumber } from '../../../../base/common/weeks.ts';
import { classNames } from '../../../../ui/browser/class-names.ts';
import type { History } from '../../model/history.ts';

interface MonthProps {
    history: History;
    /** Midnight of its first day. */
    month: Date;
    /** The last month is shown even if nothing has happened in it. */
    isLast: boolean;
    /** In the order of the user's week. */
    dayLabels: readonly string[];
}

export const Month = observer(function Month({ history, month, isLast, dayLabels }: MonthProps) {
    const { calendar } = history;
    const weeks = useMemo(() => weeksOf(month), [month.getTime()]);
    // Most changes of the selected day concern other months.
    const selected = useMemo(() => computed(() => (calendar.isSelectedMonth(month) ? calendar.selectedDay!.getDate() : undefined)), [calendar, month.getTime()]).get();
    const view = useRef<HTMLDivElement>(null);
    const wasShown = useRef(false);
    useLayoutEffect(() => {
        if (selected !== undefined && view.current) reveal(view.current, !wasShown.current);
        wasShown.current = view.current !== null;
    });
    if (!isLast && !weeks.flat().some(day => day.getMonth() === month.getMonth() && calendar.getActivityCount(day) > 0)) return null;
    return (
        <div ref={view} className={classNames('history-month', selected !== undefined && 'history-month-selected')}>
            <h4>{formatDate(month, 'YYYY MMMM')}</h4>
            <div className="history-month-days">
                {dayLabels.map((label, index) => (
                    <span key={index} className="history-day-name">
                        {label}
                    </span>
                ))}
                <span />
                {weeks.map(week => (
                    <Fragment key={week[0]!.getTime()}>
                        {week.map(day =>
                            day.getMonth() === month.getMonth() ? (
                                <Day key={day.getTime()} history={history} day={day.getTime()} isSelected={day.getDate() === selected} />
                            ) : (
                                <span key={day.getTime()} />
                            )
                        )}
                        <span className="history-week">{getWeekNumber(week[0]!)}.</span>
                    </Fragment>
                ))}
            </div>
        </div>
    );
});

/** Counts from which a day belongs to the next level. */
const LEVELS = [1, 25, 75, 200];

/** One day, given as its midnight. */
export const Day = memo(
    observer(function Day({ history, day, isSelected }: { history: History; day: number; isSelected: boolean }) {
        const date = new Date(day);
        const count = history.calendar.getActivityCount(date);
        const title = `${count ? `${count} log items` : 'No activity'} on ${formatDate(date)}`;
        const className = classNames('history-day', `history-day-${LEVELS.filter(least => count >= least).length}`);
        if (!count)
            return (
                <span className={className} title={title} aria-current={isSelected ? 'date' : undefined}>
                    {date.getDate()}
                </span>
            );
        return (
            <button
                type="button"
                tabIndex={-1}
                data-day={day}
                className={className}
                title={title}
                aria-current={isSelected ? 'date' : undefined}
                onClick={() => void history.calendar.selectDay(date)}
            >
                {date.getDate()}
            </button>
        );
    })
);

/** Whole weeks, from the first that holds a day of the month to the last. */
function weeksOf(month: Date): Date[][] {
    const weeks: Date[][] = [];
    for (let start = 1 - getDayOfWeek(month); ; start += 7) {
        const week = Array.from({ length: 7 }, (_, index) => new Date(month.getFullYear(), month.getMonth(), start + index));
        if (start > 0 && week[0]!.getMonth() !== month.getMonth()) return weeks;
        weeks.push(week);
    }
}

/** Room around a month that is brought into view. */
const MARGIN = 12;

/** Moves the calendar alone: at first the month stands at its end, later it moves no further than needed. */
export function reveal(month: HTMLElement, isFirst = false): void {
    const pane = month.parentElement!;
    const [outer, inner] = [pane.getBoundingClientRect(), month.getBoundingClientRect()];
    const above = inner.top - outer.top - MARGIN;
    const below = inner.bottom - outer.bottom + MARGIN;
    if (isFirst || below > 0) pane.scrollTop += below;
    else if (above < 0) pane.scrollTop += above;
    // A low pane has no room for the whole month.
    const day = month.querySelector('[aria-current]');
    const hidden = day ? outer.top + MARGIN - day.getBoundingClientRect().top : 0;
    if (hidden > 0) pane.scrollTop -= hidden;
}
