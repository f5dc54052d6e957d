import { CsvNotation } from './csv-notation.ts';
import { roundNumber } from './numbers.ts';

export interface CsvColumn {
    id: string;
    /** Significant digits that are written. */
    digits: number;
}

/** Numbers by column; columns may differ in length. */
export type CsvData = Record<string, number[]>;

/** What stands for the missing values of a short column. */
const NO_VALUE = '=';

export function makeCsvData(data: CsvData, columns: readonly CsvColumn[]): string {
    const length = Math.max(0, ...columns.map(({ id }) => data[id]?.length ?? 0));
    const lines = Array.from({ length }, (_, row) =>
        columns
            .map(({ id, digits }) => {
                const value = data[id]?.[row];
                return value === undefined ? NO_VALUE : roundNumber(value, digits);
            })
            .join(',')
    );
    return lines.join('\n');
}

/** A text as one field: in quotes where a part of it would be taken for something else. */
export const writeCsvText = (text: string, separator: string): string =>
    /["\r\n]/.test(text) || text.includes(separator) ? `"${text.replaceAll('"', '""')}"` : text;

/** The reverse of `makeCsvData`, also for files of spreadsheets; nothing when the text doesn't fit the columns. */
export function parseCsvData(text: string, columns: readonly { id: string }[]): CsvData | undefined {
    const data: CsvData = Object.fromEntries(columns.map(({ id }) => [id, []]));
    const notation = new CsvNotation(text);
    for (const line of text.split('\n').map(line => line.trim())) {
        if (!line) continue;
        const fields = line.split(notation.separator);
        if (fields.length !== columns.length) return;
        for (const [index, { id }] of columns.entries()) {
            if (fields[index]!.trim() === NO_VALUE) continue;
            const value = notation.readNumber(fields[index]!);
            if (isNaN(value)) return;
            data[id]!.push(value);
        }
    }
    return data;
}
