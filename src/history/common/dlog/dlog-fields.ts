/*
 * Parses the tagged fields in the header of a data log into a DlogHeader. A loop walks from field
 * to field, hands those about a column to Columns and the others to readField, and then jumps
 * ahead by the length that the field states. Both write into the same header object, whose yAxes
 * array grows as column numbers turn up. The order of the fields matters, because a column copies
 * its shared values at the moment it is created.
 */
import { DataType } from '../../../charts/common/samples/waveform-formats.ts';
import type { ByteReader } from './byte-reader.ts';
import type { DlogHeader, DlogYAxis, ScaleType } from './decode-dlog.ts';
import { Unit } from './dlog-units.ts';

const Fields = {
    FIELD_ID_COMMENT: 1,
    FIELD_ID_START_TIME: 2,
    FIELD_ID_DURATION: 3,
    FIELD_ID_DATA_CONTAINS_SAMPLE_VALIDITY_BIT: 4,
    FIELD_ID_DATA_SIZE: 5,
    FIELD_ID_BOOKMARKS_SIZE: 6,
    FIELD_ID_X_UNIT: 10,
    FIELD_ID_X_STEP: 11,
    FIELD_ID_X_RANGE_MIN: 12,
    FIELD_ID_X_RANGE_MAX: 13,
    FIELD_ID_X_LABEL: 14,
    FIELD_ID_X_SCALE_TYPE: 15,
    FIELD_ID_Y_UNIT: 30,
    FIELD_ID_Y_DATA_TYPE: 31,
    FIELD_ID_Y_RANGE_MIN: 32,
    FIELD_ID_Y_RANGE_MAX: 33,
    FIELD_ID_Y_LABEL: 34,
    FIELD_ID_Y_CHANNEL_INDEX: 35,
    FIELD_ID_Y_SCALE_TYPE: 36,
    FIELD_ID_Y_TRANSFORM_OFFSET: 37,
    FIELD_ID_Y_TRANSFORM_SCALE: 38,
    FIELD_ID_Y_LAST_FIELD: 39
};

/** Length and id stand before the content of each field. */
const HEAD = 3;

/** Reads the fields of a header up to the first row. What is unknown is passed over. */
export function readDlogFields(reader: ByteReader, fileLength: number): DlogHeader {
    // These two bytes stand before the data offset and aren't used, but must be read to reach it.
    reader.uint16();
    const dataOffset = reader.uint32();
    // These values stay in force for fields that the header leaves out; yAxisScaleType, for one,
    // stays undefined.
    const header: DlogHeader = { dataOffset, xAxis: { dlogUnit: Unit.UNIT_SECOND, step: 1, range: { min: 0, max: 1 }, label: '', scaleType: 0 }, yAxes: [] };
    const columns = new Columns(header);
    // In a file that was cut off, dataOffset may lie beyond the last byte.
    const end = Math.min(dataOffset, fileLength);
    while (reader.position < end) {
        const start = reader.position;
        const length = reader.uint16();
        if (length === 0) break;
        const id = reader.uint8();
        // The id alone decides whether a column number follows the head, so a new field of columns
        // must have an id from 30 to 38 or this test must change.
        const isOfColumn = id >= Fields.FIELD_ID_Y_UNIT && id < Fields.FIELD_ID_Y_LAST_FIELD;
        // The number of the column takes one more byte: a label of 7 bytes has the length 11, and
        // 11 - 3 - 1 leaves 7 for the text.
        if (isOfColumn) columns.read(reader, id, length - HEAD - 1);
        else readField(reader, header, id, length - HEAD);
        // Counting from the start of the field makes it irrelevant how much of the content was
        // read, which is how unknown ids are skipped. A length of 1 or 2 counts as 3, so the next
        // field can't begin inside this head.
        reader.position = start + Math.max(length, HEAD);
    }
    return header;
}

function readField(reader: ByteReader, header: DlogHeader, id: number, length: number): void {
    const { xAxis } = header;
    switch (id) {
        case Fields.FIELD_ID_COMMENT:
            header.comment = reader.text(length);
            break;
        case Fields.FIELD_ID_START_TIME:
            // From seconds to milliseconds.
            header.startTime = reader.uint32() * 1000;
            break;
        case Fields.FIELD_ID_DURATION:
            header.duration = reader.double();
            break;
        case Fields.FIELD_ID_DATA_CONTAINS_SAMPLE_VALIDITY_BIT:
            header.dataContainsSampleValidityBit = reader.uint8() !== 0;
            break;
        case Fields.FIELD_ID_DATA_SIZE:
            header.rows = reader.uint32();
            break;
        case Fields.FIELD_ID_BOOKMARKS_SIZE:
            header.bookmarkCount = reader.uint32();
            break;
        case Fields.FIELD_ID_X_UNIT:
            xAxis.dlogUnit = reader.uint8();
            break;
        case Fields.FIELD_ID_X_STEP:
            xAxis.step = reader.float();
            break;
        case Fields.FIELD_ID_X_RANGE_MIN:
            xAxis.range.min = reader.float();
            break;
        case Fields.FIELD_ID_X_RANGE_MAX:
            xAxis.range.max = reader.float();
            break;
        case Fields.FIELD_ID_X_LABEL:
            xAxis.label = reader.text(length);
            break;
        case Fields.FIELD_ID_X_SCALE_TYPE:
            xAxis.scaleType = reader.uint8() as ScaleType;
            break;
    }
}

/** The columns that the fields name by their numbers. What is said of column 0 holds for those that come later. */
class Columns {
    private readonly defaults: DlogYAxis = {
        dlogUnit: Unit.UNIT_UNKNOWN,
        dataType: DataType.DATA_TYPE_FLOAT,
        range: { min: 0, max: 1 },
        label: '',
        channelIndex: -1,
        transformOffset: 0,
        transformScale: 1
    };

    /**
     * The header's own array, not a copy: a column pushed here is at once part of the result.
     */
    private readonly columns: DlogYAxis[];

    constructor(private readonly header: DlogHeader) {
        this.columns = header.yAxes;
    }

    read(reader: ByteReader, id: number, length: number): void {
        // This byte must be read before the content, whichever field it is. Number 0 means the
        // defaults, and 1 is the first column.
        const number = reader.uint8();
        const column = this.get(number);
        // The range is optional in DlogYAxis, so it's created where it is absent and both limits
        // can be set one by one.
        const range = (column.range ??= { min: 0, max: 1 });
        switch (id) {
            case Fields.FIELD_ID_Y_UNIT:
                column.dlogUnit = reader.uint8();
                break;
            case Fields.FIELD_ID_Y_DATA_TYPE:
                column.dataType = reader.uint8() as DataType;
                break;
            case Fields.FIELD_ID_Y_RANGE_MIN:
                range.min = reader.float();
                break;
            case Fields.FIELD_ID_Y_RANGE_MAX:
                range.max = reader.float();
                break;
            case Fields.FIELD_ID_Y_LABEL:
                column.label = reader.text(length);
                break;
            case Fields.FIELD_ID_Y_CHANNEL_INDEX:
                // Channels count from 1 in the file and from 0 here; a stored 0 becomes -1, the
                // same as the default.
                column.channelIndex = reader.uint8() - 1;
                break;
            // For columns from 2 on, the byte stays unread, and the caller's jump to the next
            // field passes over it.
            case Fields.FIELD_ID_Y_SCALE_TYPE:
                // There is one for the whole file: what is said of all columns, or of the first.
                if (number <= 1) this.header.yAxisScaleType = reader.uint8() as ScaleType;
                break;
            case Fields.FIELD_ID_Y_TRANSFORM_OFFSET:
                column.transformOffset = reader.double();
                break;
            case Fields.FIELD_ID_Y_TRANSFORM_SCALE:
                column.transformScale = reader.double();
                break;
        }
    }

    private get(number: number): DlogYAxis {
        // Naming column 3 first also creates 1 and 2, so that the index is always the number less
        // one. As the number is a single byte, there can't be more than 255 columns.
        while (this.columns.length < number) {
            const { dataType, transformOffset, transformScale, range, ...shared } = this.defaults;
            // Type and transform start afresh in each column, whatever was said of column 0. The
            // range is copied, or else setting a limit of one column would change it in the others
            // and in the defaults.
            this.columns.push({ ...shared, range: range && { ...range }, dataType: DataType.DATA_TYPE_FLOAT, transformOffset: 0, transformScale: 1 });
        }
        return number === 0 ? this.defaults : this.columns[number - 1]!;
    }
}
