/** Fifty years in which something has happened in each month. To draw tens of thousands takes minutes. */
const MOST_MONTHS = 600;

export const startOfMonth = (date: Date): Date => new Date(date.getFullYear(), date.getMonth(), 1);

/**
 * The first days of the months that hold one of the days, such as "2024-05-31", and of the last month; of very many the latest.
 * Those between aren't looked at: a history from elsewhere may have an item of any year, and millions of months after it.
 */
export function findMonths(days: Iterable<string>, last: Date): Date[] {
    const months = new Set([startOfMonth(last).getTime()]);
    for (const day of days) {
        const [, year, month] = /^(-?\d+)-(\d+)/.exec(day)!;
        const start = new Date(Number(year), Number(month) - 1, 1);
        if (start <= last) months.add(start.getTime());
    }
    return [...months].sort((a, b) => a - b).slice(-MOST_MONTHS).map(start => new Date(start));
}
