/** The points of a line from which it looks the same: of each column of pixels the first, the last, the lowest and the highest. */
export function reducePoints(x: readonly unknown[], y: readonly unknown[], columns: number): { x: readonly unknown[]; y: readonly unknown[] } {
    const places = x.length > 4 * columns ? x.map(Number) : [];
    const [start, end] = [places[0]!, places.at(-1)!];
    if (!(end > start)) return { x, y };
    const kept: number[] = [];
    let column = -1;
    let [first, lowest, highest] = [0, 0, 0];
    const closeColumn = (last: number) => {
        const inOrder = [...new Set([first, lowest, highest, last])].sort((a, b) => a - b);
        kept.push(...inOrder);
    };
    for (let i = 0; i < x.length; i++) {
        const own = Math.floor(((places[i]! - start) / (end - start)) * columns);
        if (own !== column) {
            if (i > 0) closeColumn(i - 1);
            [column, first, lowest, highest] = [own, i, i, i];
        } else {
            const value = y[i] as number;
            if (value < (y[lowest] as number)) lowest = i;
            if (value > (y[highest] as number)) highest = i;
        }
    }
    closeColumn(x.length - 1);
    return { x: kept.map(index => x[index]), y: kept.map(index => y[index]) };
}
