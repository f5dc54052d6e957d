#pragma once
#include "typed-values.h"

/* What the header declares of values. The class is the only thing here that other files of a program see. */

int32_t Value::getInt() const { return type == VALUE_INTEGER ? integerOf(*this) : toInt32(toNumber(*this)); }
double Value::getDouble() const { return toNumber(*this); }
bool Value::getBoolean() const { return isTrue(*this); }
const char *Value::getString() const { return isText(*this) || isError(*this) ? textOf(*this).start : ""; }

ArrayBlock *Value::getArray() {
    return isArray() && makeOwn(*this) ? blockOf<ArrayBlock>(*this) : nullptr;
}

Value Value::makeArrayRef(int count, int typeNumber, int) { return makeArray((uint32_t)count, (uint32_t)typeNumber); }

/** Gives the memory of a block back, and that of all which only it has held. */
void Value::destroy() {
    // Values can be nested more deeply than calls: the blocks wait in a row, each with the next in its head.
    void *pending = nullptr;
    const auto giveBack = [&pending](const Value &value) {
        void *const block = value.get<void *>();
        if (holdsText(value.type)) return deallocate(block);
        memcpy(block, &pending, sizeof(pending));
        pending = block;
    };
    giveBack(*this);
    while (pending) {
        ArrayBlock *const block = (ArrayBlock *)pending;
        memcpy(&pending, (const void *)block, sizeof(pending));
        for (uint32_t i = 0; i < block->count; i++) {
            const Value &element = block->values[i];
            if (element.isCounted && --*element.get<uint32_t *>() == 0) giveBack(element);
        }
        deallocate(block);
    }
}

Value IntegerValue(int32_t value) { return makeInteger(value); }
Value FloatValue(float value) { return makeFloat(value); }
Value DoubleValue(double value) { return makeNumber(value); }
Value BooleanValue(bool value) { return makeBoolean(value); }
Value StringValue(const char *value) { return value ? copyText(toTextView(value)) : makeNull(); }
