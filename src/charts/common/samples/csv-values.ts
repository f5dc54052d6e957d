import { CsvNotation, withoutByteOrderMark } from '../../../base/common/csv-notation.ts';

const latin1 = new TextDecoder('latin1');

/** The numbers of a single line, or the first number of each line. What is no number gives NaN. */
export function getCsvValues(bytes: Uint8Array): Float64Array {
    const text = latin1.decode(withoutByteOrderMark(bytes.buffer instanceof ArrayBuffer ? bytes : bytes.slice()));
    // A line end closes the last line; it doesn't begin another one.
    const lines = text.replace(/\r?\n$/, '').split('\n');
    if (lines.length === 1 && lines[0] === '') return new Float64Array();
    const notation = new CsvNotation(text);
    const { separator } = notation;
    const firstField = (line: string) => (line.includes(separator) ? line.slice(0, line.indexOf(separator)) : line);
    const fields = lines.length === 1 ? lines[0]!.split(separator) : lines;
    return Float64Array.from(fields, field => notation.readNumber(firstField(field)));
}
