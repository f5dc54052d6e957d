/**
 * Gives both bundles of the plotting library the same `Plotly` type.
 */
declare module 'plotly.js-finance-dist-min' {
    const plotly: import('./plotly.ts').Plotly;
    export default plotly;
}
declare module 'plotly.js-strict-dist' {
    const plotly: import('./plotly.ts').Plotly;
    export default plotly;
}
