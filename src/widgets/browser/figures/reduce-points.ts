/** The first and the last place that is seen. */
export type View = readonly [from: number, to: number];

/**
 * The points of a line from which it looks the same: of each column of pixels the first, the last, the lowest and the highest. `places`
 * are in order. What is in view has all columns for itself; the rest keeps its extent, so that the view may go back to it. Answers the
 * numbers of the points.
 */
export function reducePoints(places: readonly number[], values: readonly number[], columns: number, view?: View): number[] {
    const { length } = places;
    if (!view) return reducePart(places, values, columns, 0, length);
    // The line goes on to the nearest points outside.
    const start = Math.max(findPlace(places, view[0]) - 1, 0);
    const end = Math.max(Math.min(findPlace(places, view[1]) + 1, length), start);
    const parts = [[0, start], [start, end], [end, length]] as const;
    return parts.flatMap(([from, to]) => (from < to ? reducePart(places, values, columns, from, to) : []));
}

/** The number of the first point that doesn't stand before a place. */
function findPlace(places: readonly number[], place: number): number {
    let [low, high] = [0, places.length];
    while (low < high) {
        const middle = (low + high) >> 1;
        if (places[middle]! < place) low = middle + 1;
        else high = middle;
    }
    return low;
}

function reducePart(places: readonly number[], values: readonly number[], columns: number, from: number, to: number): number[] {
    const start = places[from]!;
    const perColumn = columns / (places[to - 1]! - start || 1);
    const kept: number[] = [];
    let column = -1;
    let [first, lowest, highest] = [from, from, from];
    let [low, high] = [0, 0];
    const closeColumn = (last: number) => {
        const [one, other] = lowest < highest ? [lowest, highest] : [highest, lowest];
        kept.push(first);
        if (one > first) kept.push(one);
        if (other > one && other > first) kept.push(other);
        if (last > other) kept.push(last);
    };
    for (let i = from; i < to; i++) {
        const value = values[i]!;
        const own = Math.floor((places[i]! - start) * perColumn);
        if (own !== column) {
            if (i > from) closeColumn(i - 1);
            column = own;
            first = lowest = highest = i;
            low = high = value;
        } else if (value < low) {
            low = value;
            lowest = i;
        } else if (value > high) {
            high = value;
            highest = i;
        }
    }
    closeColumn(to - 1);
    return kept;
}
