/*
 * Turns the samples and settings that a script passes into a history row: a JSON message that
 * describes the chart, and the bytes themselves. `createChartRow` refuses an unknown format before
 * it touches the data, then `toSamples` brings text, buffers, views or a list of these into one
 * byte array.
 */
import { joinBytes } from '../../base/common/bytes.ts';
import { FORMAT_CHOICES, FORMAT_NUMBERS, WaveformFormat } from '../../charts/common/samples/waveform-formats.ts';

/** What a script says about the samples that it adds to the history. */
export interface ChartOptions {
    /** A text holds one byte per character. Of a list, the parts are joined. */
    data: unknown;
    description?: string;
    samplingRate?: number;
    /** A number of `FORMAT_CHOICES`. */
    format?: number;
    unitName?: string;
    color?: string;
    colorInverse?: string;
    label?: string;
    offset?: number;
    scale?: number;
    viewOptions?: unknown;
    horizontalScale?: number;
    verticalScale?: number;
}

/** The row of the history that shows a script's samples as a chart. */
export function createChartRow(options: ChartOptions): { type: string; message: string; data: Uint8Array<ArrayBuffer> } {
    // Defaults stand in for `undefined` only; a `null` is passed on as it is.
    const { samplingRate, format = WaveformFormat.RIGOL_BYTE, unitName, color, colorInverse, label, offset = 0, scale = 1 } = options;
    const { description, viewOptions, horizontalScale, verticalScale } = options;
    // The comparison is strict, so a number given as text is refused. `JSON.stringify` keeps the
    // quotes in the message, which shows that mistake.
    if (!FORMAT_CHOICES.some(choice => choice.format === format)) {
        throw new Error(`A chart can't have the format ${JSON.stringify(format)}. The formats are: ${FORMAT_NUMBERS}.`);
    }
    const data = toSamples(options.data);
    // `JSON.stringify` leaves out what is `undefined`, so options that weren't given don't appear
    // in the row. `dataLength` counts bytes, not samples.
    const message = {
        state: 'success',
        fileType: { mime: 'application/qel-raw' },
        description,
        waveformDefinition: { samplingRate, format, unitName: unitName?.toLowerCase(), color, colorInverse, label, offset, scale },
        viewOptions,
        horizontalScale,
        verticalScale,
        dataLength: data.length
    };
    return { type: 'instrument/file-download', message: JSON.stringify(message), data };
}

/**
 * In a list, a part that can't be used is skipped; as the only value it is an error. Missing data
 * counts as an empty text and gives zero bytes.
 */
function toSamples(data: unknown): Uint8Array<ArrayBuffer> {
    if (Array.isArray(data)) return joinBytes(data.map(part => toBytes(part) ?? skip(part)));
    const bytes = toBytes(data ?? '');
    if (!bytes) throw new Error('The "data" of a chart is a text or bytes. When an instrument answers with bytes, they are the "data" of its answer.');
    return joinBytes([bytes]);
}

function toBytes(part: unknown): Uint8Array | undefined {
    // Storing in a byte keeps the low 8 bits: "A" gives 65, while a character with code 321 also
    // gives 65 (321 - 256).
    if (typeof part === 'string') return Uint8Array.from(part, character => character.charCodeAt(0));
    if (part instanceof ArrayBuffer) return new Uint8Array(part);
    // Offset and length matter, since a view may cover just a part of its buffer.
    if (ArrayBuffer.isView(part)) return new Uint8Array(part.buffer, part.byteOffset, part.byteLength);
    return;
}

/**
 * Stands in for a part with no bytes. Gaps in a list pass silently, anything else is logged.
 */
function skip(part: unknown): Uint8Array {
    if (part !== undefined && part !== null) console.warn('UNKNOWN!!!', part);
    return new Uint8Array();
}
