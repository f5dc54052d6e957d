import { getLocale } from './locale-settings.ts';

const STEPS: [unit: Intl.RelativeTimeFormatUnit, seconds: number][] = [
    ['year', 365.25 * 86_400],
    ['month', 30.44 * 86_400],
    ['day', 86_400],
    ['hour', 3600],
    ['minute', 60],
    ['second', 1]
];

/** How long ago a moment was, or how far ahead it is, for people: "3 days ago". */
export function formatRelativeTime(time: Date | number, now = Date.now(), locale = getLocale()): string {
    const seconds = (Number(time) - now) / 1000;
    const [unit, size] = STEPS.find(([, size]) => Math.abs(seconds) >= size) ?? STEPS.at(-1)!;
    return new Intl.RelativeTimeFormat(locale, { numeric: 'auto' }).format(Math.round(seconds / size), unit);
}
