#pragma once
#include "evaluate.h"

const uint32_t IS_ASCENDING = 1;
const uint32_t IGNORES_CASE = 2;

/** Texts by their letters, everything else as numbers. */
bool standsBehind(const Value &first, const Value &second, uint32_t flags) {
    int order;
    if (isText(first) || isText(second)) {
        const TextOfValue left(first);
        const TextOfValue right(second);
        order = compareTexts(left.text, right.text, flags & IGNORES_CASE);
    } else {
        order = compareValues(first, second);
        if (order == 2) return false;
    }
    return flags & IS_ASCENDING ? order > 0 : order < 0;
}

bool run_SORT_ARRAY_ACTION(const Step &step) {
    Value array;
    if (!step.read(0, array)) return false;
    if (!isList(array)) return fail("Only an array can be sorted");
    const int32_t field = step.specific().int32(4);
    const uint32_t flags = step.specific().uint32(8);
    Value sorted = copyArray(contentOf(array));
    if (!isGood(sorted)) return false;
    Value *const elements = elementsOf(sorted);
    const uint32_t count = blockOf<ArrayBlock>(sorted)->count;
    const auto keyOf = [&](uint32_t index) { return field < 0 ? elements[index] : getElement(elements[index], makeInteger(field)); };
    // Each element goes to its place among those before it: equal ones keep their order.
    for (uint32_t i = 1; i < count; i++) {
        const Value key = keyOf(i);
        uint32_t low = 0;
        for (uint32_t high = i; low < high;) {
            const uint32_t middle = (low + high) / 2;
            if (standsBehind(keyOf(middle), key, flags)) high = middle;
            else low = middle + 1;
        }
        uint8_t moved[sizeof(Value)];
        memcpy(moved, (const void *)(elements + i), sizeof(Value));
        memmove((void *)(elements + low + 1), (const void *)(elements + low), (i - low) * sizeof(Value));
        memcpy((void *)(elements + low), moved, sizeof(Value));
    }
    return step.sendAndGoOn(RESULT_OUTPUT, sorted);
}
