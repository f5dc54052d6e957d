import { DataType } from '../../../charts/common/samples/waveform-formats.ts';
import { ByteReader } from './byte-reader.ts';
import { type DlogRowLayout, layOutRow } from './dlog-rows.ts';
import { readDlogFields } from './dlog-fields.ts';
import { Unit } from './dlog-units.ts';

export const ScaleType = { LINEAR: 0, LOGARITHMIC: 1 } as const;
export type ScaleType = (typeof ScaleType)[keyof typeof ScaleType];

export interface DlogRange {
    min: number;
    max: number;
}

/** One column of a data log. */
export interface DlogYAxis {
    /** A code of `Unit`. */
    dlogUnit: number;
    dataType: DataType;
    range?: DlogRange | undefined;
    label: string;
    /** Counted from 0; -1 for none. */
    channelIndex: number;
    transformOffset: number;
    transformScale: number;
    color?: string;
    colorInverse?: string;
}

export interface DlogXAxis {
    dlogUnit: number;
    /** From one row to the next. */
    step: number;
    range: DlogRange;
    label: string;
    scaleType: ScaleType;
}

/** What a data log tells of its samples, which stay in its bytes. It can be sent. */
export interface DlogDescription extends DlogRowLayout {
    version: number;
    comment?: string | undefined;
    xAxis: DlogXAxis;
    yAxisScaleType: ScaleType;
    yAxes: DlogYAxis[];
    /** Where the first row begins. */
    dataOffset: number;
    /** Rows. */
    length: number;
    /** Milliseconds since 1970. */
    startTime?: number | undefined;
    duration: number;
    bookmarks: { value: number; text: string }[];
    dataContainsSampleValidityBit: boolean;
    hasJitterColumn: boolean;
}

export const EMPTY_DLOG: DlogDescription = {
    version: 1,
    xAxis: { dlogUnit: Unit.UNIT_SECOND, step: 1, range: { min: 0, max: 1 }, label: '', scaleType: ScaleType.LINEAR },
    yAxisScaleType: ScaleType.LINEAR,
    yAxes: [],
    dataOffset: 0,
    columnDataIndexes: [],
    columnBitMask: [],
    numBytesPerRow: 1,
    length: 0,
    duration: 0,
    bookmarks: [],
    dataContainsSampleValidityBit: false,
    hasJitterColumn: false
};

const DLOG_MAGIC = 'QEL-DLOG';
const DLOG_VERSION1 = 1;
const DLOG_VERSION2 = 2;

const FIRST_ROW_OF_VERSION1 = 28;
const CHANNELS_OF_VERSION1 = 8;
const COLUMNS_OF_VERSION1 = [Unit.UNIT_VOLT, Unit.UNIT_AMPER, Unit.UNIT_WATT];

/** What the header of a file says, as far as it does. */
export type DlogHeader = Pick<DlogDescription, 'xAxis' | 'yAxes' | 'dataOffset'> & Partial<DlogDescription> & { rows?: number; bookmarkCount?: number };

/** The description of a data-log file; nothing for any other file. */
export function decodeDlog(bytes: Uint8Array): DlogDescription | undefined {
    const reader = new ByteReader(bytes);
    if (reader.text(DLOG_MAGIC.length) !== DLOG_MAGIC) return undefined;
    const version = reader.uint16();
    if (version !== DLOG_VERSION1 && version !== DLOG_VERSION2) return undefined;
    const { rows, bookmarkCount = 0, ...header } = version === DLOG_VERSION1 ? readVersion1(reader) : readDlogFields(reader, bytes.length);
    const { yAxes, dataOffset, xAxis } = header;
    // Time goes on, and ranges end: nothing can be drawn otherwise.
    if (!(xAxis.step > 0 && xAxis.step < Infinity)) xAxis.step = EMPTY_DLOG.xAxis.step;
    if (!isFiniteRange(xAxis.range)) xAxis.range = { ...EMPTY_DLOG.xAxis.range };
    for (const yAxis of yAxes) if (yAxis.range && !isFiniteRange(yAxis.range)) yAxis.range = undefined;
    const layout = layOutRow(yAxes.map(({ dataType }) => dataType), header.hasJitterColumn ?? false);
    // A file that was cut off has fewer rows than it says.
    const available = layout.numBytesPerRow > 0 ? Math.max(Math.floor((bytes.length - dataOffset) / layout.numBytesPerRow), 0) : 0;
    const length = rows ? Math.min(rows, available) : available;
    const bookmarks = rows && rows === length ? readBookmarks(new ByteReader(bytes, dataOffset + rows * layout.numBytesPerRow), bookmarkCount, bytes.length, xAxis.step) : [];
    // Rows of floats alone have no room for it.
    const dataContainsSampleValidityBit = header.dataContainsSampleValidityBit === true && yAxes.some(({ dataType }) => dataType !== DataType.DATA_TYPE_FLOAT);
    return { ...EMPTY_DLOG, ...header, ...layout, version, length, bookmarks, dataContainsSampleValidityBit };
}

const isFiniteRange = ({ min, max }: DlogRange): boolean => Number.isFinite(max - min);

function readVersion1(reader: ByteReader): DlogHeader {
    const hasJitterColumn = (reader.uint16() & 1) === 1;
    const columns = reader.uint32();
    const step = reader.float();
    reader.uint32();
    const startTime = reader.uint32() * 1000;
    const yAxes = Array.from({ length: CHANNELS_OF_VERSION1 }, (_, channelIndex) =>
        COLUMNS_OF_VERSION1.flatMap((dlogUnit, column): DlogYAxis[] =>
            (columns >>> (4 * channelIndex + column)) & 1
                ? [{ dlogUnit, dataType: DataType.DATA_TYPE_FLOAT, label: '', channelIndex, transformOffset: 0, transformScale: 1 }]
                : []
        )
    ).flat();
    return { xAxis: { ...EMPTY_DLOG.xAxis, step }, yAxes, dataOffset: FIRST_ROW_OF_VERSION1, hasJitterColumn, startTime };
}

const ENTRY_SIZE = 8;

/** An index of samples and places of texts, with one more entry for the end of the last text, and the texts. */
function readBookmarks(reader: ByteReader, count: number, end: number, step: number): DlogDescription['bookmarks'] {
    const texts = reader.position + (count + 1) * ENTRY_SIZE;
    if (texts > end) return [];
    const entries = Array.from({ length: count + 1 }, () => ({ sample: reader.uint32(), text: reader.uint32() }));
    return entries.slice(0, -1).map(({ sample, text }, index) => {
        reader.position = texts + text;
        return { value: sample * step, text: reader.text(Math.min(entries[index + 1]!.text - text, end)) };
    });
}
