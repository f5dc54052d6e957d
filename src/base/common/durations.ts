import { getLocale } from './locale-settings.ts';

const UNITS = [
    ['day', 86_400],
    ['hour', 3600],
    ['minute', 60],
    ['second', 1]
] as const;

/** A duration in words, rounded to seconds and without leading units that are zero: 61 seconds give "1 minute, 1 second". */
export function formatDuration(ms: number): string {
    let rest = Math.round(Math.abs(ms) / 1000);
    const parts: string[] = [];
    for (const [unit, seconds] of UNITS) {
        const count = Math.floor(rest / seconds);
        rest -= count * seconds;
        if (count || parts.length || unit === 'second') parts.push(unitFormatter(unit).format(count));
    }
    return (ms <= -500 ? '-' : '') + parts.join(', ');
}

/** Making one takes much longer than using it. */
const unitFormatters = new Map<string, Intl.NumberFormat>();

function unitFormatter(unit: string): Intl.NumberFormat {
    const key = `${unit} ${getLocale()}`;
    let formatter = unitFormatters.get(key);
    if (!formatter) unitFormatters.set(key, (formatter = new Intl.NumberFormat(getLocale(), { style: 'unit', unit, unitDisplay: 'long' })));
    return formatter;
}

/** Milliseconds of one step of each token. */
const STEPS: Record<string, number> = { d: 86_400_000, h: 3_600_000, m: 60_000, s: 1000, S: 100, SS: 10, SSS: 1 };
const TOKENS = /d+|h+|m+|s+|S{1,3}/g;

/**
 * A duration after a template of days "d", hours "h", minutes "m", seconds "s" and fractions of a second "S", from the
 * largest to the smallest; a repeated letter sets the least number of digits. "mm:ss.SS" gives "75:03.20".
 */
export function formatDurationWithParam(ms: number, template: string): string {
    const stepOf = (token: string) => STEPS[token] ?? STEPS[token[0]!]!;
    const smallest = Math.min(...(template.match(TOKENS) ?? ['SSS']).map(stepOf));
    let rest = Math.round(Math.abs(ms) / smallest) * smallest;
    const text = template.replace(TOKENS, token => {
        const count = Math.floor(rest / stepOf(token));
        rest -= count * stepOf(token);
        return String(count).padStart(token.length, '0');
    });
    return (ms <= -smallest / 2 ? '-' : '') + text;
}

/** How long ago that was by `performance.now()`, such as "21.7". */
export const secondsSince = (start: number): string => ((performance.now() - start) / 1000).toFixed(1);
