declare module 'tabulator-tables' {
    export const TabulatorFull: new (element: HTMLElement, options: object) => import('./tabulator.ts').Tabulator;
}
declare module 'luxon' {
    export const DateTime: object;
}
