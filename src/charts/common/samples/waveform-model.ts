import { getCsvValues } from './csv-values.ts';
import { type IWaveformDlogParams, openDlogColumn } from './dlog-column.ts';
import { nearestValid } from './nearest-valid.ts';
import type { SampleBytes } from './summarize-bytes.ts';
import { WaveformFormat } from './waveform-formats.ts';

/** What is needed to read samples, besides the bytes: it can be stored and sent. */
export interface WaveformDescription {
    format: WaveformFormat;
    /** The value of a sample is `offset + stored number * scale`. */
    offset: number;
    scale: number;
    /** Only for the columns of data logs. */
    dlog?: IWaveformDlogParams | undefined;
    /** The rows of a data log; of all other formats it is found from the bytes. */
    length?: number | undefined;
}

export interface WaveformValues extends WaveformDescription {
    /** Bytes, or the numbers themselves. They aren't copied. */
    values: Uint8Array | ArrayLike<number> | undefined;
}

/** Samples that stand in the memory of this process. */
export interface SampleAccess {
    length: number;
    value(index: number): number;
    /** The number as it is stored, for the formats of oscilloscopes; the value for all others. */
    waveformData(index: number): number;
    /** Where samples are single bytes. */
    stored?: SampleBytes | undefined;
    /** Fills the target with the values from this sample on. Many times faster than one by one. */
    read(target: Float64Array, from: number): void;
}

export type WaveformModel = WaveformValues & SampleAccess;

/**
 * Sets the members that read the samples. With `interpolate`, a row of a data log without samples gives those of the
 * nearest row that has some.
 */
export function initValuesAccesor<Waveform extends WaveformValues>(waveform: Waveform, interpolate = false): Waveform & SampleAccess {
    return Object.assign(waveform, openSamples(waveform, interpolate));
}

function openSamples(waveform: WaveformValues, interpolate: boolean): SampleAccess {
    const { format, values = new Uint8Array() } = waveform;
    if (format === WaveformFormat.QEL_DLOG || format === WaveformFormat.QEL_DLOG_LOGARITHMIC) return openDlog(waveform, interpolate);
    const numbers = storedNumbers(format, values);
    const { offset, scale } = waveform;
    const value = (index: number) => offset + numbers[index]! * scale;
    const isRaw = format === WaveformFormat.RIGOL_BYTE || format === WaveformFormat.RIGOL_WORD;
    return {
        length: numbers.length,
        stored: numbers instanceof Uint8Array ? { bytes: numbers, offset, scale } : undefined,
        value,
        waveformData: isRaw ? index => numbers[index]! : value,
        read(target, from) {
            // To convert numbers that threads share takes several times as long as a copy of them.
            target.set(numbers.slice(from, from + target.length));
            if (offset !== 0 || scale !== 1) for (let i = 0; i < target.length; i++) target[i] = offset + target[i]! * scale;
        }
    };
}

/** The numbers as they stand in the data, which they share. */
function storedNumbers(format: WaveformFormat, values: Uint8Array | ArrayLike<number>): Uint8Array | Uint16Array | Float32Array | Float64Array {
    if (values instanceof Float64Array) return values;
    if (!(values instanceof Uint8Array)) return Float64Array.from(values, number => number ?? NaN);
    switch (format) {
        case WaveformFormat.FLOATS_32BIT:
            return viewAs(Float32Array, values);
        case WaveformFormat.FLOATS_64BIT:
            return viewAs(Float64Array, values);
        case WaveformFormat.RIGOL_WORD:
            return viewAs(Uint16Array, values);
        case WaveformFormat.CSV_STRING:
            return getCsvValues(values);
        case WaveformFormat.UNKNOWN:
            return new Uint8Array();
        default:
            return values;
    }
}

/** Every computer that this runs on has the low byte first, as the data has. */
function viewAs<Numbers>(
    type: { new (buffer: ArrayBufferLike, offset: number, length: number): Numbers; BYTES_PER_ELEMENT: number },
    bytes: Uint8Array
): Numbers {
    const length = Math.floor(bytes.length / type.BYTES_PER_ELEMENT);
    const { buffer, byteOffset } = bytes.byteOffset % type.BYTES_PER_ELEMENT === 0 ? bytes : bytes.slice();
    return new type(buffer, byteOffset, length);
}

function openDlog(waveform: WaveformValues, interpolate: boolean): SampleAccess {
    const { values, dlog, offset, scale, format } = waveform;
    const bytes = values instanceof Uint8Array ? values : new Uint8Array();
    const length = waveform.length ?? bytes.length;
    const column = dlog ? openDlogColumn(bytes, dlog) : () => NaN;
    const isLogarithmic = format === WaveformFormat.QEL_DLOG_LOGARITHMIC;
    const own = isLogarithmic ? (row: number) => Math.log10((dlog?.logOffset ?? 0) + column(row)) : (row: number) => offset + column(row) * scale;
    const value = interpolate && !isLogarithmic ? nearestValid(own, length) : own;
    return {
        length,
        value,
        waveformData: own,
        read(target, from) {
            for (let i = 0; i < target.length; i++) target[i] = value(from + i);
        }
    };
}
