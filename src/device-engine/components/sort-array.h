#pragma once
#include "evaluate.h"

const uint32_t IS_ASCENDING = 1;
const uint32_t IGNORES_CASE = 2;

/** Texts by their letters, everything else as numbers. */
bool standsBehind(const Value &first, const Value &second, uint32_t flags) {
    int order;
    if (isText(first) || isText(second)) order = compareTexts(TextOfValue(first).text, TextOfValue(second).text, flags & IGNORES_CASE);
    else order = compareValues(first, second);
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
