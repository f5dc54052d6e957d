/*
 * Turns one column of a parsed data log into the description by which its samples are read in
 * place. Data offset, row width and length are common to the columns; index, bit mask and type
 * pick out one.
 */
import { DataType, WaveformFormat } from '../../../charts/common/samples/waveform-formats.ts';
import type { WaveformDescription } from '../../../charts/common/samples/waveform-model.ts';
import { type DlogDescription, ScaleType } from './decode-dlog.ts';

/** How the samples of a column are read from the bytes of its file. */
export function columnPlace(dlog: DlogDescription, column: number): WaveformDescription {
    const { dataType, transformOffset, transformScale, range } = dlog.yAxes[column]!;
    const isLinear = dlog.yAxisScaleType === ScaleType.LINEAR || dataType === DataType.DATA_TYPE_BIT;
    // On a logarithmic scale, logOffset lifts the range's minimum to 1, whose logarithm is 0: min
    // -1 gives 2.
    return {
        format: isLinear ? WaveformFormat.QEL_DLOG : WaveformFormat.QEL_DLOG_LOGARITHMIC,
        offset: 0,
        scale: 1,
        length: dlog.length,
        dlog: {
            dataType,
            dataOffset: dlog.dataOffset,
            numBytesPerRow: dlog.numBytesPerRow,
            columnDataIndex: dlog.columnDataIndexes[column]!,
            bitMask: dlog.columnBitMask[column]!,
            dataContainsSampleValidityBit: dlog.dataContainsSampleValidityBit,
            transformOffset,
            transformScale,
            logOffset: range ? 1 - range.min : 0
        }
    };
}
