/** How a list of rows became another one. */
export interface RowChange {
    /** The places of rows that hold other values now. */
    updated: readonly number[];
    /** So many came at one end, and so many went at the other. */
    added: number;
    removed: number;
    isAtTop: boolean;
}

/** Beyond this it is faster to begin anew. */
const MOST = 100;

/** Finds the usual ways in which live rows change: a log grows at one end, and values change in their places. Nothing for all else. */
export function findRowChange(before: readonly string[], after: readonly string[]): RowChange | undefined {
    const [old, length] = [before.length, after.length];
    if (!old || !length) return old === length ? { updated: [], added: 0, removed: 0, isAtTop: false } : undefined;
    const isSame = (from: number, to: number, count: number) => {
        for (let i = 0; i < count; i++) if (before[from + i] !== after[to + i]) return false;
        return true;
    };
    for (let removed = 0; removed <= Math.min(MOST, old - 1); removed++) {
        const kept = old - removed;
        const added = length - kept;
        if (added < 0 || added > MOST) continue;
        if (isSame(removed, 0, kept)) return { updated: [], added, removed, isAtTop: false };
        if (isSame(0, added, kept)) return { updated: [], added, removed, isAtTop: true };
    }
    if (old !== length) return undefined;
    const updated = after.flatMap((row, index) => (row === before[index] ? [] : [index]));
    const hasSameFields = (index: number) => fieldsOf(before[index]!) === fieldsOf(after[index]!);
    return updated.length <= MOST && updated.every(hasSameFields) ? { updated, added: 0, removed: 0, isAtTop: false } : undefined;
}

/** Where a row is now; less than 0 when nobody can tell. */
export function findRow(index: number, before: readonly string[], after: readonly string[]): number {
    const { updated = [], added = 0, removed = 0, isAtTop = false } = findRowChange(before, after) ?? {};
    const place = index + (isAtTop ? added : -removed);
    if (after[place] === before[index]) return place;
    // Rows have got other values in their places only when none of them stands elsewhere.
    const isInPlace = updated.includes(index) && updated.every(changed => !after.includes(before[changed]!));
    return isInPlace ? index : after.indexOf(before[index]!);
}

const fieldsOf = (row: string): string => Object.keys((JSON.parse(row) as object | null) ?? {}).join('\n');
