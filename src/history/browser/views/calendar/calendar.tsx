/*
 * Draws the calendar as a column of months and moves the focus among its active days. `findMonths`
 * picks the months from the keys of `counters`, and each `Month` draws its own days. The key
 * handler then reads the drawn buttons back from the DOM, so `findDay` gets just those days that
 * can take the focus.
 */
import { observer } from 'mobx-react-lite';
import { type KeyboardEvent, useEffect, useRef, useState } from 'react';
import { getDayOfWeekLabels } from '../../../../base/common/weeks.ts';
import type { History } from '../../model/history.ts';
import { findDay } from './find-day.ts';
import { findMonths, startOfMonth } from './find-months.ts';
import { Month, reveal } from './month.tsx';
import './calendar.css';

/** The months in which something happened, each day shaded by how much. Arrow keys go from one such day to another. */
export const Calendar = observer(function Calendar({ history }: { history: History }) {
    const { counters, maxDate } = history.calendar;
    // Making these for each month would take longer than all the rest.
    const [dayLabels] = useState(getDayOfWeekLabels);
    const pane = useRef<HTMLDivElement>(null);
    // The observer also reports once when it begins to observe. Without `isFirst`, `reveal`
    // scrolls no further than the selected month needs.
    useEffect(() => {
        const observer = new ResizeObserver(() => {
            const selected = pane.current!.querySelector<HTMLElement>('.history-month-selected');
            if (selected) reveal(selected);
        });
        observer.observe(pane.current!);
        return () => observer.disconnect();
    }, []);
    const onKeyDown = (event: KeyboardEvent) => {
        const days = [...pane.current!.querySelectorAll<HTMLButtonElement>('button[data-day]')];
        // A selected day without activity is drawn as a span, so it isn't among the buttons, and
        // the last active day is the start.
        const start = days.find(day => day === document.activeElement) ?? days.find(day => day.getAttribute('aria-current')) ?? days.at(-1);
        const next = start && findDay(days.map(dayOf), dayOf(start), event.key);
        // Index 0 is a valid answer, hence the comparison with undefined.
        if (next === undefined) return;
        event.preventDefault();
        event.stopPropagation();
        days[next]!.focus();
    };
    return (
        <div ref={pane} role="group" aria-label="Calendar" tabIndex={0} className="history-calendar" onKeyDown={onKeyDown}>
            {findMonths(counters.keys(), maxDate).map(month => (
                <Month
                    key={month.getTime()}
                    history={history}
                    month={month}
                    dayLabels={dayLabels}
                    isLast={month.getTime() === startOfMonth(maxDate).getTime()}
                />
            ))}
        </div>
    );
});

const dayOf = (button: HTMLElement) => Number(button.dataset.day);
