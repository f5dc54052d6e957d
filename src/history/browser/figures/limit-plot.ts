import type { Figure, Trace } from '../../../charts/browser/figures/plotly.ts';
import { isRecord } from '../../../base/common/is-record.ts';
import { isDrawing } from '../../../ui/browser/html/refuse-drawings.ts';

/** In each direction of a histogram. One from elsewhere can ask for millions, and in two directions for their product. */
const MOST_BINS = { histogram: 100_000, others: 1000 };

const AXES = [
    ['x', 'xbins', 'nbinsx'],
    ['y', 'ybins', 'nbinsy']
] as const;

/** A plot as the list of a history can show it. */
export const limitPlot = ({ data, layout, config }: Figure): Figure => ({
    data: data.map(trace => limitBins(withoutDrawings(trace) as Trace)),
    layout: withoutDrawings(layout) as Figure['layout'],
    config
});

/** Histograms with too many bins choose them as if none were given. */
function limitBins(trace: Trace): Trace {
    if (!trace.type?.startsWith('histogram')) return trace;
    const most = trace.type === 'histogram' ? MOST_BINS.histogram : MOST_BINS.others;
    const limited = { ...trace };
    for (const [values, bins, count] of AXES) {
        if (Number(trace[count]) > most) limited[count] = most;
        if (isRecord(trace[bins]) && countBins(trace[values], trace[bins]) > most) delete limited[bins];
    }
    return limited;
}

function countBins(values: Trace['x'], { start, end, size }: Record<string, unknown>): number {
    let [least, greatest] = [Infinity, -Infinity];
    for (const place of [...(Array.isArray(values) ? values : []), start, end].map(toNumber)) {
        if (place < least) least = place;
        if (place > greatest) greatest = place;
    }
    return (greatest - least) / Math.abs(toNumber(size));
}

/** Dates are numbers of milliseconds to the library. */
const toNumber = (value: unknown): number => (typeof value === 'string' && Number.isNaN(Number(value)) ? Date.parse(value) : Number(value ?? NaN));

function withoutDrawings(value: unknown): unknown {
    if (typeof value === 'string') return isDrawing(value) ? '' : value;
    if (Array.isArray(value)) return value.some(isMoreThanNumber) ? value.map(withoutDrawings) : value;
    return isRecord(value) ? Object.fromEntries(Object.entries(value).map(([name, part]) => [name, withoutDrawings(part)])) : value;
}

const isMoreThanNumber = (value: unknown): boolean => typeof value === 'string' || (typeof value === 'object' && value !== null);
