const DAY = 86_400_000;

/** When the day of a time begins, and the next one. */
type DayBounds = (time: number) => [midnight: number, next: number];

const hereBounds: DayBounds = time => [new Date(time).setHours(0, 0, 0, 0), new Date(time).setHours(24, 0, 0, 0)];

/** The days as a page has them. This process stays in the zone in which it was started, wherever the computer goes. */
export function daysIn(timeZone: string): DayBounds {
    if (timeZone === Intl.DateTimeFormat().resolvedOptions().timeZone) return hereBounds;
    const number = 'numeric';
    try {
        const days = new ZonedDays(new Intl.DateTimeFormat('en', { timeZone, hourCycle: 'h23', era: 'short', year: number, month: number, day: number, hour: number, minute: number, second: number }));
        return time => days.boundsOf(time);
    } catch {
        // A zone that only the browser knows.
        return hereBounds;
    }
}

class ZonedDays {
    readonly #parts: Intl.DateTimeFormat;

    constructor(parts: Intl.DateTimeFormat) {
        this.#parts = parts;
    }

    boundsOf(time: number): [midnight: number, next: number] {
        const day = this.#dayOf(time);
        return [this.#beginOf(day, time), this.#beginOf(day + 1, time + DAY)];
    }

    /** Where the clock is changed at midnight, that may be missing or come twice; at the date line a whole day may be missing. */
    #beginOf(day: number, near: number): number {
        const candidates = [near - DAY, near, near + DAY].map(time => day * DAY - this.#offsetAt(time));
        return Math.min(...candidates.filter(time => this.#dayOf(time) >= day));
    }

    #dayOf(time: number): number {
        return Math.floor((time + this.#offsetAt(time)) / DAY);
    }

    /** By how much the clock there is ahead of universal time. */
    #offsetAt(time: number): number {
        const { year, month, day, hour, minute, second, era } = Object.fromEntries(this.#parts.formatToParts(time).map(({ type, value }) => [type, value])) as Record<string, string>;
        const local = new Date(0).setUTCFullYear(era === 'BC' ? 1 - Number(year) : Number(year), Number(month) - 1, Number(day));
        const seconds = Math.floor(time / 1000) * 1000;
        return local + ((Number(hour) * 60 + Number(minute)) * 60 + Number(second)) * 1000 - seconds;
    }
}
