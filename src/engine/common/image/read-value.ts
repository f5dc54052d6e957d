/*
 * Turns the typed 16-byte records of an image into runtime values. The first byte of a record
 * chooses how its payload is read. An array's payload refers to a block of further records, so
 * reading descends through nested containers, and the type table decides whether a block becomes a
 * structure or stays a plain array.
 */
import {
    FLOW_VALUE_TYPE_ARRAY_ASSET,
    FLOW_VALUE_TYPE_BOOLEAN,
    FLOW_VALUE_TYPE_DATE,
    FLOW_VALUE_TYPE_DOUBLE,
    FLOW_VALUE_TYPE_FLOAT,
    FLOW_VALUE_TYPE_INT32,
    FLOW_VALUE_TYPE_JSON,
    FLOW_VALUE_TYPE_NULL,
    FLOW_VALUE_TYPE_STRING_ASSET
} from '../../../flow/common/types/flow-value-codes.ts';
import { toFloat } from '../../../flow/common/types/typed-values.ts';
import { markAsJson } from '../values/containers.ts';
import type { FlowTypes } from '../values/flow-types.ts';
import type { RecordReader } from './record-reader.ts';

const PAYLOAD = 8;
const RECORD_SIZE = 16;

/** Reads the values that an image stores. JSON values come with its map, and are given to whoever reads them as they are there. */
export class ValueReader {
    constructor(
        private readonly types: FlowTypes,
        private readonly jsonValues: readonly unknown[]
    ) {}

    read(record: RecordReader): unknown {
        switch (record.uint8(0)) {
            case FLOW_VALUE_TYPE_NULL:
                return null;
            case FLOW_VALUE_TYPE_BOOLEAN:
                return record.int32(PAYLOAD) !== 0;
            case FLOW_VALUE_TYPE_INT32:
                return record.int32(PAYLOAD);
            case FLOW_VALUE_TYPE_FLOAT:
                return toFloat(record.float(PAYLOAD));
            case FLOW_VALUE_TYPE_DOUBLE:
                return record.double(PAYLOAD);
            case FLOW_VALUE_TYPE_STRING_ASSET:
                return record.textAt(PAYLOAD);
            case FLOW_VALUE_TYPE_DATE:
                return new Date(record.double(PAYLOAD));
            case FLOW_VALUE_TYPE_JSON:
                // The stored numbers begin at 1: a 1 means `jsonValues[0]`.
                return markAsJson(this.jsonValues[record.uint32(PAYLOAD) - 1]);
            case FLOW_VALUE_TYPE_ARRAY_ASSET:
                return this.readContainer(record.reference(PAYLOAD)!);
            default:
                return undefined;
        }
    }

    private readContainer(record: RecordReader): unknown {
        // The count and the type's index take the first 8 bytes, so element 2 starts at 8 + 2 * 16
        // = 40 and its payload at 48.
        const values = Array.from({ length: record.uint32(0) }, (_, index) => this.read(record.at(8 + index * RECORD_SIZE)));
        const type = this.types.getTypeByIndex(record.uint32(4));
        // An index without a type also leaves a plain array.
        return type?.kind === 'object' ? this.types.makeRecord(type, values) : values;
    }
}
