#pragma once
#include "../values/numbers.h"
#include "../run/engine.h"

/** Codes that only the image has. */
const uint8_t STORED_FLOAT = 11;

const unsigned VALUE_PAYLOAD = 8;
const unsigned VALUE_SIZE = 16;

/** The JSON value with this number, counted from 1. */
static Value getJsonConstant(uint32_t id);

/** A value of the image. Texts and arrays stay where they are. */
static Value readValue(Record record) {
    switch (record.uint8(0)) {
        case VALUE_INTEGER:
            return makeInteger(record.int32(VALUE_PAYLOAD));
        case VALUE_LASTING_TEXT:
            return makeLastingText(record.text(VALUE_PAYLOAD));
        case VALUE_DOUBLE:
        case VALUE_DATE: {
            double number;
            memcpy(&number, record.start + VALUE_PAYLOAD, sizeof(number));
            return record.uint8(0) == VALUE_DATE ? makeValue(VALUE_DATE, number) : makeNumber(number);
        }
        case VALUE_BOOLEAN:
            return makeBoolean(record.int32(VALUE_PAYLOAD) != 0);
        case VALUE_NULL:
            return makeNull();
        case STORED_FLOAT: {
            float number;
            memcpy(&number, record.start + VALUE_PAYLOAD, sizeof(number));
            return makeFloat(number);
        }
        case VALUE_IMAGE_ARRAY:
            return makeValue(VALUE_IMAGE_ARRAY, record.reference(VALUE_PAYLOAD).start);
        case VALUE_JSON:
            return getJsonConstant(record.uint32(VALUE_PAYLOAD));
        default:
            return Value();
    }
}

inline Value readConstant(unsigned index) {
    return readValue(image.constants.reference(index * 4));
}
