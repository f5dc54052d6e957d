import { type CsvColumn, makeCsvData, parseCsvData } from '../../base/common/csv.ts';
import { LIST_COLUMNS, type TableData } from './list-data.ts';

// A line for each step, with its dwell, voltage and current; "=" stands for what a shorter column hasn't got.

export const formatListFile = (data: TableData, columns: readonly CsvColumn[]): string => makeCsvData({ ...data }, columns);

/** Nothing when the text is no list. */
export const parseListFile = (text: string): TableData | undefined =>
    parseCsvData(text, LIST_COLUMNS.map(id => ({ id }))) as unknown as TableData | undefined;
