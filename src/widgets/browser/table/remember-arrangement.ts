import type { Tabulator } from '../../../ui/browser/data-table/tabulator.ts';

type Options = Record<string, unknown>;
type Sorter = { column: string; dir: 'asc' | 'desc' };

/** What the library remembers. Titles come from the project. */
const REMEMBERED = { sort: true, filter: true, headerFilter: true, group: true, page: true, columns: ['width', 'visible'] };

/**
 * How the user has arranged the table goes into the object, by its kind: the widths of columns, filters and the like. Widths that the
 * library has worked out itself are not kept: the project may give others.
 */
export function rememberIn(settings: Options) {
    let columns: unknown;
    let followed: Tabulator | undefined;
    const sorters = settings['sort'] as Sorter[] | undefined;
    return {
        defaults: { autoColumnsDefinitions: (made: Options[]) => arrangeColumns(made, settings['columns'] as Options[] | undefined) },
        options: {
            persistence: REMEMBERED,
            persistenceWriterFunc: (_id: string, kind: string, value: unknown) => {
                // Columns may come with the first rows; until then there is nothing that the user could have arranged.
                if (!followed?.getColumns().length) return;
                if (kind === 'columns') columns = value;
                if (kind !== 'columns' || settings[kind]) settings[kind] = value;
            },
            persistenceReaderFunc: (_id: string, kind: string) => settings[kind] ?? false
        },
        /** For columns that have come later than the table. */
        sort: (table: Tabulator) => sorters?.length && table.setSort(sorters),
        follow: (table: Tabulator) => {
            followed = table;
            for (const event of ['columnResized', 'columnMoved', 'columnVisibilityChanged']) table.on(event, () => void (settings['columns'] = columns));
        }
    };
}

/** Columns that the library has made of the data, as the user has left them. */
function arrangeColumns(made: Options[], kept: Options[] = []): Options[] {
    const placeOf = ({ field }: Options) => kept.findIndex(column => column['field'] === field);
    const arranged = made.map(column => ({ ...column, ...kept[placeOf(column)], title: column['title'] }));
    return arranged.every(column => placeOf(column) >= 0) ? arranged.sort((a, b) => placeOf(a) - placeOf(b)) : arranged;
}
