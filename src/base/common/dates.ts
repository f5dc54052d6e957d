import { getDateFormat, getLocale, getTimeFormat } from './locale-settings.ts';

/** The parts of a format whose text depends on the locale. */
const LOCALE_TOKENS: Record<string, Intl.DateTimeFormatOptions> = {
    L: { year: 'numeric', month: '2-digit', day: '2-digit' },
    l: { year: 'numeric', month: 'numeric', day: 'numeric' },
    LL: { year: 'numeric', month: 'long', day: 'numeric' },
    ll: { year: 'numeric', month: 'short', day: 'numeric' },
    LT: { timeStyle: 'short' },
    LTS: { timeStyle: 'medium' },
    MMMM: { month: 'long' },
    MMM: { month: 'short' },
    dddd: { weekday: 'long' },
    ddd: { weekday: 'short' }
};

const NUMBER_TOKENS: Record<string, (date: Date) => number> = {
    YYYY: date => date.getFullYear(),
    M: date => date.getMonth() + 1,
    D: date => date.getDate(),
    H: date => date.getHours(),
    m: date => date.getMinutes(),
    s: date => date.getSeconds(),
    SSS: date => date.getMilliseconds()
};

const TOKENS = /\[([^\]]*)\]|LTS|LT|LL|L|ll|l|YYYY|M{1,4}|DD?|d{3,4}|HH?|mm?|ss?|SSS/g;

/**
 * A date in local time and in the user's locale. The format is made of tokens such as "L" (the locale's numeric date),
 * "LTS" (its time with seconds), "YYYY-MM-DD" or "MMMM" (name of the month); text in square brackets stands for itself.
 */
export function formatDate(date: Date | number, format = getDateFormat(), locale = getLocale()): string {
    const moment = new Date(date);
    if (isNaN(moment.getTime())) return 'Invalid date';
    return format.replace(TOKENS, (token, literal: string | undefined) => {
        if (literal !== undefined) return literal;
        if (token in LOCALE_TOKENS) return formatLocaleToken(moment, token, locale);
        const read = NUMBER_TOKENS[token] ?? NUMBER_TOKENS[token[0]!]!;
        return String(read(moment)).padStart(token.length, '0');
    });
}

/** Date and time in the formats that the user chose. */
export function formatDateTimeLong(date: Date | number): string {
    return formatDate(date, `${getDateFormat()} ${getTimeFormat()}`);
}

/** For recent dates "Today", "Yesterday" or the weekday, with the time; for all others the numeric date. */
export function formatCalendarDate(date: Date | number, now = new Date()): string {
    const day = new Date(date);
    const daysAgo = Math.round((new Date(now).setHours(0, 0, 0, 0) - new Date(date).setHours(0, 0, 0, 0)) / 86_400_000);
    if (!(daysAgo >= 0 && daysAgo < 7)) return formatDate(day, 'L');
    const name = daysAgo < 2 ? new Intl.RelativeTimeFormat(getLocale(), { numeric: 'auto' }).format(-daysAgo, 'day') : formatDate(day, 'dddd');
    return `${name.charAt(0).toLocaleUpperCase(getLocale())}${name.slice(1)} ${formatDate(day, 'LT')}`;
}

/** Making one takes much longer than using it. */
const formatters = new Map<string, Intl.DateTimeFormat>();

function formatLocaleToken(date: Date, token: string, locale: string): string {
    const key = `${token} ${locale}`;
    let formatter = formatters.get(key);
    if (!formatter) formatters.set(key, (formatter = new Intl.DateTimeFormat(locale, { calendar: 'gregory', ...LOCALE_TOKENS[token] })));
    if (token !== 'l') return formatter.format(date);
    // Some locales pad days and months even in their short form.
    const parts = formatter.formatToParts(date);
    return parts.map(({ type, value }) => (type === 'day' || type === 'month' ? value.replace(/^0/, '') : value)).join('');
}
