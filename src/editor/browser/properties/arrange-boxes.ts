/** One direction of a rectangle on a page. */
export interface Span {
    start: number;
    size: number;
}

export type Edge = 'start' | 'center' | 'end';

const PART: Record<Edge, number> = { start: 0, center: 0.5, end: 1 };

/** New starts, in the order of the spans: all share an edge, or the middle, of the room that they take together. */
export function align(spans: readonly Span[], edge: Edge): number[] {
    const start = Math.min(...spans.map(span => span.start));
    const size = Math.max(...spans.map(span => span.start + span.size)) - start;
    return spans.map(span => Math.round(start + (size - span.size) * PART[edge]));
}

/** The first and the last stay; the edges of the others, or the gaps between all, become equally far apart. */
export function distribute(spans: readonly Span[], by: Edge | 'gap'): number[] {
    const starts = spans.map(({ start }) => start);
    if (spans.length < 3) return starts;
    const order = spans.map((span, index) => ({ ...span, index })).sort((a, b) => a.start - b.start);
    const [first, last] = [order[0]!, order.at(-1)!];
    if (by === 'gap') {
        const inside = order.slice(1, -1);
        const room = last.start - first.start - first.size - inside.reduce((sum, { size }) => sum + size, 0);
        let place = first.start + first.size;
        for (const { index, size } of inside) {
            place += room / (order.length - 1);
            starts[index] = Math.round(place);
            place += size;
        }
    } else {
        const edgeOf = ({ start, size }: Span) => start + size * PART[by];
        const step = (edgeOf(last) - edgeOf(first)) / (order.length - 1);
        order.slice(1, -1).forEach(({ index, size }, i) => (starts[index] = Math.round(edgeOf(first) + step * (i + 1) - size * PART[by])));
    }
    return starts;
}
