import { DataType } from './waveform-formats.ts';

/** Where the samples of one column stand in the bytes of a data log. */
export interface IWaveformDlogParams {
    dataType: DataType;
    /** Where the first row begins. */
    dataOffset: number;
    numBytesPerRow: number;
    /** Where the column begins in a row. */
    columnDataIndex: number;
    /** The column's bit in its byte, for columns of single bits. */
    bitMask: number;
    /** Bit 7 of the first byte of a row tells whether the row holds samples. */
    dataContainsSampleValidityBit: boolean;
    /** Apply to whole numbers. */
    transformOffset: number;
    transformScale: number;
    /** Added before the logarithm is taken. */
    logOffset: number;
}

const VALIDITY_BIT = 0x80;

const WIDTHS: Partial<Record<DataType, number>> = {
    [DataType.DATA_TYPE_BIT]: 1,
    [DataType.DATA_TYPE_INT16_BE]: 2,
    [DataType.DATA_TYPE_INT24_BE]: 3,
    [DataType.DATA_TYPE_FLOAT]: 4,
    [DataType.DATA_TYPE_DOUBLE]: 8
};

/** Gives the value of a row; not a number for a row without samples, and beyond the end of the data. */
export function openDlogColumn(bytes: Uint8Array, column: IWaveformDlogParams): (row: number) => number {
    const { dataType, dataOffset, numBytesPerRow, columnDataIndex } = column;
    const width = WIDTHS[dataType];
    if (width === undefined) {
        console.error('Unknown data type', dataType);
        return () => NaN;
    }
    const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength);
    const readAt = reader(view, column);
    const first = dataOffset + columnDataIndex;
    const end = bytes.length - width;
    const hasValidity = column.dataContainsSampleValidityBit;
    return row => {
        const position = first + row * numBytesPerRow;
        if (!(position >= first && position <= end)) return NaN;
        if (hasValidity && (bytes[position - columnDataIndex]! & VALIDITY_BIT) === 0) return NaN;
        return readAt(position);
    };
}

function reader(view: DataView, { dataType, bitMask, transformOffset, transformScale }: IWaveformDlogParams): (position: number) => number {
    switch (dataType) {
        case DataType.DATA_TYPE_BIT:
            return position => ((view.getUint8(position) & bitMask) === 0 ? 0 : 1);
        case DataType.DATA_TYPE_INT16_BE:
            return position => transformOffset + transformScale * view.getInt16(position);
        case DataType.DATA_TYPE_INT24_BE:
            return position => transformOffset + transformScale * ((view.getInt8(position) << 16) | view.getUint16(position + 1));
        case DataType.DATA_TYPE_FLOAT:
            return position => view.getFloat32(position, true);
        default:
            return position => view.getFloat64(position, true);
    }
}
