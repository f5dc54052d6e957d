#pragma once
#include "evaluate.h"

const uint32_t IS_ASCENDING = 1;
const uint32_t IGNORES_CASE = 2;

/** Compares texts as if all letters were small ones. */
int compareLetters(Text first, Text second) {
    char letters[2][4];
    while (first.length && second.length) {
        Text pair[2];
        for (unsigned i = 0; i < 2; i++) {
            Text &rest = i ? second : first;
            uint32_t length;
            pair[i] = {letters[i], (uint32_t)writeCharacter(changeCase(readCharacter(rest.start, length), false), letters[i])};
            rest = {rest.start + length, rest.length - length};
        }
        const int order = compareTexts(pair[0], pair[1]);
        if (order) return order;
    }
    return compareTexts(first, second);
}

/** Numbers, then what is no number, then texts by their letters. */
bool standsBehind(const Value &first, const Value &second, uint32_t flags) {
    int order = isText(first) - isText(second);
    if (isText(first) && isText(second)) order = (flags & IGNORES_CASE ? compareLetters : compareTexts)(textOf(first), textOf(second));
    else if (!order) order = compareValues(first, second);
    if (order > 1) order = isNaN(first) - isNaN(second);
    return order == (flags & IS_ASCENDING ? 1 : -1);
}

bool run_SORT_ARRAY_ACTION(Step &step) {
    if (!step.readProperty(0)) return false;
    if (!isList(step.value)) return fail("Only an array can be sorted");
    if (!makeOwn(step.value)) return fail(outOfMemory());
    // Elements may be records that nobody has declared, with their fields in another order.
    const StructureType structure = findStructure(elementTypeOf(step.specific().uint32(0)));
    const int32_t place = step.specific().int32(4);
    const Value field = structure.exists() && place >= 0 ? makeLastingText(structure.field((uint32_t)place).name()) : Value();
    const auto keyOf = [&](const Value &element) {
        Value key(element);
        if (isText(field)) takeElement(key, field);
        return key;
    };
    // Each element goes to its place among those before it: equal ones keep their order.
    Value *const first = elementsOf(step.value);
    for (uint32_t i = 0; i < blockOf<ArrayBlock>(step.value)->count; i++) {
        Value element(static_cast<Value &&>(first[i]));
        const Value key = keyOf(element);
        Value *place = first;
        for (uint32_t count = i; count; count /= 2) {
            Value *const middle = place + count / 2;
            if (standsBehind(keyOf(*middle), key, step.specific().uint32(8))) continue;
            place = middle + 1;
            count--;
        }
        memmove((void *)(place + 1), (const void *)place, (uint32_t)(first + i - place) * sizeof(Value));
        push(place, static_cast<Value &&>(element));
    }
    return step.send(RESULT_OUTPUT, step.value);
}
