#pragma once
#include "../values/numbers.h"
#include "../run/engine.h"

/** Codes that only the image has. */
const uint8_t STORED_FLOAT = 11;

const unsigned VALUE_PAYLOAD = 8;
const unsigned VALUE_SIZE = 16;

/** A value of the image. Texts and arrays stay where they are, and JSON values are there already. */
static Value readValue(Record record) {
    const uint8_t type = record.uint8(0);
    const Record payload = record.at(VALUE_PAYLOAD);
    switch (type) {
        case VALUE_NULL:
        case VALUE_BOOLEAN:
        case VALUE_INTEGER:
        case VALUE_DATE: {
            Value value(type, payload.uint32(0));
            value.words[1] = payload.uint32(4);
            return value;
        }
        case VALUE_LASTING_TEXT:
        case VALUE_IMAGE_ARRAY:
            return makeValue(type, payload.reference(0).start);
        case VALUE_DOUBLE: {
            double number;
            memcpy(&number, payload.start, sizeof(number));
            return makeNumber(number);
        }
        case STORED_FLOAT: {
            float number;
            memcpy(&number, payload.start, sizeof(number));
            return makeFloat(number);
        }
        case VALUE_JSON:
            return blockOf<ArrayBlock>(heldValues()[HELD_JSON])->values[payload.uint32(0) - 1];
        default:
            return Value();
    }
}

/** Takes the values of a list to where none are yet. */
void readValues(Record record, unsigned list, Value *target) {
    for (uint32_t i = 0; i < record.count(list); i++) new (FlowMemory{target + i}) Value(readValue(record.item(list, i)));
}

inline Value readConstant(unsigned index) {
    return readValue(engine.image.constants.reference(index * 4));
}
