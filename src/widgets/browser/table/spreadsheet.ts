import { objectEqual } from '../../../base/common/objects.ts';
import type { Tabulator } from '../../../ui/browser/data-table/tabulator.ts';

type Options = Record<string, unknown>;

/** Such a table holds what the user writes into it, and no rows of the flow. */
export const isSpreadsheet = (options: Options): boolean => Boolean(options['spreadsheet']);

/** What the user has written, for each widget of a running page: the table may be drawn anew, as after another page was shown. */
const written = new WeakMap<object, { options: Options; sheets: readonly unknown[] }>();

export function keepSheets(widgetState: object, table: Tabulator, options: Options): void {
    written.set(widgetState, { options, sheets: table.getSheetDefinitions() });
}

/** The options with what the sheets hold now. Without a sheet the library shows no cells. */
export function getSheetOptions(widgetState: object | undefined, options: Options): Options {
    const { spreadsheetData = [], spreadsheetSheets, ...others } = options;
    const kept = widgetState && written.get(widgetState);
    const sheets = kept && objectEqual(kept.options, options) ? kept.sheets : spreadsheetSheets;
    return structuredClone({ ...others, ...(sheets ? { spreadsheetSheets: sheets } : { spreadsheetData }), autoColumns: false });
}

/** Without an editor nobody can write into the cells. Who goes to a cell and types puts something else there. */
const WRITABLE = { editor: 'input', editorParams: { selectContents: true }, mutatorEdit: readCell, mutatorClipboard: readCell };

export const makeWritable = (options: Options): Options => ({
    ...options,
    spreadsheetColumnDefinition: { ...WRITABLE, ...(options['spreadsheetColumnDefinition'] as Options | undefined) }
});

/** Whoever writes a number means one. A text such as "007" is none. */
function readCell(value: unknown): unknown {
    if (value === '') return undefined;
    return typeof value === 'string' && String(Number(value)) === value ? Number(value) : value;
}
