import { makePauses } from '../../../base/common/delay.ts';
import type { FieldsType } from '../../../flow/common/types/flow-value-types.ts';
import { readBoolean } from '../../../flow/common/types/typed-values.ts';

/** In characters: so much is read at once, which takes a few milliseconds. */
const PART = 1 << 16;

export interface CsvOptions {
    delimiter: string;
    /** Of the structure that each record becomes; without one it becomes a list of texts. */
    fields?: FieldsType['fields'] | undefined;
    /** The numbers of the first and the last record, from 1. */
    from?: number | undefined;
    to?: number | undefined;
    /** Takes the records as they come. */
    prepare?: (records: unknown[]) => unknown[];
}

/** Reads a table of any size while the page goes on answering. */
export async function readCsv(text: string, { delimiter, fields, from = 1, to = Infinity, prepare = records => records }: CsvOptions): Promise<unknown[]> {
    const { parse } = await import('csv-parse/browser/esm/sync');
    const options = {
        delimiter,
        ...(fields && { columns: fields.map(({ name }) => name), skip_empty_lines: fields.length > 1 }),
        // Files from elsewhere mix line ends, and leave out what is empty.
        record_delimiter: ['\r\n', '\n', '\r'],
        relax_column_count: true,
        bom: true
    };
    const read = makeRecordReader(fields ?? []);
    const records: unknown[] = [];
    let position = 0;
    let lineCount = 0;
    const pause = makePauses();
    for (const part of splitRecords(text)) {
        await pause();
        try {
            const found = parse(part, options) as unknown as Texts[];
            // What isn't wanted needs no meaning: the first line often holds the names of the columns.
            const wanted = found.slice(Math.max(from - 1 - position, 0), Math.max(to - position, 0));
            for (const record of prepare(wanted.map(read))) records.push(record);
            position += found.length;
        } catch (error) {
            throw new Error((error as Error).message.replace(/\bline (\d+)/, (_, line) => `line ${lineCount + Number(line)}`));
        }
        if (position >= to) break;
        lineCount += count(part, '\n');
    }
    return records;
}

/** Parts that end where a record does: there the quotes so far are even. */
function* splitRecords(text: string): Generator<string> {
    for (let start = 0; start < text.length; ) {
        let end = start;
        let quoteCount = 0;
        do {
            const lineEnd = text.indexOf('\n', Math.max(end, start + PART)) + 1 || text.length;
            quoteCount += count(text.slice(end, lineEnd), '"');
            end = lineEnd;
        } while (quoteCount % 2 === 1 && end < text.length);
        yield text.slice(start, end);
        start = end;
    }
}

const count = (text: string, character: string): number => text.split(character).length - 1;

type Texts = Record<string, unknown>;

const readNumber = (text: string | undefined) => (text?.trim() ? text : 0);

/** What the texts of some columns mean. Short lines have none for the last. */
const READERS: Record<string, (text: string | undefined) => unknown> = {
    integer: readNumber,
    float: readNumber,
    double: readNumber,
    boolean: (text = '') => readBoolean(text),
    // Tables that were written here used to count the milliseconds since 1970.
    date: text => (!text?.trim() ? null : /^-?\d{9,}$/.test(text) ? new Date(Number(text)) : text)
};

function makeRecordReader(fields: FieldsType['fields']): (record: Texts) => unknown {
    const special = fields.flatMap(({ name, valueType }) => (READERS[valueType] ? [{ name, read: READERS[valueType] }] : []));
    return record => {
        for (const { name, read } of special) record[name] = read(record[name] as string | undefined);
        return record;
    };
}
