type Fields = Record<string, unknown>;

/** How much a table may have beyond what it holds. One from elsewhere can ask for billions, which no window survives. */
const MOST = { rows: 100_000, columns: 300, buttons: 100 };

/** A table that is as high as its rows draws them all at once, which takes seconds when there are more. */
const MOST_SHOWN_ROWS = 500;
const MOST_HEIGHT = 540;

const listOf = (value: unknown): unknown[] => (Array.isArray(value) ? value : []);

/** The options of a table as the list of a history can show it. */
export function limitTable(options: Fields): Fields {
    const limited = { ...options };
    limit(limited, 'paginationButtonCount', MOST.buttons);
    limitSheet(limited, 'spreadsheetRows', 'spreadsheetColumns', options['spreadsheetData']);
    const sheets = listOf(options['spreadsheetSheets']).map(sheet => ({ ...(sheet as Fields) }));
    for (const sheet of sheets) limitSheet(sheet, 'rows', 'columns', sheet['data']);
    if (sheets.length > 0) limited['spreadsheetSheets'] = sheets;
    const rowCounts = [listOf(options['data']).length, limited['spreadsheetRows'], ...sheets.map(({ rows }) => rows)];
    if (!rowCounts.some(count => Number(count) > MOST_SHOWN_ROWS)) return limited;
    const height = Number(String(options['height']).replace(/px$/, '')) || MOST_HEIGHT;
    return { ...limited, height: Math.min(height, MOST_HEIGHT), renderVertical: 'virtual' };
}

/** All that the sheet holds is shown. */
function limitSheet(options: Fields, rows: string, columns: string, data: unknown): void {
    const lines = listOf(data);
    limit(options, rows, Math.max(MOST.rows, lines.length));
    limit(options, columns, lines.reduce((widest: number, line) => Math.max(widest, listOf(line).length), MOST.columns));
}

function limit(options: Fields, name: string, most: number): void {
    if (Number(options[name]) > most) options[name] = most;
}
