import { getLocale } from './locale-settings.ts';

interface WeekInfo {
    /** 1 Monday … 7 Sunday. */
    firstDay: number;
}

const DAY = 86_400_000;
const SOME_SUNDAY = Date.UTC(2024, 0, 7);

/** The day on which a week begins for the user: 0 Sunday … 6 Saturday. */
export function getFirstDayOfWeek(): number {
    // Older engines offer the same information as a property.
    const locale = new Intl.Locale(getLocale()) as Intl.Locale & { getWeekInfo?(): WeekInfo; weekInfo?: WeekInfo };
    return (locale.getWeekInfo?.() ?? locale.weekInfo ?? { firstDay: 1 }).firstDay % 7;
}

/** The place of a date's weekday in the user's week, 0 to 6. */
export function getDayOfWeek(date: Date): number {
    return (date.getDay() - getFirstDayOfWeek() + 7) % 7;
}

/** The name of a weekday, 0 Sunday … 6 Saturday. */
export function getDayOfWeekName(index: number, length: 'long' | 'narrow' = 'long'): string {
    return new Intl.DateTimeFormat(getLocale(), { weekday: length, timeZone: 'UTC' }).format(SOME_SUNDAY + index * DAY);
}

/** What stands above the days of a calendar, in the order of the user's week. */
export function getDayOfWeekLabels(): string[] {
    const days = Array.from({ length: 7 }, (_, index) => (getFirstDayOfWeek() + index) % 7);
    const labels = days.map(day => getDayOfWeekName(day).slice(0, 2));
    // In Chinese, Arabic and others all names begin alike.
    return new Set(labels).size > 2 ? labels : days.map(day => getDayOfWeekName(day, 'narrow'));
}

/**
 * The number of a date's week in its year. Where weeks begin on Monday, week 1 is the one with the year's first
 * Thursday; elsewhere it is the one with 1 January.
 */
export function getWeekNumber(date: Date): number {
    const decidingDay = getFirstDayOfWeek() === 1 ? 3 : 6;
    const deciding = new Date(Date.UTC(date.getFullYear(), date.getMonth(), date.getDate() - getDayOfWeek(date) + decidingDay));
    const dayOfYear = (deciding.getTime() - Date.UTC(deciding.getUTCFullYear(), 0, 1)) / DAY;
    return Math.floor(dayOfYear / 7) + 1;
}
