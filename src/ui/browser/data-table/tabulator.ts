import 'tabulator-tables/dist/css/tabulator_simple.min.css';
import './data-table.css';

/** What is used of a table of the library. */
export interface Tabulator {
    destroy(): void;
    /** Makes a file of the rows, which goes to `downloadEncoder` of the options. */
    download(format: 'csv', fileName: string): void;
}

type TabulatorClass = new (element: HTMLElement, options: object) => Tabulator;

let loaded: Promise<TabulatorClass> | undefined;

/** The library is large: it comes when the first table is shown. */
export const loadTabulator = (): Promise<TabulatorClass> =>
    (loaded ??= (async () => {
        const [{ TabulatorFull }, { DateTime }] = await Promise.all([import('tabulator-tables'), import('luxon')]);
        // It looks for this where pages have it.
        Object.assign(globalThis, { luxon: { DateTime } });
        return TabulatorFull;
    })());
