import { CsvNotation } from '../../../base/common/csv-notation.ts';
import { capitalize } from '../../../base/common/text.ts';
import { PREFIXES } from '../../../base/common/unit.ts';
import { UNITS } from '../../../base/common/units.ts';

/** One column of samples, as a waveform was exported. */
export interface CsvSamples {
    /** 64-bit numbers, the low byte first. */
    data: Uint8Array<ArrayBuffer>;
    samplingRate: number;
    unitName: string;
    color: string;
    colorInverse: string;
    label: string | undefined;
}

const FIRST_SAMPLE = 3;
/** A rate has no more digits than the times that it is calculated from. */
const RATE_DIGITS = 12;

/**
 * Reads back what the export of a waveform wrote: a line "Time,label", a line of units such as "(s),(mV)", a line of
 * anything, then time and value of each sample. Any other text gives nothing.
 */
export function extractCsvSamples(text: string): CsvSamples | undefined {
    const lines = text.split('\n');
    if (lines.length < FIRST_SAMPLE + 2) return undefined;
    const [time, label] = fieldsOf(lines[0]!);
    if (time !== 'Time') return undefined;
    const [timeUnit, valueUnit] = fieldsOf(lines[1]!);
    const readRow = rowReader(lines.slice(FIRST_SAMPLE, FIRST_SAMPLE + 100));
    const step = (readRow(lines[FIRST_SAMPLE + 1]!)[0] - readRow(lines[FIRST_SAMPLE]!)[0]) / findTimeScale(timeUnit);
    if (!(step > 0)) return undefined;
    const { name, scale, color, colorInverse } = findUnit(valueUnit);
    // The end of the last line begins no further one.
    if (lines.at(-1)!.trim() === '') lines.pop();
    const data = new DataView(new ArrayBuffer((lines.length - FIRST_SAMPLE) * 8));
    for (let line = FIRST_SAMPLE; line < lines.length; line++)
        data.setFloat64((line - FIRST_SAMPLE) * 8, readRow(lines[line]!)[1] * scale, true);
    return { data: new Uint8Array(data.buffer), samplingRate: Number((1 / step).toPrecision(RATE_DIGITS)), unitName: name, color, colorInverse, label };
}

/** Time and value */
function rowReader(lines: readonly string[]): (line: string) => [time: number, value: number] {
    const notation = new CsvNotation(lines.join('\n'));
    return line => {
        const [time = '', value = ''] = line.split(notation.separator);
        return [notation.readNumber(time), notation.readNumber(value)];
    };
}

const fieldsOf = (line: string) => line.split(',').map(field => field.trim());

/** Times are in seconds. Older files say "(ms)", and their times are a thousand times smaller than in seconds, not larger. */
const findTimeScale = (text: string | undefined): number => Object.entries(PREFIXES).find(([prefix]) => text === `(${prefix}s)`)?.[1] ?? 1;

function findUnit(text: string | undefined) {
    for (const [name, unit] of Object.entries(UNITS)) {
        const { color, colorInverse, unitSymbol } = unit!;
        for (const [prefix, scale] of Object.entries(PREFIXES)) if (text === `(${prefix}${unitSymbol})`) return { name, scale, color, colorInverse };
        // Older files begin every symbol with a capital letter, also that of decibels.
        if (text === `(${capitalize(unitSymbol)})`) return { name, scale: 1, color, colorInverse };
    }
    const { color, colorInverse } = UNITS.unknown!;
    return { name: 'unknown', scale: 1, color, colorInverse };
}
