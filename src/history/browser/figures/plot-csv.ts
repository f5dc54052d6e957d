import type { Figure } from '../../../charts/browser/figures/plotly.ts';

/** The values of a figure as a table, with a column for each trace. */
export function formatPlotCsv({ data, layout }: Pick<Figure, 'data' | 'layout'>): string {
    const suffixOf = (axis: string): string | undefined => layout[axis]?.ticksuffix || undefined;
    const unit = suffixOf('yaxis');
    const names = data.map(({ name = '' }) => (unit ? `${name}[${unit}]` : name));
    const rows = (data[0]?.x ?? []).map((x, index) => [x, ...data.map(({ y }) => y?.[index] ?? '')]);
    return [[suffixOf('xaxis') ?? 'x', ...names], ...rows].map(row => row.join(';')).join('\n');
}
