import { writeCsvText } from '../../../base/common/csv.ts';
import type { Figure, Trace } from '../../../charts/browser/figures/plotly.ts';

/** The values of a figure as a table, with a column for each trace. One with places of its own has them in a column before it. */
export function formatPlotCsv({ data, layout }: Pick<Figure, 'data' | 'layout'>): string {
    const suffixOf = (axis: string): string | undefined => layout[axis]?.ticksuffix || undefined;
    const unit = suffixOf('yaxis');
    const xTitle = suffixOf('xaxis') ?? 'x';
    const shared = data[0]?.x ?? [];
    const hasOwnPlaces = ({ x }: Trace) => x !== undefined && (x.length > shared.length || x.some((place, index) => place !== shared[index]));
    const columns: [title: string, values: readonly unknown[]][] = [[xTitle, shared]];
    for (const trace of data) {
        if (hasOwnPlaces(trace)) columns.push([xTitle, trace.x!]);
        columns.push([unit ? `${trace.name ?? ''}[${unit}]` : (trace.name ?? ''), trace.y ?? []]);
    }
    const length = Math.max(shared.length, ...data.filter(hasOwnPlaces).map(({ x }) => x!.length));
    const rows = Array.from({ length }, (_, row) => columns.map(([, values]) => values[row] ?? ''));
    return [columns.map(([title]) => title), ...rows].map(row => row.map(value => (typeof value === 'string' ? writeCsvText(value, ';') : value)).join(';')).join('\n');
}
