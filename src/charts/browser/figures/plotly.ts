/** A line, bar or the like of a figure, in the library's own form. */
export interface Trace {
    type?: string;
    name?: string;
    x?: readonly unknown[];
    y?: readonly unknown[];
    showlegend?: boolean;
    [field: string]: unknown;
}

/** A figure as dashboards make it. */
export interface Figure {
    data: readonly Trace[];
    layout: Record<string, any>;
    config: Record<string, unknown>;
}

/** What an element has become in which a plot was made. */
export interface PlotElement extends HTMLElement {
    /** As the user has changed it. */
    layout: Figure['layout'];
    on(event: 'plotly_relayout', listener: () => void): void;
}

export interface Plotly {
    /** Makes the plot, or changes the one that there is. */
    react(element: HTMLElement, data: readonly Trace[], layout: object, config: object): Promise<PlotElement>;
    purge(element: HTMLElement): void;
}

/** What the small library can draw. */
const COMMON_TYPES = new Set(['scatter', 'bar', 'pie', 'histogram', 'indicator', 'ohlc', 'candlestick', 'funnel', 'funnelarea', 'waterfall']);

/** The library is large: it comes when the first plot is shown, and all of it only for traces that need it. */
export async function loadPlotly(traces: readonly Trace[]): Promise<Plotly> {
    const isCommon = traces.every(({ type = 'scatter' }) => COMMON_TYPES.has(type));
    return (isCommon ? await import('plotly.js-finance-dist-min') : await import('plotly.js-strict-dist')).default;
}
