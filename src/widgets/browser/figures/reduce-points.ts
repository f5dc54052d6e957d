/**
 * The points of a line from which it looks the same: of each column of pixels the first, the last, the lowest and the highest. `places`
 * are in order. Answers the numbers of the points.
 */
export function reducePoints(places: readonly number[], values: readonly number[], columns: number): number[] {
    const { length } = places;
    const start = places[0]!;
    const perColumn = columns / (places[length - 1]! - start);
    const kept: number[] = [];
    let column = -1;
    let [first, lowest, highest] = [0, 0, 0];
    let [low, high] = [0, 0];
    const closeColumn = (last: number) => {
        const [one, other] = lowest < highest ? [lowest, highest] : [highest, lowest];
        kept.push(first);
        if (one > first) kept.push(one);
        if (other > one && other > first) kept.push(other);
        if (last > other) kept.push(last);
    };
    for (let i = 0; i < length; i++) {
        const value = values[i]!;
        const own = Math.floor((places[i]! - start) * perColumn);
        if (own !== column) {
            if (i > 0) closeColumn(i - 1);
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
    closeColumn(length - 1);
    return kept;
}
