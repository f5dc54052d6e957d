declare module 'tabulator-tables' {
    export const TabulatorFull: import('./tabulator.ts').TabulatorClass & {
        readonly moduleBindings: Record<string, any>;
        extendModule(module: string, property: string, values: object): void;
    };
}
declare module 'luxon' {
    export const DateTime: object;
}
