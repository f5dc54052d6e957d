#pragma once
#include "../operation.h"
#include "../../values/parse-json.h"

/**
 * Whether the elements up to an end can get others behind them where they are, unseen by whoever has the array as it was. None of those may
 * hold the array itself.
 */
inline bool canGrow(const Value &array, uint32_t end, uint32_t count, const Value &middle, const Value &last) {
    const ArrayBlock *const block = blockOf<ArrayBlock>(array);
    return array.type == VALUE_ARRAY && block->count == end && count <= roomFor(end) && !holdsBlock(middle, block) && !holdsBlock(last, block);
}

/** Notes when an element isn't of the type that its array has. */
inline void checkElement(uint32_t &typeNumber, const Value &element) {
    if (!(typeNumber & IS_RIGHT)) return;
    Value converted(element);
    convert(converted, elementTypeOf(typeNumber & ~IS_RIGHT));
    if (!areSame(element, converted)) typeNumber &= ~IS_RIGHT;
}

/** Elements of one array, one that stands alone, and elements of another: all changes of arrays are made of that. */
Value joinElements(const Value &first, uint32_t firstStart, uint32_t firstEnd, const Value *middle, const Value &last, uint32_t lastStart, uint32_t lastEnd) {
    const Elements elements(first);
    const Elements others(last);
    const uint32_t count = firstEnd - firstStart + (middle != nullptr) + lastEnd - lastStart;
    const bool isGrowing = firstStart == 0 && canGrow(first, firstEnd, count, middle ? *middle : nothing(), lastEnd > lastStart ? last : nothing());
    Value joined = isGrowing ? first : makeArray(count, elements.typeNumber);
    if (isError(joined)) return joined;
    uint32_t &typeNumber = blockOf<ArrayBlock>(joined)->typeNumber;
    Value *target = elementsOf(joined) + (isGrowing ? firstEnd : 0);
    for (uint32_t i = isGrowing ? firstEnd : firstStart; i < firstEnd; i++) *target++ = elements.at(i);
    if (middle) checkElement(typeNumber, *target++ = *middle);
    for (uint32_t i = lastStart; i < lastEnd; i++) {
        *target++ = others.at(i);
        if (others.typeNumber != typeNumber) checkElement(typeNumber, target[-1]);
    }
    setLength(joined, count);
    return joined;
}

/** A position inside the array; from its end when it is negative. */
inline uint32_t findPlace(const Value &position, uint32_t count, bool canBeNegative) {
    const int32_t place = limit(toNumber(position), canBeNegative ? -(int32_t)count : 0, (int32_t)count);
    return (uint32_t)(place < 0 ? place + (int32_t)count : place);
}

Value op_Flow_array(Value *operands, unsigned count) {
    Value array = makeArray(count);
    if (isError(array)) return array;
    for (Value *target = elementsOf(array); count--;) *target++ = *operands++;
    return array;
}

int32_t op_Array_length(Value *operands, unsigned) { return (int32_t)countElements(operands[0]); }

Value op_Array_slice(Value *operands, unsigned) {
    const uint32_t length = countElements(operands[0]);
    const uint32_t start = findPlace(operands[1], length, true);
    const uint32_t end = operands[2].type != VALUE_UNDEFINED ? findPlace(operands[2], length, true) : length;
    return joinElements(operands[0], start, end > start ? end : start, nullptr, operands[0], 0, 0);
}
Value op_Array_append(Value *operands, unsigned) { return joinElements(operands[0], 0, countElements(operands[0]), operands + 1, operands[0], 0, 0); }
Value op_Array_insert(Value *operands, unsigned) {
    const uint32_t length = countElements(operands[0]);
    const uint32_t place = findPlace(operands[1], length, false);
    return joinElements(operands[0], 0, place, operands + 2, operands[0], place, length);
}
Value op_Array_remove(Value *operands, unsigned) {
    const uint32_t length = countElements(operands[0]);
    const uint32_t place = (uint32_t)limit(toNumber(operands[1]), -1, (int32_t)length);
    const bool isThere = place < length;
    return joinElements(operands[0], 0, isThere ? place : length, nullptr, operands[0], isThere ? place + 1 : length, length);
}
Value op_Array_concat(Value *operands, unsigned) {
    return joinElements(operands[0], 0, countElements(operands[0]), nullptr, operands[1], 0, countElements(operands[1]));
}
Value op_Array_reverse(Value *operands, unsigned) {
    const Elements elements(operands[0]);
    Value reversed = makeArray(elements.count, elements.typeNumber);
    if (isError(reversed)) return reversed;
    Value *target = elementsOf(reversed);
    for (uint32_t i = elements.count; i > 0;) *target++ = elements.at(--i);
    return reversed;
}
int32_t op_Array_indexOf(Value *operands, unsigned) {
    const Elements elements(operands[0]);
    for (uint32_t i = 0; i < elements.count; i++)
        if (areLooselyEqual(elements.at(i), operands[1])) return (int32_t)i;
    return -1;
}
Value op_Array_join(Value *operands, unsigned) {
    return joinElementTexts(operands[0], textOf(operands[1]));
}

/** Walks the members that a path such as "list.0.name" names; "\" makes the next character part of a name. */
Value op_JSON_get(Value *operands, unsigned) {
    const char *start = operands[1].getString();
    Value value(operands[0]);
    for (bool isEnd = false; !isEnd && isTrue(value);) {
        const char *position = start;
        Value name;
        for (TextWriter writer(name); writer.next();) {
            for (position = start; *position && *position != '.'; position++) {
                if (*position == '\\' && position[1]) position++;
                writer.add(*position);
            }
        }
        takeElement(value, name);
        isEnd = !*position;
        start = position + 1;
    }
    return value;
}
Value op_JSON_parse(Value *operands, unsigned) {
    Value value = parseJson(textOf(operands[0]));
    if (isError(value)) value = makeError("JSON.parse: %", textOf(value));
    return value;
}
Value op_JSON_stringify(Value *operands, unsigned) {
    Value text;
    for (TextWriter writer(text); writer.next();)
        if (operands[0].type != VALUE_UNDEFINED) writeJson(writer, operands[0]);
    return text;
}
