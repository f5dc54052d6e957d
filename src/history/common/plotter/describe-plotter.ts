/*
 * Turns the raw doubles of a plotter recording into the description by which a data log is drawn.
 * The samples themselves are not copied: the result only tells at which byte of a row each value
 * stands.
 */
import { lighten } from '../../../base/common/colors.ts';
import { DataType } from '../../../charts/common/samples/waveform-formats.ts';
import { type DlogDescription, EMPTY_DLOG } from '../dlog/decode-dlog.ts';
import { Unit } from '../dlog/dlog-units.ts';

const VALUE_SIZE = Float64Array.BYTES_PER_ELEMENT;

const COLORS = ['#004CA3', '#FF5200', '#007D00', '#D40000', '#7E3DB1', '#782700', '#DD4CB4', '#525252', '#AFB000', '#00B2C6', '#004CA2', '#FF5200', '#007D00'];

/** Describes a recording of the plotter as the data log that it nearly is: rows of a time and the values. */
export function describePlotterRows(bytes: ArrayBufferLike, variableNames: readonly string[]): DlogDescription {
    const rowLength = 1 + variableNames.length;
    // Bytes that don't fill a value and values that don't fill a row are left out of `length`.
    // With two names a row has 3 values, so 70 bytes give 8 values and 2 rows.
    const values = new Float64Array(bytes, 0, Math.floor(bytes.byteLength / VALUE_SIZE));
    const length = Math.floor(values.length / rowLength);
    if (variableNames.length === 0 || length === 0) return EMPTY_DLOG;
    const startTime = values[0]!;
    // The `|| 1` applies to the difference: a single row, or equal times, would otherwise make the
    // step 0.
    const duration = values[(length - 1) * rowLength]! - startTime || 1;
    // One scale for all.
    const range = findRange(values, rowLength);
    return {
        ...EMPTY_DLOG,
        xAxis: { ...EMPTY_DLOG.xAxis, step: duration / 1000 / length, range: { min: 0, max: length } },
        yAxes: variableNames.map((label, index) => ({
            dataType: DataType.DATA_TYPE_DOUBLE,
            dlogUnit: Unit.UNIT_UNKNOWN,
            range,
            label,
            channelIndex: index,
            transformOffset: 0,
            transformScale: 1,
            color: lighten(COLORS[index % COLORS.length]!),
            colorInverse: COLORS[index % COLORS.length]!
        })),
        columnDataIndexes: variableNames.map((_, index) => VALUE_SIZE * (1 + index)),
        columnBitMask: variableNames.map(() => 0),
        numBytesPerRow: VALUE_SIZE * rowLength,
        length,
        startTime
    };
}

function findRange(values: Float64Array, rowLength: number): { min: number; max: number } {
    let [min, max] = [Infinity, -Infinity];
    for (let i = 0; i < values.length; i++) {
        const value = values[i]!;
        // Each row begins with its time, which must not widen the scale of the values.
        if (i % rowLength === 0 || !Number.isFinite(value)) continue;
        if (value < min) min = value;
        if (value > max) max = value;
    }
    // Without a finite value `min` is still above `max`.
    return min <= max ? { min, max } : { min: 0, max: 0 };
}
