import * as v from 'valibot';
import { type CsvColumn, makeCsvData, parseCsvData } from '../../base/common/csv.ts';
import { service } from '../../platform/common/database/service.ts';
import { LIST_COLUMNS, type TableData } from './list-data.ts';

// A line for each step, with its dwell, voltage and current; "=" stands for what a shorter column hasn't got.

export const formatListFile = (data: TableData, columns: readonly CsvColumn[]): string => makeCsvData({ ...data }, columns);

/** Nothing when the text is no list. */
export const parseListFile = (text: string): TableData | undefined =>
    parseCsvData(text, LIST_COLUMNS.map(id => ({ id }))) as unknown as TableData | undefined;

/** Reads a file that the user has chosen; null when it is no list. */
export const readListFile = service<TableData | null>()('instrument-lists/read-file', v.string());
