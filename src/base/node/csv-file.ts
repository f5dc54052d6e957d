import { makeCsvData, parseCsvData } from '../common/csv.ts';
import type { CsvColumn, CsvData } from '../common/csv.ts';
import { readTextFile, writeTextFile } from './files.ts';

/** @contract */
export function writeCsvFile(path: string, data: CsvData, columns: readonly CsvColumn[]): Promise<void> {
    return writeTextFile(path, makeCsvData(data, columns));
}

/** The numbers of a file by column; nothing when its content does not fit the columns. @contract */
export async function readCsvFile(path: string, columns: readonly { id: string }[]): Promise<CsvData | undefined> {
    return parseCsvData(await readTextFile(path), columns);
}
