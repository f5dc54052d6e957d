import { formatDateTimeLong } from '../../../base/common/dates.ts';
import 'tabulator-tables/dist/css/tabulator_simple.min.css';
import './data-table.css';

export interface TableRow {
    getPosition(): number;
    update(values: object): Promise<void>;
}

export interface TableCell {
    getRow(): TableRow;
    getField(): string;
    getValue(): unknown;
}

/** What is used of a table of the library. */
export interface Tabulator {
    destroy(): void;
    on(event: string, callback: (...args: any[]) => void): void;
    /** Puts other rows in the place of all, and leaves the table as the user has scrolled it. */
    replaceData(data: readonly unknown[]): Promise<void>;
    /** The same, with columns made of the new rows where the library makes them itself. */
    setData(data: readonly unknown[]): Promise<void>;
    addData(data: readonly unknown[], isAtTop: boolean): Promise<unknown>;
    deleteRow(rows: readonly TableRow[]): Promise<void>;
    getData(): unknown[];
    /** In the order of the data, however they are sorted. */
    getRows(): TableRow[];
    getColumns(): { getField(): string }[];
    setSort(sorters: readonly { column: string; dir: 'asc' | 'desc' }[]): void;
    getSheetData(lookup: string): unknown;
    /** Each with what stands in it. */
    getSheetDefinitions(): unknown[];
    redraw(isWhole: boolean): void;
    /** Makes a file of the rows, which goes to `downloadEncoder` of the options. */
    download(format: string, fileName: string, options?: object, range?: string): void;
    readonly options: Record<string, any>;
    /** What the parts of the library tell each other. */
    readonly eventBus: { subscribe(event: string, callback: () => void): void };
    /** Once the table is built. */
    readonly columnManager: { readonly element: HTMLElement };
    readonly rowManager: { readonly element: HTMLElement };
    readonly modules: {
        export: { generateTable(config: unknown, isStyled: boolean, range: unknown, kind: string): HTMLElement };
        /** The cell in which the user writes. */
        edit: { getCurrentCell(): TableCell | false };
    };
}

/** A moment as dates are written in JSON. */
const MOMENT = /^\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d\.\d{3}Z$/;

/** Moments stand there in the user's time and format, as beside charts. Files of the table keep them as they are. */
function showMoments(formatters: Record<string, (this: unknown, cell: TableCell, ...rest: unknown[]) => unknown>): void {
    const { plaintext } = formatters;
    formatters['plaintext'] = function (cell, ...rest) {
        const value = cell.getValue();
        return typeof value === 'string' && MOMENT.test(value) ? formatDateTimeLong(Date.parse(value)) : plaintext!.call(this, cell, ...rest);
    };
}

export type TabulatorClass = new (element: HTMLElement, options: Record<string, unknown>) => Tabulator;

let loaded: Promise<TabulatorClass> | undefined;

/** The library is large: it comes when the first table is shown. Its tables show no harmful markup, whatever they are given. */
export const loadTabulator = (): Promise<TabulatorClass> =>
    (loaded ??= (async () => {
        const [{ TabulatorFull }, { DateTime }, { makeOptionsSafe }] = await Promise.all([
            import('tabulator-tables'),
            import('luxon'),
            import('./safe-tables.ts')
        ]);
        // It looks for this where pages have it.
        Object.assign(globalThis, { luxon: { DateTime } });
        // This makes the modules known. Without that one no option lets a table load its data from an address.
        TabulatorFull.extendModule('format', 'formatters', {});
        delete TabulatorFull.moduleBindings['ajax'];
        showMoments(TabulatorFull.moduleBindings['format'].formatters);
        return class extends TabulatorFull {
            constructor(element: HTMLElement, options: Record<string, unknown>) {
                super(element, makeOptionsSafe(options));
            }
        };
    })());
