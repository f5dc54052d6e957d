/**
 * Gives in place of a sample that is no number the nearest one that is, of two equally near ones the earlier. The gap that
 * was met last is remembered, so that reading on through a long one takes no time.
 */
export function nearestValid(value: (index: number) => number, length: number): (index: number) => number {
    let before = 0;
    let after = 0;
    return index => {
        const own = value(index);
        if (!Number.isNaN(own)) return own;
        if (index <= before || index >= after) {
            for (before = index - 1; before >= 0 && Number.isNaN(value(before)); ) before--;
            for (after = index + 1; after < length && Number.isNaN(value(after)); ) after++;
        }
        const isEarlier = before >= 0 && (after >= length || index - before <= after - index);
        return isEarlier ? value(before) : after < length ? value(after) : NaN;
    };
}
