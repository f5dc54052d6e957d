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

bool run_SORT_ARRAY_ACTION(Step &step) {
    if (!step.readProperty(0)) return false;
    if (!isList(step.value)) return fail("Only an array can be sorted");
    const Elements elements(step.value);
    const Value sorted = makeArray(elements.count, elements.typeNumber);
    if (!isGood(sorted)) return false;
    const int32_t field = step.specific().int32(4);
    const auto keyOf = [&](const Value &element) { return field < 0 ? element : getElement(element, makeInteger(field)); };
    // Each element goes to its place among those before it: equal ones keep their order.
    for (uint32_t i = 0; i < elements.count; i++) {
        const Value element = elements.at(i);
        const Value key = keyOf(element);
        Value *place = elementsOf(sorted);
        for (uint32_t count = i; count; count /= 2) {
            Value *const middle = place + count / 2;
            if (standsBehind(keyOf(*middle), key, step.specific().uint32(8))) continue;
            place = middle + 1;
            count--;
        }
        memmove((void *)(place + 1), (const void *)place, (uint32_t)(elementsOf(sorted) + i - place) * sizeof(Value));
        push(place, element);
    }
    return step.send(RESULT_OUTPUT, sorted);
}
