const DAY = 86_400_000;

/** Roughly; a week or a month further may have no activity on the same day. */
const STEPS: Record<string, number> = { ArrowLeft: -1, ArrowRight: 1, ArrowUp: -7, ArrowDown: 7, PageUp: -30, PageDown: 30 };

/** Where a key leads to among days (their midnights, ascending): a day further or, if it isn't there, the next one beyond. */
export function findDay(days: readonly number[], from: number, key: string): number | undefined {
    if (!days.length) return undefined;
    if (key === 'Home') return 0;
    if (key === 'End') return days.length - 1;
    const step = STEPS[key];
    if (step === undefined) return undefined;
    // Half a day of tolerance, because not all days are equally long.
    const wanted = from + step * DAY;
    const found = step > 0 ? days.findIndex(day => day > wanted - DAY / 2) : days.findLastIndex(day => day < wanted + DAY / 2);
    return found < 0 ? (step > 0 ? days.length - 1 : 0) : found;
}
