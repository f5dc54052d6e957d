/**
 * A deep copy of plain data by way of its JSON text: dates become texts, and fields without a JSON form disappear.
 * So do the fields that are kept in memory only, whose names begin with "$" or "_qel_".
 */
export function objectClone<T>(value: T): T {
    const text = JSON.stringify(value, (name, field: unknown) => (/^(\$|_qel_)/.test(name) ? undefined : field));
    return text === undefined ? value : JSON.parse(text);
}

/** Whether two values have the same JSON text when the order of fields doesn't matter. */
export function objectEqual(a: unknown, b: unknown): boolean {
    return a === b || sortedText(a) === sortedText(b);
}

const sortedText = (value: unknown): string | undefined =>
    JSON.stringify(value, (_, field: unknown) => {
        if (!field || typeof field !== 'object' || Array.isArray(field)) return field;
        const record = field as Record<string, unknown>;
        return Object.fromEntries(
            Object.keys(record)
                .sort()
                .map(name => [name, record[name]])
        );
    });
