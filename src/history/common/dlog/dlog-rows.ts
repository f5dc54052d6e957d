import { DataType } from '../../../charts/common/samples/waveform-formats.ts';

/** Where the columns of a data log stand in each of its rows. */
export interface DlogRowLayout {
    columnDataIndexes: number[];
    /** The bit of each column that is a single one; 0 for all others. */
    columnBitMask: number[];
    numBytesPerRow: number;
}

const WIDTHS: Partial<Record<DataType, number>> = { [DataType.DATA_TYPE_INT16_BE]: 2, [DataType.DATA_TYPE_INT24_BE]: 3, [DataType.DATA_TYPE_FLOAT]: 4 };

const HIGHEST_BIT = 0x80;

/**
 * Columns follow each other in their order. Single bits share bytes, from the highest bit down. When not all columns are
 * floats, the first byte begins with a bit that tells whether the row is valid.
 */
export function layOutRow(types: readonly DataType[], hasJitterColumn: boolean): DlogRowLayout {
    const layout: DlogRowLayout = { columnDataIndexes: [], columnBitMask: [], numBytesPerRow: 0 };
    let position = hasJitterColumn ? 1 : 0;
    /** The last bit that is taken of the byte at the position; 0 when no byte of bits is open. */
    let bit = types.some(type => type !== DataType.DATA_TYPE_FLOAT) ? HIGHEST_BIT : 0;
    for (const type of types) {
        if (type === DataType.DATA_TYPE_BIT) {
            bit = bit === 0 ? HIGHEST_BIT : bit >> 1;
            layout.columnDataIndexes.push(position);
            layout.columnBitMask.push(bit);
            if (bit !== 1) continue;
            bit = 0;
            position++;
            continue;
        }
        if (bit !== 0) position++;
        bit = 0;
        layout.columnDataIndexes.push(position);
        layout.columnBitMask.push(0);
        position += WIDTHS[type] ?? 0;
    }
    layout.numBytesPerRow = bit === 0 ? position : position + 1;
    return layout;
}
