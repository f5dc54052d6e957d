/*
 * Values as expressions see them: absent, null, booleans, numbers, texts, lists, records, dates, byte arrays, and host objects that
 * are passed on unchanged. The editor and the flow engine convert them by the same rules, which are these.
 */

export function toNumber(value: unknown): number {
    if (typeof value === 'number') return value;
    if (typeof value === 'string' || typeof value === 'boolean' || value === null) return Number(value);
    if (value instanceof Date) return value.getTime();
    return NaN;
}

/** The number without its fraction; 0 for what is no number. */
export function toWholeNumber(value: unknown): number {
    return Math.trunc(toNumber(value)) || 0;
}

/** The form in which a value is joined with texts. */
export function toText(value: unknown): string {
    if (typeof value === 'string') return value;
    if (value instanceof Date) return dateToText(value);
    if (typeof value !== 'object' || value === null) return String(value);
    try {
        return JSON.stringify(value) ?? '';
    } catch {
        return '';
    }
}

const pad = (number: number, digits = 2) => String(number).padStart(digits, '0');

/** Local time, such as "2027-01-31 12:00:00"; empty for a date that can't be read. */
export function dateToText(date: Date): string {
    if (Number.isNaN(date.getTime())) return '';
    const year = date.getFullYear();
    const day = `${year < 0 ? '-' : ''}${pad(Math.abs(year), 4)}-${pad(date.getMonth() + 1)}-${pad(date.getDate())}`;
    return `${day} ${pad(date.getHours())}:${pad(date.getMinutes())}:${pad(date.getSeconds())}`;
}

/** The date that a text or number stands for. Texts name local time unless they say otherwise. */
export function toDate(value: unknown): Date {
    if (value instanceof Date) return value;
    if (typeof value !== 'string') return new Date(toNumber(value));
    // The platform takes a day without a time as midnight in UTC, which is another day west of it.
    return new Date(/^\s*\d{4}-\d\d-\d\d\s*$/.test(value) ? `${value.trim()}T00:00` : value);
}

export function areLooselyEqual(left: unknown, right: unknown): boolean {
    if (left === right) return true;
    if (left === null || left === undefined || right === null || right === undefined) return (left ?? undefined) === (right ?? undefined);
    if (typeof left === typeof right && typeof left !== 'object') return false;
    const isLeftComparable = typeof left !== 'object' || left instanceof Date;
    const isRightComparable = typeof right !== 'object' || right instanceof Date;
    return isLeftComparable && isRightComparable && toNumber(left) === toNumber(right);
}

/** The element or field under the key; absent when there is none. Reads no methods and nothing of the language underneath. */
export function getElement(container: unknown, key: unknown): unknown {
    if (typeof container !== 'object' || container === null) return undefined;
    if (Array.isArray(container)) return container[toNumber(key)];
    const name = toText(key);
    if (Object.hasOwn(container, name)) return (container as Record<string, unknown>)[name];
    if (!(name in container) || name in Object.prototype) return undefined;
    const value = (container as Record<string, unknown>)[name];
    return typeof value === 'function' ? undefined : value;
}

/** Gives a record a field of its own, whatever its name. */
export function setField(record: Record<string, unknown>, name: string, value: unknown): void {
    if (name === '__proto__') Object.defineProperty(record, name, { value, writable: true, enumerable: true, configurable: true });
    else record[name] = value;
}
