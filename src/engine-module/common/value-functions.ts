import type { Memory } from '../../base/common/memory.ts';
import {
    FLOW_VALUE_TYPE_ARRAY_REF,
    FLOW_VALUE_TYPE_BLOB_REF,
    FLOW_VALUE_TYPE_BOOLEAN,
    FLOW_VALUE_TYPE_DATE,
    FLOW_VALUE_TYPE_DOUBLE,
    FLOW_VALUE_TYPE_ERROR,
    FLOW_VALUE_TYPE_INT32,
    FLOW_VALUE_TYPE_JSON,
    FLOW_VALUE_TYPE_NULL,
    FLOW_VALUE_TYPE_STREAM,
    FLOW_VALUE_TYPE_STRING_REF,
    FLOW_VALUE_TYPE_UNDEFINED
} from '../../flow/common/types/flow-value-codes.ts';
import { markAsJson } from '../../engine/common/values/containers.ts';
import type { ObjectIds } from '../../engine/common/values/object-ids.ts';

/*
 * A value in memory is a record of 16 bytes: its code, and from byte 8 on what the code says. Texts, arrays and bytes are shared by all
 * records that refer to them. They lie behind a block that begins with the number of those records:
 *
 *   text    u32 records, u32, u32 address of the text
 *   bytes   u32 records, u32, u32 address of the bytes, u32 length
 *   array   u32 records, u32, u32 length, u32 type, then the records of the elements
 */
export const RECORD_SIZE = 16;
export const PAYLOAD = 8;
/** From the start of an array's length, which is what callers know as the array. */
export const ELEMENTS = 8;
/** From the start of a shared block. */
export const CONTENT = 8;

/** The functions by which callers make values in the memory of an engine. They answer the address of a record, or 0 without room for it. */
export function makeValueFunctions(memory: Memory, getObjectIds: () => ObjectIds) {
    const { bytes, words, doubles } = memory;
    const payloadOf = (record: number) => words[(record + PAYLOAD) >> 2]!;

    const make = (code: number, payload = 0): number => {
        const record = memory.allocate(RECORD_SIZE);
        if (!record) return 0;
        words.fill(0, record >> 2, (record + RECORD_SIZE) >> 2);
        bytes[record] = code;
        words[(record + PAYLOAD) >> 2] = payload;
        return record;
    };
    const makeDouble = (code: number, value: number): number => {
        const record = make(code);
        if (record) doubles[(record + PAYLOAD) >> 3] = value;
        return record;
    };
    const makeShared = (code: number, size: number, ...content: number[]): number => {
        const block = memory.allocate(CONTENT + size);
        if (!block) return 0;
        words.fill(0, block >> 2, (block + CONTENT + size) >> 2);
        words[block >> 2] = 1;
        words.set(content, (block + CONTENT) >> 2);
        const record = make(code, block);
        if (!record) memory.free(block);
        return record;
    };
    const makeForObject = (code: number, id: number): number => {
        getObjectIds().hold(id);
        return make(code, id);
    };

    const isShared = (code: number) => code === FLOW_VALUE_TYPE_STRING_REF || code === FLOW_VALUE_TYPE_BLOB_REF || code === FLOW_VALUE_TYPE_ARRAY_REF;
    const isObject = (code: number) => code === FLOW_VALUE_TYPE_JSON || code === FLOW_VALUE_TYPE_STREAM;

    const hold = (record: number): void => {
        const code = bytes[record]!;
        if (isShared(code)) words[payloadOf(record) >> 2]!++;
        else if (isObject(code)) getObjectIds().hold(payloadOf(record));
    };
    const release = (record: number): void => {
        const code = bytes[record]!;
        const payload = payloadOf(record);
        if (isObject(code)) getObjectIds().release(payload);
        if (!isShared(code) || --words[payload >> 2]! > 0) return;
        const content = payload + CONTENT;
        if (code === FLOW_VALUE_TYPE_ARRAY_REF) for (let i = 0; i < words[content >> 2]!; i++) release(content + ELEMENTS + i * RECORD_SIZE);
        else memory.free(words[content >> 2]!);
        memory.free(payload);
    };

    return {
        _createUndefinedValue: () => make(FLOW_VALUE_TYPE_UNDEFINED),
        _createNullValue: () => make(FLOW_VALUE_TYPE_NULL),
        _createErrorValue: () => make(FLOW_VALUE_TYPE_ERROR),
        _createIntValue: (value: number) => make(FLOW_VALUE_TYPE_INT32, value),
        _createBooleanValue: (value: number) => make(FLOW_VALUE_TYPE_BOOLEAN, value),
        _createDoubleValue: (value: number) => makeDouble(FLOW_VALUE_TYPE_DOUBLE, value),
        /** In milliseconds since 1970. */
        _createDateValue: (value: number) => makeDouble(FLOW_VALUE_TYPE_DATE, value),
        /** Copies the text. */
        _createStringValue: (text: number) => {
            const end = bytes.indexOf(0, text) + 1;
            const copy = memory.allocate(end - text);
            if (!copy) return 0;
            bytes.copyWithin(copy, text, end);
            return makeShared(FLOW_VALUE_TYPE_STRING_REF, 8, copy);
        },
        /** Takes the block over. */
        _createBlobValue: (block: number, length: number) => makeShared(FLOW_VALUE_TYPE_BLOB_REF, 8, block, length),
        _createStreamValue: (id: number) => makeForObject(FLOW_VALUE_TYPE_STREAM, id),
        _createJsonValue: (id: number) => {
            markAsJson(getObjectIds().getObject(id));
            return makeForObject(FLOW_VALUE_TYPE_JSON, id);
        },
        /** Without elements yet: they are undefined. */
        _createArrayValue: (length: number, typeIndex: number) =>
            makeShared(FLOW_VALUE_TYPE_ARRAY_REF, ELEMENTS + length * RECORD_SIZE, length, typeIndex),
        /** The element stays the caller's. */
        _arrayValueSetElementValue: (array: number, index: number, element: number): void => {
            const place = payloadOf(array) + CONTENT + ELEMENTS + index * RECORD_SIZE;
            hold(element);
            release(place);
            bytes.copyWithin(place, element, element + RECORD_SIZE);
        },
        /** A second time does nothing. */
        _valueFree: (record: number): void => {
            if (memory.free(record)) release(record);
        }
    };
}

export type ValueFunctions = ReturnType<typeof makeValueFunctions>;
