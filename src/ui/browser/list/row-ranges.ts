/**
 * The rows that a click with Shift selects: the selection, given by its first and last row, moves the end that is nearer
 * to the clicked one. What lies between becomes selected too.
 */
export function rangeTo(clicked: number, selected: readonly number[]): number[] {
    if (selected.length === 0) return [clicked];
    const first = selected[0]!;
    const last = selected.at(-1)!;
    const movesLast = clicked >= last || (clicked > first && clicked - first > last - clicked);
    return movesLast ? range(first, clicked) : range(clicked, last);
}

/** All rows from one to the other, whichever comes first. */
export const range = (from: number, to: number): number[] =>
    Array.from({ length: Math.abs(to - from) + 1 }, (_, step) => Math.min(from, to) + step);
