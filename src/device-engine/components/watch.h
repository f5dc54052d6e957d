#pragma once
#include "../run/flows.h"

/** Whether nobody can tell the two apart: arrays and structures count by what they hold. */
bool areAlike(const Value &left, const Value &right, int depth = 0) {
    if (areSame(left, right)) return true;
    if (!left.isArray() || !right.isArray() || depth > GREATEST_DEPTH) return false;
    const Elements first(left);
    const Elements second(right);
    if (first.count != second.count || (first.typeNumber != second.typeNumber && !(first.isArray() && second.isArray()))) return false;
    for (uint32_t i = 0; i < first.count; i++)
        if (!areAlike(first.at(i), second.at(i), depth + 1)) return false;
    return true;
}

/** Goes on whenever the value of its expression is another than before, for the first time at once. */
bool run_WATCH_VARIABLE_ACTION(Step &step) {
    const bool isFirst = !step.findKept();
    if (isFirst || step.isLater()) {
        if (!step.readProperty(0)) return false;
        // The program may have ended the flow meanwhile.
        const Value *const last = step.findKept();
        if (!last || !areAlike(step.value, *last)) return (!isFirst || watch(step)) && step.keep(step.value) && step.send(1, step.value);
    }
    step.output = NO_OUTPUT;
    return true;
}
