import { readNumber } from './number-filters.ts';
import type { Unit } from './unit.ts';
import { UNITS } from './units.ts';

/** Enough of a file to see how it is written. */
const SAMPLE_LENGTH = 4096;

/**
 * How numbers stand in a file: between commas, or between semicolons or tabs, where decimals may have a comma. A file has
 * only one decimal sign; the other one may stand for thousands, which is no number here.
 */
export class CsvNotation {
    readonly separator: ',' | ';' | '\t';
    #decimalSign: string | undefined;
    #unit: Unit | undefined;

    /** Found from the beginning of the file. */
    constructor(beginning: string) {
        const lines = beginning.slice(0, SAMPLE_LENGTH).split('\n').map(line => line.trim());
        const first = lines.find(line => line !== '') ?? '';
        if (first.includes(';') || isDecimalColumn(lines)) this.separator = ';';
        else this.separator = first.includes('\t') ? '\t' : ',';
    }

    /** The number that the whole field stands for, with or without a unit; NaN when it is none. */
    readNumber(field: string): number {
        const hasComma = field.includes(',');
        if (hasComma || field.includes('.')) {
            const sign = hasComma ? ',' : '.';
            if (sign !== (this.#decimalSign ??= sign)) return NaN;
        }
        const text = hasComma ? field.replace(',', '.') : field;
        const number = readNumber(text);
        if (Number.isNaN(number)) return this.#readQuantity(text);
        return Number.isFinite(number) ? number : NaN;
    }

    /** "1.5V", "500 mV" */
    #readQuantity(text: string): number {
        const trimmed = text.trim();
        // Between two numbers may stand nothing but blanks: "1 5" isn't 15.
        if (!/^[+-]?[\d.]/.test(trimmed) || /\s[\d.]/.test(trimmed)) return NaN;
        const read = (unit: Unit | undefined) => (unit && trimmed.endsWith(unit.unitSymbol) ? unit.parseValue(trimmed) : null);
        const known = read(this.#unit);
        if (known !== null) return known;
        this.#unit = Object.values(UNITS).find(unit => read(unit) !== null);
        return read(this.#unit) ?? NaN;
    }
}

/** Spreadsheets may begin a file with three bytes that are no text. */
export const withoutByteOrderMark = <Bytes extends Uint8Array>(bytes: Bytes): Bytes =>
    (bytes[0] === 0xef && bytes[1] === 0xbb && bytes[2] === 0xbf ? bytes.subarray(3) : bytes) as Bytes;

/** "0,5" may be two columns. "0,05" isn't, since whole numbers don't begin with a zero. The last line may be cut off. */
const isDecimalColumn = (lines: readonly string[]): boolean =>
    lines.slice(0, lines.length > 1 ? -1 : undefined).every(line => /^([+-]?\d+,\d+(e[+-]?\d+)?)?$/i.test(line)) && lines.some(line => /,0\d/.test(line));
