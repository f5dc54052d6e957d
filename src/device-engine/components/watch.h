#pragma once
#include "../run/flows.h"

/** Goes on whenever the value of its expression is another than before, for the first time at once. */
bool run_WATCH_VARIABLE_ACTION(const Step &step) {
    const Value *const last = step.findKept();
    if (last && !step.isLater()) return true;
    Value value;
    if (!step.read(0, value)) return false;
    if (last && areSame(value, *last)) return true;
    return (last || watch(step)) && step.keep(value) && step.sendAndGoOn(1, value);
}
