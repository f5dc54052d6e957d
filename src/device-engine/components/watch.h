#pragma once
#include "../run/flows.h"

/** Goes on whenever the value of its expression is another than before, for the first time at once. */
bool run_WATCH_VARIABLE_ACTION(Step &step) {
    const Value *const last = step.findKept();
    const uint16_t output = step.output;
    step.output = NO_OUTPUT;
    if (last && !step.isLater()) return true;
    if (!step.readProperty(0)) return false;
    if (last && areSame(step.value, *last)) return true;
    step.output = output;
    return (last || watch(step)) && step.keep(step.value) && step.send(1, step.value);
}
