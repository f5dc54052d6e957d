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

/**
 * Reads back what the export of a waveform wrote: a line "Time,label", a line of units such as "(ms),(mV)", a line of
 * anything, then time and value of each sample. Any other text gives nothing.
 */
export function extractCsvSamples(text: string): CsvSamples | undefined {
    const lines = text.split('\n');
    if (lines.length < FIRST_SAMPLE + 2) return undefined;
    const [time, label] = fieldsOf(lines[0]!);
    if (time !== 'Time') return undefined;
    const [timeUnit, valueUnit] = fieldsOf(lines[1]!);
    const step = (parseFloat(lines[FIRST_SAMPLE + 1]!) - parseFloat(lines[FIRST_SAMPLE]!)) / findTimeScale(timeUnit);
    if (isNaN(step)) return undefined;
    const { name, scale, color, colorInverse } = findUnit(valueUnit);
    const data = new DataView(new ArrayBuffer((lines.length - FIRST_SAMPLE) * 8));
    for (let line = FIRST_SAMPLE; line < lines.length; line++)
        data.setFloat64((line - FIRST_SAMPLE) * 8, parseFloat(fieldsOf(lines[line]!)[1] ?? '') * scale, true);
    return { data: new Uint8Array(data.buffer), samplingRate: 1 / step, unitName: name, color, colorInverse, label };
}

const fieldsOf = (line: string) => line.split(',').map(field => field.trim());

/** The export multiplies times by the prefix that it writes. */
const findTimeScale = (text: string | undefined): number => Object.entries(PREFIXES).find(([prefix]) => text === `(${prefix}s)`)?.[1] ?? 1;

function findUnit(text: string | undefined) {
    for (const [name, unit] of Object.entries(UNITS))
        for (const [prefix, scale] of Object.entries(PREFIXES)) if (text === `(${prefix}${unit!.unitSymbol})`) return { name, scale, color: unit!.color, colorInverse: unit!.colorInverse };
    const { color, colorInverse } = UNITS.unknown!;
    return { name: 'unknown', scale: 1, color, colorInverse };
}
