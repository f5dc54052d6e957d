import { sanitizeHtml } from '../html/sanitize-html.ts';

/* The table component takes many texts as markup. What stands in a table mostly comes from instruments and files. */

const makeSafe = (text: string): string => (text.includes('<') ? sanitizeHtml(text) : text);

type Formatter = (this: unknown, ...args: unknown[]) => unknown;

/** These answer texts that may come from the data; the others draw signs of their own. */
const FORMATTERS_OF_TEXT = ['html', 'lookup', 'datetime', 'datetimediff', 'money'];

export function makeFormattersSafe(formatters: Record<string, Formatter>): Record<string, Formatter> {
    const wrap = (format: Formatter): Formatter =>
        function (...args) {
            const shown = format.apply(this, args);
            return typeof shown === 'string' ? makeSafe(shown) : shown;
        };
    return Object.fromEntries(FORMATTERS_OF_TEXT.flatMap(name => (formatters[name] ? [[name, wrap(formatters[name])]] : [])));
}

interface Column {
    title?: string;
}

/** Options as they stand in projects and histories, for a table whose titles and notes can't do harm. */
export function makeOptionsSafe(options: Record<string, unknown>): Record<string, unknown> {
    const safe = Object.fromEntries(Object.entries(options).map(([name, value]) => [name, name === 'data' ? value : makeValueSafe(value)]));
    // An address of an element would take that out of the page.
    if (typeof safe['footerElement'] === 'string' && !safe['footerElement'].startsWith('<')) delete safe['footerElement'];
    const define = (columns: Column[]) => columns.map(column => ({ ...column, title: makeSafe(column.title ?? '') }));
    return { autoColumnsDefinitions: define, ...safe };
}

function makeValueSafe(value: unknown): unknown {
    if (typeof value === 'string') return makeSafe(value);
    if (Array.isArray(value)) return value.map(makeValueSafe);
    if (typeof value !== 'object' || value === null || Object.getPrototypeOf(value) !== Object.prototype) return value;
    return Object.fromEntries(Object.entries(value).map(([name, field]) => [name, makeValueSafe(field)]));
}
